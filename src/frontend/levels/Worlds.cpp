/*
 * Turns a level or its ground into what menus display: a title in capitals, a world with its
 * sprites and number, and an emblem made from them.
 */
#include "frontend/levels/Worlds.h"

#include <algorithm>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// If a name is empty or all blanks, the search returns npos. Capped to the length, that gives an
// empty title, where substr(npos) would throw.
std::string titleOf(const GE_LevelInfo& level) {
    const std::string title = RVTools::ToUpper(level.levelDisplayName);
    return title.substr(std::min(title.find_first_not_of(' '), title.size()));  // most names begin with a blank
}

// Any ground but horror and robo counts as world 1, including kinds that are added later.
World worldOf(GROUND_TEXTURE ground) {
    switch (ground) {
        case GROUND_TEXTURE::horror: return {"gWorldIconHL", "gWorldEmblemHL", 2};
        case GROUND_TEXTURE::robo: return {"gWorldIconRO", "gWorldEmblemRO", 3};
        default: return {"gWorldIconSC", "gWorldEmblemSC", 1};
    }
}

World worldOf(std::string_view level) { return worldOf(BruntkeepAssets::instance()->GetTextureByName(level)); }

RVBaseObject* createEmblem(RVUIScreenBase& screen, GROUND_TEXTURE world, float size) {
    RVBaseObject* emblem = screen.createSpriteNamed(worldOf(world).emblem);
    emblem->object().setLocalScale(size / emblem->w());
    RVMeshUtil::setMeshColorOnGameObject(emblem->object(), {1.0f, 1.0f, 1.0f, 0.1f});
    return emblem;
}
