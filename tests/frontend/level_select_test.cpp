#include <gmock/gmock.h>

#include "engine/platform/Window.h"
#include "frontend/PlayedGame.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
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

TEST_F(LevelSelectTest, ShowsEachGameWhereItStands) {
    open();
    game.tap("1 - TUTORIAL");
    ASSERT_TRUE(game.waitFor("newTeamMember"));
    GE_GameData::chooseSlot(1);
    GE_GameData::setCampaignLevelRecord("fortGib", 1);
    open();
    const SceneObject* next = game.find("18 - A DARKENED SLEEK TREE");
    ASSERT_TRUE(next);
    EXPECT_LT(std::abs(next->position().y), 300.0f) << "not where the other game was";
}

TEST_F(LevelSelectTest, StarsStandBesideTheButtonOnScreensOfAnyShape) {
    for (const auto& [width, height] : {std::pair(2400, 1080), {1024, 768}, {1092, 984}, {768, 1365}}) {
        Window::resize(width, height);
        open();
        const SceneObject& row = *game.find("customObj_listItem_tutorial");
        float stars = row.position().x;
        for (const RVBaseObject* part : row.getAllBelow<RVBaseObject>())
            if (part->object().name() == "gameSprite_gRatingStar") stars = std::max(stars, part->borderRight());
        EXPECT_LT(stars, row.getBelow<UIO_LevelSelectBtn>()->borderLeft()) << width << "x" << height;
    }
}

TEST_F(LevelSelectTest, EndlessMissionsOpenForStars) {
    open();
    game.tap("ENDLESS");
    game.run(30);
    EXPECT_TRUE(GE_Main::instance()->endlessMode);
    EXPECT_TRUE(game.sees("E1 - LOCKED"));
}

// The best that each can afford, one after the other, and then what they can learn; nobody hears of anything twice.
TEST_F(LevelSelectTest, TellsWhatIsNewForEachHero) {
    for (const ENUM_HeroClass heroClass : {ENUM_HeroClass::engineer, ENUM_HeroClass::assault}) {
        const HeroRecord hero = GE_GameData::createNewHero(heroClass, "ann onymous");
        hero->giveXP(3000);
        GE_GameData::addHeroToTeam(hero);
    }
    GE_GameData::giveHeroCoins(200000);
    GE_GameData::giveGems(50);
    open();
    for (const std::string_view news : {"16TC - AVAILABLE!", "HOTTENSCHITZER - AVAILABLE!",
                                        "NEW SKILL POINTS AVAILABLE", "NEW SKILL POINTS AVAILABLE"}) {
        EXPECT_TRUE(game.sees(news)) << news;
        game.pressBack();
    }
    EXPECT_FALSE(game.sees("VIEW"));
    open();
    EXPECT_FALSE(game.sees("VIEW"));
    game.pressBack();
    EXPECT_TRUE(game.waitFor("saveSlot"));
}

TEST_F(LevelSelectTest, NewsCanBeToldAgain) {
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::engineer, "ann onymous");
    GE_GameData::addHeroToTeam(hero);
    GE_GameData::giveHeroCoins(200000);
    GE_GameData::giveGems(50);
    GE_GameData::setSkillNotified(ENUM_HeroClass::engineer, true);
    for (const std::string_view when : {"at first", "once more"}) {
        open();
        EXPECT_TRUE(game.sees("16TC - AVAILABLE!")) << when;
        GE_GameData::resetWeaponsNotified();
    }
    GE_GameData::setArmourNotified("Hard Hat and Friends", true);
    GE_GameData::resetArmoursNotified();
    EXPECT_FALSE(GE_GameData::getArmourNotified("Hard Hat and Friends"));
}

TEST_F(LevelSelectTest, OffersNothingWorseThanWhatTheHeroHas) {
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::engineer, "ann onymous");
    GE_GameData::addHeroToTeam(hero);
    const int best = static_cast<int>(GE_GameData::GetWeaponList(ENUM_HeroClass::engineer).size());
    auto weapon = GE_GameData::createHeroWeapon(best, ENUM_weaponClass::machineGun);
    GE_GameData::addWeaponToInventory(*weapon);
    hero->equippedWpnID = weapon->uniqueID;
    GE_GameData::setSkillNotified(ENUM_HeroClass::engineer, true);
    GE_GameData::giveHeroCoins(90000);
    open();
    EXPECT_FALSE(game.sees("VIEW"));
}

TEST_F(LevelSelectTest, CanTellOfSuitsToo) {
    GE_GameData::addHeroToTeam(GE_GameData::createNewHero(ENUM_HeroClass::engineer, "ann onymous"));
    open();
    GE_GameData::giveHeroCoins(90000);
    auto& screen = *UI_Screen_LevelSelect::instance();
    screen.CheckArmourUnlocks();
    screen.showNextNotice();
    game.run(60);
    EXPECT_TRUE(game.sees("VIEW"));
    game.tap("VIEW");
    EXPECT_TRUE(game.waitFor("manageTeam"));
    EXPECT_TRUE(game.sees("PURCHASE"));
}

TEST_F(LevelSelectTest, ANoticeLeadsToItsHero) {
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::engineer, "ann onymous");
    GE_GameData::createDefaultWeaponForHero(*hero);
    GE_GameData::createDefaultArmourForHero(*hero);
    GE_GameData::addHeroToTeam(hero);
    GE_GameData::giveHeroCoins(90000);
    open();
    game.tap("VIEW");
    ASSERT_TRUE(game.waitFor("manageTeam"));
    EXPECT_TRUE(game.sees("PURCHASE"));  // the row of what the notice told of is open
}

}  // namespace
