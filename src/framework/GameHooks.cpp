/*
 * Hands every caller the same GameHooks, made on first call.
 */
#include "framework/GameHooks.h"

GameHooks& gameHooks() {
    static GameHooks hooks;
    return hooks;
}
