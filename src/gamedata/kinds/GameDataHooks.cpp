/*
 * Keeps one shared set of hooks, built on first use.
 */
#include "gamedata/kinds/GameDataHooks.h"

GameDataHooks& gameDataHooks() {
    static GameDataHooks hooks;
    return hooks;
}
