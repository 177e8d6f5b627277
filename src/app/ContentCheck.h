// Looks for mistakes in the baked content that only the game's own classes can tell.
#pragma once

#include "engine/frame/Engine.h"

// Copies every template, scene and level once, starts the game, and reports what is logged; false if that is anything.
bool checkContent(EngineOptions options);
