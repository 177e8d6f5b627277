// The dimensions that levels lie in, as the menus show them.
#pragma once

#include <string_view>

#include "gamedata/kinds/GroundKinds.h"

class RVBaseObject;
class RVUIScreenBase;

struct World {
    std::string_view icon;  // a sprite
    int number;             // as the driver counts them
};
World worldOf(GROUND_TEXTURE ground);
World worldOf(std::string_view level);

// Large and faint, to lie behind other things.
RVBaseObject* createEmblem(RVUIScreenBase& screen, GROUND_TEXTURE world, float scale);
