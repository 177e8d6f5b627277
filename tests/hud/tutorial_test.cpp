#include "hud/HudBattle.h"
#include "hud/Lessons.h"

TEST(Tutorial, IsPlayedWithOneFinger) {
    HudBattle battle;
    GE_GameData::setTechLevel(0, true);
    battle.begin("tutorial");
    Pupil player(battle);
    player.learn();
    EXPECT_TRUE(player.waitToSee("Wave 05/05"));
}
