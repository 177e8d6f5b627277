// What the player has earned: currencies, results and marks, each stored as soon as it changes.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/kinds/HeroClasses.h"

struct EnemyKind;

struct Price {
    int coins = 0, gems = 0;
};

class Progress {
public:
    // currencies and what they opened; sums stay within 0 and the most a player can have
    static int getNumHeroCoins();
    static void setHeroCoins(int coins);
    static void giveHeroCoins(int coins);  // ten millions at once are a mistake, and ignored
    static void spendHeroCoins(int coins);
    static int getNumGems();
    static void setGems(int gems);
    static void giveGems(int gems);
    static void spendGems(int gems);
    static bool canPay(const Price& price);
    static bool pay(const Price& price);  // false, and nothing is spent, if he can't
    static int getTechLevel();
    static void setTechLevel(int level, bool evenIfLower);
    static int getHeroSlotsUnlocked();  // hero classes recruited so far, from class 0 on
    static void setHeroSlotsUnlocked(int count, bool evenIfLower);
    static void loadCoreValuesOnCurrentSlot();  // all of these
    static void forgetCoreValues();             // in memory only

    // results by level name: stars, and for endless levels also the best score and wave
    static int getCampaignLevelRecord(std::string_view level);
    static int getEndlessLevelRecord(std::string_view level);
    static int getEndlessLevelHighscore(std::string_view level);
    static int getEndlessLevelBestWave(std::string_view level);
    static void setCampaignLevelRecord(std::string_view level, int stars, bool evenIfLower = false);
    static void setEndlessLevelRecord(std::string_view level, int stars, bool evenIfLower = false);
    static void setEndlessLevelHighscore(std::string_view level, int score, bool evenIfLower = false);
    static void setEndlessLevelBestWave(std::string_view level, int wave, bool evenIfLower = false);
    static int GetLastLevelCompleted();  // place in the campaign; -1 for none
    static int getCampaignStars();       // of all levels together
    static int getEndlessStars();
    static bool showsMessages(int levelNumber);  // a mission's are over with its first victory, but for the lessons
    static void setMessagesShown(int levelNumber);
    static std::string messagesKey(int levelNumber);  // in the slot

    // marks of the save slot
    static bool getWeaponNotified(std::string_view title);  // the player was told about it
    static bool getArmourNotified(std::string_view title);
    static bool getSkillNotified(ENUM_HeroClass heroClass);
    static void setWeaponNotified(std::string_view title, bool notified);
    static void setArmourNotified(std::string_view title, bool notified);
    static void setSkillNotified(ENUM_HeroClass heroClass, bool notified);
    static void resetWeaponsNotified();
    static void resetArmoursNotified();
    static void resetSkillsNotified();
    static int getFreeRevivesUsed();
    static void setFreeRevivesUsed(int count);
    static void resetFreeRevivesUsed() { setFreeRevivesUsed(0); }
    static bool getSaveFileCheated();  // false without a slot; such a game earns no achievements
    static void setSaveFileCheated(bool cheated);

    // marks of the device, whatever the slot
    static int getDaysPlayed(std::string_view id);  // -1 at first
    static void setDaysPlayed(std::string_view id, int value);
    static int getAchievementData(std::string_view achievementID);
    static void setAchievementData(std::string_view achievementID, int value);
    static bool getAskedToReview();
    static void setAskedToReview(bool asked);
    static int getGibAmount();
    static void setGibAmount(int amount);
    static bool getEnemyDiscovered(const EnemyKind& enemy);  // it has come to a battle
    static void setEnemyDiscovered(const EnemyKind& enemy);
    static std::vector<std::string> keysOfDiscoveredEnemies();  // on the device, for the copy in the cloud
    static void readOldEnemyMarks();                            // at start-up, and of a copy from the cloud

private:
    inline static int heroCoins = 0, numGems = 0, techLevel = 0, heroSlotsUnlocked = 0;
};
