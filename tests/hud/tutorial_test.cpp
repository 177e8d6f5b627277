#include "hud/HudBattle.h"
#include "hud/Lessons.h"

namespace {

struct Tutorial : testing::Test {
    Tutorial() {
        GE_GameData::setTechLevel(0, true);
        battle.begin("tutorial");
    }
    HudBattle battle;
    Pupil<HudBattle> player{battle};
};

TEST_F(Tutorial, IsPlayedWithOneFinger) {
    player.learn();
    EXPECT_TRUE(player.waitToSee("Wave 05/05"));
}

TEST_F(Tutorial, LetsThePlayerBuildWhereHeLikes) {
    ASSERT_NO_FATAL_FAILURE(player.learnToLead());
    ASSERT_TRUE(player.waitToSee("BUILD A GATLING TOWER HERE"));
    battle.run(90);
    const UnitList& towers = battle.units().getTowers();
    battle.tapOnMap(**std::ranges::max_element(towers, {}, [](const Ref<GE_BaseUnit>& tower) { return tower->x(); }));
    ASSERT_TRUE(player.tap("gameSprite_gTowerBtnGatlingLVL1"));
    battle.run(30);
    EXPECT_FALSE(battle.find("BUILD A GATLING TOWER HERE"));
}

}  // namespace
