/*
 * Drops one coin at a hero and another out of his reach, and checks that the first is collected
 * and the second disappears with time.
 */
#include <gtest/gtest.h>

#include "battle/Battle.h"
#include "battle/heroes/GE_CashLoot.h"

TEST(Loot, IsForWhoeverTouchesItInTime) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(8.0f);
    const GE_BaseHero& hero = *battle.units().getHero(0);
    const auto drop = [&](Vec3 place) {
        Ref<GE_CashLoot> coin =
            battle.map().createTypedObjectFromPrefab<GE_CashLoot>(BruntkeepAssets::instance()->lootCoin);
        coin->object().setPosition(place + Vec3(0.0f, 60.0f, 0.0f));
        return coin;
    };
    const Ref<GE_CashLoot> near = drop(hero.object().position()),
                           far = drop(hero.object().position() + Vec3(400.0f, 0.0f, 0.0f));
    battle.runSeconds(3.0f);
    EXPECT_FALSE(near);
    EXPECT_TRUE(far);
    // 22 seconds after the drop; the far coin was still there at 3.
    battle.runSeconds(19.0f);
    EXPECT_FALSE(far);
}
