/*
 * Brings an answer from whichever thread gives it to the main thread. Whoever claims the answer
 * first stores the result and queues an Ending; when that runs, end() settles the status and calls
 * the listeners. Cancelling takes the same way, and also overrules an answer that is still queued.
 * Listeners are called outside the lock, since they may ask for the status, which locks again.
 */
#include "engine/routines/Task.h"

// On its way to the main thread. A game that ends drops it; what the listeners hold must go then, for it may hold the
// task itself.
struct TaskStateBase::Ending {
    std::shared_ptr<TaskStateBase> state;
    TaskStatus how;

    ~Ending() { state->takeListeners(); }
};

TaskStatus TaskStateBase::status() const {
    const std::scoped_lock lock(guard);
    return current;
}

void TaskStateBase::whenEnded(std::function<void()> listener) {
    const std::scoped_lock lock(guard);
    // A listener made by onEnd has only a bare pointer to this state, so the queued call below
    // carries self to keep it alive.
    if (current == TaskStatus::Running)
        listeners.push_back(std::move(listener));
    else
        callOnMainThread([self = shared_from_this(), listener = std::move(listener)] { listener(); });
}

void TaskStateBase::end(TaskStatus how) {
    {
        const std::scoped_lock lock(guard);
        // A cancel can come between claim and end: succeed() has queued Succeeded, cancel() then
        // only sets hasNoUse, and the task ends as Cancelled here.
        current = hasNoUse ? TaskStatus::Cancelled : how;
        if (hasNoUse) failure = {.message = "cancelled"};
    }
    for (const auto& listener : takeListeners()) listener();
}

void TaskStateBase::endSoon(TaskStatus how) {
    const auto ending = std::make_shared<Ending>(shared_from_this(), how);
    callOnMainThread([ending] { ending->state->end(ending->how); });
}

std::vector<std::function<void()>> TaskStateBase::takeListeners() {
    std::function<void()> unneeded;  // goes after the lock, as it may hold anything
    const std::scoped_lock lock(guard);
    unneeded.swap(cancelListener);
    return std::exchange(listeners, {});
}

void TaskStateBase::cancel() {
    std::function<void()> listener;
    {
        const std::scoped_lock lock(guard);
        if (current != TaskStatus::Running || hasNoUse) return;
        hasNoUse = true;
        listener.swap(cancelListener);
    }
    if (listener) listener();
    if (claimAnswer()) endSoon(TaskStatus::Cancelled);
}

bool TaskStateBase::isUnwanted() const {
    const std::scoped_lock lock(guard);
    return hasNoUse;
}

void TaskStateBase::whenCancelled(std::function<void()> listener) {
    {
        const std::scoped_lock lock(guard);
        if (!hasNoUse) {
            // Holds one listener, so a later one replaces it; once an answer is claimed, it is
            // dropped.
            if (!hasAnswer) cancelListener = std::move(listener);
            return;
        }
    }
    listener();
}

void TaskStateBase::fail(Failure why) {
    if (!claimAnswer()) return;
    failure = std::move(why);
    endSoon(TaskStatus::Failed);
}

bool TaskStateBase::claimAnswer() {
    const std::scoped_lock lock(guard);
    return !std::exchange(hasAnswer, true);
}

Task<void> succeeded() {
    const auto state = std::make_shared<TaskState<void>>();
    state->end(TaskStatus::Succeeded);
    return state->task();
}
