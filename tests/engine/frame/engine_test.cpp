/*
 * Runs whole frames of an Engine and checks what holds across its parts: the order inside a frame,
 * a fresh start for each engine, and preferences that survive its end. Scene, Input, Preferences,
 * Time and Device are reached through static functions, so the tests build an Engine first and let
 * its scope end before they look at what is left. The witnesses and callbacks write into one
 * shared list, whose order is the order of the calls.
 */
#include "engine/frame/Engine.h"

#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/platform/Device.h"
#include "engine/resources/Resources.h"
#include "engine/routines/Later.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "engine/tweens/Tween.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

std::vector<std::string> events;

struct Witness : Component {
    std::string name = "other";

    void onStep() override { events.push_back(name); }
    void onDestroy() override { events.push_back("removed"); }
};

struct Driver : Witness {
    // The driver is created last and still steps before "other", so the order comes from this
    // number and not from the order of creation.
    static constexpr int stepOrder = -1;
    Driver() { name = "driver"; }
};

// The event is written only after the wait, so it marks the point in the frame where waiting
// routines go on, not the call of startRoutine.
Routine speaking() {
    co_await nextFrame();
    events.push_back("routine");
}

TEST(Engine, AFrameHasAFixedOrder) {
    Engine engine({.fixedStep = true});
    Witness& other = SceneObject::create("other").add<Witness>();
    Witness& dying = SceneObject::create("dying").add<Witness>();
    // Both witnesses carry the name "other"; with this one silent, that name appears once a frame.
    dying.setStepping(false);
    SceneObject::create("driver").add<Driver>();
    // One frame passes before the list is cleared, so that the comparison below covers exactly one
    // frame.
    engine.runFrame();

    events.clear();
    tweenNumber(other, 0, 1, [](float) { events.push_back("tween"); }, {.duration = 0.0f});
    callLater(other, 0.0f, [&] {
        events.push_back("late call");
        // Destroying only marks the object: "removed" comes after "tween", though the tween is
        // called later than this.
        dying.object().destroy();
    });
    callOnMainThread([] { events.push_back("call from a thread"); });
    startRoutine(other, speaking());
    engine.runFrame();
    EXPECT_THAT(events,
                ElementsAre("call from a thread", "driver", "other", "routine", "late call", "tween", "removed"));
}

TEST(Engine, EachStartsFromNothing) {
    std::vector<float> numbers;
    // The second round would find the object, the coins, the held key or the advanced random
    // numbers of the first if an engine left them behind.
    for (int round = 0; round < 2; ++round) {
        Engine engine({.seed = 7, .fixedStep = true});
        EXPECT_EQ(Time::real(), 0.0);
        EXPECT_EQ(SceneObject::create("left behind").parent(), nullptr);
        EXPECT_THAT(Scene::root().children(), SizeIs(1));
        EXPECT_FALSE(Preferences::has("coins"));
        EXPECT_FALSE(Input::isHeld(Key::Space));
        Preferences::setInt("coins", 3);
        Input::reportKey(Key::Space, true);
        // No focus changes in this test, so a listener that outlived its engine would be caught by
        // a later test in the same process that takes the focus away.
        Device::onFocusChanged([](bool) { FAIL() << "a listener from another engine"; });
        engine.runFrame();
        EXPECT_FLOAT_EQ(Time::delta(), 1.0f / 60.0f);
        numbers.push_back(Random::uniform());
    }
    EXPECT_EQ(numbers[0], numbers[1]);
}

TEST(Engine, EndsInTheMiddleOfALevelWithoutWhatWasKeptForIt) {
    const auto crab = std::make_shared<int>();
    {
        const Engine engine({});
        Resources::keepAll(true);
        Resources::keep(crab);
    }
    // Only the test's own pointer remains, though keepAll was never switched off: the end of the
    // engine has to drop what was kept.
    EXPECT_EQ(crab.use_count(), 1);
}

TEST(Engine, KeepsPreferencesWhenTheFocusGoesAndWhenItEnds) {
    // mkdtemp writes the chosen letters over the six X, so it needs a string it may change.
    std::string name = testing::TempDir() + "engineXXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    {
        Engine engine({.dataFolder = folder, .fixedStep = true});
        Device::onFocusChanged([](bool hasFocus) { Preferences::setInt(hasFocus ? "gained" : "lost", 1); });
        Device::onQuit([] { Preferences::setInt("quit", 1); });
        Input::reportTouch(0, {1, 1}, TouchPhase::Began);
        engine.runFrame();
        Window::changeFocus(true);  // without a loss: nothing has changed
        EXPECT_FALSE(Preferences::has("gained"));

        TouchList("2 focus lost", "").play(2);
        engine.runFrame();
        // The finger was never lifted; the loss of focus ends its touch as cancelled.
        EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Cancelled);
    }
    // The engine is gone by now, so the values can only come from the folder.
    Preferences::open(folder);
    EXPECT_TRUE(Preferences::has("lost"));
    EXPECT_TRUE(Preferences::has("quit"));
    // Leaves the folder before it is deleted, so that later tests don't use preferences tied to
    // it.
    Preferences::openInMemory();
    std::filesystem::remove_all(folder);
}

// As when the display goes away: whoever notices ends the process at once.
TEST(EngineDeathTest, KeepsPreferencesWhenTheProcessEndsInTheMiddleOfAFrame) {
    struct Saboteur : Witness {
        TimeScaleFactor pause{"pause"};
        // std::exit doesn't unwind the stack: the engine in play() and this component with its
        // pause are still there while the process ends.
        void onStep() override { std::exit(0); }
    };
    std::string name = testing::TempDir() + "engineXXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    const auto play = [&] {
        Engine engine({.dataFolder = folder, .fixedStep = true});
        Preferences::setInt("coins", 3);
        SceneObject::create("saboteur").add<Saboteur>();
        for (;;) engine.runFrame();
    };
    // The saboteur asks for status 0, but an end in the middle of a frame has to be reported as a
    // failure. play() runs in a child process, so the coins can reach this one only through the
    // folder.
    EXPECT_EXIT(play(), testing::ExitedWithCode(EXIT_FAILURE), "");
    Preferences::open(folder);
    EXPECT_TRUE(Preferences::has("coins"));
    Preferences::openInMemory();
    std::filesystem::remove_all(folder);
}

TEST(Device, OpensNothingButWebAddresses) {
    Engine engine({});
    const LogCapture log;
    for (const char* address : {"file:///etc/passwd", "https://a b", "-version", "", "javascript:alert(1)"})
        Device::openLink(address);
    // One warning for each refused address: two other schemes, one with a space, one that looks
    // like an option and an empty one.
    EXPECT_THAT(log.texts(LogLevel::Warning), SizeIs(5));
    Device::openLink("https://example.com/?a=1&b=2");
    EXPECT_TRUE(log.has("link: https://example.com/?a=1&b=2"));
}

}  // namespace
