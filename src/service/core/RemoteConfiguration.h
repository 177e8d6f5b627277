// What the company decides from afar: fetched once a run, at the start. Nobody waits for it longer than RemoteValues
// does, and what was known before holds until something newer comes.
#pragma once

#include <string>
#include <string_view>

#include "engine/routines/Routine.h"
#include "service/backend/Event.h"

class RemoteConfiguration {
public:
    Event<> OnRemoteConfigFetch;  // fetched values are in force from now on

    bool IsRemoteConfigCompleted() const { return isFetchOver; }     // the fetch has ended, well or not
    static std::string GetRemoteConfigString(std::string_view key);  // empty for an unknown one

    Routine StartFetch();

    // True when this version of the game is too old; then a notice says so, and leads to the store.
    static bool DoVersionCheck(std::string_view requiredVersion);
    static int safeParse(std::string_view versionComponent);
    static void OnUpdatePressed();

private:
    bool isFetchOver = false;
};
