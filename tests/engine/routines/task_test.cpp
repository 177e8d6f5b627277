/*
 * Checks tasks, whose answers come from a TaskSource, from background work or from another task
 * through then(). An answer is first only noted; the task ends and its listeners are told when a
 * later frame runs, so the tests look both before and after frame(). Further cases cover
 * cancelling, owners that die, sources that vanish without answering, and what is still held in
 * memory at the end.
 */
#include "engine/routines/Task.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <thread>

#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

struct Owner : Component {};

struct TaskTest : testing::Test {
    TaskTest() : owner(SceneObject::create("owner").add<Owner>()) { Time::reset(); }
    ~TaskTest() override {
        forgetRoutines();
        forgetLateCalls();
        Scene::reset();
    }

    // Time isn't advanced, since nothing here waits for a span of time.
    static void frame() {
        runMainThreadCalls();
        Scene::step();
        stepRoutines();
        Scene::removeDead();
    }
    template <class Value>
    static void waitFor(const Task<Value>& task) {
        // Sleeping gives the background thread a chance to work. After 5000 tries, at least five
        // seconds, it gives up, and outcome() then says "running".
        for (int tries = 0; task.isRunning() && tries < 5000; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            frame();
        }
    }

    Owner& owner;
};

// What a task told, in one word.
template <class Value>
std::string outcome(const Task<Value>& task) {
    if (task.isRunning()) return "running";
    if (task.wasCancelled()) return "cancelled";
    return task.hasSucceeded() ? "done" : "failed: " + task.failure().message;
}

TEST_F(TaskTest, EndsInTheNextFrameAndTellsWhoeverListens) {
    const TaskSource<std::string> source;
    const Task<std::string> task = source.task();
    source.succeed("soup");
    // The first answer counts, so this one is ignored.
    source.fail({.message = "too late"});
    EXPECT_EQ(outcome(task), "running");

    std::string heard;
    const auto hear = [&](const Task<std::string>& ended) { heard += ended.value() + ", "; };
    task.onEnd(owner, hear);
    frame();
    EXPECT_EQ(outcome(task), "done");
    EXPECT_EQ(heard, "soup, ");

    task.onEnd(hear);  // late, but not in vain
    EXPECT_EQ(heard, "soup, ");
    frame();
    EXPECT_EQ(heard, "soup, soup, ");
}

TEST_F(TaskTest, CanBeAwaited) {
    // The task is taken by value, so the routine keeps its own handle while it waits; the caller's
    // may be a temporary.
    const auto serve = [](Task<std::string> order, std::string& table) -> Routine {
        co_await order;
        table = order.hasSucceeded() ? order.value() : order.failure().message;
    };
    const TaskSource<std::string> source;
    std::string table, otherTable;
    startRoutine(owner, serve(source.task(), table));
    startRoutine(owner, serve(failed<std::string>({.message = "closed"}), otherTable));
    // Even a task that has failed beforehand lets the routine go on only in the next frame, not
    // inside startRoutine.
    EXPECT_EQ(otherTable, "");
    frame();
    EXPECT_EQ(otherTable, "closed");
    source.succeed("soup");
    EXPECT_EQ(table, "");
    frame();
    EXPECT_EQ(table, "soup");
}

TEST_F(TaskTest, TellsNoDeadOwner) {
    const TaskSource<void> source;
    bool isTold = false;
    source.task().onEnd(owner, [&](const Task<void>&) { isTold = true; });
    source.succeed();
    // The answer is already given, but the listener's turn comes in the next frame, and its owner
    // is gone by then.
    owner.object().destroy();
    frame();
    EXPECT_FALSE(isTold);
}

TEST_F(TaskTest, CanBeCancelledUntilItHasEnded) {
    const TaskSource<int> source;
    int warnings = 0;
    source.onCancel([&] { ++warnings; });
    const Task<int> task = source.task();
    source.succeed(7);
    // Up to the next frame the task counts as running, so cancelling still wins over the answer 7.
    // The second call doesn't warn again.
    task.cancel();
    task.cancel();
    EXPECT_TRUE(source.isCancelled());
    frame();
    EXPECT_EQ(outcome(task), "cancelled");
    EXPECT_EQ(warnings, 1);

    const Task<int> known = succeeded(7);
    // A task made by succeeded() has ended from the start, so this changes nothing.
    known.cancel();
    frame();
    EXPECT_EQ(known.value(), 7);
}

