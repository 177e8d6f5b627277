/*
 * Drives routines, late calls and tweens by hand, one simulated frame at a time, and counts what
 * has run after each. All of them belong to an owner component, and many tests are about what
 * happens when that owner sleeps or dies. Time moves only through frames(), so results are exact;
 * the background test alone depends on a real thread.
 */
#include <gtest/gtest.h>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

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
        // Routines and tweens go first, while the objects they refer to still exist.
        forgetRoutines();
        forgetTweens();
        Scene::reset();
    }

    // A step of 0.25 is exact in binary, so four frames make precisely one second. Dead objects
    // are removed last, so what is destroyed during a frame stays in memory until the other steps
    // are through.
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
        // Counted before the yield: three steps in all, and a fourth resumption that merely ends
        // the routine.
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
    // The first of these frames yields 100, the second lets the routine run off its end. The
    // progress stays readable afterwards.
    frames(2);
    EXPECT_FALSE(loading.isRunning());
    EXPECT_EQ(loading.progress(), 100);
}

TEST_F(RoutineTest, WaitsInRealTimeAndRunsInnerRoutinesAsItsOwn) {
    TimeScaleFactor pause("pause");
    // Game time stands still, so only a wait in real time can end.
    pause.set(0.0f);
    int steps = 0;
    const RoutineRef running = startRoutine(owner, countdown(steps));
    frames(3);
    EXPECT_EQ(steps, 0);
    frames(1);
    EXPECT_EQ(steps, 2);  // the inner routine begins in the same frame
    // Two frames bring the second and third step of load. In the third frame load ends and
    // countdown goes on at once, which makes 2 + 2 + 1 = 5.
    frames(3);
    EXPECT_EQ(steps, 5);
    EXPECT_FALSE(running.isRunning());
}

TEST_F(RoutineTest, StopsWhenItsOwnerSleepsEvenIfOnlyBetweenTwoFrames) {
    int steps = 0, hiddenSteps = 0;
    startRoutine(owner, load(steps));
    startRoutine(owner, load(hiddenSteps), WhileHidden::GoOn);
    // No frame runs between the two calls, so the stop has to happen in setActive itself or be
    // remembered; a look at the state in the next frame would find the owner awake.
    owner.object().setActive(false);
    owner.object().setActive(true);
    frames(5);
    EXPECT_EQ(steps, 1);
    EXPECT_EQ(hiddenSteps, 3);
}

TEST_F(RoutineTest, MayDestroyItsOwner) {
    int steps = 0;
    // The owner is destroyed inside startRoutine, during the first step. That step still runs on
    // to its co_await, but the routine is never resumed.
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
        // The reference to value stays good on the other thread because locals of a suspended
        // routine live in its frame. The result is written after the co_await, back in the
        // routine.
        co_await inBackground([&value] { value = 42; });
        result = value;
    };
    int result = 0;
    const RoutineRef running = startRoutine(owner, compute(result));
    // The limit keeps a lost answer from hanging the test.
    for (int frame = 0; running.isRunning() && frame < 1000000; ++frame) frames(1);
    EXPECT_EQ(result, 42);
}

TEST_F(RoutineTest, WaitsWithWhatItsConditionHolds) {
    const auto wait = [](std::shared_ptr<bool> isReady) -> Routine {
        const auto isOver = [isReady] { return *isReady; };
        co_await until(isOver);
    };
    const auto isReady = std::make_shared<bool>(false);
    const RoutineRef waiting = startRoutine(owner, wait(isReady));
    frames(2);
    EXPECT_TRUE(waiting.isRunning());
    *isReady = true;
    frames(1);
    EXPECT_FALSE(waiting.isRunning());
    // The ended routine must have released its parameter, the lambda and the copy in the
    // condition, even though a RoutineRef to it is still around.
    EXPECT_EQ(isReady.use_count(), 1);
}

