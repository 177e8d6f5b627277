#include <gmock/gmock.h>

#include "engine/platform/Window.h"
#include "engine/resources/Resources.h"
#include "frontend/PlayedGame.h"
#include "frontend/levels/UI_Screen_StoryIntro.h"
#include "gamedata/GE_GameData.h"

namespace {

struct BriefingTest : testing::Test {
    BriefingTest() {
        game.waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
    }
    static void hire(ENUM_HeroClass heroClass) {
        const HeroRecord hero = GE_GameData::createNewHero(heroClass, "ann onymous");
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::createDefaultArmourForHero(*hero);
        GE_GameData::addHeroToTeam(hero);
    }
    void choose(std::string_view level) {
        GE_GameData::setCampaignLevelRecord("tutorial", 1);
        GE_GameData::setCampaignLevelRecord("surrounded", 1);
        UI_MenuSystem::instance()->openUIScreen("levelSelect");
        ASSERT_TRUE(game.waitFor("levelSelect"));
        ASSERT_TRUE(game.tap(level));
    }
    PlayedGame game;
};

// The third mission needs an assault hero, the fifth a recon as well; one after the other they are hired on the way.
TEST_F(BriefingTest, WhoeverIsMissingIsHiredFirst) {
    hire(ENUM_HeroClass::engineer);
    choose("5 - SURROUNDED");
    for (const ENUM_HeroClass next : {ENUM_HeroClass::assault, ENUM_HeroClass::recon}) {
        ASSERT_TRUE(game.waitFor("newTeamMember"));
        ASSERT_TRUE(game.tap("CONTINUE"));
        game.run(2);
        EXPECT_TRUE(GE_GameData::getHerobyClass(next));
    }
    ASSERT_TRUE(game.waitFor("missionView"));
    EXPECT_TRUE(game.sees("SURROUNDED"));
    EXPECT_TRUE(game.sees("RECON LVL 1"));
    EXPECT_TRUE(game.sees("EDIT"));
    EXPECT_FALSE(game.sees("SWAP"));  // there is nobody else
    game.tap("BEGIN");
    EXPECT_TRUE(game.waitFor("gameplay"));
    EXPECT_EQ(GE_Main::instance()->currentMap, "surrounded");
}

TEST_F(BriefingTest, ANewPlayerIsLedIntoHisFirstMission) {
    UI_Screen_StoryIntro::isReplay = true;  // somebody who knows the story went away before its end
    UI_MenuSystem::instance()->openUIScreen("storyIntro");
    ASSERT_TRUE(game.waitFor("storyIntro"));
    EXPECT_FALSE(game.sees("SKIP"));
    game.tap("customObj_BG");
    EXPECT_TRUE(game.sees("SKIP"));
    game.tap("SKIP");
    ASSERT_TRUE(game.waitFor("newTeamMember"));
    game.pressBack();  // nobody gets past him
    game.pressBack();  // nor hires him twice
    ASSERT_TRUE(game.waitFor("gameplay"));
    EXPECT_EQ(GE_Main::instance()->currentMap, "tutorial");
    EXPECT_EQ(GE_GameData::getHeroTeam().size(), 1U);
}

TEST_F(BriefingTest, WhoGoesBackHearsOfEachHeroWhoIsAliveAgain) {
    for (const auto heroClass : {ENUM_HeroClass::engineer, ENUM_HeroClass::assault, ENUM_HeroClass::recon}) {
        hire(heroClass);
        GE_GameData::getHerobyClass(heroClass)->KillHero(false);
    }
    GE_GameData::spendGems(GE_GameData::getNumGems());
    choose("5 - SURROUNDED");
    ASSERT_TRUE(game.waitFor("missionView"));
    for (int heroes = 0; heroes < 3; ++heroes) {
        EXPECT_TRUE(game.sees("FREE REVIVE"));
        game.pressBack();
    }
    EXPECT_FALSE(game.sees("FREE REVIVE"));
    EXPECT_EQ(game.screen(), "missionView");
    game.pressBack();
    EXPECT_TRUE(game.waitFor("levelSelect"));
}

TEST_F(BriefingTest, AMissionWithoutAMapSaysSoAtOnce) {
    for (const auto heroClass : {ENUM_HeroClass::engineer, ENUM_HeroClass::assault, ENUM_HeroClass::recon})
        hire(heroClass);
    choose("5 - SURROUNDED");
    ASSERT_TRUE(game.waitFor("missionView"));
    Resources::setFolder(testing::TempDir());
    ASSERT_TRUE(game.tap("BEGIN"));
    game.run(60);
    EXPECT_EQ(game.screen(), "levelSelect");
    EXPECT_TRUE(game.sees("RIFT CLOSED"));
    game.pressBack();
    EXPECT_EQ(game.screen(), "levelSelect");
    EXPECT_FALSE(game.sees("RIFT CLOSED"));
}

TEST_F(BriefingTest, TheBriefWaitsForAPlayerWhoLooksAway) {
    UI_MenuSystem::instance()->openUIScreen("loading", "levelSelect");
    game.run(60);
    Window::changeFocus(false);
    game.run(600);
    EXPECT_EQ(game.screen(), "loading");
    Window::changeFocus(true);
    game.run(170);
    EXPECT_EQ(game.screen(), "loading");
    game.run(20);
    EXPECT_EQ(game.screen(), "levelSelect");
}

}  // namespace
