#include "engine/net/Http.h"

#include <chrono>
#include <gmock/gmock.h>
#include <thread>

#include "engine/net/WebServer.h"

namespace {

using testing::HasSubstr;
using testing::Not;

TEST(Http, ReadsAPageAlsoWhereItHasMovedTo) {
    WebServer server;
    server.answers = {"HTTP/1.1 302 Found\r\nLocation: /new\r\nContent-Length: 0\r\n\r\n", WebServer::page("news")};
    const HttpReply reply = httpGet(server.address("/old"));
    EXPECT_EQ(reply.error, "");
    EXPECT_EQ(reply.status, 200);
    EXPECT_EQ(reply.body, "news");
    EXPECT_THAT(server.requests().at(0), HasSubstr("GET /old HTTP"));
    EXPECT_THAT(server.requests().at(1), HasSubstr("GET /new HTTP"));
}

TEST(Http, SaysWhatWentWrong) {
    WebServer server;
    server.answers = {"HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone",
                      "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n"};
    const HttpReply missing = httpGet(server.address("/missing"));
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.body, "gone");
    EXPECT_THAT(missing.error, HasSubstr("404"));

    const HttpReply lured = httpGet(server.address("/lure"));
    EXPECT_THAT(lured.error, Not(""));
    EXPECT_EQ(lured.body, "");

    for (const char* address : {"file:///etc/hostname", "ftp://localhost/", "http://127.0.0.1:1/", "nonsense", ""})
        EXPECT_THAT(httpGet(address).error, Not("")) << address;
}

// A server that keeps silent must not keep the player's device from closing the game.
TEST(Http, StopsWhenTheGameEnds) {
    using namespace std::chrono;
    WebServer server;  // which has no answer
    const auto start = steady_clock::now();
    std::thread closing([] {
        std::this_thread::sleep_for(milliseconds(100));
        setHttpStopped(true);
    });
    EXPECT_THAT(httpGet(server.address("/")).error, Not(""));
    EXPECT_LT(steady_clock::now() - start, seconds(5));
    closing.join();
    setHttpStopped(false);
}

}  // namespace
