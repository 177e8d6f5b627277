// Calls for later: after a delay, from another thread, or when work in the background is done.
#pragma once

#include <functional>

#include "engine/routines/Routine.h"

// On game time; dropped when the owner dies first.
void callLater(Component& owner, float seconds, std::function<void()> call);

// From any thread; runs on the main thread at the start of the next frame.
void callOnMainThread(std::function<void()> call);

// Runs the work on another thread: co_await inBackground([=] { ... }); goes on, on the main thread, when it is done.
// An exception in the work comes out of the co_await.
Routine inBackground(std::function<void()> work);

// phases of the frame, and a reset for tests
void runMainThreadCalls();
void runLateCalls();
void forgetLateCalls();
