#include "engine/routines/Later.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/time/Time.h"

namespace {

struct LateCall {
    Ref<Component> owner;
    double due;
    std::function<void()> call;
};

std::vector<LateCall> lateCalls;

std::mutex guard;  // of the next two
std::vector<std::function<void()>> mainThreadCalls;
std::vector<std::function<void()>> runningCalls;

}  // namespace

void callLater(Component& owner, float seconds, std::function<void()> call) {
    lateCalls.push_back({Ref<Component>(owner), Time::game() + static_cast<double>(seconds), std::move(call)});
}

void runLateCalls() {
    for (size_t index = 0; index < lateCalls.size();) {
        if (lateCalls[index].owner && lateCalls[index].due > Time::game()) {
            ++index;
            continue;
        }
        const LateCall due = std::move(lateCalls[index]);  // the call may add others
        lateCalls.erase(lateCalls.begin() + static_cast<std::ptrdiff_t>(index));
        if (due.owner) due.call();
    }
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

Routine inBackground(std::function<void()> work) {
    struct Result {
        std::atomic<bool> done = false;
        std::exception_ptr failure;
    };
    const auto result = std::make_shared<Result>();
    std::thread([result, work = std::move(work)] {
        try {
            work();
        } catch (...) {
            result->failure = std::current_exception();
        }
        result->done = true;
    }).detach();
    co_await until([result] { return result->done.load(); });
    if (result->failure) std::rethrow_exception(result->failure);
}

void forgetLateCalls() {
    lateCalls.clear();
    const std::scoped_lock lock(guard);
    mainThreadCalls.clear();
}
