/*
 * Keeps coins, gems, tech level and unlocked hero slots in memory and copies each change to the
 * current save slot, while all other values are read from storage whenever they are asked for.
 * After a change of slot, loadCoreValuesOnCurrentSlot() has to run before any of the four is
 * changed, or the next sum would start from the former slot's value. Results and marks of a game
 * use the slot's own keys, and marks of the device use the global ones. Nothing here calls
 * saveAll(); that is left to others, such as HeroTeam::dataSave_heroTeam().
 */
#include "gamedata/player/Progress.h"

#include <algorithm>

#include "framework/storage/RVLocalStorage.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/WholeNumbers.h"
#include "gamedata/player/AchievementManager.h"

namespace {

constexpr int mostCoins = 9'999'999;
constexpr int mostGems = 9'999;

// The prefixes keep values apart that belong to the same level or title. Changing one would cut
// existing saves off from what they stored under it.
std::string key(std::string_view prefix, std::string_view name) { return std::string(prefix).append(name); }

// Keeps the best result: with 2 stored, a 1 changes nothing and a 3 replaces it. Only evenIfLower
// lets a value go down, which a reset to 0 needs.
void setRecord(const std::string& recordKey, int value, bool evenIfLower) {
    if (evenIfLower || value > RVLocalStorage::getInt(recordKey)) RVLocalStorage::setInt(recordKey, value);
}

// Built from the title, so kinds that share a title also share one mark.
std::string keyOf(const EnemyKind& enemy) { return "enemy_found_" + enemy.title; }

// The class's numeric value is part of the key, so renumbering the enum would hand marks to other
// classes.
std::string skillKey(ENUM_HeroClass heroClass) {
    return "skill_notification_" + std::to_string(static_cast<int>(heroClass));
}

// Nobody is told about the first of a list, which comes with the hero.
std::vector<std::string> titlesOfNews(const std::vector<std::string>& templates) {
    std::vector<std::string> titles;
    // Starts at the second entry, and an empty list or one with a single entry gives nothing.
    // Templates for which no title is found are passed over.
    for (size_t tier = 1; tier < templates.size(); ++tier)
        if (const auto title = gameDataHooks().gearTitle(templates[tier])) titles.push_back(*title);
    return titles;
}

}  // namespace

// currencies and what they opened

int Progress::getNumHeroCoins() { return heroCoins; }
void Progress::setHeroCoins(int coins) {
    heroCoins = std::clamp(coins, 0, mostCoins);
    RVLocalStorage::setInt("heroCoins", heroCoins);
}
void Progress::giveHeroCoins(int coins) {
    // 9,999,999 still passes and 10,000,000 does not. Returning here also keeps such an amount out
    // of the total earnings.
    if (coins > mostCoins) return;
    // The sum is saturated so that it can't overflow before the limit is applied: 9,999,000 and
    // 5,000 more end at 9,999,999.
    setHeroCoins(saturatedSum(heroCoins, coins));
    // The total counts the whole amount, even where the limit cut the balance short.
    AchievementManager::AchievementAddToTotalEarnings(coins);
}
void Progress::spendHeroCoins(int coins) {
    // The difference is taken in 64 bits, so no int can overflow it, and setHeroCoins() then
    // raises a negative one to 0: 30 less 50 leaves 0.
    setHeroCoins(saturated(int64_t{heroCoins} - coins));
    AchievementManager::AchievementAddToTotalSpendings(coins);
}

int Progress::getNumGems() { return numGems; }
void Progress::setGems(int gems) {
    numGems = std::clamp(gems, 0, mostGems);
    RVLocalStorage::setInt("gems", numGems);
}
// Limited in the same way as coins, but no achievement totals are kept for gems.
void Progress::giveGems(int gems) { setGems(saturatedSum(numGems, gems)); }
void Progress::spendGems(int gems) { setGems(saturated(int64_t{numGems} - gems)); }

bool Progress::canPay(const Price& price) { return heroCoins >= price.coins && numGems >= price.gems; }
bool Progress::pay(const Price& price) {
    // Both currencies are checked before either is touched, so a price in coins and gems is never
    // half paid. A part left out of the price is 0 and takes nothing.
    if (!canPay(price)) return false;
    spendHeroCoins(price.coins);
    spendGems(price.gems);
    return true;
}

