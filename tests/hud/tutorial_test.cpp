#include <gtest/gtest.h>

#include "battle/effects/MapMarkers.h"
#include "hud/HudBattle.h"

namespace {

// The player's first mission: whatever a lesson asks for can be done as it says, with one finger.
struct Tutorial : testing::Test {
    Tutorial() {
        GE_GameData::setTechLevel(0, true);
        battle.begin("tutorial");
    }
    // False if it doesn't come within a minute.
    bool waitFor(std::string_view what) {
        for (int tenths = 0; tenths < 1800; ++tenths) {
            if (battle.find(what) || Scene::root().find(what)) return true;
            battle.runSeconds(0.1f);
        }
        return false;
    }
    void tapUnderTip() {
        const Vec3 tip = Scene::findAll<UIO_HUDMapMarker>().front()->object().position();
        battle.tapMap({tip.x, 0.0f, tip.z});
    }

    HudBattle battle;
};

TEST_F(Tutorial, IsPlayedWithOneFinger) {
    ASSERT_TRUE(waitFor("TAP UNIT TO SELECT"));
    tapUnderTip();
    ASSERT_TRUE(waitFor("MOVE UNIT TO THIS LOCATION"));
    tapUnderTip();

    ASSERT_TRUE(waitFor("gameSprite_gPanDragHint"));
    for (int times = 0; times < 3; ++times) battle.drag({800.0f, 500.0f}, {500.0f, 200.0f});
    ASSERT_TRUE(waitFor("STAND NEAR TOWER TO REPAIR IT"));
    tapUnderTip();

    ASSERT_TRUE(waitFor("CLOSE"));  // a first tower to build
    battle.tap("CLOSE");
    ASSERT_TRUE(waitFor("BUILD A GATLING TOWER HERE"));
    battle.runSeconds(2.0f);  // the view moves there
    tapUnderTip();
    EXPECT_TRUE(battle.tap("gameSprite_gTowerBtnGatlingLVL1"));

    ASSERT_TRUE(waitFor("TAP ABILITY TO READY IT"));
    battle.tap("customObj_ability");
    ASSERT_TRUE(waitFor("TARGET THE ABILITY ON THIS TOWER"));
    tapUnderTip();
    EXPECT_TRUE(waitFor("Wave 05/05"));
}

}  // namespace
