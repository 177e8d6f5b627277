// The layer above all others of the menus, where pop-ups lie: on a screen's own layer its texts would shine through
// them, as they are drawn after all else.
#pragma once

#include "framework/sprites/RVBaseObject.h"

// With all that is on it by then. The layer's camera runs for as long as anything is shown there.
void moveToMaskLayer(RVBaseObject& object);
