// A web server on this machine, for trials and tests.
//
//     WebServer server;
//     server.prepare({{.body = "news"}, {.status = 404}});
//     askWeb({.address = server.address("/news")});
#pragma once

#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "engine/net/WebAddress.h"

class WebServer {
public:
    struct Request {
        std::string method, path, body;
        WebQuery query;
        std::string head;  // all of it, as it came

        std::string header(std::string_view name) const;  // whatever its letters' case; empty when there is none
    };

    struct Answer {
        int status = 200;
        std::vector<std::pair<std::string, std::string>> headers = {};
        std::string body = {};
    };

    // How it treats its guests, whatever they ask.
    struct Manners {
        float secondsLate = 0.0f;  // or until it has other manners
        bool keepsSilent = false;  // takes every question and answers none
        bool hangsUp = false;      // as soon as somebody has asked
        bool fails = false;        // answers 503
        int goodAnswers = 0;       // before it starts with any of these
        std::string toWhom = {};   // only to requests with this in their path; empty: to all
    };

    // Called for each request on a thread of its own; without an answer, the server keeps silent.
    using Handler = std::function<std::optional<Answer>(const Request&)>;

    explicit WebServer(Handler handler = {}, int port = 0);  // 0: any that is free; throws if it cannot have it
    ~WebServer();
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    std::string address(std::string_view path = "") const;  // "http://127.0.0.1:4711/news"
    void prepare(std::vector<Answer> answers);              // without a handler: one a request, and then silence
    void setManners(Manners manners);
    std::vector<Request> requests() const;  // so far

private:
    struct Guest {
        int line;
        bool hasLeft = false;
        std::thread host = {};
    };

    void openDoor();
    void welcomeGuests();
    void serve(Guest& guest);
    std::optional<std::string> reply(const Request& request);
    static void seeOff(Guest& guest);

    Handler handler;
    int door = -1, port = 0;
    std::thread doorman;

    mutable std::mutex guard;          // of all that follows
    std::condition_variable changing;  // closing, or getting other manners
    bool isClosing = false;
    std::vector<Answer> prepared;  // the next one last
    Manners manners;
    int lessonsInManners = 0;
    std::vector<Request> heard;
    std::list<Guest> guests;
};
