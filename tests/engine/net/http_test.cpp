#include "engine/net/Http.h"

#include <chrono>
#include <gmock/gmock.h>
#include <thread>

#include "engine/net/WebServer.h"

namespace {

using namespace std::chrono_literals;
using std::chrono::steady_clock;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct HttpTest : testing::Test {
    ~HttpTest() override {
        stopWeb();
        forgetLateCalls();
    }

    static Task<HttpReply> ask(HttpRequest request) {
        const Task<HttpReply> reply = askWeb(std::move(request));
        waitFor(reply);
        return reply;
    }
    static void waitFor(const Task<HttpReply>& reply) {
        const auto end = steady_clock::now() + 20s;
        for (; reply.isRunning() && steady_clock::now() < end; std::this_thread::sleep_for(1ms)) runMainThreadCalls();
        EXPECT_FALSE(reply.isRunning());
    }

    WebServer server;
};

TEST_F(HttpTest, ReadsAPageAlsoWhereItHasMovedTo) {
    server.answers = {"HTTP/1.1 302 Found\r\nLocation: /new\r\nETag: old\r\nContent-Length: 0\r\n\r\n",
                      "HTTP/1.1 200 OK\r\nETag:  \"7\" \r\nContent-Length: 4\r\n\r\nnews"};
    const Task<HttpReply> reply = ask({.address = server.address("/old")});
    EXPECT_EQ(problemOf(reply), "");
    EXPECT_EQ(reply.value().body, "news");
    EXPECT_EQ(reply.value().header("etag"), "\"7\"");
    EXPECT_EQ(reply.value().header("Date"), "");
    EXPECT_THAT(server.requests().at(0), HasSubstr("GET /old HTTP"));
    EXPECT_THAT(server.requests().at(1), HasSubstr("GET /new HTTP"));
}

TEST_F(HttpTest, SendsMethodHeadersAndBody) {
    server.answers = {WebServer::page("1"), WebServer::page("2"), WebServer::page("3")};
    ask({.address = server.address("/"), .method = "POST", .headers = {{"X-Key", "7"}}, .body = "{}"});
    ask({.address = server.address("/"), .method = "POST"});
    ask({.address = server.address("/"), .method = "PUT", .body = "whole"});
    EXPECT_THAT(server.requests().at(0),
                AllOf(HasSubstr("POST / HTTP"), HasSubstr("X-Key: 7\r\n"), HasSubstr("\r\n\r\n{}")));
    EXPECT_THAT(server.requests().at(1), AllOf(HasSubstr("POST / HTTP"), HasSubstr("Content-Length: 0\r\n")));
    EXPECT_THAT(server.requests().at(2), AllOf(HasSubstr("PUT / HTTP"), HasSubstr("\r\n\r\nwhole")));

    const Task<HttpReply> forged = ask({.address = server.address("/"), .headers = {{"X-Key", "7\r\nX-Admin: 1"}}});
    EXPECT_FALSE(forged.hasSucceeded());
    EXPECT_EQ(server.requests().size(), 3U);
}

TEST_F(HttpTest, SaysWhatWentWrongButNotWhere) {
    server.answers = {"HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone",
                      "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n",
                      WebServer::page("far too long")};
    const Task<HttpReply> missing = ask({.address = server.address("/missing")});
    EXPECT_EQ(missing.value().body, "gone");
    EXPECT_THAT(problemOf(missing), HasSubstr("404"));

    EXPECT_FALSE(ask({.address = server.address("/lure")}).hasSucceeded());
    EXPECT_THAT(problemOf(ask({.address = server.address("/long"), .longestAnswer = 5})), HasSubstr("too long"));

    for (const char* address : {"file:///etc/hostname?secret=1", "ftp://localhost/?secret=1",
                                "http://127.0.0.1:1/?secret=1", "non sense?secret=1", "http://[?secret=1", ""})
        EXPECT_THAT(problemOf(ask({.address = address})), AllOf(Not(IsEmpty()), Not(HasSubstr("secret")))) << address;
}

// A server that keeps silent must keep nobody waiting: not the game, nor the player who closes it.
TEST_F(HttpTest, GivesUpOnASilentServer) {
    const auto start = steady_clock::now();
    const Task<HttpReply> late = ask({.address = server.address("/"), .timeoutSeconds = 0.1f});
    EXPECT_FALSE(late.hasSucceeded());

    const Task<HttpReply> unwanted = askWeb({.address = server.address("/")});
    runMainThreadCalls();
    unwanted.cancel();
    waitFor(unwanted);
    EXPECT_TRUE(unwanted.wasCancelled());

    const Task<HttpReply> last = askWeb({.address = server.address("/last")});
    while (!server.requests().back().starts_with("GET /last")) std::this_thread::sleep_for(1ms);
    stopWeb();
    waitFor(last);
    EXPECT_FALSE(last.hasSucceeded());
    EXPECT_LT(steady_clock::now() - start, 5s);
}

}  // namespace
