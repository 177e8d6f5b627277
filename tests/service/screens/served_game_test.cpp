/*
 * Runs the whole game against a local StandIn of the service and checks how service screens, the
 * update notice and the game's own menus share the display. A test first sets values or manners on
 * the StandIn, then makes a ServedGame and drives it frame by frame with run, waitFor and
 * waitUntil. What a start stores stays in the player's folder, so a second game made on the same
 * folder carries on from the first. The test of the country does without the fixture, because it
 * changes the served files themselves.
 */
#include <algorithm>
#include <gmock/gmock.h>

#include "battle/field/BattleHud.h"
#include "engine/log/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "framework/SavedPicture.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "gamedata/GE_GameData.h"
#include "service/core/QuivexManager.h"
#include "service/screens/InboxPostSheet.h"
#include "service/screens/ServedGame.h"
#include "service/screens/popupInfoScreen.h"

namespace {

struct ServedGameTest : testing::Test {
    // Runs once the members exist and before a test makes its game, so the value is in place at
    // the first fetch; a test that needs another value overwrites it in its first lines.
    ServedGameTest() { service.setValue("required_app_version", ""); }  // this game has no version

    // Needs a game that has reached the title. Slot and map are set before the loading screen
    // opens. The function returns void because ASSERT_TRUE demands it, and a failure there leaves
    // only this function: the calling test goes on.
    static void beginMission(PlayedGame& game) {
        GE_GameData::chooseSlot(0);
        GE_Main::instance()->currentMap = "tutorial";
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
        ASSERT_TRUE(game.waitFor("gameplay"));
    }
    // Null as long as no post is open, so the pointer itself serves as the condition in
    // EXPECT_FALSE and waitUntil.
    static InboxPostSheet* openPost() { return ServiceOverlay::instance()->object().getBelow<InboxPostSheet>(); }

