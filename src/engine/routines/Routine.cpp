/*
 * Runs coroutines in steps on behalf of an owner component. startRoutine() takes the first step at
 * once and lists the run if it has not ended; each stepRoutines() then advances the listed runs
 * whose wait is over and drops those that ended. A run shares one State with the RoutineRef it
 * gave out: stop() reaches the run through it, and progress and failure come back the same way.
 */
#include "engine/routines/Routine.h"

#include <vector>

#include "engine/log/Log.h"
#include "engine/scene/TakeOut.h"
#include "engine/time/Time.h"

class RoutineRunner {
public:
    static RoutineRunner& instance() {
        static RoutineRunner runner;
        return runner;
    }

    RoutineRef start(Component& owner, Routine routine, WhileHidden whileHidden) {
        RoutineRef ref;
        ref.state = std::make_shared<RoutineRef::State>();
        auto run = std::make_unique<Run>(
            Run{Ref<Component>(owner), owner.sleepCount(), whileHidden, std::move(routine), ref.state});
        // Advanced before it is listed, so a routine that ends without waiting never enters the
        // list.
        advance(*run);
        if (run->state->running) runs.push_back(std::move(run));
        return ref;
    }

    void step() {
        // Routines that start in this frame have had their first step already.
        const size_t count = runs.size();
        for (size_t index = 0; index < count; ++index) {
            // The list holds pointers, so this reference stays good when the routine starts
            // another one and the vector grows.
            Run& run = *runs[index];
            if (!run.ownerIsReady()) run.state->running = false;
            if (run.state->running) advance(run);
        }
        // What they held may start others on its way out.
        takeOut(runs, [](const auto& run) { return !run->state->running; });
    }

    void clear() { runs.clear(); }

private:
    struct Run {
        Ref<Component> owner;
        // The owner's count at the start. Unless the run goes on while hidden, a different count
        // ends it, even if the owner is awake again by then.
        uint32_t sleepCount;
        WhileHidden whileHidden;
        Routine routine;
        std::shared_ptr<RoutineRef::State> state;

        bool ownerIsReady() const {
            const Component* component = owner.get();
            return component && (whileHidden == WhileHidden::GoOn ||
                                 (component->isAwake() && component->sleepCount() == sleepCount));
        }
    };

    // Resumes the innermost routine that is due, and the ones that wait for it when it ends, until one has to wait.
    static void advance(Run& run) {
        const Routine::Handle outermost = run.routine.handle;
        // Say A awaits B: the first round resumes A, which links B as its inner; the second
        // resumes B; when B ends, it is unlinked and the third resumes A, all in one step if
        // nothing has to wait. The flag is checked each round because a resumed routine may stop
        // its own run.
        while (run.state->running) {
            Routine::Handle parent, current = outermost;
            while (current.promise().inner) {
                parent = current;
                current = current.promise().inner;
            }
            Routine::promise_type& promise = current.promise();
            if (promise.wait.isOver && !promise.wait.isOver()) return;
            // Cleared before the resume; clearing it afterwards would wipe out a wait set during
            // the resume.
            promise.wait = {};
            if (!current.done()) current.resume();
            // Only the outermost routine's progress is shown, whichever inner one has just run.
            run.state->progress = outermost.promise().progress;
            if (!current.done()) {
                if (promise.inner) continue;  // it went into another routine, whose first step runs at once
                return;
            }
            if (!parent) {
                finish(run, promise.failure);
                return;
            }
            // Makes the parent the innermost again, so the next round resumes it.
            parent.promise().inner = {};
        }
    }

    static void finish(Run& run, const std::exception_ptr& failure) {
        run.state->running = false;
        if (!failure) return;
        // An exception_ptr does not show what it holds; rethrowing it is the way to reach the
        // message.
        try {
            std::rethrow_exception(failure);
        } catch (const std::exception& error) {
            run.state->failure = error.what();
        } catch (...) {
            run.state->failure = "unknown failure";
        }
        logError("a routine failed: {}", run.state->failure);
    }

    std::vector<std::unique_ptr<Run>> runs;
};

bool RoutineRef::isRunning() const { return state && state->running; }
int RoutineRef::progress() const { return state ? state->progress : 0; }
const std::string& RoutineRef::failure() const {
    // Gives a reference without a state something lasting to refer to.
    static const std::string none;
    return state ? state->failure : none;
}
// Only lowers the flag. The coroutine and what it holds stay until the runner next clears out
// ended runs.
void RoutineRef::stop() {
    if (state) state->running = false;
}

RoutineRef startRoutine(Component& owner, Routine routine, WhileHidden whileHidden) {
    return RoutineRunner::instance().start(owner, std::move(routine), whileHidden);
}

Wait gameSeconds(float seconds) {
    // The end is fixed when the wait is made, not when it is first checked: 2.5 seconds made at
    // 10.0 are over from 12.5 on.
    return {[end = Time::game() + static_cast<double>(seconds)] { return Time::game() >= end; }};
}
Wait realSeconds(float seconds) {
    return {[end = Time::real() + static_cast<double>(seconds)] { return Time::real() >= end; }};
}
Wait finished(RoutineRef other) {
    // The copy keeps the State alive for the check. A reference without one counts as finished, so
    // such a wait is over at once.
    return {[other = std::move(other)] { return !other.isRunning(); }};
}

void stepRoutines() { RoutineRunner::instance().step(); }
void forgetRoutines() { RoutineRunner::instance().clear(); }
