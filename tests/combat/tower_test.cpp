#include <gtest/gtest.h>

#include "combat/ShootingRange.h"

TEST(Towers, OfEveryKindAndLevelHurtWhoComesNear) {
    ShootingRange range;
    for (const char* kind : {"gatling", "blamwitzer", "pulseCannon", "omnicannon", "disruptorchet", "rocket", "needler",
                             "AABattery", "shock"}) {
        float ofLowerLevel = 0.0f;
        for (const int level : {1, 2, 3}) {
            range.build(kind, level);
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == std::string_view("AABattery")});
            range.runSeconds(20.0f);
            const float damage = ShootingRange::damageOf(enemy);
            EXPECT_GT(damage, ofLowerLevel) << kind << level;
            ofLowerLevel = damage;
            enemy.destruct();
        }
        range.site->sell();
    }
}

TEST(Towers, DoTheSameDamageInFastForward) {
    ShootingRange range;
    for (const char* kind : {"gatling", "blamwitzer", "pulseCannon", "omnicannon", "disruptorchet", "rocket", "needler",
                             "AABattery", "shock"}) {
        const auto damageAt = [&](float speed) {
            range.build(kind, 2).weapon()->criticlChance = 0.0f;
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == std::string_view("AABattery")});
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
