#include <filesystem>
#include <gmock/gmock.h>

#include "battle/map/GE_GameMap.h"
#include "engine/log/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/Classes.h"
#include "engine/time/Time.h"
#include "framework/screens/GameHooks.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"

namespace {

constexpr std::time_t noon = 1772532000;  // 3 March 2026, the 62nd day of the year
constexpr std::time_t minute = 60, day = 24 * 60 * minute;

struct TestFolder {
    ~TestFolder() { std::filesystem::remove_all(path); }
    std::string name = testing::TempDir() + "frontendXXXXXX";
    const std::filesystem::path path = mkdtemp(name.data());
};

TEST(Start, TheBarGrowsUntilTheTitleOpens) {
    PlayedGame game;
    game.run(4);
    ASSERT_EQ(game.screen(), "preGameLoading");
    const auto* bar = Scene::root().find("gameSprite_gBox")->get<RVBaseObject>();
    const float room = UI_MenuSystem::instance()->getCurrentScreen()->width();
    float lastWidth = 0.0f;
    while (!UI_MenuSystem::instance()->Loading()) {
        game.run(1);
        EXPECT_GE(bar->w(), lastWidth);
        EXPECT_NEAR(bar->borderLeft(), 25.0f - room * 0.5f, 0.1f);
        lastWidth = bar->w();
    }
    EXPECT_NEAR(lastWidth, room - 50.0f, 0.1f);
    EXPECT_TRUE(game.waitFor("mainMenu"));
    EXPECT_TRUE(game.sees("START GAME"));
    EXPECT_TRUE(RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource->isPlaying());
}

TEST(Start, TheGamesContentHasNoMistake) {
    const LogCapture log;
    PlayedGame game;
    EXPECT_TRUE(game.waitFor("mainMenu"));
    EXPECT_THAT(log.texts(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.texts(LogLevel::Warning), testing::IsEmpty());
}

// The game as it is, but for one missing file.
TEST(Start, SaysWhyTheGameCannotStart) {
    TestFolder folder;
    const std::filesystem::path content = CONTENT_DIR;
    for (const auto& entry : std::filesystem::directory_iterator(content))
        if (entry.path().filename() != "data")
            std::filesystem::create_symlink(entry.path(), folder.path / entry.path().filename());
    std::filesystem::create_directory(folder.path / "data");
    for (const auto& entry : std::filesystem::directory_iterator(content / "data"))
        if (entry.path().filename() != "levels.xml")
            std::filesystem::create_symlink(entry.path(), folder.path / "data" / entry.path().filename());

    LogCapture log;
    PlayedGame game({}, folder.path);
    game.run(200);
    EXPECT_EQ(game.screen(), "preGameLoading");
    EXPECT_TRUE(game.sees("The game cannot start: failed to find asset: data/levels"));
    EXPECT_TRUE(log.has("failed to find asset: data/levels"));
    Input::reportKey(Key::Back, true);
    EXPECT_FALSE(game.run(2));  // nothing else is left to do
}

TEST(Start, CountsTheDaysOnWhichItIsPlayed) {
    const struct {
        int last, total, inRow;
        int newTotal, newInRow;
    } cases[] = {
        {-1, -1, -1, 1, 1},  // never before
        {61, 7, 3, 8, 4},    // yesterday
        {60, 7, 3, 8, 1},    // the day before
        {62, 7, 3, 7, 3},    // today
        {365, 7, 3, 8, 1},   // last year
    };
    for (const auto& before : cases) {
        PlayedGame game;
        Time::setCalendar([] { return noon; });
        if (before.last != -1) {
            GE_GameData::setDaysPlayed("last", before.last);
            GE_GameData::setDaysPlayed("total", before.total);
            GE_GameData::setDaysPlayed("in_row", before.inRow);
        }
        ASSERT_TRUE(game.waitFor("mainMenu"));
        EXPECT_EQ(GE_GameData::getDaysPlayed("last"), 62);
        EXPECT_EQ(GE_GameData::getDaysPlayed("total"), before.newTotal) << "after day " << before.last;
        EXPECT_EQ(GE_GameData::getDaysPlayed("in_row"), before.newInRow) << "after day " << before.last;
    }
}

TEST(Driver, FrameStepsFollowTheClockAndTheFactors) {
    PlayedGame game;
    GE_Main& driver = *GE_Main::instance();
    const auto frame = [&](double seconds) {
        driver.onStep();  // the scale that is set now counts from the next frame on
        Time::advance(seconds);
        driver.onStep();
    };
    frame(0.5);  // a stall
    EXPECT_FLOAT_EQ(RVTime::deltaTime, 0.09996f);
    EXPECT_FLOAT_EQ(RVTime::deltaP, 5.9976f);
    EXPECT_FLOAT_EQ(RVTime::delta20, 1.0f);
    EXPECT_FLOAT_EQ(RVTime::delta10, 0.59976f);

    driver.ffTimeScaleMultiplier = 4.0f;
    frame(0.01);
    EXPECT_FLOAT_EQ(RVTime::deltaTime, 0.04f);
    EXPECT_FLOAT_EQ(RVTime::deltaTimeUnscaled, 0.01f);

    driver.pauseTimeScaleMultiplyer = 0.0f;
    frame(0.01);
    EXPECT_EQ(RVTime::deltaP, 0.0f);
    EXPECT_EQ(RVTime::deltaTimeUnscaled, 0.0f);
    EXPECT_FLOAT_EQ(RVTime::deltaPUI, 2.4f);  // menus go on
}

TEST(Driver, PausesAMissionUntilItGoesOn) {
    PlayedGame game;
    GE_Main& driver = *GE_Main::instance();
    using enum GE_Main::gameState;
    driver.currentState = mission_running;
    driver.ffTimeScaleMultiplier = 4.0f;
    driver.pauseGame();
    game.run(1);
    EXPECT_TRUE(driver.isPaused());
    EXPECT_EQ(Time::scale(), 0.0f);
    gameHooks().resumeGame();  // a tip was read
    game.run(1);
    EXPECT_TRUE(driver.missionRunning());
    EXPECT_EQ(Time::scale(), 1.0f);
    driver.currentState = mission_pass;
    driver.resumeGame();
    EXPECT_EQ(driver.currentState, mission_pass);
}

struct WatchedBattle : GE_GameMap {
    inline static int pauses, restores;
    void openPauseMenu() override { ++pauses; }
    void setGroundRestoreNeeded() override { ++restores; }
};

struct FocusTest : testing::Test {
    FocusTest() {
        Time::setCalendar([this] { return time; });
        game.waitFor("mainMenu");
        WatchedBattle::pauses = WatchedBattle::restores = 0;
    }
    void leaveFor(std::time_t duration) {
        Window::changeFocus(false);
        time += duration;
        Window::changeFocus(true);
        game.run(5);
    }

    std::time_t time = noon;
    PlayedGame game;
};

TEST_F(FocusTest, TheTitleOpensAgainAfterAnHour) {
    game.tap("START GAME");
    ASSERT_TRUE(game.waitFor("saveSlot"));
    leaveFor(59 * minute);
    EXPECT_EQ(game.screen(), "saveSlot");
    leaveFor(61 * minute);
    EXPECT_EQ(game.screen(), "mainMenu");
}

TEST(Focus, MusicWaitsForAPlayerWhoLeftDuringLoading) {
    PlayedGame game;
    Window::changeFocus(false);
    ASSERT_TRUE(game.waitFor("mainMenu"));
    const auto& music = *RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource;
    EXPECT_FALSE(music.isPlaying());
    Window::changeFocus(true);
    game.run(2);
    EXPECT_TRUE(music.isPlaying());
}

TEST_F(FocusTest, MusicWaitsForThePlayer) {
    const auto& music = *RVSoundManager::instance()->getSoundObjByName("music_menu")->aSource;
    Window::changeFocus(false);
    const double position = music.position();
    game.run(30);
    EXPECT_FALSE(music.isPlaying());
    Window::changeFocus(true);
    game.run(1);
    EXPECT_TRUE(music.isPlaying());
    EXPECT_NEAR(music.position(), position, 0.1);
}

TEST_F(FocusTest, EachScreenHasItsTuneHoweverThePlayerCameThere) {
    const auto tune = [](std::string_view name) -> AudioSource& {
        return *RVSoundManager::instance()->getSoundObjByName(name)->aSource;
    };
    UI_MenuSystem::instance()->openUIScreen("storyIntro");
    ASSERT_TRUE(game.waitFor("storyIntro"));
    EXPECT_TRUE(tune("music_intro").isPlaying());
    game.run(600);
    Window::resize(1024, 768);  // the story begins anew
    game.run(60);
    EXPECT_LT(tune("music_intro").position(), 1.0);

    leaveFor(61 * minute);
    ASSERT_TRUE(game.waitFor("mainMenu"));
    EXPECT_TRUE(tune("music_menu").isPlaying());
    EXPECT_FALSE(tune("music_intro").isPlaying());

    UI_MenuSystem::instance()->openUIScreen("storyIntro");
    Window::changeFocus(false);
    ASSERT_TRUE(game.waitFor("storyIntro"));
    EXPECT_FALSE(tune("music_intro").isPlaying()) << "nobody is there";
    Window::changeFocus(true);
    game.run(2);
    EXPECT_TRUE(tune("music_intro").isPlaying());
}

TEST_F(FocusTest, TheStoryWaitsForAPlayerWhoLooksAway) {
    UI_MenuSystem::instance()->openUIScreen("storyIntro");
    ASSERT_TRUE(game.waitFor("storyIntro"));
    Window::changeFocus(false);
    game.run(1800);
    EXPECT_EQ(game.screen(), "storyIntro");
    leaveFor(61 * minute);
    EXPECT_EQ(game.screen(), "mainMenu");
    EXPECT_EQ(Time::scale(), 1.0f);
}

TEST(Driver, AMissionIsPausedWhenThePlayerLeaves) {
    PlayedGame game;
    Classes::add<WatchedBattle>("GE_GameMap");
    Scene::load(1);
    game.run(1);
    ASSERT_TRUE(game.waitFor("mainMenu"));
    WatchedBattle::pauses = WatchedBattle::restores = 0;

    GE_Main& driver = *GE_Main::instance();
    driver.currentState = GE_Main::gameState::mission_running;
    game.run(1);
    Window::changeFocus(false);
    Window::changeFocus(true);
    EXPECT_EQ(WatchedBattle::pauses, 1);
    EXPECT_EQ(WatchedBattle::restores, 1);

    driver.engineTimeScaleMultiplier = 0.0f;  // a hero has died, and that says enough
    game.run(1);
    Window::changeFocus(false);
    EXPECT_EQ(WatchedBattle::pauses, 1);
}

}  // namespace
