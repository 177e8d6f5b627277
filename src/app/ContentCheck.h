// Looks for mistakes in the baked content that only the game's own classes can tell.
#pragma once

#include "engine/frame/Engine.h"

// Copies every template, scene and level once and reports what is logged; false if anything was wrong.
bool checkContent(EngineOptions options);