int Progress::getTechLevel() { return techLevel; }
void Progress::setTechLevel(int level, bool evenIfLower) {
    // Without evenIfLower the level only rises. An equal level is not written either, so storing a
    // 0 over a 0 in memory needs evenIfLower.
    if (level <= techLevel && !evenIfLower) return;
    techLevel = level;
    RVLocalStorage::setInt("techLevel", level);
}

int Progress::getHeroSlotsUnlocked() { return heroSlotsUnlocked; }
void Progress::setHeroSlotsUnlocked(int count, bool evenIfLower) {
    if (count < heroSlotsUnlocked && !evenIfLower) return;
    heroSlotsUnlocked = count;
    RVLocalStorage::setInt("heroSlotsUnlocked", count);
}

void Progress::loadCoreValuesOnCurrentSlot() {
    techLevel = RVLocalStorage::getInt("techLevel");
    heroSlotsUnlocked = RVLocalStorage::getInt("heroSlotsUnlocked");
    heroCoins = RVLocalStorage::getInt("heroCoins");
    numGems = RVLocalStorage::getInt("gems");
}

void Progress::forgetCoreValues() { heroCoins = numGems = techLevel = heroSlotsUnlocked = 0; }

// results

int Progress::getCampaignLevelRecord(std::string_view level) { return RVLocalStorage::getInt(level); }
int Progress::getEndlessLevelRecord(std::string_view level) { return RVLocalStorage::getInt(key("E_", level)); }
int Progress::getEndlessLevelHighscore(std::string_view level) {
    return RVLocalStorage::getInt(key("E_highscore_", level));
}
int Progress::getEndlessLevelBestWave(std::string_view level) {
    return RVLocalStorage::getInt(key("E_bestwave_", level));
}

void Progress::setCampaignLevelRecord(std::string_view level, int stars, bool evenIfLower) {
    // Campaign stars are stored under the bare level name, so no level may be called like another
    // key of the slot, such as "gems".
    setRecord(std::string(level), stars, evenIfLower);
}
void Progress::setEndlessLevelRecord(std::string_view level, int stars, bool evenIfLower) {
    setRecord(key("E_", level), stars, evenIfLower);
}
void Progress::setEndlessLevelHighscore(std::string_view level, int score, bool evenIfLower) {
    setRecord(key("E_highscore_", level), score, evenIfLower);
}
void Progress::setEndlessLevelBestWave(std::string_view level, int wave, bool evenIfLower) {
    setRecord(key("E_bestwave_", level), wave, evenIfLower);
}

// Searches from the end for a level with at least one star, so gaps before it don't matter:
// records of 3, 0, 1 and 0 give place 2.
int Progress::GetLastLevelCompleted() {
    const auto& levels = LevelList::getCampaignLevels();
    // The size becomes an int before 1 is taken away, so an empty campaign gives -1 and the loop
    // doesn't start.
    int place = static_cast<int>(levels.size()) - 1;
    while (place >= 0 && getCampaignLevelRecord(levels[static_cast<size_t>(place)].prefabName) <= 0) --place;
    return place;
}

int Progress::getCampaignStars() {
    int stars = 0;
    for (const GE_LevelInfo& level : LevelList::getCampaignLevels()) stars += getCampaignLevelRecord(level.prefabName);
    return stars;
}
int Progress::getEndlessStars() {
    int stars = 0;
    for (const GE_EndlessLevelInfo& level : LevelList::getEndlessLevels())
        stars += getEndlessLevelRecord(level.prefabName);
    return stars;
}

std::string Progress::messagesKey(int levelNumber) { return "didShowMessagesOnLevel" + std::to_string(levelNumber); }
bool Progress::showsMessages(int levelNumber) {
    // Levels up to this one show their messages each time, even when they are marked as shown.
    constexpr int lastLesson = 1;
    return levelNumber <= lastLesson || RVLocalStorage::getInt(messagesKey(levelNumber)) != 1;
}
void Progress::setMessagesShown(int levelNumber) { RVLocalStorage::setInt(messagesKey(levelNumber), 1); }

// marks of the save slot

bool Progress::getWeaponNotified(std::string_view title) {
    return RVLocalStorage::getInt(key("weapon_notification_", title)) == 1;
}
bool Progress::getArmourNotified(std::string_view title) {
    return RVLocalStorage::getInt(key("armour_notification_", title)) == 1;
}
bool Progress::getSkillNotified(ENUM_HeroClass heroClass) { return RVLocalStorage::getInt(skillKey(heroClass)) == 1; }

