// One battle from its start to its end.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "Player.h"

struct MatchOrder {
    std::string map;
    bool isEndless = false;
    int levelNumber = 0;  // its place in its list
    PlayerKind player = PlayerKind::Careful;
    Omissions without;
    uint64_t seed = 1;
    int mostTries = 1;                     // whoever has lost comes back with what that paid
    std::filesystem::path recording = {};  // of what is heard; empty: silence
};

// All missions whose maps exist, in the order in which they are played.
std::vector<MatchOrder> playableMissions();

struct MatchResult {
    bool won = false;
    bool hasCrashed = false;  // then there are no figures
    int tries = 0;            // the figures below are of the last one
    int stars = 0;
    float hqHealth = 0.0f;  // a share
    int wave = 0;           // reached, from 1
    float gameSeconds = 0.0f;
    double frameMilliseconds = 0.0;  // of processor time
    std::string errors;              // logged, a line each
};

// Starts a game of its own, plays, and ends it.
MatchResult play(const MatchOrder& order);
