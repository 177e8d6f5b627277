// The achievements, and the calls by which all parts of the game report what the player did.
//
// Progress belongs to the device, not to a save slot. A call for an achievement that the player has already does
// nothing, and neither does any call in a game that was cheated in.
#pragma once

#include <span>
#include <string>

#include "gamedata/kinds/GE_GameConst.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_HeroDataFile;

enum class Achievements {
    Earn5Achievements,
    UnlockAllClasses,
    MaxOutSingleSkill,
    OneOnEachSkill,
    HighDPS,
    HighHP,
    ReachLevel01,
    ReachLevel05,
    ReachLevel10,
    ReachLevel20,
    ReachLevel50,
    ReachLevel99,
    HeroDied,
    HeroRevived,
    TenThousandCoins,
    millionCoins,
    SpentHundThousand,
    BuyFirstWeapon,
    BuyBestWeapon,
    KillSharkBoss,
    KillKraken,
    KillZombieSharks,
    TowerUpgrade,
    NoTowers,
    OnlyRockets,
    NoUpgrades,
    HQNearlyDead,
    HQNotDamaged,
    DeathbeamerUpgrade,
    SafetyFirst,
    Tutorial,
    BeatGame,
    First3Stars,
    Some3Stars,
    Lots3Stars,
    All3Stars,
    KillSomeEnemies,
    KillLotsEnemies,
    WatchedCredits,
    played10Days,
    played3DaysInRow,
};

struct Achievement {
    std::string ID;  // for the platform's service, and for our own store
    Achievements type;
    int val = 0;
    int maxValue;

    bool locked() const { return val < maxValue; }
};

class AchievementManager {
public:
    static void InitAchievements();  // after the game's data; until then every call below does nothing
    static std::span<const Achievement> all();
    static void ShowAchievements();  // in the platform's own view
    static void ResetAll();

    // heroes
    static void AchievementUnlockAllClasses(int classes);
    static void AchievementMaxOutSkill();
    static void AchievementOneOnEachSkill(const GE_HeroDataFile& hero);
    static void AchievementCheckHeroLevel(int level);
    static void AchievementHeroDied();
    static void AchievementHeroRevived();
    static void AchievementHighDPS(float damagePerSecond);
    static void AchievementHighHP(float health);

    // money
    static void AchievementAddToTotalEarnings(int coins);
    static void AchievementAddToTotalSpendings(int coins);
    static void AchievementPurchaseWeapon(ENUM_weaponClass weaponClass, int tier);

    // battles
    static void AchievementKillEnemy();
    static void AchievementSharkBossDefeated();
    static void AchievementKrakenDefeated();
    static void AchievementZombieSharksDefeated();
    static void AchievementTowerUpgraded(int level);
    static void AchievementDeathbeamerUpgraded(int level);
    static void AchievementTowerAchievements(bool noTowers, bool onlyRockets, bool noUpgrades);
    static void AchievementSafetyFirst(std::span<const GE_GameConst::towerArchType> towers);  // that stand at the end
    static void AchievementHQHealth(float share);

    // the campaign
    static void AchievementLevelComplete(int level);
    static void AchievementFirst3StarRating();
    static void AchievementCheckStarRatings(int stars);  // of all levels together

    // the player himself
    static void AchievementWatchedCredits();
    static void AchievementSetDaysPlayed(int days);
    static void AchievementSetConsecutiveDay(int days);
};

struct LeaderboardManager {
    static std::string GetLeaderboardID(int endlessLevelNumber);
};
