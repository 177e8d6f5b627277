#include <gmock/gmock.h>

#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"

namespace {

struct LevelSelectTest : testing::Test {
    LevelSelectTest() {
        game.waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
    }
    void open() {
        UI_MenuSystem::instance()->openUIScreen("levelSelect");
        ASSERT_TRUE(game.waitFor("levelSelect"));
    }
    PlayedGame game;
};

TEST_F(LevelSelectTest, OpensWhatComesNext) {
    open();
    EXPECT_TRUE(game.sees("1 - TUTORIAL"));
    EXPECT_TRUE(game.sees("2 - LOCKED"));
    GE_GameData::setCampaignLevelRecord("tutorial", 2);
    GE_GameData::setCampaignLevelRecord("surrounded", 3);  // the fifth; whatever happened in between
    open();
    EXPECT_TRUE(game.sees("6 - SCREW FOREST"));
    EXPECT_TRUE(game.sees("7 - LOCKED"));
    EXPECT_TRUE(game.sees("5 / 84"));
}

TEST_F(LevelSelectTest, EndlessMissionsOpenForStars) {
    open();
    game.tap("ENDLESS");
    game.run(30);
    EXPECT_TRUE(GE_Main::instance()->endlessMode);
    EXPECT_TRUE(game.sees("E1 - LOCKED"));
}

}  // namespace
