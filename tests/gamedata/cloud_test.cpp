/*
 * Sends saved games through CloudCopy and TRV_Cloud and brings them back. The fixture's upload
 * keeps the packed text in stored, and tests play the cloud's answer by handing that text, or one
 * written by hand, to the succeeded or failed event. LoadFromCloud then replaces the local slots
 * with what arrived.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "gamedata/LoadedGame.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/player/CloudCopy.h"
#include "gamedata/player/TRV_Cloud.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// A cloud that keeps the last copy sent.
class CloudTest : public testing::Test {
protected:
    CloudTest() {
        // Keeps the text and answers true, which counts as accepted.
        TRV_Cloud::upload = [this](const std::string& packed) { return stored = packed, true; };
        // Slot 1 with 700 coins and one hero is what the tests below expect to find again or to
        // see untouched.
        GE_GameData::chooseSlot(1);
        GE_GameData::giveHeroCoins(700);
        GE_GameData::addHeroToTeam(GE_GameData::createNewHero(ENUM_HeroClass::recon, "hawkeye tanner"));
        GE_GameData::dataSave_heroTeam();
    }
    // The callback points to this fixture and would outlive it.
    ~CloudTest() override { TRV_Cloud::upload = nullptr; }

    const LogCapture log;
    const LoadedGame game;
    std::string stored;
};

TEST_F(CloudTest, AGameComesBackOnAnotherDevice) {
    readEnemyKinds();
    const EnemyKind &met = enemyKinds().front(), &unknown = enemyKinds().back();
    GE_GameData::setEnemyDiscovered(met);
    RVLocalStorage::setGlobalString("install_date", "2015_6_30");
    CloudCopy::rememberInstallDate();  // at a later start
    EXPECT_TRUE(CloudCopy::SaveToCloud("2024.3.7 9:5:12"));
    // Saving covers all slots but has to leave the player in the one chosen before.
    EXPECT_EQ(RVLocalStorage::getCurrentSaveSlot(), 1);

    // Wiping the storage makes this the other device.
    RVLocalStorage::deleteAll();
    GE_GameData::chooseSlot(0);  // of the other device, about to be replaced
    GE_GameData::giveHeroCoins(5);
    TRV_Cloud::loadCloudDataForKeySucceededEvent(stored);
    EXPECT_EQ(TRV_Cloud::Get<std::string>("cloudTimeStamp", ""), "2024.3.7 9:5:12");
    bool isDone = false;
    EXPECT_TRUE(CloudCopy::LoadFromCloud([&] { isDone = true; }));
    EXPECT_TRUE(isDone);
    EXPECT_EQ(RVLocalStorage::getGlobalString("install_date"), "2015_6_30");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0) << "slot 0 was empty in the copy";

    GE_GameData::chooseSlot(1);
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 700);
    EXPECT_TRUE(GE_GameData::getHeroByName("hawkeye tanner"));
    EXPECT_TRUE(GE_GameData::getEnemyDiscovered(met));
    EXPECT_FALSE(GE_GameData::getEnemyDiscovered(unknown));
    // Deleting goes by the slot's list of keys, so the hero is only cleared if the copy restored
    // that list.
    GE_GameData::deleteSlot(1);
    EXPECT_EQ(Preferences::getText("1heroTeam_slot0"), "") << "its list of keys came along";
}

TEST_F(CloudTest, AnUnusableCopyChangesNothing) {
    // In order: nothing at all, one type for two keys, a key without its value, a word for a
    // number, an unknown type, a slot that does not exist, and a slot number with no name behind
    // it.
    const std::string copies[] = {
        "",
        "cloudKeys~1gems,1heroCoins~cloudTypes~0~1gems~5~1heroCoins~6~",
        "cloudKeys~1gems~cloudTypes~0~",
        "cloudKeys~1gems~cloudTypes~0~1gems~many~",
        "cloudKeys~1gems~cloudTypes~x~1gems~5~",
        "cloudKeys~7gems~cloudTypes~0~7gems~5~",
        "cloudKeys~1~cloudTypes~0~1~5~",
    };
    // The second copy holds readable numbers, so a copy has to be checked whole before a single
    // value is written. The callback runs even when loading fails.
    for (const std::string& copy : copies) {
        TRV_Cloud::loadCloudDataForKeySucceededEvent(copy);
        bool isDone = false;
        EXPECT_FALSE(CloudCopy::LoadFromCloud([&] { isDone = true; })) << copy;
        EXPECT_TRUE(isDone);
        EXPECT_EQ(RVLocalStorage::getInt("heroCoins"), 700);
        EXPECT_EQ(GE_GameData::getNumHeroCoins(), 700);
    }
}

TEST_F(CloudTest, ACopyOfTheFirstGamesKnowsWhomThePlayerMet) {
    readEnemyKinds();
    const EnemyKind& met = enemyKinds().front();
    const std::string key = "enemy_found_" + met.name;
    // Here the enemy has a key of its own with the number 1 and no slot in front.
    TRV_Cloud::loadCloudDataForKeySucceededEvent(fmt::format("cloudKeys~{0}~cloudTypes~0~{0}~1~", key));
    EXPECT_TRUE(CloudCopy::LoadFromCloud());
    EXPECT_TRUE(GE_GameData::getEnemyDiscovered(met));
}

TEST_F(CloudTest, KeysThatTheListLostAreFoundAgain) {
    // The list now names one key only. The others must be found without it, and saving writes them
    // back to the list.
    RVLocalStorage::setListedKeys(1, {"hasData"});
    EXPECT_THAT(CloudCopy::GetAllKeys(), Contains("1heroTeam_slot0"));
    CloudCopy::SaveToCloud("now");
    EXPECT_THAT(RVLocalStorage::listedKeys(1), Contains("heroCoins"));
    EXPECT_THAT(RVLocalStorage::listedKeys(1), Not(Contains("techLevel"))) << "never written";
}

TEST_F(CloudTest, NothingOfTheGamesBeforeIsLeftBesideTheCopy) {
    CloudCopy::SaveToCloud("now");
    GE_GameData::chooseSlot(2);  // which is empty in the copy
    GE_GameData::giveHeroCoins(5);
    // The coins are no longer listed, so clearing the slot by its list alone would leave 5 of
    // them.
    RVLocalStorage::setListedKeys(2, {"hasData"});
    TRV_Cloud::loadCloudDataForKeySucceededEvent(stored);
    EXPECT_TRUE(CloudCopy::LoadFromCloud());
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0);
}

TEST_F(CloudTest, TextsTravelWithoutWhatWouldBreakThem) {
    // The tilde separates the fields of the packed text and is dropped; a letter outside ASCII
    // becomes a single question mark.
    TRV_Cloud::Set<std::string>("name", "a~b Zoë");
    TRV_Cloud::Set("share", 0.1f);
    TRV_Cloud::Save();
    TRV_Cloud::loadCloudDataForKeySucceededEvent(stored);
    EXPECT_EQ(TRV_Cloud::Get<std::string>("name", ""), "ab Zo?");
    EXPECT_EQ(TRV_Cloud::Get("share", 0.0f), 0.1f);
    // A text asked for as a number gives the default.
    EXPECT_EQ(TRV_Cloud::Get("name", 7), 7);

    TRV_Cloud::upload = nullptr;
    EXPECT_EQ(TRV_Cloud::Get("share", 0.0f), 0.0f) << "without a cloud there is nothing in it";
}

TEST_F(CloudTest, WhoAsksForTheCopyHearsOnce) {
    int calls = 0;
    const auto count = [&] { ++calls; };
    TRV_Cloud::Load(count);
    EXPECT_EQ(calls, 0) << "nobody answers yet";
    TRV_Cloud::loadCloudDataForKeySucceededEvent("gems~5~");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(TRV_Cloud::Get("gems", 0), 5);
    TRV_Cloud::loadCloudDataForKeySucceededEvent("gems~6~");
    EXPECT_EQ(calls, 1);

    // The outer callback asks again while it is being called. That new request must survive until
    // the next answer, so the first failure leaves calls at 1 and the second makes it 2.
    TRV_Cloud::Load([&] { TRV_Cloud::Load(count); });
    TRV_Cloud::loadCloudDataForKeyFailedEvent("no network");
    EXPECT_EQ(TRV_Cloud::Get("gems", 0), 0) << "what failed has nothing in it";
    TRV_Cloud::loadCloudDataForKeyFailedEvent("no network");
    EXPECT_EQ(calls, 2) << "asked for again while it was told";

    TRV_Cloud::Load(count);
    // Whoever was waiting is forgotten, and the answer that follows calls nobody.
    TRV_Cloud::stopWaiting();
    TRV_Cloud::loadCloudDataForKeySucceededEvent("");
    EXPECT_EQ(calls, 2);
}

TEST_F(CloudTest, ARefusedCopyIsNoSuccess) {
    // The answer of upload is handed through, and having no upload at all counts as a refusal too.
    TRV_Cloud::upload = [](const std::string&) { return false; };
    EXPECT_FALSE(CloudCopy::SaveToCloud("now"));
    TRV_Cloud::upload = nullptr;
    EXPECT_FALSE(CloudCopy::SaveToCloud("now"));
}

}  // namespace
