// The whole game with the service over it, and posts from a stand-in on this machine.
#include <algorithm>
#include <gmock/gmock.h>
#include <thread>

#include "battle/field/BattleHud.h"
#include "framework/SavedPicture.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/InboxPostSheet.h"
#include "service/screens/InboxStage.h"
#include "service/screens/ServiceClasses.h"

namespace {

class ServedGame : public testing::Test {
protected:
    ServedGame() {
        service.setValue("required_app_version", "");  // this one has no version
        ServiceSettings::useFile(service.settings());
        registerServiceClasses();
        Scene::load(0);
        game.run(2);
    }
    ~ServedGame() override { ServiceSettings::useFile({}); }

    template <class Condition>
    bool waitUntil(const Condition& isMet) {
        for (int frame = 0; frame < 3000 && !isMet(); ++frame) {
            game.run(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isMet();
    }
    void loseMission() {
        GE_GameData::chooseSlot(0);
        GE_Main::instance()->currentMap = "tutorial";
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
        ASSERT_TRUE(game.waitFor("gameplay"));
        BattleHud::instance().setEndMatch(false, 0);
    }
    static InboxPostSheet* openPost() { return ServiceOverlay::instance()->object().getBelow<InboxPostSheet>(); }

    TemporaryFolder player;
    StandIn service{SOURCE_DIR "/tools/service/sample"};
    PlayedGame game{player.folder, CONTENT_DIR, Display::Offscreen};
};

TEST_F(ServedGame, APostOpensByItselfAfterALostMissionAndOnlyOnce) {
    ASSERT_TRUE(waitUntil([&] { return UI_MenuSystem::instance() && game.screen() == "mainMenu"; }));
    game.run(100);
    EXPECT_FALSE(openPost());
    theService().AddPlayedGames();  // the post is for those who have played before
    loseMission();
    ASSERT_TRUE(waitUntil([] { return openPost(); }));
    waitUntil([] {
        const auto pictures = Scene::findAll<UIO_WebPicture>();
        return std::ranges::none_of(pictures, &UIO_WebPicture::isBeingDrawn) && pictures.front()->isShown();
    });
    savePicture("served_lost");
    EXPECT_EQ(Time::scale(), 0.0f);

    Input::reportKey(Key::Back, true);
    game.run(1);
    Input::reportKey(Key::Back, false);
    game.run(1);
    theService().HideRichInbox();
    game.run(200);
    EXPECT_FALSE(openPost());
    EXPECT_EQ(game.screen(), "gameplay");  // its panel waits for an answer still
}

TEST_F(ServedGame, APopupLiesOverTheServicesButtons) {
    ASSERT_TRUE(waitUntil([&] { return UI_MenuSystem::instance() && game.screen() == "mainMenu"; }));
    game.run(100);
    const auto tapProfile = [&] {
        const SceneObject& button = *UI_MenuSystem::instance()->object().find("gameSprite_gServiceProfile");
        const Vec2 place(UI_MenuSystem::instance()->uiCam->toScreen(button.position()));
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Input::reportTouch(0, place, phase);
            game.run(2);
        }
        return theService().IsAnyScreenActive();
    };
    game.tap("gameSprite_gBtnOptions");
    game.run(60);
    EXPECT_FALSE(tapProfile());
    game.pressBack();
    game.run(60);
    EXPECT_TRUE(tapProfile());
}

}  // namespace
