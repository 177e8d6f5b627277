// Questions to Firebase: JSON there, JSON back, and its errors under the game's own numbers.
#pragma once

#include <string>

#include "engine/net/Http.h"
#include "engine/resources/Json.h"

Task<HttpReply> askFirebase(std::string address, const Json& question, HttpHeaders headers = {});

// What an ended request came to.
struct FirebaseAnswer {
    Json body;
    std::optional<Failure> failure;  // its code is an AuthError

    explicit FirebaseAnswer(const Task<HttpReply>& reply);
};
