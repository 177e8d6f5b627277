#include "battle/core/GE_SubSys_UnitManager.h"
#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"
#include "hud/Lessons.h"

namespace {

// A new player of a game just installed. Between his steps the device ends the game without a word, as devices do.
class WayThrough : public testing::Test {
protected:
    WayThrough() { std::filesystem::remove_all(folder); }
    ~WayThrough() override {
        game.reset();
        std::filesystem::remove_all(folder);
    }

    void start() {
        game.emplace(folder);
        ASSERT_TRUE(game->waitFor("mainMenu"));
        ASSERT_TRUE(game->tap("START GAME"));
        ASSERT_TRUE(game->waitFor("saveSlot"));
    }
    void kill() {
        const std::filesystem::path asItWas = folder.string() + "_copy";
        std::filesystem::remove_all(asItWas);
        std::filesystem::copy(folder, asItWas, std::filesystem::copy_options::recursive);
        game.reset();  // which may still write
        std::filesystem::remove_all(folder);
        std::filesystem::rename(asItWas, folder);
    }
    void beginMission(std::string_view row) {
        ASSERT_TRUE(game->waitFor("levelSelect"));
        ASSERT_TRUE(game->tap(row)) << row;
        ASSERT_TRUE(game->waitFor("missionView"));
        ASSERT_TRUE(game->tap("BEGIN"));
        ASSERT_TRUE(game->waitFor("gameplay"));
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "way_through_test";
    std::optional<PlayedGame> game;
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
    kill();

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
    kill();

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
