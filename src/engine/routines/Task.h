// The answer to something that takes a while: running, then done, failed or cancelled.
//
//     const Task<HttpReply> news = askWeb({.address = address});    // in a routine
//     co_await news;
//     if (news.hasSucceeded()) show(news.value().body);
//
//     askWeb({.address = address}).onEnd(*this, [this](const Task<HttpReply>& news) { ... });    // anywhere else
//
//     // what comes of it is a task as well
//     return askWeb({.address = address}).then([](const HttpReply& news) { return news.body.size(); });
//
// Whoever answers holds the other end:
//
//     const TaskSource<std::string> name;
//     platform.askForName([name](const std::string& text) { name.succeed(text); });
//     return name.task();
//
// Both ends are cheap copies, and fit for any thread. A task ends on the main thread, at the start of a frame and never
// in the frame of its question: there is always time to listen.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/routines/Later.h"

struct Failure {
    int code = 1;  // whoever answers says what it means
    std::string message;
};

enum class TaskStatus { Running, Succeeded, Failed, Cancelled };

template <class Value>
struct TaskState;

template <class Value>
class Task {
public:
    Task() = default;  // nothing was asked: it neither runs nor has succeeded

    bool isRunning() const { return state && state->status() == TaskStatus::Running; }
    bool hasEnded() const { return state && !isRunning(); }
    bool hasSucceeded() const { return state && state->status() == TaskStatus::Succeeded; }
    bool wasCancelled() const { return state && state->status() == TaskStatus::Cancelled; }

    const auto& value() const requires(!std::is_void_v<Value>) { return state->value.value(); }
    const Failure& failure() const {  // once it has ended without a value
        static const Failure nothing{.message = "nothing was asked"};
        return state ? state->failure : nothing;
    }

    // Nobody wants the answer any more: it ends as cancelled, for all who hold it.
    void cancel() const {
        if (state) state->cancel();
    }

    // The handler gets the ended task, once, and never at once. It is dropped when its owner dies first.
    template <std::invocable<const Task&> Handler>
    void onEnd(Component& owner, Handler handler) const {
        onEnd([owner = Ref<Component>(owner), handler = std::move(handler)](const Task& ended) {
            if (owner) handler(ended);
        });
    }
    template <std::invocable<const Task&> Handler>
    void onEnd(Handler handler) const {
        if (!state) return;
        // The state keeps its listeners, so they must not keep it.
        state->whenEnded([shared = state.get(), handler = std::move(handler)] { handler(shared->task()); });
    }

    // What comes of the answer, as a task of its own: it ends with what the function returns, or fails with what that
    // throws. A function that takes the value is called only when there is one, and a failure is handed on as it is;
    // one that takes the task is called however it ended. Cancelling the new task cancels this one.
    template <class Function>
    auto then(Function function) const {
        return handOn(std::move(function), [this](auto listener) { onEnd(std::move(listener)); });
    }
    template <class Function>
    auto then(Component& owner, Function function) const {  // fails when its owner dies first
        return handOn(std::move(function), [&](auto listener) { onEnd(owner, std::move(listener)); });
    }

    // A routine that stops while it waits cancels nothing. Only named tasks can be awaited, since questions often hold
    // texts (Routine.h tells why).
    Wait operator co_await() const& {
        return {[task = *this] { return !task.state || !task.isRunning(); }};
    }
    Wait operator co_await() const&& = delete;

private:
    friend TaskState<Value>;
    explicit Task(std::shared_ptr<TaskState<Value>> shared) : state(std::move(shared)) {}

    template <class Function>
    static constexpr bool takesTask = std::invocable<const Function&, const Task&>;
    template <class Function>
    auto tell(const Function& function) const {
        if constexpr (takesTask<Function>)
            return function(*this);
        else if constexpr (std::is_void_v<Value>)
            return function();
        else
            return function(value());
    }
    template <class Function, class Listen>
    auto handOn(Function function, const Listen& listen) const;

    std::shared_ptr<TaskState<Value>> state;
};

// The end of whoever answers. The first answer counts. When the last copy dies without one, the task fails, so that
// nobody waits for ever.
template <class Value>
class TaskSource {
    using Kept = typename TaskState<Value>::Kept;

public:
    Task<Value> task() const { return answerer->state->task(); }

