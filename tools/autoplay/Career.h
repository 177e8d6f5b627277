// What a player has by the time he reaches a mission: results, team, levels, skills and gear, all through the game's
// own operations.
#pragma once

#include "Player.h"

// Fills the current save slot as if he had won all campaign missions before this one.
void reachMission(int levelNumber, PlayerKind kind, const Omissions& without);

// What he has earned becomes skills and gear.
void spendAll(PlayerKind kind, const Omissions& without);
