#include <fstream>
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "framework/Stage.h"
#include "gamedata/LoadedGame.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Key;
using testing::Not;
using testing::SizeIs;

namespace {

HeroRecord hire(ENUM_HeroClass heroClass, std::string_view name) {
    const HeroRecord hero = GE_GameData::createNewHero(heroClass, name);
    GE_GameData::createDefaultWeaponForHero(*hero);
    GE_GameData::createDefaultArmourForHero(*hero);
    GE_GameData::addHeroToTeam(hero);
    GE_GameData::dataSave_heroTeam();
    return hero;
}

void playForward() {
    GE_GameData::giveHeroCoins(700);
    GE_GameData::spendHeroCoins(200);
    GE_GameData::giveGems(3);
    GE_GameData::setTechLevel(4, false);
    GE_GameData::setHeroSlotsUnlocked(2, false);
    GE_GameData::setCampaignLevelRecord("tutorial", 3);
    GE_GameData::setCampaignLevelRecord("secondContact", 2);
    GE_GameData::setEndlessLevelRecord("hijack", 1);
    GE_GameData::setFreeRevivesUsed(1);
    hire(ENUM_HeroClass::engineer, "gears tanner");
    hire(ENUM_HeroClass::assault, "bubba quinn")->giveXP(5000);
    GE_GameData::dataSave_heroTeam();
}

TEST(SaveSlot, AGameIsThereAgainAfterARestart) {
    const TestContent device;
    {
        const LoadedGame game(CONTENT_DIR, device.folder());
        GE_GameData::chooseSlot(1);
        EXPECT_EQ(GE_GameData::getNumGems(), 10);
        playForward();
    }
    const LoadedGame game(CONTENT_DIR, device.folder());
    const auto summary = GE_GameData::summariseSlot(1);
    EXPECT_TRUE(summary.hasData);
    EXPECT_EQ(summary.campaignStars, 5);
    EXPECT_EQ(summary.endlessStars, 1);
    EXPECT_EQ(summary.heroes, 2);
    EXPECT_FALSE(GE_GameData::summariseSlot(0).hasData);

    GE_GameData::chooseSlot(1);
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 500);
    EXPECT_EQ(GE_GameData::getNumGems(), 13);
    EXPECT_EQ(GE_GameData::getTechLevel(), 4);
    EXPECT_EQ(GE_GameData::getHeroSlotsUnlocked(), 2);
    EXPECT_EQ(GE_GameData::GetLastLevelCompleted(), 1);
    EXPECT_EQ(GE_GameData::getFreeRevivesUsed(), 1);
    EXPECT_THAT(GE_GameData::activeHeroSlots, ElementsAre(0, 1, -1));
    const HeroRecord bubba = GE_GameData::getHeroByName("bubba quinn");
    ASSERT_TRUE(bubba);
    EXPECT_EQ(bubba->getHeroLevel(), 4);
    EXPECT_EQ(bubba->getWeaponPrefabName(), "wpn_heavy_zappa");
    EXPECT_EQ(bubba->getArmourPrefabName(), "assaultArmour_default");
}

TEST(SaveSlot, HeroesOutliveALostMark) {
    const LoadedGame game;
    GE_GameData::chooseSlot(1);
    playForward();
    Preferences::remove("1hasData");
    EXPECT_TRUE(GE_GameData::summariseSlot(1).hasData);
    GE_GameData::chooseSlot(1);
    EXPECT_TRUE(GE_GameData::getHeroByName("bubba quinn"));
    EXPECT_EQ(GE_GameData::getNumGems(), 13);
}

