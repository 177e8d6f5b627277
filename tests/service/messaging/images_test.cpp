/*
 * Downloads pictures from a local server and checks who is told what, and how many requests that
 * takes. ask registers a callback that collects files in a shared list, and wait runs frames of
 * the engine until the list is long enough. Nothing arrives unless frames run, so a test has to
 * wait before it looks at a list.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "service/StandIn.h"
#include "service/messaging/ImageDownloader.h"

namespace {

struct Viewer : Component {};

struct ImagesTest : testing::Test {
    using Files = std::vector<ImageDownloader::File>;

    // Makes a new viewer for the request, so two calls are two different askers.
    std::shared_ptr<Files> ask(const std::string& path) {
        return ask(path, SceneObject::create("viewer").add<Viewer>());
    }
    std::shared_ptr<Files> ask(const std::string& path, Viewer& viewer) {
        // Shared with the callback, which may still be called after the test has dropped its own
        // pointer.
        const auto came = std::make_shared<Files>();
        ImageDownloader::Instance().Download(server.address() + path, viewer,
                                             [came](const auto& file) { came->push_back(file); });
        return came;
    }
    void wait(const Files& came, size_t count = 1) {
        // Gives up after 5000 frames of at least a millisecond. The assertion below leaves only
        // this function, not the test that called it.
        for (int frame = 0; frame < 5000 && came.size() < count; ++frame) {
            engine.runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_EQ(came.size(), count);
    }

    StandIn server{SOURCE_DIR "/tools/service/sample"};
    Engine engine{{}};
    LogCapture log;
};

TEST_F(ImagesTest, WhoeverWantsTheSameOneSharesIt) {
    const auto first = ask("/pictures/crab.jpg"), second = ask("/pictures/crab.jpg");
    wait(*first);
    wait(*second);
    EXPECT_TRUE(first->front());
    // The very same picture, not an equal copy, and a single request for both.
    EXPECT_EQ(first->front(), second->front());
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(ImagesTest, WhatFailsIsToldAndMayComeLater) {
    server.setManners({.fails = true});
    const auto first = ask("/pictures/crab.jpg");
    wait(*first);
    // A failure is told as an empty file, so the asker isn't left waiting.
    EXPECT_FALSE(first->front());
    server.setManners({});
    const auto second = ask("/pictures/crab.jpg");
    wait(*second);
    EXPECT_TRUE(second->front());
    // The second request succeeds, so the failure wasn't kept. The first asker, told of the
    // failure before, now gets the picture as well, as a further call of its callback.
    EXPECT_EQ(first->back(), second->front());

    // One is there but isn't a picture, the other isn't there at all; both end as an empty file.
    for (const char* path : {"/posts/welcome.json", "/missing.png"}) {
        const auto nothing = ask(path);
        wait(*nothing);
        EXPECT_FALSE(nothing->front()) << path;
    }
}

// A list that is flung passes many letters, and each of its cards wants the picture of the last one.
TEST_F(ImagesTest, WhatNobodyWaitsForAnyMoreKeepsNobodyWaiting) {
    Viewer& card = SceneObject::create("card").add<Viewer>();
    // The same card asks each time, so a later wish replaces the earlier ones. Of 51 wishes the
    // server sees fewer than 10.
    for (int number = 0; number < 50; ++number) ask(fmt::format("/passed{}.png", number), card);
    const auto wanted = ask("/pictures/crab.jpg", card);
    wait(*wanted);
    EXPECT_TRUE(wanted->front());
    EXPECT_LT(server.requests().size(), 10u);
}

}  // namespace