void Progress::setWeaponNotified(std::string_view title, bool notified) {
    // The flag is stored as 1 or 0, and the getters take nothing but 1 for true.
    RVLocalStorage::setInt(key("weapon_notification_", title), notified);
}
void Progress::setArmourNotified(std::string_view title, bool notified) {
    RVLocalStorage::setInt(key("armour_notification_", title), notified);
}
void Progress::setSkillNotified(ENUM_HeroClass heroClass, bool notified) {
    RVLocalStorage::setInt(skillKey(heroClass), notified);
}

// Goes through the lists of all classes. A title that stands in several of them is simply cleared
// again.
void Progress::resetWeaponsNotified() {
    for (const HeroClass& heroClass : heroClasses())
        for (const std::string& title : titlesOfNews(GearLists::GetWeaponList(heroClass.id)))
            setWeaponNotified(title, false);
}
void Progress::resetArmoursNotified() {
    for (const HeroClass& heroClass : heroClasses())
        for (const std::string& title : titlesOfNews(GearLists::GetArmourList(heroClass.id)))
            setArmourNotified(title, false);
}
void Progress::resetSkillsNotified() {
    for (const HeroClass& heroClass : heroClasses()) setSkillNotified(heroClass.id, false);
}

int Progress::getFreeRevivesUsed() { return RVLocalStorage::getInt("free_revives"); }
void Progress::setFreeRevivesUsed(int count) { RVLocalStorage::setInt("free_revives", count); }

bool Progress::getSaveFileCheated() {
    // The slot is checked first, so that no slot value is asked for while none is chosen.
    return RVLocalStorage::getCurrentSaveSlot() != RVLocalStorage::noSlot && RVLocalStorage::getInt("cheated") == 1;
}
void Progress::setSaveFileCheated(bool cheated) { RVLocalStorage::setInt("cheated", cheated); }

// marks of the device

int Progress::getDaysPlayed(std::string_view id) { return RVLocalStorage::getGlobalInt(key("days_played_", id), -1); }
void Progress::setDaysPlayed(std::string_view id, int value) {
    RVLocalStorage::setGlobalInt(key("days_played_", id), value);
}
int Progress::getAchievementData(std::string_view achievementID) {
    return RVLocalStorage::getGlobalInt(key("Achievements_", achievementID));
}
void Progress::setAchievementData(std::string_view achievementID, int value) {
    RVLocalStorage::setGlobalInt(key("Achievements_", achievementID), value);
}
bool Progress::getAskedToReview() { return RVLocalStorage::getGlobalInt("Reviewed") == 1; }
void Progress::setAskedToReview(bool asked) { RVLocalStorage::setGlobalInt("Reviewed", asked); }
// The default of 3 applies only while nothing is stored, so a chosen 0 stays 0.
int Progress::getGibAmount() { return RVLocalStorage::getGlobalInt("gibs_amount", 3); }
void Progress::setGibAmount(int amount) { RVLocalStorage::setGlobalInt("gibs_amount", amount); }
bool Progress::getEnemyDiscovered(const EnemyKind& enemy) { return RVLocalStorage::getGlobalInt(keyOf(enemy)) == 1; }
void Progress::setEnemyDiscovered(const EnemyKind& enemy) { RVLocalStorage::setGlobalInt(keyOf(enemy), 1); }

// Returns whole storage keys with their prefix, in the order of enemyKinds().
std::vector<std::string> Progress::keysOfDiscoveredEnemies() {
    std::vector<std::string> keys;
    for (const EnemyKind& enemy : enemyKinds())
        if (getEnemyDiscovered(enemy)) keys.push_back(keyOf(enemy));
    return keys;
}

// The first games wrote down the names of templates.
void Progress::readOldEnemyMarks() {
    // Sets the mark under the title for each one found under the name. The old mark stays, and
    // since setting a mark twice changes nothing, this can run repeatedly.
    for (const EnemyKind& enemy : enemyKinds())
        if (RVLocalStorage::getGlobalInt(key("enemy_found_", enemy.name)) == 1) setEnemyDiscovered(enemy);
}
