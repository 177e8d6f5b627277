#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "frontend/MortalGame.h"
#include "gamedata/GE_GameData.h"
#include "hud/Lessons.h"

namespace {

struct WayThrough : testing::Test {
    void start() {
        ASSERT_TRUE(game.start());
        ASSERT_TRUE(game->tap("START GAME"));
        ASSERT_TRUE(game->waitFor("saveSlot"));
    }
    void beginMission(std::string_view row) {
        ASSERT_TRUE(game->waitFor("levelSelect"));
        ASSERT_TRUE(game->tap(row)) << row;
        ASSERT_TRUE(game->waitFor("missionView"));
        ASSERT_TRUE(game->tap("BEGIN"));
        ASSERT_TRUE(game->waitFor("gameplay"));
    }
    MortalGame game;
};

TEST_F(WayThrough, LeadsFromAnEmptySlotIntoTheSecondMission) {
    start();
    ASSERT_TRUE(game->tap("customObj_frameA"));
    ASSERT_TRUE(game->waitFor("storyIntro"));
    game->tap("customObj_BG");
    ASSERT_TRUE(game->tap("SKIP"));
    ASSERT_TRUE(game->waitFor("newTeamMember"));
    ASSERT_TRUE(game->tap("CONTINUE"));
    ASSERT_TRUE(game->waitFor("gameplay"));
    game.kill();

    start();
    ASSERT_TRUE(game->tap("GAME A"));
    beginMission("1 - TUTORIAL");
    Pupil player(*game);
    player.learn();
    ASSERT_TRUE(player.tap("gameSprite_gBringIt"));
    ASSERT_TRUE(player.waitToSee("MISSION COMPLETE"));
    ASSERT_TRUE(player.tap("CONTINUE"));
    ASSERT_TRUE(player.waitToSee("LEVEL UP"));
    ASSERT_TRUE(player.tap("CONTINUE"));
    ASSERT_TRUE(game->waitFor("levelSelect"));
    game.kill();

    start();
    ASSERT_TRUE(game->tap("GAME A"));
    beginMission("2 - SECOND CONTACT");
    EXPECT_GT(GE_GameData::getNumHeroCoins(), 0);
    ASSERT_TRUE(game->tap("CLOSE")) << "no new tower";
    ASSERT_TRUE(Pupil(*game).tap("gameSprite_gBringIt"));
    game->run(600);
    EXPECT_FALSE(GE_SubSys_UnitManager::instance()->getEnemies().empty());
}

}  // namespace