TEST_F(RoutineTest, MayStartAnotherOnItsWayOut) {
    struct Farewell {
        Owner& owner;
        int& steps;
        ~Farewell() { startRoutine(owner, load(steps)); }
    };
    const auto part = [](Owner& owner, int& steps) -> Routine {
        const Farewell farewell{owner, steps};
        for (;;) co_await nextFrame();
    };
    int steps = 0;
    std::vector<RoutineRef> parting;
    for (int count = 0; count < 5; ++count) parting.push_back(startRoutine(owner, part(owner, steps)));
    // Stopping destroys the routine's locals, so each Farewell starts a load while stop() is still
    // at work. Five loads of three steps give 15.
    for (RoutineRef& routine : parting) routine.stop();
    frames(4);
    EXPECT_EQ(steps, 15);
}

TEST_F(RoutineTest, LateCallsComeInTheOrderOfTheirTimes) {
    std::string order;
    callLater(owner, 0.2f, [&] { order += 'b'; });
    callLater(owner, 0.1f, [&] { order += 'a'; });
    callLater(owner, 0.3f, [&] { order += 'c'; });
    // Both 0.1 and 0.2 are due within this frame of 0.25, and they run by time, not in the order
    // of asking.
    frames(1);
    EXPECT_EQ(order, "ab");
    frames(1);
    EXPECT_EQ(order, "abc");
}

TEST_F(RoutineTest, ALateCallMayAskForItselfAgainAtOnce) {
    int calls = 0;
    std::function<void()> call = [&] {
        ++calls;
        callLater(owner, 0.0f, call);
    };
    callLater(owner, 0.0f, call);
    // A call asked for during a frame waits for the next one, even with no delay; otherwise this
    // would never return.
    frames(3);
    EXPECT_EQ(calls, 3);
}

TEST_F(RoutineTest, NoHandlerIsCalledForTheDead) {
    Owner& other = SceneObject::create("other").add<Owner>();
    std::string calls;
    callLater(owner, 0.1f, [&] { calls += "late call, "; });
    callLater(other, 0.2f, [&] { calls += "never: late call, "; });
    // Comes between the two other calls in the same frame, so the call at 0.2 is already due when
    // its owner dies and must still be dropped.
    callLater(owner, 0.15f, [&] { other.object().destroy(); });
    frames(1);

    Owner& third = SceneObject::create("third").add<Owner>();
    Owner& fourth = SceneObject::create("fourth").add<Owner>();
    const auto ignore = [](float) {};
    // All three tweens end in one frame. The first one's ending destroys third before third's own
    // ending is told, and fourth is destroyed by its own setter just before it would end.
    tweenNumber(owner, 0, 1, ignore, {.duration = 0.1f, .whenDone = [&] { third.object().destroy(); }});
    tweenNumber(third, 0, 1, ignore, {.duration = 0.1f, .whenDone = [&] { calls += "never: end of third, "; }});
    tweenNumber(fourth, 0, 1, [&](float) { fourth.object().destroy(); },
                {.duration = 0.1f, .whenDone = [&] { calls += "never: end of fourth, "; }});
    frames(2);
    EXPECT_EQ(calls, "late call, ");
}

TEST_F(RoutineTest, TweensMoveOnRealTimeAndTheNewestWins) {
    TimeScaleFactor pause("pause");
    pause.set(0.0f);
    int endings = 0;
    SceneObject& object = owner.object();
    tweenPosition(object, {100, 0, 0}, {.duration = 1.0f, .whenDone = [&] { ++endings; }});
    tweenPosition(object, {10, 0, 0},
                  {.duration = 1.0f, .delay = 0.5f, .easing = Easing::Linear, .whenDone = [&] { ++endings; }});
    frames(4);
    // One second has passed, of which 0.5 was delay, so the linear tween is halfway from 0 to 10.
    EXPECT_FLOAT_EQ(object.localPosition().x, 5.0f);
    frames(4);
    EXPECT_FLOAT_EQ(object.localPosition().x, 10.0f);
    // The replaced tween doesn't report an ending.
    EXPECT_EQ(endings, 1);

    tweenScale(object, Vec3(2.0f), {.whenDone = [&] { ++endings; }});
    object.destroy();
    frames(4);
    EXPECT_EQ(endings, 1);
}
