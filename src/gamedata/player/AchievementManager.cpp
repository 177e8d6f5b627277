/*
 * Turns reports from the game into progress towards fixed targets, stores it, and tells the
 * platform when a target is reached. InitAchievements builds the list from the goals table and the
 * stored values; as long as that list is empty, reports fall through. A report ends in
 * setProgress, which takes an absolute value: directly, through addTo for running sums, or through
 * unlockIf for conditions met at one stroke. An unlock in setProgress in turn counts towards
 * another achievement.
 */
#include "gamedata/player/AchievementManager.h"

#include <algorithm>
#include <vector>

#include "engine/log/Log.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/WholeNumbers.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "gamedata/player/Progress.h"

namespace {

// The target is a fixed number plus a share for each campaign level, so that a goal can grow with
// the campaign. With 30 levels, BeatGame needs 0 + 1 * 30 = 30 and All3Stars 0 + 3 * 30 = 90.
struct Goal {
    std::string_view name;
    int target;
    int targetPerCampaignLevel = 0;
};

// In the order of the enum Achievements, since a type is used as an index here and in the list
// built from it. The place also makes the ID under which progress is stored, so a row put in the
// middle would shift the progress of all rows behind it.
constexpr Goal goals[] = {
    {"Earn5Achievements", 5},
    {"UnlockAllClasses", 7},
    {"MaxOutSingleSkill", 1},
    {"OneOnEachSkill", 1},
    {"HighDPS", 1},
    {"HighHP", 1},
    {"ReachLevel01", 1},
    {"ReachLevel05", 5},
    {"ReachLevel10", 10},
    {"ReachLevel20", 20},
    {"ReachLevel50", 50},
    {"ReachLevel99", 99},
    {"HeroDied", 1},
    {"HeroRevived", 1},
    {"TenThousandCoins", 10'000},
    {"millionCoins", 1'000'000},
    {"SpentHundThousand", 100'000},
    {"BuyFirstWeapon", 1},
    {"BuyBestWeapon", 1},
    {"KillSharkBoss", 1},
    {"KillKraken", 1},
    {"KillZombieSharks", 1},
    {"TowerUpgrade", 3},
    {"NoTowers", 1},
    {"OnlyRockets", 1},
    {"NoUpgrades", 1},
    {"HQNearlyDead", 1},
    {"HQNotDamaged", 1},
    {"DeathbeamerUpgrade", 3},
    {"SafetyFirst", 1},
    {"Tutorial", 1},
    {"BeatGame", 0, 1},
    {"First3Stars", 1},
    {"Some3Stars", 21},
    {"Lots3Stars", 42},
    {"All3Stars", 0, 3},
    {"KillSomeEnemies", 300},
    {"KillLotsEnemies", 9001},
    {"WatchedCredits", 1},
    {"played10Days", 10},
    {"played3DaysInRow", 3},
};
// Catches a missing or surplus row, but not two rows that have changed places.
static_assert(std::size(goals) == static_cast<size_t>(Achievements::played3DaysInRow) + 1);

std::vector<Achievement> achievements;  // by type; empty until they are set up

void report(const Achievement& achievement) {
    if (!Progress::getSaveFileCheated()) gameDataHooks().unlockAchievement(achievement.ID);
}

// Declared ahead because the two call each other: an unlock in setProgress adds to
// Earn5Achievements.
void addTo(Achievements type, int progress);

// Progress only rises unless evenIfLower is set, and an unlocked achievement stays as it is. A
// value that isn't higher returns before anything is stored, so repeated reports cost no write.
void setProgress(Achievements type, int value, bool evenIfLower = false) {
    if (achievements.empty()) return;
    Achievement& achievement = achievements[static_cast<size_t>(type)];
    if (!achievement.locked() || (value <= achievement.val && !evenIfLower)) return;
    if (Progress::getSaveFileCheated()) return;

    // Clamped, so that a level of 12 is kept as 10 where 10 is the target. Stored before the check
    // for the unlock, as partial progress must last too.
    achievement.val = std::min(value, achievement.maxValue);
    Progress::setAchievementData(achievement.ID, achievement.val);
    if (achievement.locked()) return;
    logInfo("Achievement, {}, UNLOCKED!", goals[static_cast<size_t>(type)].name);
    report(achievement);
    addTo(Achievements::Earn5Achievements, 1);  // which, unlocked, no longer counts itself
}

// A sum of 0 or less added to the present value isn't higher than it, so setProgress ignores it.
void addTo(Achievements type, int progress) {
    if (!achievements.empty()) setProgress(type, saturatedSum(achievements[static_cast<size_t>(type)].val, progress));
}

// For goals with a target of 1. A false condition takes nothing back.
void unlockIf(bool done, Achievements type) {
    if (done) setProgress(type, 1);
}

}  // namespace

// The campaign levels must be loaded by now: without them the targets of BeatGame and All3Stars
// would be 0, and a value of 0 would already count as reached.
void AchievementManager::InitAchievements() {
    achievements.clear();
    const int levels = static_cast<int>(LevelList::getCampaignLevels().size());
    for (const Goal& goal : goals) {
        // Taken before the new element is added, so the first ID ends in 00 and the number equals
        // the enum value.
        const size_t number = achievements.size();
        Achievement& achievement = achievements.emplace_back(Achievement{
            .ID = fmt::format("bruntkeep_medal_{:02}", number),
            .type = static_cast<Achievements>(number),
            .maxValue = goal.target + goal.targetPerCampaignLevel * levels,
        });
        achievement.val = Progress::getAchievementData(achievement.ID);
        if (!achievement.locked()) report(achievement);  // once more: the first time may have been lost
    }
}

std::span<const Achievement> AchievementManager::all() { return achievements; }
void AchievementManager::ShowAchievements() { gameDataHooks().showAchievements(); }

// Clears our own values and the stored ones; the platform isn't told. The list itself stays, so
// reports go on counting from 0.
void AchievementManager::ResetAll() {
    for (Achievement& achievement : achievements) {
        achievement.val = 0;
        Progress::setAchievementData(achievement.ID, 0);
    }
}

// heroes

void AchievementManager::AchievementUnlockAllClasses(int classes) {
    setProgress(Achievements::UnlockAllClasses, classes);
}
void AchievementManager::AchievementMaxOutSkill() { setProgress(Achievements::MaxOutSingleSkill, 1); }
// Counts the entries in skillRanks, not the ranks in them.
void AchievementManager::AchievementOneOnEachSkill(const GE_HeroDataFile& hero) {
    constexpr size_t skillsInTree = 16;
    unlockIf(hero.skillRanks.size() == skillsInTree, Achievements::OneOnEachSkill);
}
// One level serves all six goals, each with its own cap: level 12 unlocks 1, 5 and 10, and stands
// as 12 of 20, 50 and 99.
void AchievementManager::AchievementCheckHeroLevel(int level) {
    using enum Achievements;
    for (const auto type : {ReachLevel01, ReachLevel05, ReachLevel10, ReachLevel20, ReachLevel50, ReachLevel99})
        setProgress(type, level);
}
void AchievementManager::AchievementHeroDied() { setProgress(Achievements::HeroDied, 1); }
void AchievementManager::AchievementHeroRevived() { setProgress(Achievements::HeroRevived, 1); }
void AchievementManager::AchievementHighDPS(float damagePerSecond) {
    unlockIf(damagePerSecond > 1337.0f, Achievements::HighDPS);
}
void AchievementManager::AchievementHighHP(float health) { unlockIf(health >= 3000.0f, Achievements::HighHP); }

// money

void AchievementManager::AchievementAddToTotalEarnings(int coins) {
    addTo(Achievements::TenThousandCoins, coins);
    addTo(Achievements::millionCoins, coins);
}
void AchievementManager::AchievementAddToTotalSpendings(int coins) { addTo(Achievements::SpentHundThousand, coins); }
// The tier counts from 1 and is compared with the best of the same weapon class, so the best of
// one class is enough.
void AchievementManager::AchievementPurchaseWeapon(ENUM_weaponClass weaponClass, int tier) {
    setProgress(Achievements::BuyFirstWeapon, 1);
    unlockIf(tier >= GearLists::GetBestWeaponTier(weaponClass), Achievements::BuyBestWeapon);
}

// battles

void AchievementManager::AchievementKillEnemy() {
    addTo(Achievements::KillSomeEnemies, 1);
    addTo(Achievements::KillLotsEnemies, 1);
}
void AchievementManager::AchievementSharkBossDefeated() { setProgress(Achievements::KillSharkBoss, 1); }
void AchievementManager::AchievementKrakenDefeated() { setProgress(Achievements::KillKraken, 1); }
void AchievementManager::AchievementZombieSharksDefeated() { setProgress(Achievements::KillZombieSharks, 1); }
// Takes the level reached, not the number of upgrades: three towers at level 1 give 1, one tower
// at level 3 gives 3.
void AchievementManager::AchievementTowerUpgraded(int level) { setProgress(Achievements::TowerUpgrade, level); }
void AchievementManager::AchievementDeathbeamerUpgraded(int level) {
    setProgress(Achievements::DeathbeamerUpgrade, level);
}
void AchievementManager::AchievementTowerAchievements(bool noTowers, bool onlyRockets, bool noUpgrades) {
    unlockIf(noTowers, Achievements::NoTowers);
    unlockIf(onlyRockets, Achievements::OnlyRockets);
    unlockIf(noUpgrades, Achievements::NoUpgrades);
}
// Needs five of the same type; four of each are not enough.
void AchievementManager::AchievementSafetyFirst(std::span<const GE_GameConst::towerArchType> towers) {
    using enum GE_GameConst::towerArchType;
    unlockIf(std::ranges::count(towers, healthGun) > 4 || std::ranges::count(towers, shieldEmitter) > 4,
             Achievements::SafetyFirst);
}
void AchievementManager::AchievementHQHealth(float share) {
    unlockIf(share < 0.1f, Achievements::HQNearlyDead);
    unlockIf(share >= 1.0f, Achievements::HQNotDamaged);
}

// the campaign

void AchievementManager::AchievementLevelComplete(int level) {
    unlockIf(level == 1, Achievements::Tutorial);  // the second level still teaches
    setProgress(Achievements::BeatGame, saturatedSum(level, 1));
}
void AchievementManager::AchievementFirst3StarRating() { setProgress(Achievements::First3Stars, 1); }
// The three goals share one total: 25 stars unlock the goal of 21 and stand as 25 of 42.
void AchievementManager::AchievementCheckStarRatings(int stars) {
    for (const auto type : {Achievements::Some3Stars, Achievements::Lots3Stars, Achievements::All3Stars})
        setProgress(type, stars);
}

// the player himself

void AchievementManager::AchievementWatchedCredits() { setProgress(Achievements::WatchedCredits, 1); }
void AchievementManager::AchievementSetDaysPlayed(int days) { setProgress(Achievements::played10Days, days); }
// A streak may break, so the value may fall here, say from 2 back to 1. Once 3 is reached, it
// stays unlocked.
void AchievementManager::AchievementSetConsecutiveDay(int days) {
    setProgress(Achievements::played3DaysInRow, days, true);
}

std::string LeaderboardManager::GetLeaderboardID(int endlessLevelNumber) {
    return fmt::format("bruntkeep_waves_{:02}", endlessLevelNumber);
}
