// Requests to the web, all on one thread of their own.
//
//     const Task<HttpReply> news = askWeb({.address = address, .timeoutSeconds = 3.0f});
//     co_await news;
//     if (problemOf(news).empty()) show(news.value().body);
//
// The task succeeds when the server answers, whatever its status. It fails when nobody answers in time, the answer is
// too long, or the address is not safe (WebAddress.h); the failure's message names no address, so it may be logged.
// Cancelling the task ends the transfer.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/routines/Task.h"

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string address;  // where it has moved to is followed, unless the request carries something: it may be secret
    std::string method = "GET";
    HttpHeaders headers = {};
    std::string body = {};
    float timeoutSeconds = 30.0f;     // in all
    int silentSeconds = 0;            // without a single byte; 0: as long as it may take in all
    size_t longestAnswer = 1U << 20;  // bytes
};

struct HttpReply {
    int status = 0;
    HttpHeaders headers = {};
    std::string body = {};

    bool isGood() const { return status >= 200 && status < 300; }
    std::string_view header(std::string_view name) const;  // whatever its letters' case; empty when there is none
};

Task<HttpReply> askWeb(HttpRequest request);
std::string problemOf(const Task<HttpReply>& ended);  // for a log; empty when the server has answered well

// Until all requests have ended, or so much time has passed. In fixed steps a game would else run a thousand frames
// before a server can say a word.
void waitForWeb(double seconds);

// Ends all requests at once: they fail. The next one starts anew.
void stopWeb();
