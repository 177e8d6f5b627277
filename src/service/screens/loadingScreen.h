// The first thing that the player sees: the service's emblem, for half a second. Meanwhile the service asks its servers
// whether this version is too old, and signs the player in again.
//
// Whatever they answer, and whether they do, the game begins within a second, unless this version is too old by what
// was known the last time. Later answers apply when they come.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/routines/Routine.h"
#include "service/screens/HubScreen.h"

class loadingScreen : public HubScreen {
public:
    static constexpr std::string_view key = "loadingScreen";
    static constexpr float splashSeconds = 0.5f, longestSeconds = 0.8f;  // and the veil

    void createScreenArrangement() override;
    void onStart() override;

private:
    double secondsShown() const;
    Routine askServers();
    void checkVersion();
    Routine signIn();
    Routine playSplash();
    void ToLandingOrHub(std::string_view context);

    double startTime = 0.0;
    std::optional<std::string> requiredVersion;  // as it was checked last; none: not yet
    bool forceUpdate = false;                    // the player must get a newer version first
    bool isSettled = false;                      // all servers have answered
    std::string_view outcome;                    // of signing in, so far; empty when he was in already
};
