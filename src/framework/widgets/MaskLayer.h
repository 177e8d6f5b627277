// The layer above all others of the menus, where pop-ups and scrolled lists lie: on a screen's own layer its texts
// would shine through them, as they are drawn after all else.
#pragma once

#include "framework/sprites/RVBaseObject.h"

// With all that is on it by then. The layer's camera runs for as long as anything is shown there.
void moveToMaskLayer(RVBaseObject& object);

// Turns an object into a window: of what lies on it and its children, nothing is seen or touched above and below it.
void hideAboveAndBelow(RVBaseObject& window);
