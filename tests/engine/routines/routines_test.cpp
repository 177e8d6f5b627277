#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/routines/Later.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/tweens/Tween.h"

namespace {

struct Owner : Component {};

struct RoutineTest : testing::Test {
    RoutineTest() : owner(SceneObject::create("owner").add<Owner>()) { Time::reset(); }
    ~RoutineTest() override {
        forgetRoutines();
        forgetTweens();
        Scene::reset();
    }

    static void frames(int count, double seconds = 0.25) {
        for (int frame = 0; frame < count; ++frame) {
            Time::advance(seconds);
            runMainThreadCalls();
            Scene::step();
            stepRoutines();
            runLateCalls();
            stepTweens();
            Scene::removeDead();
        }
    }

    Owner& owner;
};

Routine load(int& steps) {
    for (int progress : {10, 50, 100}) {
        ++steps;
        co_yield progress;
    }
}

Routine countdown(int& steps) {
    co_await realSeconds(1.0f);
    ++steps;
    co_await load(steps);
    ++steps;
}

Routine failing() {
    co_await nextFrame();
    throw std::runtime_error("no tower table");
}

Routine selfDestructive(Owner& owner, int& steps) {
    owner.object().destroy();
    ++steps;
    co_await nextFrame();
    ++steps;
}

}  // namespace

TEST_F(RoutineTest, TakesItsFirstStepAtOnceThenOneAFrame) {
    int steps = 0;
    const RoutineRef loading = startRoutine(owner, load(steps));
    EXPECT_EQ(steps, 1);
    EXPECT_EQ(loading.progress(), 10);
    frames(1);
    EXPECT_EQ(loading.progress(), 50);
    frames(2);
    EXPECT_FALSE(loading.isRunning());
    EXPECT_EQ(loading.progress(), 100);
}

TEST_F(RoutineTest, WaitsInRealTimeAndRunsInnerRoutinesAsItsOwn) {
    TimeScaleFactor pause("pause");
    pause.set(0.0f);
    int steps = 0;
    const RoutineRef running = startRoutine(owner, countdown(steps));
    frames(3);
    EXPECT_EQ(steps, 0);
    frames(1);
    EXPECT_EQ(steps, 2);  // the inner routine begins in the same frame
    frames(3);
    EXPECT_EQ(steps, 5);
    EXPECT_FALSE(running.isRunning());
}

TEST_F(RoutineTest, StopsWhenItsOwnerSleepsEvenIfOnlyBetweenTwoFrames) {
    int steps = 0, hiddenSteps = 0;
    startRoutine(owner, load(steps));
    startRoutine(owner, load(hiddenSteps), WhileHidden::GoOn);
    owner.object().setActive(false);
    owner.object().setActive(true);
    frames(5);
    EXPECT_EQ(steps, 1);
    EXPECT_EQ(hiddenSteps, 3);
}

TEST_F(RoutineTest, MayDestroyItsOwner) {
    int steps = 0;
    startRoutine(owner, selfDestructive(owner, steps));
    frames(3);
    EXPECT_EQ(steps, 1);
}

TEST_F(RoutineTest, TellsWhyItFailed) {
    LogCapture log;
    const RoutineRef running = startRoutine(owner, failing());
    frames(1);
    EXPECT_FALSE(running.isRunning());
    EXPECT_EQ(running.failure(), "no tower table");
    EXPECT_TRUE(log.has("no tower table"));
}

TEST_F(RoutineTest, BackgroundWorkEndsOnTheMainThread) {
    const auto compute = [](int& result) -> Routine {
        int value = 0;
        co_await inBackground([&value] { value = 42; });
        result = value;
    };
    int result = 0;
    const RoutineRef running = startRoutine(owner, compute(result));
    for (int frame = 0; running.isRunning() && frame < 1000000; ++frame) frames(1);
    EXPECT_EQ(result, 42);
}

TEST_F(RoutineTest, TweensMoveOnRealTimeAndTheNewestWins) {
    TimeScaleFactor pause("pause");
    pause.set(0.0f);
    int endings = 0;
    SceneObject& object = owner.object();
    tweenPosition(object, {100, 0, 0}, {.duration = 1.0f, .whenDone = [&] { ++endings; }});
    tweenPosition(object, {10, 0, 0}, {.duration = 1.0f, .delay = 0.5f, .easing = Easing::Linear, .whenDone = [&] { ++endings; }});
    frames(4);
    EXPECT_FLOAT_EQ(object.localPosition().x, 5.0f);
    frames(4);
    EXPECT_FLOAT_EQ(object.localPosition().x, 10.0f);
    EXPECT_EQ(endings, 1);

    tweenScale(object, Vec3(2.0f), {.whenDone = [&] { ++endings; }});
    object.destroy();
    frames(4);
    EXPECT_EQ(endings, 1);
}
