// Work that spreads over frames, written from top to bottom.
//
//     Routine fadeOut(RVBaseObject& label) {
//         co_await realSeconds(0.5f);
//         while (label.alpha() > 0.0f) {
//             label.fade(-RVTime::deltaTimeUI);
//             co_await nextFrame();
//         }
//     }
//     RoutineRef fading = startRoutine(owner, fadeOut(label));
//
// The first step runs at once; then one step a frame, after all components. A routine stops when its owner falls asleep
// or dies, unless it was started to go on while hidden. Loaders report progress: co_yield 30; shows 30 to whoever holds
// the RoutineRef and goes on in the next frame. Parameters live in the routine: take values and Refs, never references
// to things that may die before it does.
//
// A lambda or plain struct that holds a text, a list or a shared pointer needs a name before it goes into a co_await:
//     const auto isRead = [picture] { return picture->isRead(); };
//     co_await until(isRead);
// GCC 12 would destroy what an unnamed one holds twice. For lambdas the compiler insists on it.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/scene/Component.h"

// What a routine waits for; made by the functions below.
struct Wait {
    std::function<bool()> isOver;  // asked once a frame; none: the next frame

    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
        handle.promise().wait = std::move(*this);
    }
    void await_resume() const noexcept {}
};

template <class Lambda>
concept FitForAwait = std::is_lvalue_reference_v<Lambda> || std::is_trivially_destructible_v<Lambda>;

class Routine {
public:
    struct promise_type {
        Wait wait;
        int progress = 0;
        std::exception_ptr failure;
        std::coroutine_handle<promise_type> inner;  // a routine that this one awaits

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(int value) noexcept {
            progress = value;
            wait = {};
            return {};
        }
        void return_void() noexcept {}
        void unhandled_exception() noexcept { failure = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    ~Routine() {
        if (handle) handle.destroy();
    }
    Routine& operator=(Routine&&) = delete;

    // co_await inner(): runs the inner routine as a part of this one; its failure becomes this one's.
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle outer) noexcept { outer.promise().inner = handle; }
    void await_resume() const {
        if (handle.promise().failure) std::rethrow_exception(handle.promise().failure);
    }

private:
    friend class RoutineRunner;
    explicit Routine(Handle made) : handle(made) {}

    Handle handle;
};

// A running or finished routine, seen from outside.
class RoutineRef {
public:
    RoutineRef() = default;

    bool isRunning() const;
    int progress() const;                // last yielded number; kept after the end
    const std::string& failure() const;  // text of the exception that ended it; empty when all went well
    void stop();

private:
    friend class RoutineRunner;
    struct State {
        bool running = true;
        int progress = 0;
        std::string failure;
    };
    std::shared_ptr<State> state;
};

enum class WhileHidden { Stop, GoOn };
RoutineRef startRoutine(Component& owner, Routine routine, WhileHidden whileHidden = WhileHidden::Stop);

// waits
inline Wait nextFrame() { return {}; }
Wait gameSeconds(float seconds);  // stand still while the game is paused
Wait realSeconds(float seconds);
template <FitForAwait Condition>
Wait until(Condition&& condition) {
    return {std::forward<Condition>(condition)};
}
Wait finished(RoutineRef other);

// phase of the frame, and a reset for tests
void stepRoutines();
void forgetRoutines();
