/*
 * Plays a beach level from start to finish or to a chosen moment and checks the outcome: money
 * earned, the headquarters lost, objects left over, a pause that holds, and clones that do not
 * repeat their orders. Each test makes its own Battle, begins the same level and lets some seconds
 * pass before it interferes. The results are then read from the managers, the map or the log.
 */
#include "battle/Battle.h"

#include <gtest/gtest.h>

#include "gamedata/kinds/EnemyKinds.h"

TEST(BattleOnTheBeach, GatlingsShootWhatComesAndItPays) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(2.0f);
    for (size_t i : {0, 1}) battle.map().setTowerInstallationInMotion(battle.tower(i), {.buildName = "gatling"});
    // Read after both towers were ordered, so the comparison covers what comes in during the next
    // 80 seconds.
    const int before = battle.map().buildMoney();
    battle.runSeconds(80.0f);
    EXPECT_GT(battle.map().buildMoney(), before);
    EXPECT_GT(battle.units().getHQ()->getHealthP(), 0.95f);  // a bite at most
}

TEST(BattleOnTheBeach, IsLostWithoutDefence) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(2.0f);
    // The braces copy both lists, so units may leave the managers' lists while this loop walks
    // over them.
    for (const UnitList& defenders : {battle.units().getHeroes(), battle.units().getTowers()})
        for (const Ref<GE_BaseUnit>& defender : defenders) defender->destruct();
    // The headquarters may be gone altogether, so its existence is asked before its health.
    const auto stands = [&] { return battle.units().getHQ() && battle.units().getHQ()->getHealthP() > 0.0f; };
    for (int minute = 0; minute < 15 && stands(); ++minute) battle.runSeconds(60.0f);
    EXPECT_FALSE(stands());
    EXPECT_FALSE(battle.map().wonLevel);
}

// Whatever is in the air, on its way down or still hidden when the player gives up.
TEST(BattleOnTheBeach, LeavesNothingBehind) {
    Battle battle;
    std::vector<size_t> leftovers;
    for (int times = 0; times < 3; ++times) {
        battle.begin("secondContact", 1);
        battle.runSeconds(4.0f);
        battle.map().spawnBlastWave({}, ENUM_WaveType::shock);
        battle.map().spawnConstantFieldAtLocation({}, nullptr, ENUM_FieldType::quantum);
        battle.map().spawnBombStrikeAtLocation({}, "fire", 5);
        battle.units().createScientistCloneOf(*battle.units().getHero(0), true, 1.0f);
        // Short enough to end the level while these effects are still under way.
        battle.runSeconds(0.5f);
        GE_Main::instance()->endLevel();
        battle.runSeconds(1.0f);
        // Inactive objects count too, otherwise hidden leftovers would go unnoticed.
        leftovers.push_back(Scene::root().getAllBelow<RVBaseObject>(Search::InactiveToo).size());
    }
    // The first round is left out, so objects made once and then kept do not count as leftovers.
    // Growth from the second to the third does.
    EXPECT_EQ(leftovers[1], leftovers[2]);
}

TEST(BattleOnTheBeach, StandsStillWhileItIsPaused) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(20.0f);
    // Collects the units anew at each call, so units that appear or vanish during the pause change
    // the number compared below.
    const auto units = [&] { return UnitSnapshot(battle.units().getHeroes(), battle.units().getEnemies()); };
    for (const EnemyKind& kind : enemyKinds())
        if (const Template* enemy = BruntkeepAssets::instance()->getEnemyTransformByLookup(kind.name))
            battle.units().spawnEnemyFromPrefab(*enemy, 0);
    // At half health both healing and damage would show in the comparison.
    for (const Ref<GE_BaseUnit>& unit : units()) unit->setCurrentHealth(unit->healthBase * 0.5f);
    battle.runSeconds(1.5f);
    GE_Main::instance()->pauseGame();
    // The frame in which the pause is ordered still moves things, so the first state is taken one
    // frame later.
    battle.run(1);

    const auto state = [&] {
        std::vector<std::tuple<std::string, float, float, float, float>> all;
        for (const Ref<GE_BaseUnit>& unit : units())
            all.emplace_back(unit->object().name(), unit->getHealth(), unit->x(), unit->y(), unit->z());
        return all;
    };
    const auto before = state();
    battle.runSeconds(5.0f);
    const auto after = state();
    // Stops the test on a difference, because the loop below uses one index for both lists.
    ASSERT_EQ(before.size(), after.size());
    for (size_t index = 0; index < before.size(); ++index) EXPECT_EQ(before[index], after[index]);
}

// From their first thought to their last charge, wounded and among enemies; each order costs a search for a path.
TEST(BattleOnTheBeach, ClonesNeverGiveThemselvesOrdersTwice) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(40.0f);
    // Made after the first 40 seconds, so warnings from the heroes' own start do not count.
    const LogCapture log;
    for (const float health : {1.0f, 0.3f}) {
        Ref<GE_BaseHero> clone = battle.units().createScientistCloneOf(*battle.units().getHero(0), true, 0.05f);
        clone->setCurrentHealth(clone->healthBase * health);
        // The reference turns empty when the clone is gone, which ends the loop early. Thirty
        // seconds is the most it may take.
        for (int seconds = 0; seconds < 30 && clone; ++seconds) {
            const UnitList& enemies = battle.units().getEnemies();
            // A tiny hit each second keeps the clone under attack without wearing down its health.
            if (!enemies.empty()) clone->dealDamage(0.01f, GE_GameConst::dmgType::energy, enemies.front().get());
            battle.runSeconds(1.0f);
        }
        EXPECT_FALSE(clone);
    }
    for (const std::string& warning : log.texts(LogLevel::Warning))
        EXPECT_NE(warning, "rapid repeated pathfinding detected");
}