    // Both members outlive the game, which is a local of the test body and is destroyed first.
    TemporaryFolder player;
    StandIn service{SOURCE_DIR "/tools/service/sample"};
};

TEST_F(ServedGameTest, APostOpensByItselfAfterALostMissionAndOnlyOnce) {
    ServedGame game(service, player.folder, Display::Offscreen);
    ASSERT_TRUE(game.waitForTitle());
    EXPECT_FALSE(openPost());
    theService().AddPlayedGames();  // the post is for those who have played before
    beginMission(game);
    BattleHud::instance().setEndMatch(false, 0);
    ASSERT_TRUE(game.waitUntil([] { return openPost(); }));
    game.waitUntil([] {
        const auto pictures = Scene::findAll<UIO_WebPicture>();
        return std::ranges::none_of(pictures, &UIO_WebPicture::isBeingDrawn) && pictures.front()->isShown();
    });
    savePicture("served_lost");
    // The battle stands still beneath the post.
    EXPECT_EQ(Time::scale(), 0.0f);

    // The key goes down in one frame and up in the next, so the game sees both changes.
    Input::reportKey(Key::Back, true);
    game.run(1);
    Input::reportKey(Key::Back, false);
    game.run(1);
    theService().HideRichInbox();
    // Enough frames for the post to come back, if closing it did not count as having been seen.
    game.run(200);
    EXPECT_FALSE(openPost());
    EXPECT_EQ(game.screen(), "gameplay");  // its panel waits for an answer still
}

TEST_F(ServedGameTest, APopupLiesOverTheServicesButtons) {
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    const auto tapProfile = [&] {
        const SceneObject& button = *UI_MenuSystem::instance()->object().find("gameSprite_gServiceProfile");
        // The tap goes to a point on the screen and not to the button itself, so whatever lies
        // above the button can catch it.
        tapLikeAFinger(game, Vec2(UI_MenuSystem::instance()->uiCam->toScreen(button.position())));
        return theService().IsAnyScreenActive();
    };
    // The same tap is made with the popup open and after it has closed. The second one must open
    // the profile, which proves that the first missed because of the popup and not because of a
    // wrong position.
    game.tap("gameSprite_gBtnOptions");
    game.run(60);
    EXPECT_FALSE(tapProfile());
    game.pressBack();
    game.run(60);
    EXPECT_TRUE(tapProfile());
}

TEST_F(ServedGameTest, AThumbThatRestsWhileTheServiceClosesKeepsNobodyFromPlaying) {
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    game.tap("gameSprite_gServiceProfile");
    ASSERT_TRUE(theService().IsAnyScreenActive());
    // No end of this touch is ever reported, so finger 1 is still down while the service closes
    // and when START GAME is tapped.
    Input::reportTouch(1, {30.0f, 400.0f}, TouchPhase::Began);
    game.run(60);
    game.pressBack();
    game.run(60);
    ASSERT_FALSE(theService().IsAnyScreenActive());
    game.tap("START GAME");
    EXPECT_TRUE(game.waitFor("saveSlot"));
}

// A version that is too old

popupInfoScreen& notice() { return mainMenu::Instance()->screen<popupInfoScreen>(); }

TEST_F(ServedGameTest, AVersionThatIsTooOldEndsWheneverTheAnswerComes) {
    service.setValue("required_app_version", "99");
    for (const float seconds : {0.0f, 0.85f, 0.92f, 1.5f}) {  // at once, as the veil falls, and in the title
        // The refusal is kept in the player's folder, so with a shared folder the second round
        // would show the notice without waiting for its late answer.
        const TemporaryFolder newPlayer;
        // Half the time goes to each answer: for 0.92 each is 0.46 late, and one after the other
        // they make 0.92 again.
        service.setManners({.secondsLate = seconds * 0.5f, .toWhom = "/v1"});  // two answers: who he is, and the values
        ServedGame game(service, newPlayer.folder);
        // At 16 ms a frame, 0.85 and 0.92 seconds are only about four frames apart; coarser frames
        // could make both cases one.
        game.millisecondsPerFrame = 16;
        ASSERT_TRUE(game.waitUntil([] { return notice().isShown(); })) << seconds;
        // Some 4.8 seconds of game time, in which nothing that opens later in the start may
        // replace the notice.
        game.run(300);
        EXPECT_TRUE(notice().isShown()) << seconds;
        EXPECT_EQ(Time::scale(), 0.0f);
    }
}

TEST_F(ServedGameTest, AVersionThatIsTooOldMayEndItsBattle) {
    service.setValue("required_app_version", "99");
    // Only the fetch of the values is held back, long enough for the title and the battle to come
    // first.
    service.setManners({.secondsLate = 15.0f, .toWhom = "firebase:fetch"});
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    beginMission(game);
    service.setManners({});  // now the answer comes
    ASSERT_TRUE(game.waitUntil([] { return theService().IsRemoteConfigCompleted(); }));
    // The refusal is known by now, but it has to wait until the battle has ended.
    game.run(200);
    EXPECT_FALSE(notice().isShown());
    BattleHud::instance().setEndMatch(true, 3);
    EXPECT_TRUE(game.waitUntil([] { return notice().isShown(); }));
}

TEST_F(ServedGameTest, AVersionThatWasTooOldDoesNotBeginOnASilentNet) {
    service.setValue("required_app_version", "99");
    {
        // The block ends this game before the next one starts, so the next knows only what was
        // left in the player's folder.
        ServedGame game(service, player.folder);
        ASSERT_TRUE(game.waitUntil([] { return notice().isShown(); }));
    }
    service.setManners({.keepsSilent = true});
    {
        ServedGame game(service, player.folder);
        // Nobody answers this time, so the notice can only come from what the first start stored.
        ASSERT_TRUE(game.waitUntil([] { return notice().isShown(); }));
        game.run(60);
        EXPECT_TRUE(notice().isShown());
        EXPECT_FALSE(game.sees("START GAME"));
    }
    service.setManners({});
    service.setValue("required_app_version", "");  // the company has second thoughts
    ServedGame game(service, player.folder);
    EXPECT_TRUE(game.waitForTitle());
}

TEST_F(ServedGameTest, NothingOpensOverTheUpdateNotice) {
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    // Called directly, as if the value had arrived while the title is already up.
    RemoteConfiguration::DoVersionCheck("99");
    theService().AddPlayedGames();  // a journey is for those who have played before
    // A journey that is refused must not be noted as seen either.
    EXPECT_FALSE(theService().OnPlacement(PlayerService::PLACEMENT_MAIN_MENU_ID));
    EXPECT_EQ(Preferences::getText("userJourneys_seen"), "");
    // From here on other things try to open, by link, journey, second notice and inbox; then Back
    // and ResetScreens try to close what is there.
    EmailLinks::SetPendingEmailLink("ann@example.org");
    theService().OnDeepLinkActivated("https://bruntkeep.example/action?mode=signIn&apiKey=stand-in&oobCode=1");
    mainMenu::Instance()->ToUserJourneyScreen1();
    mainMenu::Instance()->showNotice({.title = "ANOTHER", .context = "test"});
    theService().ShowRichInbox();
    game.run(60);
    game.pressBack();
    theService().ResetScreens();
    game.run(60);
    EXPECT_TRUE(theService().isOver());
    // Popups and screens are counted together: 2 would mean that something was stacked on the
    // notice, 0 that it was closed.
    EXPECT_EQ(theService().CountPopup() + theService().CountScreen(), 1);
    EXPECT_EQ(theService().PeekScreen(), &notice());
}

TEST_F(ServedGameTest, IsSilentUnderANoticeThatCameWhileItWasLoading) {
    ServedGame game(service, player.folder);
    // The menu system exists well before the title does, so the check falls into the loading.
    ASSERT_TRUE(game.waitUntil([] { return UI_MenuSystem::instance(); }));
    RemoteConfiguration::DoVersionCheck("99");
    ASSERT_TRUE(game.waitForTitle());
    EXPECT_FALSE(RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource->isPlaying());
}

TEST_F(ServedGameTest, TellsWhatItKnowsOfThePlayerWhenNobodyAnswers) {
    service.setManners({.keepsSilent = true});
    // Made before the game, so that it also catches what is logged during the start.
    const LogCapture log;
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    // The text stops before the closing brace, so more fields may follow the context.
    EXPECT_TRUE(log.has(R"(loading_completed {"context":"autologin_error_no_uuid")"));
}

// Links of e-mails

TEST_F(ServedGameTest, ALinkThatNoLongerCountsSaysSoAndSpoilsNothing) {
    ServedGame game(service, player.folder);
    ASSERT_TRUE(game.waitForTitle());
    theService().OnDeepLinkActivated("https://bruntkeep.example/action?mode=signIn&apiKey=stand-in&oobCode=1");
    ASSERT_TRUE(game.waitUntil([] { return notice().isShown(); }));
    // The refused link is dropped, and logging in starts from the ordinary screen.
    EXPECT_FALSE(theService().IsEmailLink());
    notice().okAction();  // LOG IN
    EXPECT_FALSE(notice().isShown());
    EXPECT_EQ(theService().PeekScreen()->screenName(), "registerScreen_landscape");
}

// What isn't one is neither believed nor kept: the next start asks again.
TEST(ServedCountry, HasTwoLetters) {
    const TemporaryFolder place;
    // A copy, because each round overwrites the lookup's answer and the sample serves the other
    // tests too.
    std::filesystem::copy(SOURCE_DIR "/tools/service/sample", place.folder / "service",
                          std::filesystem::copy_options::recursive);
    const std::string nonsense(100'000, 'X');
    // Both rounds use one player folder and the nonsense comes first: had it been kept, GB would
    // not be found in the second round.
    for (const std::string& country : {nonsense, std::string("GB")}) {
        const LogCapture log;
        writeFile(place.folder / "service/functions/GeoIPLookup.json",
                  Json(Json::Map{{"country", Json::Map{{"iso_code", country}}}}).write());
        const StandIn service(place.folder / "service");
        // The settings must point to this StandIn before the service's classes are registered and
        // the scene loads.
        ServiceSettings::useFile(service.settings());
        registerServiceClasses();
        PlayedGame game(place.folder / "player");
        Scene::load(0);
        game.run(2);
        // Either outcome ends the wait, a code or the logged error. The log is new in each round,
        // so an earlier error does not count.
        const auto hasAnswer = [&] { return theService().GetCountryCode() || log.has("Error getting country code"); };
        for (int frame = 0; frame < 3000 && !hasAnswer(); ++frame) game.run(1);
        EXPECT_EQ(theService().GetCountryCode().value_or("none"), country == "GB" ? "GB" : "none");
    }
    // The settings are global and would otherwise still name a StandIn that is gone.
    ServiceSettings::useFile({});
}

}  // namespace
