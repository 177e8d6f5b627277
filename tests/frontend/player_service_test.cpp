#include <gmock/gmock.h>
#include <vector>

#include "battle/field/BattleHud.h"
#include "driver/CVPlusHelper.h"
#include "engine/platform/Window.h"
#include "framework/sounds/RVSoundManager.h"
#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"
#include "platform/PlayerService.h"

namespace {

struct FakeService : PlayerService {
    FakeService() { instance = this; }
    ~FakeService() override { instance = nullptr; }

    bool OnPlacement(std::string_view placement) override {
        placements.emplace_back(placement);
        return false;
    }
    int AddPlayedGames() override { return ++playedGames; }
    void SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor) override {
        hasProfile = profileAnchor;
        hasInbox = inboxAnchor;
    }

    std::vector<std::string> placements;
    int playedGames = 0;
    bool hasProfile = false, hasInbox = false;
};

struct PlayerServiceTest : testing::Test {
    void beginMission() {
        GE_GameData::chooseSlot(0);
        GE_Main::instance()->currentMap = "tutorial";
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
        ASSERT_TRUE(game.waitFor("gameplay"));
    }
    FakeService service;
    PlayedGame game;
};

TEST_F(PlayerServiceTest, HasItsButtonsOnMenusOnly) {
    game.waitFor("mainMenu");
    EXPECT_THAT(service.placements, testing::ElementsAre("MainMenu"));
    EXPECT_TRUE(service.hasProfile);
    EXPECT_TRUE(service.hasInbox);
    game.tap("START GAME");
    game.waitFor("saveSlot");
    EXPECT_FALSE(service.hasProfile);
    EXPECT_TRUE(service.hasInbox);
    beginMission();
    EXPECT_FALSE(service.hasInbox);
}

TEST_F(PlayerServiceTest, HearsOfEveryMissionThatEnds) {
    game.waitFor("mainMenu");
    beginMission();
    BattleHud::instance().setEndMatch(false, 0);
    game.run(240);
    EXPECT_THAT(service.placements, testing::ElementsAre("MainMenu", "LevelEnd"));
    EXPECT_EQ(service.playedGames, 1);
}

TEST_F(PlayerServiceTest, TakesAllTouchesWhileItLiesOverTheGame) {
    game.waitFor("mainMenu");
    service.SDKOverlayActive(true);
    game.tap("START GAME");
    game.run(30);
    EXPECT_EQ(game.screen(), "mainMenu");
    service.SDKOverlayActive(false);
    game.tap("START GAME");
    EXPECT_TRUE(game.waitFor("saveSlot"));
}

TEST_F(PlayerServiceTest, TheMusicWaitsUntilItsScreensHaveGone) {
    game.waitFor("mainMenu");
    const AudioSource& music = *RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource;
    service.SDKOverlayActive(true);
    for (const bool hasFocus : {false, true}) {
        Window::changeFocus(hasFocus);
        game.run(5);
        EXPECT_FALSE(music.isPlaying());
    }
    service.SDKOverlayActive(false);
    EXPECT_TRUE(music.isPlaying());
}

TEST_F(PlayerServiceTest, WhoLooksAwayForAMomentAtTheVeryStartHasMusic) {
    Window::changeFocus(false);
    service.SDKOverlayActive(false);  // its own first screen closes meanwhile
    game.run(5);
    Window::changeFocus(true);
    ASSERT_TRUE(game.waitFor("mainMenu"));
    EXPECT_TRUE(RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource->isPlaying());
}

}  // namespace
