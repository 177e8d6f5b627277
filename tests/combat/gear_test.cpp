#include <gtest/gtest.h>

#include "combat/ShootingRange.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "gamedata/kinds/GearLists.h"

namespace {

class ArmouryRange : public ShootingRange {
public:
    ArmouryRange() { BruntkeepAssets::LoadHeroViewTextures(); }
};
bool hasPicture(const std::string& name) { return RVAtlasLoader::checkSpriteExists(name); }

}  // namespace

// What splashes, or sends parts of itself to others, does less to one enemy alone.
TEST(HeroGear, EachWeaponDoesWhatTheShopSaysAndMoreThanTheOneBefore) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses()) {
        float ofOneBefore = 0.0f;
        for (const std::string& name : GearLists::GetWeaponList(kind.id)) {
            GE_BaseHero& hero = range.hero(kind.id, {.weapon = name});
            const float promised = hero.weapon()->dps();
            hero.weapon()->criticlChance = 0.0f;  // luck would count for much in half a minute
            EXPECT_GT(promised, ofOneBefore) << name;
            EXPECT_TRUE(hasPicture(hero.weapon()->getWeaponIcon())) << name;
            ofOneBefore = promised;

            GE_BaseEnemy& enemy = range.dummy({.distance = hero.weapon()->range * 0.75f});
            constexpr float seconds = 30.0f;
            range.runSeconds(seconds);
            const float dealt = ShootingRange::damageOf(enemy) / seconds;
            EXPECT_GT(dealt, promised * 0.4f) << name;
            EXPECT_LT(dealt, promised * 1.5f) << name;
            enemy.destruct();
            hero.destruct();
        }
    }
}

TEST(HeroGear, EachSuitProtectsMoreThanNone) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses())
        for (const std::string& name : GearLists::GetArmourList(kind.id)) {
            GE_BaseHero& hero = range.hero(kind.id, {.armour = name});
            ASSERT_TRUE(hero.getArmour()) << name;
            EXPECT_EQ(hero.getArmour()->armourClass, kind.armour) << name;
            EXPECT_TRUE(hasPicture(hero.getArmour()->armourIconName)) << name;
            EXPECT_GT(hero.healthBase, static_cast<float>(hero.datafile->getHeroHealth())) << name;
            EXPECT_LT(hero.phys_dmg_multiplyer, 1.0f) << name;
            EXPECT_GE(hero.getArmour()->coinCostOverride, 0) << name;
            hero.destruct();
        }
}

TEST(HeroGear, IsHeldTowardsTheEnemy) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses()) {
        GE_BaseHero& hero = range.hero(kind.id);
        GE_BaseEnemy& enemy = range.dummy({.distance = 200.0f, .degrees = 120.0f});
        range.runSeconds(3.0f);
        const Vec3 muzzle = hero.weapon()->barrelExitPosition() - hero.object().position();
        const Vec3 way = enemy.object().position() - hero.object().position();
        EXPECT_GT(glm::dot(glm::normalize(Vec2(muzzle.x, muzzle.z)), glm::normalize(Vec2(way.x, way.z))), 0.7f)
            << kind.name;
        enemy.destruct();
        hero.destruct();
    }
}
