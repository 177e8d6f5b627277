#include <gtest/gtest.h>

#include "combat/ShootingRange.h"
#include "combat/status/UnitAffectors.h"
#include "gamedata/kinds/TowerTable.h"

namespace {

// All but those that help, and the one whose drone fights for it.
std::vector<std::string> shootingTowers() {
    std::vector<std::string> names;
    for (const TowerKind& kind : TowerTable::towerKinds())
        if (kind.id != "healthGun" && kind.id != "shieldEmitter" && kind.id != "velocadrone") names.push_back(kind.id);
    return names;
}

}  // namespace

TEST(Towers, OfEveryKindAndLevelHurtWhoComesNear) {
    ShootingRange range;
    for (const std::string& kind : shootingTowers()) {
        float ofLowerLevel = 0.0f;
        for (const int level : {1, 2, 3}) {
            range.build(kind, level);
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == "AABattery"});
            range.runSeconds(20.0f);
            const float damage = ShootingRange::damageOf(enemy);
            EXPECT_GT(damage, ofLowerLevel) << kind << level;
            ofLowerLevel = damage;
            enemy.destruct();
        }
        range.site->sell();
        range.runSeconds(3.0f);  // what still flies is not for the next one
    }
}

TEST(Towers, DoTheSameDamageInFastForward) {
    ShootingRange range;
    for (const std::string& kind : shootingTowers()) {
        const auto damageAt = [&](float speed) {
            range.build(kind, 2).weapon()->criticlChance = 0.0f;
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == "AABattery"});
            GE_Main::instance()->ffTimeScaleMultiplier = speed;
            range.runSeconds(120.0f / speed);
            GE_Main::instance()->ffTimeScaleMultiplier = 1.0f;
            const float damage = ShootingRange::damageOf(enemy);
            enemy.destruct();
            range.site->sell();
            return damage;
        };
        const float usual = damageAt(1.0f);
        EXPECT_NEAR(damageAt(4.0f), usual, usual * 0.1f) << kind;
    }
}

TEST(Towers, LeaveAloneWhatTheyCannotHit) {
    ShootingRange range;
    struct Case {
        const char* kind;
        bool inTheAir;
    };
    for (const Case& its : {Case{"AABattery", false}, Case{"disruptorchet", true}}) {
        range.build(its.kind);
        GE_BaseEnemy& enemy = range.dummy({.inTheAir = its.inTheAir});
        range.runSeconds(5.0f);
        EXPECT_FLOAT_EQ(ShootingRange::damageOf(enemy), 0.0f) << its.kind;
        enemy.destruct();
    }
}

TEST(Towers, LendTheirBoostToTheirDrone) {
    ShootingRange range;
    GE_BaseTower& tower = range.build("velocadrone", 3);
    range.runSeconds(10.0f);  // it takes off
    const auto damageIn = [&](float seconds) {
        GE_BaseEnemy& enemy = range.dummy({});
        range.runSeconds(seconds);
        const float damage = ShootingRange::damageOf(enemy);
        enemy.destruct();
        return damage;
    };
    const float usual = damageIn(30.0f);
    giveEffect<GE_UnitAffector_DMGBoost>(tower, 60.0f).boostAmount = 1.0f;
    EXPECT_NEAR(damageIn(30.0f) / usual, 2.0f, 0.3f);
}
