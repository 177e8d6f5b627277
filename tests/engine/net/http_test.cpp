#include "engine/net/Http.h"

#include <algorithm>
#include <chrono>
#include <gmock/gmock.h>
#include <thread>

#include "service/WebServer.h"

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
    server.prepare({{.status = 302, .headers = {{"Location", "/new"}, {"ETag", "old"}}},
                    {.headers = {{"ETag", " \"7\" "}}, .body = "news"}});
    const Task<HttpReply> reply = ask({.address = server.address("/old")});
    EXPECT_EQ(problemOf(reply), "");
    EXPECT_EQ(reply.value().body, "news");
    EXPECT_EQ(reply.value().header("etag"), "\"7\"");
    EXPECT_EQ(reply.value().header("Date"), "");
    EXPECT_EQ(server.requests().at(0).path, "/old");
    EXPECT_EQ(server.requests().at(1).path, "/new");
}

TEST_F(HttpTest, SendsMethodHeadersAndBody) {
    server.prepare({{}, {}, {}});
    ask({.address = server.address("/"), .method = "POST", .headers = {{"X-Key", "7"}}, .body = "{}"});
    ask({.address = server.address("/"), .method = "POST"});
    ask({.address = server.address("/"), .method = "PUT", .body = "whole"});
    const std::vector<WebServer::Request> heard = server.requests();
    EXPECT_EQ(heard.at(0).method + heard.at(0).body + heard.at(0).header("x-key"), "POST{}7");
    EXPECT_EQ(heard.at(1).method + heard.at(1).body, "POST");
    EXPECT_EQ(heard.at(2).method + heard.at(2).body, "PUTwhole");

    const Task<HttpReply> forged = ask({.address = server.address("/"), .headers = {{"X-Key", "7\r\nX-Admin: 1"}}});
    EXPECT_FALSE(forged.hasSucceeded());
    EXPECT_EQ(server.requests().size(), 3U);
}

TEST_F(HttpTest, GoesNowhereElseWithSecretsAndNeverToUnsafePlaces) {
    WebServer other;
    const auto lead = [&](const std::string& address, HttpRequest request) {
        server.prepare({{.status = 307, .headers = {{"Location", address}}}});
        other.prepare({{}});
        request.address = server.address("/");
        return ask(std::move(request)).hasSucceeded();
    };
    EXPECT_TRUE(lead(other.address("/"), {}));
    EXPECT_FALSE(lead(other.address("/"), {.headers = {{"x-goog-api-key", "secret"}}}));
    EXPECT_FALSE(lead(other.address("/"), {.method = "POST", .body = "secret"}));
    std::string samePlace = other.address("/");
    samePlace.replace(samePlace.find("127.0.0.1"), 9, "127.0.0.2");  // which is no longer known to be this device
    EXPECT_FALSE(lead(samePlace, {}));
    EXPECT_EQ(other.requests().size(), 1u);
    EXPECT_FALSE(ask({.address = samePlace}).hasSucceeded());

    server.prepare(std::vector<WebServer::Answer>(50, {.status = 302, .headers = {{"Location", "/again"}}}));
    EXPECT_FALSE(ask({.address = server.address("/")}).hasSucceeded());
}

TEST_F(HttpTest, SaysWhatWentWrongButNotWhere) {
    server.prepare({{.status = 404, .body = "gone"},
                    {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}},
                    {.body = "far too long"}});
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
    EXPECT_FALSE(ask({.address = server.address("/"), .silentSeconds = 1}).hasSucceeded());

    const Task<HttpReply> unwanted = askWeb({.address = server.address("/")});
    runMainThreadCalls();
    unwanted.cancel();
    waitFor(unwanted);
    EXPECT_TRUE(unwanted.wasCancelled());

    const Task<HttpReply> last = askWeb({.address = server.address("/last")});
    const auto isLast = [](const WebServer::Request& request) { return request.path == "/last"; };
    while (std::ranges::none_of(server.requests(), isLast)) std::this_thread::sleep_for(1ms);
    stopWeb();
    waitFor(last);
    EXPECT_FALSE(last.hasSucceeded());
    EXPECT_LT(steady_clock::now() - start, 5s);
}

}  // namespace