// As they are on the disk while the game runs, which may end it at any moment.
std::string storedFile(const TestContent& device) {
    std::ifstream file(device.folder() / "preferences.json");
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(SaveSlot, WhatMattersOutlastsACrash) {
    const TestContent device;
    const LoadedGame game(CONTENT_DIR, device.folder());
    GE_GameData::chooseSlot(1);
    EXPECT_THAT(storedFile(device), HasSubstr("\"1gems\": 10"));
    GE_GameData::setCampaignLevelRecord("tutorial", 3);
    hire(ENUM_HeroClass::engineer, "gears tanner");
    EXPECT_THAT(storedFile(device), AllOf(HasSubstr("gears tanner"), HasSubstr("\"1tutorial\": 3")));
    GE_GameData::deleteSlot(1);
    EXPECT_THAT(storedFile(device), AllOf(Not(HasSubstr("gears tanner")), HasSubstr("\"1tutorial\": 0")));
}

TEST(SaveSlot, DeletingOneLeavesTheOthersAlone) {
    const LoadedGame game;
    for (const int slot : {0, 1}) {
        GE_GameData::chooseSlot(slot);
        playForward();
    }
    GE_GameData::deleteSlot(1);
    EXPECT_THAT(GE_GameData::getHeroTeam(), SizeIs(0));
    EXPECT_FALSE(GE_GameData::summariseSlot(1).hasData);
    EXPECT_EQ(GE_GameData::summariseSlot(1).campaignStars, 0);
    EXPECT_EQ(GE_GameData::summariseSlot(0).heroes, 2);

    GE_GameData::chooseSlot(1);
    EXPECT_EQ(GE_GameData::getNumGems(), 10);
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0);
    EXPECT_EQ(GE_GameData::GetLastLevelCompleted(), -1);
    EXPECT_THAT(GE_GameData::getWeaponInventory(), SizeIs(0));
}

TEST(SaveSlot, OnlyGamesOfAKnownOldVersionAreDeleted) {
    const struct {
        std::optional<float> storedVersion;
        bool alwaysKeepData;
        bool stays;
    } cases[] = {{std::nullopt, false, true}, {0.5f, false, false}, {0.5f, true, true}, {1.3f, false, true}};
    for (const auto& [storedVersion, alwaysKeepData, stays] : cases) {
        const LoadedGame game;
        GE_GameData::chooseSlot(2);
        if (storedVersion) Preferences::setFloat("gameVersion", *storedVersion);
        if (alwaysKeepData) Preferences::setFloat("alwaysKeepData", 1.0f);
        GE_GameData::deleteOutdatedSlots();
        EXPECT_EQ(GE_GameData::summariseSlot(2).hasData, stays) << storedVersion.value_or(-1);
        EXPECT_EQ(Preferences::getFloat("gameVersion"), 1.3f);
    }
}

TEST(SaveSlot, NobodyIsInBattleTwice) {
    const struct {
        std::array<int, 3> stored, loaded;
    } cases[] = {
        {{2, 2, 5}, {2, -1, 5}}, {{1, 4, 4}, {1, 4, -1}}, {{3, 3, 3}, {3, -1, -1}}, {{-1, -1, 0}, {-1, -1, 0}}};
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    for (int hired = 0; hired < 6; ++hired) hire(ENUM_HeroClass::recon, "one of many");
    for (const auto& [stored, loaded] : cases) {
        GE_GameData::activeHeroSlots = stored;
        GE_GameData::dataSave_heroTeam();
        GE_GameData::dataLoad_heroTeam();
        EXPECT_EQ(GE_GameData::activeHeroSlots, loaded);
    }
}

TEST(SaveSlot, TheFirstHeroFightsWhenItIsNotKnownWhoDid) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    GE_GameData::dataLoad_heroTeam();
    EXPECT_THAT(GE_GameData::activeHeroSlots, ElementsAre(-1, -1, -1)) << "there is nobody yet";

    for (const std::string name : {"first one", "second one"}) hire(ENUM_HeroClass::recon, name);
    for (const auto key : {"0activeSlot1", "0activeSlot2", "0activeSlot3"}) Preferences::remove(key);
    GE_GameData::dataLoad_heroTeam();
    EXPECT_THAT(GE_GameData::activeHeroSlots, ElementsAre(0, -1, -1));
}

