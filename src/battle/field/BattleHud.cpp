/*
 * Keeps one current listener for the battle's messages; a late close cannot silence a screen
 * opened since.
 */
#include "battle/field/BattleHud.h"

namespace {

BattleHud nobody;
BattleHud* listening = &nobody;

}  // namespace

BattleHud& BattleHud::instance() { return *listening; }

void BattleHud::open(BattleHud& hud) { listening = &hud; }

void BattleHud::close(BattleHud& hud) {
    if (listening == &hud) listening = &nobody;
}
