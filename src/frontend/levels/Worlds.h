// The dimensions that levels lie in, as the menus show them.
#pragma once

#include <string_view>

#include "gamedata/catalogue/BruntkeepAssets.h"

struct World {
    std::string_view icon;  // a sprite
    int number;             // as the driver counts them
};

constexpr World worldOf(GROUND_TEXTURE ground) {
    switch (ground) {
        case GROUND_TEXTURE::horror: return {"gWorldIconHL", 2};
        case GROUND_TEXTURE::robo: return {"gWorldIconRO", 3};
        default: return {"gWorldIconSC", 1};
    }
}

inline World worldOf(std::string_view level) { return worldOf(BruntkeepAssets::instance()->GetTextureByName(level)); }
