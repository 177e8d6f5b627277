/*
 * Tests the title screen with its options and its question before quitting, and the header and
 * popups that its base class offers to menu screens. TitleTest starts a game and waits for the
 * main menu; the tests then send taps, back presses or single touch reports and run frames in
 * between, since popups need time to move into place. Settings are checked in the static members
 * that hold them. The last test uses a MortalGame instead, because it has to kill the game and
 * start it again.
 */
#include <gmock/gmock.h>

#include "engine/render/Renderer.h"
#include "frontend/MortalGame.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "gamedata/GE_GameData.h"

namespace {

struct TitleTest : testing::Test {
    TitleTest() { game.waitFor("mainMenu"); }

    UI_Screen_BaseBruntkeepMenuScreen& screen() {
        // Looked up at each call, so that no test keeps a screen that has closed. If the current
        // screen is of another kind, the cast throws and the test fails.
        return dynamic_cast<UI_Screen_BaseBruntkeepMenuScreen&>(*UI_MenuSystem::instance()->getCurrentScreen());
    }
    bool isMaskCameraOn() const { return UI_MenuSystem::instance()->uiCam_maskLayers->isAwake(); }

    PlayedGame game;
};

constexpr std::string_view quitQuestion = "Really quit playing Bruntkeep?";

TEST_F(TitleTest, BackAsksBeforeItQuits) {
    game.pressBack(50);  // one press, however long
    EXPECT_TRUE(game.sees(quitQuestion));
    // The question can be left in two ways, by a second back and by CANCEL, and afterwards back
    // must be able to ask it again.
    game.pressBack();
    EXPECT_FALSE(game.sees(quitQuestion));
    game.pressBack();
    game.tap("CANCEL");
    EXPECT_FALSE(game.sees(quitQuestion));
    game.pressBack();
    EXPECT_FALSE(game.tap("QUIT"));  // the game has ended
}

TEST_F(TitleTest, BackClosesTheOptionsAndKeepsThem) {
    game.tap("gameSprite_gBtnOptions");
    ASSERT_TRUE(game.sees("OPTIONS"));
    EXPECT_TRUE(isMaskCameraOn());
    // Lets the popup come to rest before one of its buttons is touched.
    game.run(60);
    game.tap("MED");
    // Back closes just the popup: the quit question must not come up with the same press, the
    // camera for the masks goes to sleep, and the choice of MED is kept as 2.
    game.pressBack();
    EXPECT_FALSE(game.sees("OPTIONS"));
    EXPECT_FALSE(game.sees(quitQuestion));
    EXPECT_FALSE(isMaskCameraOn());
    EXPECT_EQ(GE_GameData::getGibAmount(), 2);
    EXPECT_FALSE(RVLocalStorage::getGlobalString("ExtraSettings").empty());
    game.tap("START GAME");
    EXPECT_TRUE(game.waitFor("saveSlot"));
}

TEST_F(TitleTest, BackLeadsFromEachScreenToTheOneBefore) {
    UI_MenuSystem::instance()->openUIScreen("saveSlot");
    game.pressBack(10);  // while the screens change; it counts for the new one
    EXPECT_FALSE(game.sees(quitQuestion));
    EXPECT_TRUE(game.waitFor("mainMenu"));
    game.tap("START GAME");
    ASSERT_TRUE(game.waitFor("saveSlot"));
    game.tap("gameSprite_gBtnBack");
    EXPECT_TRUE(game.waitFor("mainMenu"));
}

TEST_F(TitleTest, IsDrawnAgainOnlyWhenSomethingMoves) {
    // The opening movements end within these frames, and the drawFrame after them uses up a change
    // that may still be waiting. Otherwise the count below might not start at 0.
    game.run(200);
    Renderer::drawFrame();
    const auto drawnFrames = [&] {
        int drawn = 0;
        for (int frame = 0; frame < 60; ++frame) {
            game.run(1);
            // The result is 0 for a frame in which nothing had to be drawn, so the sum tells how
            // many were drawn.
            drawn += Renderer::drawFrame();
        }
        return drawn;
    };
    EXPECT_EQ(drawnFrames(), 0);
    game.tap("gameSprite_gBtnOptions");
    EXPECT_GT(drawnFrames(), 10) << "the options move in";
}

TEST_F(TitleTest, TheLogoTellsTheVersion) {
    const std::string version = "v" + std::string(GE_GameData::game_version_string);
    EXPECT_FALSE(game.sees(version));
    game.tap("gameSprite_gLogo");
    EXPECT_TRUE(game.sees(version));
}

TEST_F(TitleTest, FillsTheScreenAgainAfterItsSizeChanged) {
    const auto distanceToEdge = [&] {
        return screen().rightBorder() - game.find("gameSprite_gBtnCredits")->get<RVBaseObject>()->borderRight();
    };
    const float before = distanceToEdge();
    Window::resize(2400, 1080);
    game.run(100);
    // The scale follows the height alone: 1080 / 768 is about 1.41, whatever the width. The button
    // must therefore have moved along with the right border to keep its distance.
    EXPECT_FLOAT_EQ(UI_MenuSystem::UIScale(), 1080 / 768.0f);
    EXPECT_NEAR(distanceToEdge(), before, 0.1f);
}

TEST_F(TitleTest, AnyScreenCanHaveTheHeader) {
    screen().createBaseElementsWithScreenTitle("TEAM", true, false);
    screen().createBaseElementsWithScreenTitle("MANAGE TEAM", true, false);  // in place of the first
    // "TEAM" is also a part of the new title, so this check depends on sees comparing whole texts.
    EXPECT_FALSE(game.sees("TEAM"));
    screen().UpdateCurrency(1500, 7);
    EXPECT_TRUE(game.sees("1,500"));

    const auto& clip = *screen().object().getBelow<UIO_CurrencyClip>();
    // Noted before the number gets longer: the clip may grow to the left only, while its right
    // edge stays where it is.
    const float left = clip.borderLeft(), right = clip.borderRight();
    screen().UpdateCurrency(1234567, 7);
    EXPECT_TRUE(game.sees("1,234,567"));
    EXPECT_LT(clip.borderLeft(), left);
    EXPECT_EQ(clip.borderRight(), right);

    screen().createBaseElementsWithScreenTitle("CORPORAL MAXIMILIAN 'THE GENTLE GIANT' FITZWILLIAM", true, false);
    const auto& title = *game.find("customObj_screenTitle")->get<RVBaseObject>();
    // The clip is looked up again because the header has been built anew, and the reference from
    // above belongs to an earlier one.
    EXPECT_LT(title.borderRight(), screen().object().getBelow<UIO_CurrencyClip>()->borderLeft());
    screen().createBaseElementsWithScreenTitle("MANAGE TEAM", true, false);

    game.tap("MANAGE TEAM");  // the title is a part of the back button
    EXPECT_TRUE(game.sees(quitQuestion));
}

TEST_F(TitleTest, AnyScreenCanOfferMoreThanThisOneDoes) {
    using Screen = UI_Screen_BaseBruntkeepMenuScreen;
    // Each handler runs twice, first with no options open and then with the popup, which it has to
    // close.
    for (const auto handler : {&Screen::OpenLeaderboard, &Screen::OpenGameCenter}) {
        (screen().*handler)();  // with the options closed, too
        screen().CreateOptionsPopup();
        (screen().*handler)();
        EXPECT_FALSE(screen().isOpenOptionsMenu());
    }
    screen().setInputModeRTS();
    EXPECT_EQ(GE_GameData::getInputMode(), ENUM_INPUTMODE::RTS);
    screen().setInputModeLeft();
    EXPECT_EQ(GE_GameData::getInputMode(), ENUM_INPUTMODE::leftClick);
}

TEST_F(TitleTest, TheGameDoesNotStartUnderTheOptions) {
    // The place is noted, and the finger put down, before the popup covers the button. Lifting the
    // finger there afterwards must not count as a press of START GAME.
    const Vec2 start(UI_MenuSystem::instance()->uiCam->toScreen(game.find("START GAME")->position()));
    Input::reportTouch(1, start, TouchPhase::Began);
    game.run(2);
    game.tap("gameSprite_gBtnOptions");
    ASSERT_TRUE(game.sees("OPTIONS"));
    Input::reportTouch(1, start, TouchPhase::Ended);
    game.run(30);
    EXPECT_EQ(game.screen(), "mainMenu");
    EXPECT_TRUE(game.sees("OPTIONS"));
}

TEST_F(TitleTest, AnAnswerMayAskTheNextQuestion) {
    bool isDone = false;
    // The second popup is opened from within the answer to the first, so closing the first must
    // not take the new one away. Without a label of its own the yes button reads "OK", and "fine"
    // is shown in capitals.
    screen().createConfirmationPopup({.header = "FIRST", .message = "Are you sure?", .yes = [&] {
                                          screen().createSingleButtonPopup("SECOND", "It is done.", "fine",
                                                                           [&] { isDone = true; });
                                      }});
    game.run(60);
    game.tap("OK");
    EXPECT_FALSE(game.sees("FIRST"));
    ASSERT_TRUE(game.sees("SECOND"));
    game.tap("FINE");
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(screen().isConfirmationOpen());
}

TEST_F(TitleTest, TheMusicFollowsOnlyTheFingerOnItsKnob) {
    game.tap("gameSprite_gBtnOptions");
    game.run(60);
    const Vec2 knob(
        UI_MenuSystem::instance()->uiCam->toScreen(game.find("gameSprite_gOptionsMusicSlider")->position()));
    const auto touch = [&](int finger, Vec2 place, TouchPhase phase) {
        Input::reportTouch(finger, place, phase);
        game.run(2);
    };
    touch(0, knob, TouchPhase::Began);
    // Finger 1 lands beside the knob and moves 200 to the left while finger 0 holds it. The volume
    // must stay near its full value.
    touch(1, knob + Vec2(-100, 200), TouchPhase::Began);
    touch(1, knob + Vec2(-300, 200), TouchPhase::Moved);
    EXPECT_GT(GE_Settings::MusicVolume, 0.9f);
    // From full volume, 148 to the left is half of the way, so the whole way is about 296.
    touch(0, knob + Vec2(-148, 0), TouchPhase::Moved);
    EXPECT_NEAR(GE_Settings::MusicVolume, 0.5f, 0.1f);

    // Finger 0 is never reported as lifted, so losing the focus has to end its hold. It then lands
    // away from the knob and moves far to the left, which would silence the music if the old hold
    // were still alive.
    Window::changeFocus(false);
    game.run(2);
    Window::changeFocus(true);
    touch(0, knob + Vec2(0, 200), TouchPhase::Began);
    touch(0, knob + Vec2(-300, 200), TouchPhase::Moved);
    EXPECT_NEAR(GE_Settings::MusicVolume, 0.5f, 0.1f);
}

TEST(Options, AreStoredAsSoonAsTheFingerLetsGo) {
    MortalGame game;
    ASSERT_TRUE(game.start());
    game->tap("gameSprite_gBtnOptions");
    game->run(60);
    game->tap("LOW");
    game->drag("gameSprite_gOptionsMusicSlider", {-148.0f, 0.0f});  // to the middle
    EXPECT_NEAR(GE_Settings::MusicVolume, 0.5f, 0.01f);
    // Far beyond the end of the slider the volume stops at exactly 0. From there 74 to the right
    // is a quarter of the way, hence the 0.25 after the restart.
    game->drag("gameSprite_gOptionsMusicSlider", {-1000.0f, 200.0f});
    EXPECT_EQ(GE_Settings::MusicVolume, 0.0f);
    game->tap("OFF");  // the first one: of the sound effects
    game->drag("gameSprite_gOptionsMusicSlider", {74.0f, 0.0f});
    // The options are still open here, so closing them cannot be what stores the values.
    game.kill();

    ASSERT_TRUE(game.start());
    EXPECT_NEAR(GE_Settings::MusicVolume, 0.25f, 0.01f);
    EXPECT_FALSE(GE_Settings::SoundEffects);
    EXPECT_EQ(GE_Main::currentGibSetting, GE_Main::gibsSetting::low);
    game->tap("gameSprite_gBtnOptions");
    game->run(60);
    game->tap("gameSprite_gBtnClose");
    EXPECT_FALSE(game->sees("OPTIONS"));
}

}  // namespace
