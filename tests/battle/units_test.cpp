#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <vector>

#include "battle/Battle.h"
#include "battle/core/units/Buildings.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleHud.h"

namespace {

using dmgType = GE_BaseUnit::dmgType;

// A hero and a single enemy, who stands where a test wants him.
struct Duel : testing::Test {
    Duel() {
        battle.begin("secondContact", 1);
        battle.runSeconds(6.0f);
        for (const Ref<GE_BaseUnit>& tower : UnitList(battle.units().getTowers())) tower->destruct();
        hero = *battle.units().getHero(0);
        enemy = *battle.units().spawnEnemyFromPrefab(
            *BruntkeepAssets::instance()->getEnemyTransformByLookup("wartoise"), 0);
        battle.run(1);
    }

    Battle battle;
    Ref<GE_BaseHero> hero;
    Ref<GE_BaseEnemy> enemy;
};

TEST_F(Duel, DamageCountsByItsTypeAndKillsOnce) {
    enemy->setUnitHealth(100.0f);
    enemy->phys_dmg_multiplyer = 0.5f;
    enemy->energy_dmg_multiplyer = 2.0f;
    enemy->fire_dmg_multiplyer = 0.0f;
    const auto hit = [&](dmgType type) {
        const float before = enemy->getHealth();
        enemy->dealDamage(10.0f, type, nullptr);
        return before - enemy->getHealth();
    };
    EXPECT_FLOAT_EQ(hit(dmgType::physical), 5.0f);
    EXPECT_FLOAT_EQ(hit(dmgType::energy), 20.0f);
    EXPECT_FLOAT_EQ(hit(dmgType::fire), 0.0f);
    EXPECT_FLOAT_EQ(hit(dmgType::special), 10.0f);

    const int before = battle.map().buildMoney();
    enemy->killMoney = 7;
    enemy->dealDamage(enemy->getHealth(), dmgType::special, nullptr);
    enemy->killUnit(nullptr);
    EXPECT_EQ(battle.map().buildMoney(), before + 7);
    battle.run(2);
    EXPECT_FALSE(enemy);
}

TEST_F(Duel, ABlastHurtsOneSideAndLessAndLessTowardsItsEdge) {
    GE_BaseUnit& hq = *battle.units().getHQ();
    for (GE_BaseUnit* unit : {static_cast<GE_BaseUnit*>(enemy.get()), &hq}) unit->setUnitHealth(1e5f);
    enemy->phys_dmg_multiplyer = 1.0f;
    const auto hit = [&](GE_BaseUnit& unit, float distance, bool isFromEnemies, bool affectsGround = true) {
        const float before = unit.getHealth();
        const Vec3 point = unit.object().position() + Vec3(distance, 30.0f, 0.0f);
        const SplashDamage damage{.physical = 100.0f, .radius = 200.0f, .affectGroundUnits = affectsGround};
        if (isFromEnemies)
            battle.units().dealRevuRizaSplashDamageAtLocation(point, damage);
        else
            battle.units().dealEnemySplashDamageAtLocation(point, damage);
        return before - unit.getHealth();
    };
    EXPECT_NEAR(hit(*enemy, 0.0f, false), 100.0f, 0.1f);
    EXPECT_NEAR(hit(*enemy, 199.0f, false), 50.0f, 1.0f);
    EXPECT_EQ(hit(*enemy, 201.0f, false), 0.0f);
    EXPECT_EQ(hit(*enemy, 0.0f, false, false), 0.0f);
    EXPECT_EQ(hit(*enemy, 0.0f, true), 0.0f);
    EXPECT_NEAR(hit(hq, 0.0f, true), 100.0f, 0.1f);
    EXPECT_NEAR(hit(hq, 100.0f, true), 56.25f, 0.1f);
    EXPECT_NEAR(hit(hq, 199.0f, true), 0.0f, 0.1f);
    EXPECT_EQ(hit(hq, 0.0f, false), 0.0f);
}

TEST_F(Duel, WhoeverCannotDieIsHealedALittle) {
    GE_BaseUnit& hq = *battle.units().getHQ();
    hq.canDie = false;
    hq.setUnitHealth(1000.0f);
    hq.dealDamage(5000.0f, dmgType::special, nullptr);
    EXPECT_FALSE(hq.isDead());
    EXPECT_FLOAT_EQ(hq.getHealth(), 1000.0f * hq.healSpeed);
}

TEST_F(Duel, ASlowedUnitGetsBackToItsFullSpeed) {
    enemy->applySlow(0.3f, 0.5f);
    battle.run(10);
    EXPECT_FLOAT_EQ(enemy->moveSpeedMultiplyer(), 0.3f);
    battle.runSeconds(3.0f);
    EXPECT_EQ(enemy->moveSpeedMultiplyer(), 1.0f);
}

TEST_F(Duel, AHeroTurnsOnWhoeverHurtHimLast) {
    const Ref<GE_BaseEnemy> leader =
        battle.units().spawnEnemyFromPrefab(*BruntkeepAssets::instance()->getEnemyTransformByLookup("wartoise"), 0);
    hero->canDie = false;
    for (const Ref<GE_BaseEnemy>& target : {enemy, leader}) {
        target->canMove = false;
        target->setUnitHealth(1e9f);
        target->setPosition(hero->object().position() + Vec3(target == leader ? 150.0f : -150.0f, 0.0f, 0.0f));
    }
    const auto keepsLeader = [&] { return leader->genericSortingMetric = 50.0f, hero->isTargeting(*leader); };
    ASSERT_TRUE(battle.waitFor(keepsLeader, 10.0f));
    hero->dealDamage(1.0f, dmgType::physical, enemy.get());
    EXPECT_TRUE(battle.waitFor([&] { return hero->isTargeting(*enemy); }, 9.0f));
}

// He comes from the player's own ranks, with the same tube.
TEST_F(Duel, AVillainHurtsThePlayersSideAndDiesLikeAnEnemy) {
    struct Panel : BattleHud {
        Panel() { open(*this); }
        ~Panel() override { close(*this); }
        void OpenHeroDiedPanel(const HeroRecord&) override { isOpen = true; }
        bool isOpen = false;
    } panel;
    battle.map().handleEngineEvent("spawnVillain", 0.0f);
    const Ref<GE_BaseUnit> villain = battle.units().getVillains().at(0);
    hero->canDie = false;
    hero->weapon()->setWpnRange(0.0f);
    villain->setPosition(hero->object().position() + Vec3(200.0f, 0.0f, 0.0f));
    enemy->canMove = false;
    enemy->setPosition(hero->object().position() + Vec3(20.0f, 0.0f, 0.0f));
    EXPECT_TRUE(battle.waitFor([&] { return hero->getHealthP() < 0.5f; }, 20.0f)) << "he is no match for a hero";
    EXPECT_EQ(enemy->getHealthP(), 1.0f);

    villain->killUnit(nullptr);
    battle.runSeconds(4.0f);
    EXPECT_FALSE(villain);
    EXPECT_FALSE(panel.isOpen);
    EXPECT_EQ(GE_Main::instance()->engineTimeScaleMultiplier, 1.0f);
}

TEST_F(Duel, AtTheHQAHeroDrawsItAsideOnceItIsHurtEnough) {
    battle.units().getHQ()->canDie = false;
    enemy->setUnitHealth(1000000.0f);
    enemy->setMood({.temper = 20.0f});
    enemy->setHQMode();
    enemy->setPosition(battle.units().getHQ()->object().position() + Vec3(0.0f, 0.0f, 180.0f));
    hero->setPosition(enemy->object().position() + Vec3(60.0f, 0.0f, 0.0f));
    hero->canDie = false;
    battle.run(2);
    enemy->dealDamage(100000.0f, dmgType::special, hero.get());
    EXPECT_TRUE(enemy->isTargeting(*battle.units().getHQ()));
    enemy->dealDamage(150000.0f, dmgType::special, hero.get());
    EXPECT_TRUE(enemy->isTargeting(*hero));
    battle.runSeconds(1.0f);
    hero->setPosition({-900.0f, 0.0f, 900.0f});
    battle.runSeconds(7.0f);
    EXPECT_TRUE(enemy->isTargeting(*battle.units().getHQ()));
}

// From anywhere to anywhere, in small steps: nobody gets caught, and nobody walks through a wall.
TEST(Buildings, AreWalkedRound) {
    constexpr float stride = 5.0f, hqRadius = 125.0f, towerRadius = 60.0f;
    const Vec3 hq(0.0f, 0.0f, 0.0f), towers[] = {{280.0f, 0.0f, 0.0f}, {0.0f, 0.0f, 280.0f}, {-240.0f, 0.0f, -200.0f}};
    Buildings buildings;
    buildings.add(hq, hqRadius);
    for (const Vec3& tower : towers) buildings.add(tower, towerRadius);
    Random::seed(Battle::seed());
    const auto anyPlace = [&] {
        return buildings.beside({Random::between(-600.0f, 600.0f), 0.0f, Random::between(-600.0f, 600.0f)});
    };
    for (int walk = 0; walk < 2000; ++walk) {
        Vec3 place = anyPlace();
        const Vec3 start = place, goal = anyPlace();
        const float mostSteps = (glm::distance(start, goal) + 1000.0f) / stride;
        int steps = 0;
        for (; glm::distance(place, goal) > stride && steps < mostSteps; ++steps) {
            place += normalizedOrZero(buildings.wayAround(place, goal) - place) * stride;
            ASSERT_GT(glm::distance(place, hq), hqRadius);
            for (const Vec3& tower : towers) ASSERT_GT(glm::distance(place, tower), towerRadius);
        }
        ASSERT_LT(steps, mostSteps) << "from " << start.x << ' ' << start.z << " to " << goal.x << ' ' << goal.z;
    }
}

TEST_F(Duel, AHeroGoesRoundTheHQAndStepsAsideForATower) {
    const Vec3 hq = battle.units().getHQ()->object().position();
    hero->setPosition(hq + Vec3(-300.0f, 0.0f, 10.0f));
    const Vec3 goal = hq + Vec3(300.0f, 0.0f, 0.0f);
    hero->setTargetPosition(goal);
    float nearest = 1e6f;
    EXPECT_TRUE(battle.waitFor(
        [&] {
            nearest = std::min(nearest, glm::distance(hero->groundPosition, hq));
            return glm::distance(hero->groundPosition, goal) < 40.0f;
        },
        30.0f));
    EXPECT_GT(nearest, 125.0f);

    hero->setTargetPosition(hq + Vec3(20.0f, 0.0f, 30.0f));
    battle.runSeconds(5.0f);
    EXPECT_NEAR(glm::distance(hero->groundPosition, hq), 150.0f, 25.0f) << "he stops at its wall";

    GE_BaseTower& tower = *battle.units().spawnTowerFromPrefab(BruntkeepAssets::instance()->tower_installPoint);
    tower.setPosition(hero->object().position() + Vec3(0.0f, 0.0f, 40.0f));
    tower.installTurretByName("gatling", {.level = 1});
    battle.runSeconds(4.0f);
    EXPECT_GT(glm::distance(hero->object().position(), tower.object().position()), 60.0f);
}

// Those who bite at its wall, those who shoot behind them.
TEST_F(Duel, ACrowdStandsSideBySideAroundTheHQ) {
    constexpr int biters = 9, shooters = 60;
    GE_BaseUnit& hq = *battle.units().getHQ();
    hq.canDie = false;
    hero->destruct();
    enemy->destruct();
    std::vector<Ref<GE_BaseEnemy>> crowd;
    for (int index = 0; index < biters + shooters; ++index) {
        const char* kind = index < biters ? "zombie" : "cultist";
        crowd.emplace_back(
            battle.units().spawnEnemyFromPrefab(*BruntkeepAssets::instance()->getEnemyTransformByLookup(kind), 0));
        crowd.back()->setPosition(hq.object().position() + Vec3(0.0f, 0.0f, 400.0f + static_cast<float>(index)));
        crowd.back()->setHQMode();
    }
    battle.runSeconds(30.0f);
    for (const Ref<GE_BaseEnemy>& one : crowd) {
        EXPECT_GT(glm::distance(one->groundPosition, hq.groundPosition), 125.0f);
        const float reach = std::sqrt(one->attackRadius() * one->attackRadius() + hq.targettableSqrRangeExtendModifier);
        EXPECT_LT(glm::distance(one->groundPosition, hq.groundPosition), reach) << one->unitName;
        EXPECT_TRUE(one->doLOSRayCastOnTarget(&hq, true));
        for (const Ref<GE_BaseEnemy>& other : crowd) {
            if (other == one) break;
            EXPECT_GT(glm::distance(one->groundPosition, other->groundPosition), 30.0f);
        }
    }
}

// There a tower stands so near to the road that whoever stops to hit it would do so in its middle.
TEST(Towers, AreHitFromOutside) {
    constexpr float towerRadius = 60.0f;
    Battle battle;
    battle.begin("eternalMarch", 29, "endless");
    battle.runSeconds(6.0f);
    battle.mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
    battle.units().getHQ()->canDie = false;
    UnitList towers = battle.units().getTowers();
    std::erase_if(towers, [](const Ref<GE_BaseUnit>& tower) { return tower->asTower()->isHQTower; });
    for (const Ref<GE_BaseUnit>& tower : towers) {
        tower->asTower()->installTurretByName("gatling", {.level = 1});
        tower->weapon()->setWpnRange(0.0f);
        tower->setUnitHealth(1e6f);
    }
    std::map<const GE_BaseUnit*, int> secondsInside;
    for (int second = 0; second < 90; ++second) {
        if (second < 20) {
            const char* kind = second % 2 == 0 ? "kaiserCrab" : "mobilityButcher";
            GE_BaseEnemy& enemy = *battle.units().spawnEnemyFromPrefab(
                *BruntkeepAssets::instance()->getEnemyTransformByLookup(kind), second % 2);
            enemy.setUnitHealth(1e7f);
            enemy.setMood({.towerAggression = 15.0f});
        }
        battle.runSeconds(1.0f);
        for (const Ref<GE_BaseUnit>& enemy : battle.units().getEnemies()) {
            const bool isInside = std::ranges::any_of(towers, [&](const Ref<GE_BaseUnit>& tower) {
                return glm::distance(enemy->groundPosition, tower->groundPosition) < towerRadius;
            });
            int& seconds = secondsInside[enemy.get()];
            seconds = isInside ? seconds + 1 : 0;
            ASSERT_LT(seconds, 3);  // he may brush against it as he passes
        }
    }
    EXPECT_TRUE(std::ranges::any_of(towers, [](const Ref<GE_BaseUnit>& tower) { return tower->getHealthP() < 1.0f; }));
}

}  // namespace
