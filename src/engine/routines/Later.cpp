#include "engine/routines/Later.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/scene/TakeOut.h"
#include "engine/time/Time.h"

namespace {

struct LateCall {
    Ref<Component> owner;
    double due;
    std::function<void()> call;
};

std::vector<LateCall> lateCalls;

std::mutex guard;  // of the next
std::vector<std::function<void()>> mainThreadCalls;
std::vector<std::function<void()>> runningCalls;  // kept for its memory

// Held here as well as by its routine: whoever drops the last hold on unfinished work has to wait for it.
std::vector<std::shared_future<void>> backgroundWork;

bool isDone(const std::shared_future<void>& task) {
    return task.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::shared_future<void> startTask(std::function<void()> work) {
    std::erase_if(backgroundWork, isDone);
    // What the work holds goes with its end, and not when somebody starts the next one.
    const auto run = [work = std::move(work)]() mutable { std::exchange(work, {})(); };
    return backgroundWork.emplace_back(std::async(std::launch::async, run));
}

}  // namespace

void callLater(Component& owner, float seconds, std::function<void()> call) {
    lateCalls.push_back({Ref<Component>(owner), Time::game() + static_cast<double>(seconds), std::move(call)});
}

void runLateCalls() {
    std::vector<LateCall> due =
        takeOut(lateCalls, [](const LateCall& late) { return !late.owner || late.due <= Time::game(); });
    std::ranges::stable_sort(due, {}, &LateCall::due);
    for (const LateCall& late : due)
        if (late.owner) late.call();
}

void callOnMainThread(std::function<void()> call) {
    const std::scoped_lock lock(guard);
    mainThreadCalls.push_back(std::move(call));
}

void runMainThreadCalls() {
    {
        const std::scoped_lock lock(guard);
        if (mainThreadCalls.empty()) return;
        runningCalls.swap(mainThreadCalls);
    }
    for (const auto& call : runningCalls) call();
    runningCalls.clear();
}

void startInBackground(std::function<void()> work) { startTask(std::move(work)); }

Routine runInBackground(std::function<void()> work) {
    const std::shared_future<void> task = startTask(std::move(work));
    const auto isOver = [task] { return isDone(task); };
    co_await until(isOver);
    task.get();
}

void finishBackgroundWork() {
    constexpr std::chrono::seconds longest(5);  // then it waits for something else, perhaps for us
    for (const auto& task : std::vector(backgroundWork)) task.wait_for(longest);
    std::erase_if(backgroundWork, isDone);
}

void forgetLateCalls() {
    backgroundWork.clear();  // waits for it
    lateCalls.clear();
    for (std::vector<std::function<void()>> dropped;; dropped.clear()) {  // which may ask for others on their way out
        const std::scoped_lock lock(guard);
        if (mainThreadCalls.empty()) return;
        dropped.swap(mainThreadCalls);
    }
}