    void succeed(Kept value) const requires(!std::is_void_v<Value>) { answerer->state->succeed(std::move(value)); }
    void succeed() const requires(std::is_void_v<Value>) { answerer->state->succeed({}); }
    void fail(Failure failure) const { answerer->state->fail(std::move(failure)); }
    template <class Work>
    void answerWith(Work&& work) const;  // what it returns is the value, and an exception the failure

    bool isCancelled() const { return answerer->state->isUnwanted(); }  // nobody wants the answer any more
    // Called on the thread that cancels, in the middle of that; perhaps before this returns.
    void onCancel(std::function<void()> call) const { answerer->state->whenCancelled(std::move(call)); }

private:
    struct Answerer {
        std::shared_ptr<TaskState<Value>> state = std::make_shared<TaskState<Value>>();
        ~Answerer() { state->fail({.message = "nobody answered"}); }
    };
    std::shared_ptr<Answerer> answerer = std::make_shared<Answerer>();
};

// A task that has ended already; who listens to it now is told in the next frame, as ever.
template <class Value>
Task<Value> succeeded(Value value);
Task<void> succeeded();
template <class Value>
Task<Value> failed(Failure failure);

// Runs the work on another thread; what it returns is the value, and an exception the failure. It is finished also when
// the game ends. Call this on the main thread.
template <std::copy_constructible Work>
Task<std::invoke_result_t<Work&>> workInBackground(Work work);

// What both ends share; nobody else needs the rest of this file.

class TaskStateBase : public std::enable_shared_from_this<TaskStateBase> {
public:
    Failure failure;  // settled when the task ends

    virtual ~TaskStateBase() = default;

    TaskStatus status() const;
    void whenEnded(std::function<void()> listener);
    void end(TaskStatus how);  // now, on the main thread

    void cancel();
    bool isUnwanted() const;
    void whenCancelled(std::function<void()> listener);

    void fail(Failure why);

protected:
    bool claimAnswer();  // true once: the first answer counts
    void endSoon(TaskStatus how);

private:
    struct Ending;
    std::vector<std::function<void()>> takeListeners();

    mutable std::mutex guard;  // of all that follows
    TaskStatus current = TaskStatus::Running;
    bool hasAnswer = false, hasNoUse = false;
    std::vector<std::function<void()>> listeners;
    std::function<void()> cancelListener;
};

template <class Value>
struct TaskState : TaskStateBase {
    using Kept = std::conditional_t<std::is_void_v<Value>, std::monostate, Value>;
    std::optional<Kept> value;

    Task<Value> task() { return Task<Value>(std::static_pointer_cast<TaskState>(shared_from_this())); }
    void succeed(Kept answer) {
        if (!claimAnswer()) return;
        value = std::move(answer);
        endSoon(TaskStatus::Succeeded);
    }
};

template <class Value>
Task<Value> succeeded(Value value) {
    const auto state = std::make_shared<TaskState<Value>>();
    state->value = std::move(value);
    state->end(TaskStatus::Succeeded);
    return state->task();
}

template <class Value>
Task<Value> failed(Failure failure) {
    const auto state = std::make_shared<TaskState<Value>>();
    state->failure = std::move(failure);
    state->end(TaskStatus::Failed);
    return state->task();
}

template <std::copy_constructible Work>
Task<std::invoke_result_t<Work&>> workInBackground(Work work) {
    using Value = std::invoke_result_t<Work&>;
    const TaskSource<Value> source;
    startInBackground([source, work = std::move(work)]() mutable { source.answerWith(work); });
    return source.task();
}

template <class Value>
template <class Work>
void TaskSource<Value>::answerWith(Work&& work) const {
    try {
        if constexpr (std::is_void_v<Value>) {
            work();
            succeed();
        } else {
            succeed(work());
        }
    } catch (const std::exception& error) {
        fail({.message = error.what()});
    }
}

template <class Value>
template <class Function, class Listen>
auto Task<Value>::handOn(Function function, const Listen& listen) const {
    const TaskSource<decltype(tell(function))> next;
    next.onCancel([asked = *this] { asked.cancel(); });
    listen([next, function = std::move(function)](const Task& ended) {
        if (takesTask<Function> || ended.hasSucceeded())
            next.answerWith([&] { return ended.tell(function); });
        else if (ended.wasCancelled())
            next.task().cancel();
        else
            next.fail(ended.failure());
    });
    return next.task();
}
