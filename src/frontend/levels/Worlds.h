// How menus show levels, and the dimensions that they lie in.
#pragma once

#include <string>
#include <string_view>

#include "gamedata/kinds/GE_LevelInfo.h"
#include "gamedata/kinds/GroundKinds.h"

class RVBaseObject;
class RVUIScreenBase;

std::string titleOf(const GE_LevelInfo& level);  // SECOND CONTACT

struct World {
    std::string_view icon, emblem;  // sprites: small, and large
    int number;                     // as the driver counts them
};
World worldOf(GROUND_TEXTURE ground);
World worldOf(std::string_view level);

// Large and faint, to lie behind other things.
RVBaseObject* createEmblem(RVUIScreenBase& screen, GROUND_TEXTURE world, float size);
