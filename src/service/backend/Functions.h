// The back end's functions: a name, a map of values there, and a map of values back.
//
//     const Task<Json> answer = functions.call("getLinkCode", {{"email", email}, {"code", code}});
//     co_await answer;
//     if (answer.hasSucceeded()) follow(answer.value()["response"].text());
#pragma once

#include <string>
#include <string_view>

#include "engine/resources/Json.h"
#include "engine/routines/Task.h"

class Functions {
public:
    virtual ~Functions() = default;

    // The value is a map: any other answer is a failure, and every failure has the same code. The function knows who is
    // signed in.
    virtual Task<Json> call(std::string_view name, Json::Map request) = 0;

    virtual std::string address(std::string_view name) const = 0;  // for plain requests; empty without a back end
};
