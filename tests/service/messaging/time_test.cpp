/*
 * Checks a clock that goes by the device's time until a server has told it the right one. The
 * fixture runs a small web server with prepared answers, writes a settings file that points to it,
 * and then runs frames until the clock calls itself reliable. The settings are shared by the whole
 * process, so the fixture takes them back at its end.
 */
#include "engine/time/Time.h"

#include <gmock/gmock.h>
#include <thread>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/storage/Files.h"
#include "service/WebServer.h"
#include "service/backend/ServiceSettings.h"
#include "service/messaging/ReliableTimeManager.h"

namespace {

// Counts from the Unix epoch. The prepared answer of the server is written in this unit, while
// GetTimestamp is compared in seconds.
int64_t deviceMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

class ReliableTimeTest : public testing::Test {
protected:
    // The settings are let go before their file is removed. Members still live while this body
    // runs, so the path can be used here.
    ~ReliableTimeTest() override {
        ServiceSettings::useFile({});
        std::filesystem::remove(settings);
    }

    // The answers and the settings must be in place before the clock is added, as it looks for its
    // server from then on.
    ReliableTimeManager& start(std::vector<std::string> all) {
        answers = std::move(all);
        writeFile(settings, "<services><addresses time=\"" + server.address("/time") + "\"/></services>");
        ServiceSettings::useFile(settings);
        return SceneObject::create("clock").add<ReliableTimeManager>();
    }
    template <class Condition>
    bool waitFor(const Condition& condition) {
        // The engine steps by a fixed time, but the request needs real time. Sleeping 2 ms in up
        // to 5000 frames leaves the server ten seconds or more before the wait gives up.
        for (int frame = 0; frame < 5000 && !condition(); ++frame) {
            engine.runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return condition();
    }

    const std::filesystem::path settings = testing::TempDir() + "time_test_services.xml";
    LogCapture log;                    // tells what the settings leave out
    // Declared before the server, whose handler reads it, so it outlives the server when the
    // members are destroyed in reverse order.
    std::vector<std::string> answers;  // one after the other
    // The handler counts in its own copy of "given" how many answers are out. After the last one
    // it returns nothing instead of starting over.
    WebServer server{[this, given = size_t(0)](const WebServer::Request&) mutable {
        return given < answers.size() ? std::optional(WebServer::Answer{.body = answers[given++]}) : std::nullopt;
    }};
    Engine engine{{.fixedStep = true}};
};

TEST_F(ReliableTimeTest, FollowsTheServerOnceItHasAnswered) {
    const int64_t ahead = 3600 * 1000;
    // The first answer is no number, which forces a second try. The second is an hour ahead of the
    // device and wrapped in white space that the clock has to put up with.
    ReliableTimeManager& clock = start({"no time at all", " " + std::to_string(deviceMilliseconds() + ahead) + "\n"});
    EXPECT_NEAR(clock.GetTimestamp(), Time::now(), 1);
    std::vector<bool> changes;
    // Two listeners subscribe, so the two entries expected below mean that each heard of one
    // change.
    for (int listener = 0; listener < 2; ++listener)
        ReliableTimeManager::OnReliabilityChanged.subscribe(clock,
                                                            [&](bool isReliable) { changes.push_back(isReliable); });
    std::chrono::system_clock::time_point time;
    EXPECT_FALSE(clock.GetTime(time));

    ASSERT_TRUE(waitFor([&] { return clock.IsReliable(); }));   // some seconds of the game's time after the first try
    EXPECT_NEAR(clock.GetTimestamp(), Time::now() + 3600, 60);  // the answer was written when the test began
    EXPECT_THAT(changes, testing::ElementsAre(true, true));
    EXPECT_TRUE(clock.GetTime(time));
    // The timestamp leaves out two fractions: of the device's time, and of how much it is off.
    EXPECT_NEAR(std::chrono::duration<double>(time.time_since_epoch()).count(), clock.GetTimestamp(), 2.0);
}

TEST_F(ReliableTimeTest, ThereIsOneClock) {
    const Ref<ReliableTimeManager> first = start({});
    // The second clock gives way to the first: its Ref turns out empty, and Instance() still names
    // the one made before.
    const Ref<ReliableTimeManager> second = SceneObject::create("other").add<ReliableTimeManager>();
    EXPECT_TRUE(first);
    EXPECT_FALSE(second);
    EXPECT_TRUE(ReliableTimeManager::Instance() == first.get());
}

}  // namespace
