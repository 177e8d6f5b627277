/*
 * Drives the achievement checks directly and looks at two results: the state that
 * AchievementManager keeps for each achievement, and the ids that reach the unlockAchievement
 * hook. The fixture loads the game data, listens on that hook and chooses slot 0 before each test.
 */
#include <gmock/gmock.h>

#include "gamedata/LoadedGame.h"

using testing::SizeIs;

namespace {

// The enum value is the index, so all() has to keep the order of Achievements.
const Achievement& get(Achievements type) { return AchievementManager::all()[static_cast<size_t>(type)]; }

class AchievementTest : public testing::Test {
protected:
    AchievementTest() {
        // The hook can only be set here, after the game member is made, because LoadedGame clears
        // the hooks in its constructor.
        gameDataHooks().unlockAchievement = [this](std::string_view id) { reported.emplace_back(id); };
        GE_GameData::chooseSlot(0);
    }
    // The hook points to this fixture, so it goes before reported does.
    ~AchievementTest() override { gameDataHooks() = {}; }

    const LoadedGame game;
    std::vector<std::string> reported;
};

TEST_F(AchievementTest, OneLevelCanReachSeveral) {
    AchievementManager::AchievementCheckHeroLevel(12);
    EXPECT_FALSE(get(Achievements::ReachLevel10).locked());
    EXPECT_EQ(get(Achievements::ReachLevel20).val, 12);
    EXPECT_EQ(get(Achievements::Earn5Achievements).val, 3);
    EXPECT_THAT(reported, SizeIs(3));

    // Three reports from before, three new ones and the extra medal make 7. The count of
    // Earn5Achievements stays at its goal of 5, though more than five are unlocked by now.
    AchievementManager::AchievementCheckHeroLevel(99);  // three more: the fifth of all brings a medal of its own
    EXPECT_THAT(reported, SizeIs(7));
    EXPECT_EQ(get(Achievements::Earn5Achievements).val, 5);
}

TEST_F(AchievementTest, MoneyAddsUpAndStopsAtTheGoal) {
    // Together 12,000 coins: the smaller goal holds at 10,000, while the larger one still counts
    // the full sum.
    GE_GameData::giveHeroCoins(6000);
    GE_GameData::giveHeroCoins(6000);
    EXPECT_EQ(get(Achievements::TenThousandCoins).val, 10'000);
    EXPECT_EQ(get(Achievements::millionCoins).val, 12'000);
}

TEST_F(AchievementTest, ProgressOutlivesTheGameAndIsReportedAgain) {
    AchievementManager::AchievementHeroDied();
    AchievementManager::AchievementKillEnemy();
    // Emptied so that the one report below can only come from the new start.
    reported.clear();
    // A second InitAchievements plays the part of a restart. HeroDied is reported again as it is
    // unlocked, but one killed enemy is mere progress and reports nothing.
    AchievementManager::InitAchievements();
    EXPECT_FALSE(get(Achievements::HeroDied).locked());
    EXPECT_EQ(get(Achievements::KillLotsEnemies).val, 1);
    EXPECT_THAT(reported, SizeIs(1));
}

TEST_F(AchievementTest, CheatersEarnNone) {
    GE_GameData::setSaveFileCheated(true);
    AchievementManager::AchievementHeroDied();
    EXPECT_TRUE(get(Achievements::HeroDied).locked());
    EXPECT_THAT(reported, SizeIs(0));
}

TEST_F(AchievementTest, OnlyAStreakCanShrink) {
    // A streak takes the newer value even when it is lower, 2 and then 1, whereas the days played
    // keep their highest, 5.
    AchievementManager::AchievementSetConsecutiveDay(2);
    AchievementManager::AchievementSetConsecutiveDay(1);
    EXPECT_EQ(get(Achievements::played3DaysInRow).val, 1);
    AchievementManager::AchievementSetDaysPlayed(5);
    AchievementManager::AchievementSetDaysPlayed(4);
    EXPECT_EQ(get(Achievements::played10Days).val, 5);
}

TEST_F(AchievementTest, GoalsAreMetExactlyAtTheirLimits) {
    using enum GE_GameConst::towerArchType;
    // Four towers of each kind do not suffice; one more shield emitter does.
    std::vector<GE_GameConst::towerArchType> towers = {healthGun,     healthGun,     healthGun,     healthGun,
                                                       shieldEmitter, shieldEmitter, shieldEmitter, shieldEmitter};
    // Reads the lock after the call. What is unlocked stays so within a test, so the calls that
    // must fall short come before those that succeed.
    const auto isReached = [](Achievements type, auto&& call) {
        call();
        return !get(type).locked();
    };
    EXPECT_FALSE(isReached(Achievements::SafetyFirst, [&] { AchievementManager::AchievementSafetyFirst(towers); }));
    towers.push_back(shieldEmitter);
    EXPECT_TRUE(isReached(Achievements::SafetyFirst, [&] { AchievementManager::AchievementSafetyFirst(towers); }));
    EXPECT_FALSE(isReached(Achievements::HQNearlyDead, [] { AchievementManager::AchievementHQHealth(0.1f); }));
    EXPECT_TRUE(isReached(Achievements::HQNotDamaged, [] { AchievementManager::AchievementHQHealth(1.0f); }));
    EXPECT_FALSE(isReached(Achievements::HighDPS, [] { AchievementManager::AchievementHighDPS(1337.0f); }));
    EXPECT_FALSE(isReached(Achievements::BuyBestWeapon,
                           [] { AchievementManager::AchievementPurchaseWeapon(ENUM_weaponClass::heavy, 4); }));
    EXPECT_TRUE(isReached(Achievements::BuyBestWeapon,
                          [] { AchievementManager::AchievementPurchaseWeapon(ENUM_weaponClass::heavy, 5); }));
    // Taken from the campaign itself, so the test still holds when levels are added.
    const int last = GE_GameData::getCampaignLevels().back().levelNum;
    EXPECT_FALSE(isReached(Achievements::BeatGame, [&] { AchievementManager::AchievementLevelComplete(last - 1); }));
    EXPECT_TRUE(isReached(Achievements::BeatGame, [&] { AchievementManager::AchievementLevelComplete(last); }));
}

}  // namespace
