#include <gtest/gtest.h>

#include "hud/HudBattle.h"

TEST(GameplayScreen, OpensWithTheMissionAndHearsTheBattle) {
    HudBattle battle;
    battle.begin("secondContact", 1);
    EXPECT_TRUE(battle.screen().ScreenOpen());
    EXPECT_EQ(&BattleHud::instance(), &battle.screen());
}
