/*
 * Holds the one set of hooks that all callers share.
 */
#include "gamedata/GameDataHooks.h"

GameDataHooks& gameDataHooks() {
    static GameDataHooks hooks;
    return hooks;
}
