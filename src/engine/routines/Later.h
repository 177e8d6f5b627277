// Calls for later: after a delay, from another thread, or when work in the background is done.
#pragma once

#include <functional>

#include "engine/routines/Routine.h"

// On game time; dropped when the owner dies first. Calls that come due in one frame run in the order of their times,
// and what they ask for in turn comes in a later frame.
void callLater(Component& owner, float seconds, std::function<void()> call);

// From any thread; runs on the main thread at the start of the next frame.
void callOnMainThread(std::function<void()> call);

// Runs the work on another thread. It is finished also when the game ends. (Task.h has a form that yields a value.)
void startInBackground(std::function<void()> work);

// Runs the work on another thread: co_await inBackground(work); goes on, on the main thread, when it is done. An
// exception in the work comes out of the co_await. Work that nobody waits for any more is still finished, also when the
// game ends.
Routine runInBackground(std::function<void()> work);
template <FitForAwait Work>
Routine inBackground(Work&& work) {
    return runInBackground(std::forward<Work>(work));
}

// phases of the frame, and a reset for tests
void finishBackgroundWork();  // waits for it, so that a game in fixed steps goes the same way on every machine
void runMainThreadCalls();
void runLateCalls();
void forgetLateCalls();
