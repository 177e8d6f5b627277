/*
 * Fires each kind of projectile twice from the pool and checks that the second flight repeats the
 * first. fly() launches a shot at a new dummy, records its place in each frame until it sleeps,
 * and returns path and damage. A projectile that keeps anything from its earlier flight shows it
 * in one of the two.
 */
#include <gtest/gtest.h>

#include "battle/core/weapons/GE_BaseProjectile.h"
#include "combat/ShootingRange.h"
#include "engine/math/Random.h"

namespace {

struct Flight {
    const GE_BaseProjectile* shot;
    std::vector<Vec3> way;
    float damage = 0.0f;
};

Flight fly(ShootingRange& range, const Template& kind) {
    GE_BaseEnemy& victim = range.dummy({.distance = 400.0f});
    // The same seed before both launches makes their random choices equal.
    Random::seed(3);
    auto& shot = *range.map().reuseObjectFromPrefab<GE_BaseProjectile>(kind);
    shot.launch({.position = range.site->object().position() + Vec3(0.0f, 60.0f, 0.0f), .target = &victim});
    Flight flight{.shot = &shot};
    for (int frame = 0; frame < 600 && shot.isAwake(); ++frame) {
        flight.way.push_back(shot.object().position());
        // A shot that kept this increase would do more damage on its second flight.
        shot.dmgPhysical += 1.0f;  // as Styx and others change theirs
        range.run(1);
    }
    EXPECT_FALSE(shot.isAwake()) << "still flies";
    flight.damage = ShootingRange::damageOf(victim);
    victim.destruct();
    range.run(600 - static_cast<int>(flight.way.size()));  // until its trails and sparks are gone
    return flight;
}

}  // namespace

TEST(Projectiles, FlyAgainAsTheyDidFirst) {
    ShootingRange range;
    for (const char* name : {"rocket", "styxRocket", "airToGroundRocket", "longRangeMissile", "grenade", "eyeball",
                             "clusterBomb", "disruptorBall", "energyPellet", "torpedo"}) {
        SCOPED_TRACE(name);
        const Template& kind = Template::named(std::string("templates/projectiles/") + name);
        const Flight first = fly(range, kind), second = fly(range, kind);
        // Unless the same object came back, the comparison would say nothing about reuse.
        EXPECT_EQ(first.shot, second.shot);
        // Must hold before the loop, which uses one index for both paths.
        ASSERT_EQ(first.way.size(), second.way.size());
        for (size_t frame = 0; frame < first.way.size(); ++frame)
            ASSERT_LT(glm::distance(first.way[frame], second.way[frame]), 0.1f) << "in frame " << frame;
        EXPECT_NEAR(first.damage, second.damage, 0.01f * first.damage);
    }
}
