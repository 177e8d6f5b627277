/*
 * Holds the one set of hooks, built on first use.
 */
#include "framework/screens/GameHooks.h"

GameHooks& gameHooks() {
    static GameHooks hooks;
    return hooks;
}
