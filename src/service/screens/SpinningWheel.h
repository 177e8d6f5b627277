// Lies over every screen of the service while something takes its time, and keeps all touches from them.
#pragma once

#include <functional>

#include "engine/routines/Task.h"
#include "service/screens/HubScreen.h"

class SpinningWheel : public HubScreen {
public:
    static constexpr std::string_view key = "spinningWheel";

    // Shows itself until the request has ended. The back key gives it up: it ends as cancelled.
    template <class Value>
    void waitFor(const Task<Value>& request) {
        hasEnded = [request] { return !request.isRunning(); };
        giveUp = [request] { request.cancel(); };
        show();
    }

    void createScreenArrangement() override;
    void whenHidden() override {
        hasEnded = nullptr;
        giveUp = nullptr;
    }
    void goBackHandler() override {
        if (giveUp) giveUp();
    }
    void onStep() override {
        if (hasEnded && hasEnded()) hide();
    }

private:
    std::function<bool()> hasEnded;  // none: somebody else hides it
    std::function<void()> giveUp;
};
