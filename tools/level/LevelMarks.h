// Draws what a level only knows and nobody sees in the game: its paths, places and placements.
#pragma once

#include "gamedata/levels/GE_LevelArrangement.h"

void drawMarks(const GE_LevelArrangement& level);
