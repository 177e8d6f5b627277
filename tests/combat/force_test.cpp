/*
 * Exercises area effects and special units on a simulated range: blast waves, the satellite
 * cannon, a disruption field, cultists who cloak, and support helicopters. A test puts units on a
 * fresh ShootingRange, starts the effect through the map or the unit factory, then advances frames
 * or seconds and reads damage, health, cloaking or position. Nothing happens between those run
 * calls, so the number of frames run is part of what is tested. Positions are chosen on either
 * side of a limit, so that one unit is reached and another is not.
 */
#include <gtest/gtest.h>

#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "combat/ShootingRange.h"
#include "combat/forces/GE_DynamicForce_BlastWave.h"
#include "combat/forces/GE_DynamicForce_SatCannon.h"

TEST(BlastWave, StrikesEachEnemyOnceAsItReachesHim) {
    ShootingRange range;
    GE_BaseEnemy& near = range.dummy({.distance = 100.0f});
    GE_BaseEnemy& far = range.dummy({.distance = 700.0f});
    range.run(1);
    GE_DynamicForce_BlastWave& wave =
        *range.map().spawnBlastWave(range.site->object().position(), ENUM_WaveType::energy);
    // He stands nearer than the far one but joins after the wave was spawned, and the last check
    // wants him spared. A wave that struck whoever is inside at the moment would fail there.
    GE_BaseEnemy& late = range.dummy({.distance = 200.0f});
    wave.energyDMG = 100.0f;
    range.run(45);  // it has grown to 910, and acts within 643
    const float once = ShootingRange::damageOf(near);
    EXPECT_GT(once, 0.0f);
    EXPECT_EQ(ShootingRange::damageOf(far), 0.0f);
    // After 75 frames the far one has been reached as well. Exact equality shows two things: the
    // near one was not struck again, and distance doesn't weaken the wave.
    range.run(30);
    EXPECT_EQ(ShootingRange::damageOf(near), once);
    EXPECT_EQ(ShootingRange::damageOf(far), once);
    EXPECT_EQ(ShootingRange::damageOf(late), 0.0f);
}

TEST(BlastWave, OfAntirealityNowAndThenMakesATowerStronger) {
    ShootingRange range;
    const GE_BaseTower& tower = range.build("gatling");
    const auto isStronger = [&] { return tower.arbitraryDynamicDMGBonusMultipier > 0.5f; };
    // A single wave may leave the tower as it is, so up to 50 are sent, three frames apart. The
    // loop ends at the first one that lifts the bonus above 0.5.
    for (int waves = 0; waves < 50 && !isStronger(); ++waves) {
        range.map().spawnBlastWave(tower.object().position(), ENUM_WaveType::antiReality);
        range.run(3);
    }
    EXPECT_TRUE(isStronger());
}

TEST(SatelliteCannon, GoesOnlyAsLongAsItHasTargets) {
    ShootingRange range;
    GE_BaseEnemy& enemy = range.dummy({});
    range.run(1);
    const Vec3 place = enemy.object().position();
    // The limit lies at 200 around the enemy: 201 away the call has to refuse, 199 away it has to
    // start.
    EXPECT_FALSE(range.map().initiateSatCannon(place + Vec3(201.0f, 0.0f, 0.0f), nullptr, 30.0f));
    EXPECT_TRUE(range.map().initiateSatCannon(place + Vec3(199.0f, 0.0f, 0.0f), nullptr, 30.0f));
    enemy.destruct();
    range.runSeconds(1.0f);
    EXPECT_TRUE(Scene::root().getAllBelow<GE_DynamicForce_SatCannon>().empty());
}

TEST(DisruptionField, EndsTheFightsInside) {
    ShootingRange range;
    GE_BaseHero& hero = range.hero(ENUM_HeroClass::assault);
    // With a million health he outlives the whole test, and without weapon range he can't end the
    // fight himself by shooting the enemy.
    hero.setUnitHealth(1e6f);
    hero.weapon()->setWpnRange(0.0f);
    GE_BaseEnemy& enemy = range.dummy({.distance = 60.0f});
    ASSERT_TRUE(range.waitFor([&] { return hero.getHealthP() < 1.0f; }, 20.0f));
    range.map().spawnConstantFieldAtLocation(enemy.object().position(), nullptr, ENUM_FieldType::disruption);
    range.run(2);
    const float before = hero.getHealth();
    range.runSeconds(10.0f);
    EXPECT_EQ(hero.getHealth(), before);
}

