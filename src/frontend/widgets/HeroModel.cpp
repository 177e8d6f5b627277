/*
 * Builds a hero for menus from his class's template and his record, and poses him at a wished
 * height. createHeroModel leaves him at his parent's place; poseHeroModel then places, scales and
 * turns him, and measures his meshes to see whether he stands too tall.
 */
#include "frontend/widgets/HeroModel.h"

#include <algorithm>
#include <limits>

#include "engine/render/MeshRenderer.h"
#include "framework/screens/RVUIScreenBase.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/player/GE_HeroDataFile.h"

GE_BaseHero* createHeroModel(RVBaseObject& parent, const HeroRecord& record, std::string_view weapon) {
    const Template* body = BruntkeepAssets::instance()->getHeroTransformByName(nameOf(record->heroClass));
    auto* hero = body ? parent.uiScreen()->createTypedObjectFromPrefab<GE_BaseHero>(*body) : nullptr;
    if (!hero) return nullptr;
    hero->isInUI = true;
    hero->takeRecord(record);
    hero->weaponOnTrial = weapon;
    // A negative index marks somebody outside the team.
    if (record->teamIndex >= 0) hero->initEquipment();
    hero->initSkills(true);  // one man at a time has his abilities: he who fights
    if (hero->hitBox) hero->hitBox->object().setActive(false);
    hero->object().setParent(&parent.object());
    hero->LPZ();
    // Comes after equipment and skills, so that whatever they have added below him gets the
    // parent's layer too.
    hero->object().setLayerOfAll(parent.object().layer());
    return hero;
}

void poseHeroModel(GE_BaseHero& hero, Vec3 feet, float height) {
    constexpr float usualHeight = 66.0f;  // of a man with a helmet
    hero.object().setLocalPosition(feet);
    hero.object().setLocalScale(height / usualHeight);
    const auto turn = [](float degrees, Vec3 axis) { return glm::angleAxis(degrees * radiansPerDegree, axis); };
    hero.object().setLocalRotation(turn(180.0f, {0, 1, 0}) * turn(15.0f, {1, 0, 0}) * turn(-35.0f, {0, 1, 0}));
    hero.onStep();  // into his pose

    // Starts at the lowest float, so that any mesh raises it; without a mesh the scale stays as it
    // is.
    float top = -std::numeric_limits<float>::max();
    for (const MeshRenderer* part : hero.object().getAllBelow<MeshRenderer>())
        top = std::max(top, part->bounds().high.y);
    const float ownHeight = top - hero.object().position().y;
    // This only shrinks. For a height of 330 the usual scale is 5; if he measures 360 with his
    // helmet, it becomes 5 * 330 / 360, about 4.58.
    if (ownHeight > height) hero.object().setLocalScale(hero.object().localScale().x * height / ownHeight);
}