TEST_F(TaskTest, FailsWhenNobodyIsLeftToAnswer) {
    Task<int> task;
    EXPECT_EQ(outcome(task), "failed: nothing was asked");
    {
        // The task fails only once the last copy of its source is gone, here at the end of the
        // block.
        const TaskSource<int> source, copy = source;
        task = copy.task();
    }
    frame();
    EXPECT_EQ(outcome(task), "failed: nobody answered");
}

TEST_F(TaskTest, WorkInTheBackgroundYieldsAValueOrAFailure) {
    const Task<std::string> good = workInBackground([] { return std::string("soup"); });
    // The message of the exception becomes the message of the failure.
    const Task<int> bad = workInBackground([]() -> int { throw std::runtime_error("burnt"); });
    waitFor(good);
    waitFor(bad);
    EXPECT_EQ(good.value(), "soup");
    EXPECT_EQ(outcome(bad), "failed: burnt");
}

TEST_F(TaskTest, WhatComesOfAnAnswerIsATaskAgain) {
    const auto count = [](const std::string& letters) {
        if (letters.empty()) throw std::runtime_error("nothing to count");
        return letters.size();
    };
    const auto tell = [](const Task<std::string>& ended) { return "it is " + outcome(ended); };
    const auto fail = [](const std::string& reason) { return failed<std::string>({.message = reason}); };
    const TaskSource<std::string> cancelled;
    cancelled.task().cancel();
    struct Case {
        Task<std::string> asked;
        std::string counted, told;
    };
    // A function that takes the value, like count, runs only after success; failure and
    // cancellation pass it by and reach the new task unchanged. One that takes the task, like
    // tell, runs however it ended, so its report always succeeds. An exception thrown in count
    // makes the new task fail.
    for (const auto& [asked, counted, told] :
         std::vector<Case>{{succeeded<std::string>("soup"), "done", "it is done"},
                           {succeeded<std::string>(""), "failed: nothing to count", "it is done"},
                           {fail("closed"), "failed: closed", "it is failed: closed"},
                           {cancelled.task(), "cancelled", "it is cancelled"}}) {
        const Task<size_t> number = asked.then(owner, count);
        const Task<std::string> report = asked.then(tell);
        waitFor(number);
        waitFor(report);
        EXPECT_EQ(outcome(number), counted);
        EXPECT_EQ(report.value(), told);
    }
}

TEST_F(TaskTest, WhoeverCancelsWhatComesOfAnAnswerNoLongerWantsTheAnswer) {
    const TaskSource<void> source;
    const Task<int> next = source.task().then([] { return 7; });
    next.cancel();
    // The cancellation travels back to the source at once, without a frame.
    EXPECT_TRUE(source.isCancelled());
    frame();
    EXPECT_EQ(outcome(next), "cancelled");

    const TaskSource<void> other;
    const Task<int> ofADeadOwner = other.task().then(owner, [] { return 7; });
    owner.object().destroy();
    // The function isn't run for a dead owner, so no value can come. The new task fails rather
    // than running for ever.
    other.succeed();
    waitFor(ofADeadOwner);
    EXPECT_EQ(outcome(ofADeadOwner), "failed: nobody answered");
}

TEST_F(TaskTest, NothingIsLeftWhenTheGameEnds) {
    const auto held = std::make_shared<int>();
    {
        const TaskSource<int> source;
        const Task<int> task = source.task();
        // Held by its own listener, and answered by what another one holds.
        task.onEnd([task, held](const Task<int>&) {});
        task.then([held](int number) { return number; });
        // This copy of the source outlives the block inside the queued call, so the task is still
        // unanswered when the queue is dropped.
        callOnMainThread([last = TaskSource<int>(source), held] {});
    }
    forgetLateCalls();
    // No frame has run. Dropping the queue must also release the last source, the listeners and
    // their copies of held, which leaves the one in this test.
    EXPECT_EQ(held.use_count(), 1);
}

}  // namespace
