// Requests to the web. They take as long as the net does, so they belong in the background:
//
//     const auto reply = std::make_shared<HttpReply>();  // outlives whoever asks
//     const auto ask = [=] { *reply = httpGet(address); };
//     co_await inBackground(ask);
#pragma once

#include <string>

struct HttpReply {
    int status = 0;     // 200 when all is well; 0 when nobody answered
    std::string body;   // whatever the status
    std::string error;  // what went wrong, for a log; empty when all is well
};

// Reads a http or https address, also where it has moved to, and gives up after some seconds.
HttpReply httpGet(const std::string& address);

// From now on every request fails at once, also those that are under way: the game ends. Or it may begin again.
void setHttpStopped(bool isStopped);