TEST(Cultist, OfAnyNumberAllVanish) {
    ShootingRange range;
    const LogCapture log;
    const Template& kind = Template::named("templates/enemies/horror/cultist");
    for (int count = 0; count < 20; ++count) range.units().spawnEnemyFromPrefab(kind, 0);
    range.runSeconds(17.0f);
    for (const Ref<GE_BaseUnit>& cultist : range.units().getEnemies()) EXPECT_TRUE(cultist->isCloaked());
    EXPECT_TRUE(log.texts(LogLevel::Error).empty());
}

TEST(Cultist, VanishesWithWhomeverIsNear) {
    ShootingRange range;
    GE_BaseEnemy& friendly = range.dummy({.distance = 300.0f});
    GE_BaseEnemy& stranger = range.dummy({.distance = 800.0f});
    const Template& kind = Template::named("templates/enemies/horror/cultist");
    GE_BaseEnemy& cultist = *range.units().spawnEnemyFromPrefab(kind, 0);
    // He has to stay beside the friendly one, since the cloak depends on who is near when it
    // starts.
    cultist.canMove = false;
    cultist.setPosition(friendly.object().position() + Vec3(100.0f, 0.0f, 0.0f));
    range.runSeconds(15.0f);
    EXPECT_FALSE(cultist.isCloaked());
    range.runSeconds(2.0f);
    EXPECT_TRUE(cultist.isCloaked() && friendly.isCloaked());
    EXPECT_FALSE(stranger.isCloaked());
    // Stepping by single frames catches a cloak that drops for one frame, which a look after two
    // seconds would miss.
    for (int frame = 0; frame < 120; ++frame) {
        range.run(1);
        ASSERT_TRUE(cultist.isCloaked()) << "he may not flicker";
    }
    range.runSeconds(8.0f);
    EXPECT_FALSE(cultist.isCloaked() || friendly.isCloaked());
}

// They came at different times, and stand at the HQ together. Somebody must get the chance to shoot at them.
TEST(Cultist, TakesNoTurnsWithAnother) {
    ShootingRange range;
    const Template& kind = Template::named("templates/enemies/horror/cultist");
    std::vector<GE_BaseEnemy*> cultists;
    for (const float place : {0.0f, 100.0f}) {
        GE_BaseEnemy& cultist = *range.units().spawnEnemyFromPrefab(kind, 0);
        cultist.canMove = false;
        cultist.setPosition({place, 0.0f, 800.0f});
        cultists.push_back(&cultist);
        // The second arrives 7.5 seconds after the first. If each kept to his own rhythm, one
        // could hide while the other shows himself.
        range.runSeconds(7.5f);
    }
    int visible = 0;
    constexpr int seconds = 60;
    for (int second = 0; second < seconds; ++second) {
        range.runSeconds(1.0f);
        // A second counts only if neither is cloaked at its end. More than 15 of the 60 have to
        // count.
        visible += std::ranges::none_of(cultists, &GE_BaseEnemy::isCloaked);
    }
    EXPECT_GT(visible, seconds / 4);
}

TEST(Helicopter, ComesFromTheHerosSideAndLeavesWhenItsTimeIsUp) {
    // Multiplying x by the side mirrors the second round, so the same limits serve for left and
    // right.
    for (const float side : {-1.0f, 1.0f}) {
        ShootingRange range;
        GE_BaseHero& hero = range.hero(ENUM_HeroClass::recon);
        hero.setPosition({10.0f * side, 0.0f, 0.0f});
        range.map().spawnAirSupportAtLocation(hero.object().position(), hero, 5.0f);
        // The Ref is kept because it turns empty when the helicopter is destroyed, which the last
        // check relies on.
        const Ref<GE_BaseUnit> chopper = range.units().getSupportVehicles().at(0);
        EXPECT_GT(chopper->x() * side, 900.0f);
        EXPECT_FALSE(chopper->isValidAggressionTarget());
        range.runSeconds(5.0f);
        EXPECT_LT(chopper->x() * side, 500.0f);
        range.runSeconds(20.0f);
        EXPECT_FALSE(chopper);
    }
}
