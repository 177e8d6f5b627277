// What pictures of their own need to know of the screen, whichever camera shows them; and when their turn comes to be
// sent to the graphics device.
#pragma once

#include "engine/render/Image.h"
#include "framework/sprites/RVBaseObject.h"

float pixelsPerUnit(const RVBaseObject& shown);
Vec2 toWholePixel(const RVBaseObject& shown, Vec2 place);  // the nearest one to a place in the world
Vec2 toPixels(const RVBaseObject& shown, Vec2 place);      // from the screen's lower left
bool isNearScreen(const RVBaseObject& shown);              // on it, or scrolled off it by less than half its size

// One large picture a frame, or some small ones: more would be felt. True: its turn is now.
bool maySend(const Image& image);
