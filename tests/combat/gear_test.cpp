/*
 * Checks the shop's weapons and armour against what they do in battle and what the campaign pays.
 * The tests walk each hero class's gear list in its order, which they take to run from cheap to
 * dear, and compare an item with those before it. Most build a hero with the item on a shared
 * range, measure, and destroy him before the next. The campaign test works from prices and
 * winnings alone. A new item must therefore fit its place in the list by price, by picture and by
 * effect.
 */
#include <gtest/gtest.h>
#include <ranges>

#include "combat/ShootingRange.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "frontend/widgets/GearSample.h"
#include "gamedata/kinds/GearLists.h"

namespace {

class ArmouryRange : public ShootingRange {
public:
    // The base class sets up the range first, then the textures are loaded, so both are there
    // before a test's first line.
    ArmouryRange() { BruntkeepAssets::LoadHeroViewTextures(); }
};
bool hasPicture(const std::string& name) { return RVAtlasLoader::checkSpriteExists(name); }

}  // namespace

// The row of a weapon counts what one enemy takes, with luck as it is on average. What splashes does more to several.
TEST(HeroGear, EachWeaponDoesWhatTheShopSaysAndMoreThanAnyCheaperOne) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses()) {
        struct Result {
            std::string name;
            float promised, toOne, toSix;
        };
        // Starts empty for each class, so weapons are compared only within one class.
        std::vector<Result> cheaper;
        for (const std::string& name : GearLists::GetWeaponList(kind.id)) {
            GE_BaseHero& hero = range.hero(kind.id, {.weapon = name});
            GE_BaseWeapon& weapon = *hero.weapon();
            EXPECT_TRUE(hasPicture(weapon.getWeaponIcon())) << name;
            // A critical hit is reckoned as three times a usual one, so a chance p adds 2p on
            // average: with p = 0.1 the factor is 1.2. Both values must be read before the next
            // line sets the chance to zero. The measured damage is then multiplied by this factor.
            const float promised = weapon.dps(), luck = 1.0f + 2.0f * weapon.criticalChance();
            weapon.criticlChance = 0.0f;  // luck itself would count for much in a minute
            // At 60 percent of its range the weapon reaches its targets without standing at the
            // edge.
            const float distance = weapon.range * 0.6f;
            const Result own{name, promised, luck * range.damageToCrowd(distance, 1),
                             luck * range.damageToCrowd(distance, 6)};
            EXPECT_NEAR(own.toOne / promised, 1.0f, 0.2f) << name;
            for (const Result& other : cheaper) {
                EXPECT_GT(promised, other.promised) << name << " looks worse than " << other.name;
                // Being better in one respect is enough: 5 percent more damage to a single enemy
                // or to a crowd of six. A splash weapon may thus lose to a cheaper one in a duel,
                // but its promised figure must still be higher.
                EXPECT_TRUE(own.toOne > 1.05f * other.toOne || own.toSix > 1.05f * other.toSix)
                    << name << " is no better than " << other.name;
            }
            cheaper.push_back(own);
            hero.destruct();
        }
    }
}

// Some skills do most for slow weapons, others for those that load for long.
TEST(HeroGear, IsWorthItsPriceForMastersToo) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses())
        for (const int rank : {1, 3, 5, 10, 15}) {
            // The comparison starts afresh for each class and rank, so the first weapon only has
            // to do more than nothing.
            float ofOneBefore = 0.0f;
            for (const std::string& name : GearLists::GetWeaponList(kind.id)) {
                const HeroRecord record = ShootingRange::recruit(kind.id, {.weapon = name});
                // The tree is a list of lists, and join walks it as one. The skills go into the
                // record before the hero is built from it, so he enters the range with them. A
                // class whose tree has none of the three is measured without any.
                for (const TreeSkill& skill : *Skills::getSkillTree(kind.id) | std::views::join)
                    if (skill.id == "pistolGenius" || skill.id == "mgAdept" || skill.id == "reloadAdept")
                        record->addSkillBySkillName(skill, rank);
                GE_BaseHero& hero = range.build(record);
                EXPECT_GT(hero.weapon()->dps(), ofOneBefore) << name << " at rank " << rank;
                ofOneBefore = hero.weapon()->dps();
                hero.destruct();
            }
        }
}

