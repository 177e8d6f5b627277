#include <gmock/gmock.h>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/map/GE_GameMap.h"
#include "engine/log/Log.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "frontend/PlayedGame.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/console/DebugConsole.h"
#include "frontend/encyclopedia/Encyclopedia.h"
#include "gamedata/GE_GameData.h"

using testing::IsEmpty;

namespace {

struct ConsoleTest : testing::Test {
    ConsoleTest() {
        game.waitFor("mainMenu");
        GE_Main::instance()->makeDebugConsole();
        console = Scene::find<DebugConsole>();
        game.run(2);
    }
    ~ConsoleTest() override { Encyclopedia::unlockEverything = false; }

    void beginMission() {
        GE_Main::instance()->currentMap = "tutorial";
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
        ASSERT_TRUE(game.waitFor("gameplay"));
    }

    PlayedGame game;
    DebugConsole* console = nullptr;
};

TEST_F(ConsoleTest, IsThereOnceOnEveryScreen) {
    GE_Main::instance()->makeDebugConsole();
    EXPECT_EQ(Scene::findAll<DebugConsole>().size(), 1u);
    game.tap("> _");
    for (const std::string_view key : {"givecoins", "1", "2", "5", "DELETE"}) game.tap(key);
    GE_GameData::chooseSlot(0);
    const int before = GE_GameData::getNumHeroCoins();
    UI_MenuSystem::instance()->openUIScreen("levelSelect");
    game.waitFor("levelSelect");
    game.tap("RUN");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), before + 12);
}

TEST_F(ConsoleTest, CommandsDoNoHarmWhereTheyMakeNoSense) {
    EXPECT_EQ(console->run("passalllevels"), "can't unlock levels - no save slot set");
    EXPECT_EQ(console->run("unlocklevels"), "can't unlock levels - no save slot set");
    EXPECT_EQ(console->run("drink"), "there is no command 'drink'");
    GE_GameData::chooseSlot(0);
    const LogCapture log;
    for (const auto& [word, handler] : console->commands()) {
        console->run(word);
        console->run(word + " x");
        game.run(2);
    }
    EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty());
}

TEST_F(ConsoleTest, CommandsChangeTheBattle) {
    GE_GameData::chooseSlot(0);
    beginMission();
    console->run("ts 0.5");
    EXPECT_EQ(GE_Main::instance()->debugTimeScaleMultiplier, 0.5f);
    console->run("p");
    EXPECT_TRUE(GE_Main::instance()->isPaused());
    console->run("p");
    EXPECT_TRUE(GE_Main::instance()->missionRunning());
    const int money = GE_GameMap::instance()->buildMoney();
    console->run("heapscash");
    EXPECT_GE(GE_GameMap::instance()->buildMoney(), money + 100000);
}

TEST_F(ConsoleTest, WhatIsTypedIsNoOrderToTheBattle) {
    GE_GameData::chooseSlot(0);
    beginMission();
    const SceneObject& camera = GE_GameMap::instance()->mapCamera().object();
    const auto press = [&](Key key) {
        Input::reportKey(key, true);
        game.run(20);
        Input::reportKey(key, false);
        game.run(20);
    };
    console->setOpen(true);
    Vec3 before;  // once it has come to rest
    for (int tries = 0; tries < 50 && before != camera.position(); ++tries) before = camera.position(), game.run(30);
    for (const Key key : {Key::W, Key::A, Key::Space, Key::Digit1}) press(key);
    EXPECT_EQ(console->typed(), "wa 1");
    EXPECT_EQ(camera.position(), before);
    press(Key::Back);
    EXPECT_FALSE(GE_Main::instance()->isPaused()) << "it only closes the console";
    press(Key::D);
    EXPECT_EQ(console->typed(), "wa 1");
    EXPECT_NE(camera.position(), before);
}

TEST_F(ConsoleTest, CommandsChangeTheTeam) {
    GE_GameData::chooseSlot(0);
    console->run("allteam");
    EXPECT_EQ(GE_GameData::getHeroTeam().size(), heroClasses().size());
    console->run("allteam");
    EXPECT_EQ(GE_GameData::getHeroTeam().size(), heroClasses().size());
    const HeroRecord victim = GE_GameData::getHerobyClass(ENUM_HeroClass::recon);
    console->run("killhero " + victim->heroName());
    EXPECT_TRUE(victim->IsDead());
    console->run("superteam");
    for (const auto& [number, hero] : GE_GameData::getHeroTeam()) {
        EXPECT_TRUE(GE_GameData::getWeaponByID(hero->equippedWpnID)) << hero->heroName();
        EXPECT_TRUE(GE_GameData::getArmourByID(hero->equippedArmourID)) << hero->heroName();
        EXPECT_GT(hero->getHeroLevel(), 30);
    }
}

TEST_F(ConsoleTest, TheDeveloperMenuHasLargeButtonsForIt) {
    UI_MenuSystem::instance()->openUIScreen("devMenu");
    game.waitFor("devMenu");
    game.tap("full team");
    game.tap("lots of cash");
    EXPECT_GE(GE_GameData::getNumHeroCoins(), 1000000);
    EXPECT_EQ(GE_GameData::getHeroTeam().size(), heroClasses().size());
    game.tap("clear data");
    EXPECT_THAT(GE_GameData::getHeroTeam(), IsEmpty());
    game.tap("back");
    EXPECT_TRUE(game.waitFor("mainMenu"));
}

TEST_F(ConsoleTest, ButtonsCanBeObjectsOfAnyKind) {
    auto& screen = dynamic_cast<UI_Screen_BaseBruntkeepMenuScreen&>(*UI_MenuSystem::instance()->getCurrentScreen());
    auto* made = screen.createTypedLabeledRectangularBtn<UIO_SlicedPanel>("PRESS", {.width = 2.0f});
    const RVBaseObject* plain = screen.createLabeledRectangularBtn("PRESS");
    EXPECT_EQ(made->w(), 2.0f * plain->w());
    EXPECT_TRUE(game.sees("PRESS"));
}

}  // namespace
