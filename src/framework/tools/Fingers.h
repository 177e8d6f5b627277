// What a finger on the screen means: the same on the map, in menus and in lists.
#pragma once

#include "engine/input/Input.h"

// Fingertips roll and tremble. Near the place where it came down a touch is a tap, however large the screen; once it
// has left that, it is a drag until it ends.
bool isDrag(const Touch& touch);
float tapRadius();  // in pixels