// Whoever saves all that the campaign pays can't have the best before its second half, and finds something new on each
// shelf until then. Whoever earns no gems can have all but the best.
TEST(HeroGear, HasItsTimeInTheCampaign) {
    ArmouryRange range;
    std::vector<Price> savings = {
        {Progress::getNumHeroCoins(), Progress::getNumGems()}};  // by missions won with three stars
    const int missions = static_cast<int>(LevelList::getCampaignLevels().size());
    for (int number = 0; number < missions; ++number) {
        LevelList::currentLevelNum = number;
        // The result is left in CoinsToGive and GemsToGive, which the next mission overwrites, so
        // it is added to the savings at once. Entry n of savings is what one owns after n
        // missions, entry 0 what one starts with.
        range.map().CalculateWinnings(true, 3, 3);
        savings.push_back(
            {savings.back().coins + range.map().CoinsToGive, savings.back().gems + range.map().GemsToGive});
    }
    // Returns the index of the first entry that covers coins and gems together. If a mission paid
    // 100 coins and one began with none, a price of 250 would give 3. A price that is never
    // reached gives missions + 1, which fails the upper limit below.
    const auto missionsFor = [&](const Price& price) {
        return std::ranges::find_if(
                   savings,
                   [&](const Price& saved) { return saved.coins >= price.coins && saved.gems >= price.gems; }) -
               savings.begin();
    };

    // The first item must be free, and each later one must cost at least a quarter more coins than
    // the one before. The last must come within reach from half of the campaign on, but before two
    // thirds: of 30 missions, after 15 to 19. The ones between may not cost gems.
    const auto check = [&](const std::vector<std::string>& shelf, const auto& priceOf) {
        Price before = priceOf(shelf.front());
        EXPECT_EQ(before.coins + before.gems, 0) << shelf.front() << " comes with its owner";
        for (const std::string& name : shelf | std::views::drop(1)) {
            const Price price = priceOf(name);
            EXPECT_GE(price.coins, before.coins * 5 / 4) << name;
            EXPECT_GE(missionsFor(price), missionsFor(before)) << name;
            if (name == shelf.back()) {
                EXPECT_GE(missionsFor(price), missions / 2) << name;
                EXPECT_LT(missionsFor(price), missions * 2 / 3) << name << " must be worth having for a while";
            } else {
                EXPECT_EQ(price.gems, 0) << name;
            }
            before = price;
        }
    };
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    // Being generic, it serves weapon and armour samples alike. The sample is a temporary that
    // lives until the price has been copied out of it.
    const auto ask = [](const auto& sample) {
        return Price{sample.gear()->calculateCoinCost(), sample.gear()->calculateGemCost()};
    };
    for (const HeroClass& kind : heroClasses()) {
        check(GearLists::GetWeaponList(kind.id), [&](const std::string& name) {
            return ask(GearSample<GE_BaseWeapon>(assets.getHeroWeaponByName(name)));
        });
        check(GearLists::GetArmourList(kind.id), [&](const std::string& name) {
            return ask(GearSample<GE_BaseArmour>(assets.getHeroArmourByName(name)));
        });
    }
}

// Those against one kind of damage protect equally.
TEST(HeroGear, DearerSuitsProtectNoLess) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses()) {
        float ofOneBefore = 0.0f;
        for (const std::string& name : GearLists::GetArmourList(kind.id)) {
            GE_BaseHero& hero = range.hero(kind.id, {.armour = name});
            ASSERT_TRUE(hero.getArmour()) << name;
            EXPECT_EQ(hero.getArmour()->armourClass, kind.armour) << name;
            EXPECT_TRUE(hasPicture(hero.getArmour()->armourIconName)) << name;
            EXPECT_GT(hero.healthBase, static_cast<float>(hero.datafile->getHeroHealth())) << name;
            // The sum of the three multipliers stands for an even mix of damage. With 300 health
            // and multipliers of 1, 1 and 0.5 the protection is 120, and it is the same whichever
            // kind is halved.
            const float taken = hero.phys_dmg_multiplyer + hero.energy_dmg_multiplyer + hero.fire_dmg_multiplyer;
            const float protection = hero.healthBase / taken;
            // The factor leaves room for rounding between suits that are meant to be equal.
            EXPECT_GE(protection, ofOneBefore * 0.999f) << name;
            ofOneBefore = protection;
            hero.destruct();
        }
    }
}

TEST(HeroGear, IsHeldTowardsTheEnemy) {
    ArmouryRange range;
    for (const HeroClass& kind : heroClasses()) {
        GE_BaseHero& hero = range.hero(kind.id);
        // At 120 degrees he has to turn first, and he gets three seconds for that.
        GE_BaseEnemy& enemy = range.dummy({.distance = 200.0f, .degrees = 120.0f});
        range.runSeconds(3.0f);
        const Vec3 muzzle = hero.weapon()->barrelExitPosition() - hero.object().position();
        const Vec3 way = enemy.object().position() - hero.object().position();
        // Height is left out, so only the direction on the ground counts. A product above 0.7
        // allows about 45 degrees to either side.
        EXPECT_GT(glm::dot(glm::normalize(Vec2(muzzle.x, muzzle.z)), glm::normalize(Vec2(way.x, way.z))), 0.7f)
            << kind.name;
        enemy.destruct();
        hero.destruct();
    }
}

// He leads a moving target. The next one, who stands beside it, has not moved.
TEST(Bombardier, AimsAtHisNextTargetAndNotFarBeyond) {
    ShootingRange range;
    GE_BaseHero& hero = range.hero(ENUM_HeroClass::bombardier);
    const Ref<GE_BaseEnemy> first = range.dummy({.distance = 250.0f});
    range.dummy({.distance = 250.0f, .degrees = 40.0f});
    ASSERT_TRUE(range.waitFor([&] { return hero.isTargeting(*first); }, 5.0f));
    range.runSeconds(1.0f);
    first->destruct();
    // The wait ends as soon as he has a target again. The lead is thus read early, when one left
    // over from the first target would still show.
    ASSERT_TRUE(range.waitFor([&] { return hero.getAggressionTarget(); }, 5.0f));
    EXPECT_LT(glm::length(hero.weapon()->weaponLead), 1.0f);
}