TEST(SaveSlot, AGapInTheTeamClosesAndNobodyIsDoubled) {
    const LoadedGame game;
    GE_GameData::chooseSlot(0);
    for (const std::string name : {"first one", "second one", "third one", "fourth one"})
        hire(ENUM_HeroClass::recon, name);
    GE_GameData::activeHeroSlots = {3, 1, 0};
    GE_GameData::dataSave_heroTeam();
    RVLocalStorage::setString("heroTeam_slot1", "");  // lost

    GE_GameData::dataLoad_heroTeam();
    EXPECT_THAT(GE_GameData::getHeroTeam(), ElementsAre(Key(0), Key(1), Key(2)));
    EXPECT_EQ(GE_GameData::getHeroTeam().at(2)->heroName(), "fourth one");
    EXPECT_THAT(GE_GameData::activeHeroSlots, ElementsAre(2, -1, 0));

    GE_GameData::dataSave_heroTeam();
    GE_GameData::dataLoad_heroTeam();
    EXPECT_THAT(GE_GameData::getHeroTeam(), SizeIs(3));
}

TEST(Team, HoldsNineAndWalksInACircle) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    EXPECT_EQ(GE_GameData::getNextTeamMember(nullptr), nullptr);
    const HeroRecord first = hire(ENUM_HeroClass::recon, "first one");
    EXPECT_EQ(GE_GameData::getPrevTeamMember(first), first);
    GE_GameData::addHeroToTeam(first);
    EXPECT_THAT(GE_GameData::getHeroTeam(), SizeIs(1)) << "he is there already";
    for (int hired = 1; hired < 10; ++hired) hire(ENUM_HeroClass::engineer, "another one");

    EXPECT_THAT(GE_GameData::getHeroTeam(), SizeIs(9));
    EXPECT_TRUE(log.has("all slots appear taken"));
    EXPECT_THAT(GE_GameData::activeHeroSlots, ElementsAre(0, 1, 2));
    const HeroRecord last = GE_GameData::getPrevTeamMember(first);
    EXPECT_EQ(last->teamIndex, 8);
    EXPECT_EQ(GE_GameData::getNextTeamMember(last), first);
}

TEST(Team, NobodyIsRevivedWhoStaysDead) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    RVLocalStorage::setString("heroTeam_slot0", "0@gears tanner@engineer");  // cut short
    GE_GameData::dataLoad_heroTeam();
    EXPECT_FALSE(GE_GameData::buyRevival(*GE_GameData::getHeroTeam().at(0)));
    GE_GameData::setGems(0);
    EXPECT_THAT(GE_GameData::reviveForFree(), SizeIs(0));
}

TEST(Progress, CurrenciesStayWithinTheirLimits) {
    const LoadedGame game;
    GE_GameData::chooseSlot(0);
    constexpr int most = std::numeric_limits<int>::max(), least = std::numeric_limits<int>::min();
    const struct {
        int coins;
        void (*change)(int);
        int amount, left;
    } coinCases[] = {
        {1, GE_GameData::giveHeroCoins, 9'999'999, 9'999'999},
        {1, GE_GameData::giveHeroCoins, 10'000'000, 1},
        {20, GE_GameData::spendHeroCoins, 50, 0},
        {20, GE_GameData::spendHeroCoins, least, 9'999'999},
        {20, GE_GameData::giveHeroCoins, least, 0},
    };
    for (const auto& [coins, change, amount, left] : coinCases) {
        GE_GameData::setHeroCoins(coins);
        change(amount);
        EXPECT_EQ(GE_GameData::getNumHeroCoins(), left) << amount;
        EXPECT_EQ(RVLocalStorage::getInt("heroCoins"), left);
    }
    GE_GameData::giveGems(most);
    EXPECT_EQ(GE_GameData::getNumGems(), 9'999);
    GE_GameData::setGems(-5);
    EXPECT_EQ(GE_GameData::getNumGems(), 0);
}

TEST(Progress, ResultsOnlyImprove) {
    const LoadedGame game;
    GE_GameData::chooseSlot(0);
    GE_GameData::setEndlessLevelHighscore("hijack", 500);
    GE_GameData::setEndlessLevelHighscore("hijack", 300);
    EXPECT_EQ(GE_GameData::getEndlessLevelHighscore("hijack"), 500);
    GE_GameData::setEndlessLevelHighscore("hijack", 0, true);
    EXPECT_EQ(GE_GameData::getEndlessLevelHighscore("hijack"), 0);
    GE_GameData::setTechLevel(5, false);
    GE_GameData::setTechLevel(3, false);
    EXPECT_EQ(GE_GameData::getTechLevel(), 5);
}

}  // namespace
