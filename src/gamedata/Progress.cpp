// What the player has earned: currencies, results and marks, each stored as soon as it changes.
#include <algorithm>

#include "framework/RVLocalStorage.h"
#include "gamedata/AchievementManager.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/GameDataHooks.h"
#include "gamedata/WholeNumbers.h"

namespace {

// Upper limit of the balance, and also the largest single gift that giveHeroCoins accepts.
constexpr int mostCoins = 9'999'999;
constexpr int mostGems = 9'999;

std::string key(std::string_view prefix, std::string_view name) { return std::string(prefix).append(name); }

// Keeps the best result: with 3 stored, a 2 is dropped and an equal 3 is not written again.
// Passing evenIfLower skips the comparison, which deleteSlot needs to bring records back to 0.
void setRecord(const std::string& recordKey, int value, bool evenIfLower) {
    if (evenIfLower || value > RVLocalStorage::getInt(recordKey)) RVLocalStorage::setInt(recordKey, value);
}

// The key holds the number of the enum value, so renumbering ENUM_HeroClass would hand marks that
// are already stored to other classes.
std::string skillKey(ENUM_HeroClass heroClass) {
    return "skill_notification_" + std::to_string(static_cast<int>(heroClass));
}

// Nobody is told about the first of a list, which comes with the hero.
std::vector<std::string> titlesOfNews(const std::vector<std::string>& templates) {
    std::vector<std::string> titles;
    // Starting at 1 also copes with an empty list, which gives no titles. Templates for which the
    // hook has no title are left out.
    for (size_t tier = 1; tier < templates.size(); ++tier)
        if (const auto title = gameDataHooks().gearTitle(templates[tier])) titles.push_back(*title);
    return titles;
}

}  // namespace

// currencies and what they opened

int GE_GameData::getNumHeroCoins() { return heroCoins; }
// Member and storage receive the same clamped value: 10,000,500 becomes 9,999,999 and -20 becomes
// 0. The functions that give and spend coins pass through here, so the range is kept in one place.
void GE_GameData::setHeroCoins(int coins) {
    heroCoins = std::clamp(coins, 0, mostCoins);
    RVLocalStorage::setInt("heroCoins", heroCoins);
}
// A gift above the limit is dropped whole, before the balance or the achievement total is touched.
// A smaller one counts in full towards the total even if the balance is cut: 50 coins on top of
// 9,999,990 leave 9,999,999, but add 50 to the earnings.
void GE_GameData::giveHeroCoins(int coins) {
    if (coins > mostCoins) return;
    setHeroCoins(saturatedSum(heroCoins, coins));
    AchievementManager::AchievementAddToTotalEarnings(coins);
}
// The subtraction is done in 64 bits so that it cannot overflow an int. Spending 250 out of 100
// gives -150, which setHeroCoins raises to 0.
void GE_GameData::spendHeroCoins(int coins) {
    setHeroCoins(saturated(int64_t{heroCoins} - coins));
    AchievementManager::AchievementAddToTotalSpendings(coins);
}

int GE_GameData::getNumGems() { return numGems; }
void GE_GameData::setGems(int gems) {
    numGems = std::clamp(gems, 0, mostGems);
    RVLocalStorage::setInt("gems", numGems);
}
// Gems follow the same path as coins, with their own limit, but are not reported to the
// achievements.
void GE_GameData::giveGems(int gems) { setGems(saturatedSum(numGems, gems)); }
void GE_GameData::spendGems(int gems) { setGems(saturated(int64_t{numGems} - gems)); }

int GE_GameData::getTechLevel() { return techLevel; }
// A level that is not higher returns before anything is stored. That includes an equal one, so
// even writing 0 over 0 needs evenIfLower.
void GE_GameData::setTechLevel(int level, bool evenIfLower) {
    if (level <= techLevel && !evenIfLower) return;
    techLevel = level;
    RVLocalStorage::setInt("techLevel", level);
}

int GE_GameData::getHeroSlotsUnlocked() { return heroSlotsUnlocked; }
// Unlike setTechLevel, an equal count passes the test and is stored again.
void GE_GameData::setHeroSlotsUnlocked(int count, bool evenIfLower) {
    if (count < heroSlotsUnlocked && !evenIfLower) return;
    heroSlotsUnlocked = count;
    RVLocalStorage::setInt("heroSlotsUnlocked", count);
}

// Reads from whichever slot is current, so the slot must be set first. The keys have to match
// those the setters write, or a value would be lost on the next load.
void GE_GameData::loadCoreValuesOnCurrentSlot() {
    techLevel = RVLocalStorage::getInt("techLevel");
    heroSlotsUnlocked = RVLocalStorage::getInt("heroSlotsUnlocked");
    heroCoins = RVLocalStorage::getInt("heroCoins");
    numGems = RVLocalStorage::getInt("gems");
}

// results

int GE_GameData::getCampaignLevelRecord(std::string_view level) { return RVLocalStorage::getInt(level); }
// The prefix keeps endless results apart from campaign ones, which are stored under the bare level
// name. A level "dock" would use "dock", "E_dock", "E_highscore_dock" and "E_bestwave_dock".
int GE_GameData::getEndlessLevelRecord(std::string_view level) { return RVLocalStorage::getInt(key("E_", level)); }
int GE_GameData::getEndlessLevelHighscore(std::string_view level) {
    return RVLocalStorage::getInt(key("E_highscore_", level));
}
int GE_GameData::getEndlessLevelBestWave(std::string_view level) {
    return RVLocalStorage::getInt(key("E_bestwave_", level));
}

void GE_GameData::setCampaignLevelRecord(std::string_view level, int stars, bool evenIfLower) {
    setRecord(std::string(level), stars, evenIfLower);
}
void GE_GameData::setEndlessLevelRecord(std::string_view level, int stars, bool evenIfLower) {
    setRecord(key("E_", level), stars, evenIfLower);
}
void GE_GameData::setEndlessLevelHighscore(std::string_view level, int score, bool evenIfLower) {
    setRecord(key("E_highscore_", level), score, evenIfLower);
}
void GE_GameData::setEndlessLevelBestWave(std::string_view level, int wave, bool evenIfLower) {
    setRecord(key("E_bestwave_", level), wave, evenIfLower);
}

// Returns a place in the campaign list, counted from 0, or -1 if no level has a record. It
// searches from the end and skips gaps: records of 3, 2, 0, 1, 0 give 3, although the level at
// place 2 is not completed.
int GE_GameData::GetLastLevelCompleted() {
    const auto& levels = getCampaignLevels();
    // The size is made signed before 1 is taken off, so an empty list gives -1 and the loop is not
    // entered.
    int place = static_cast<int>(levels.size()) - 1;
    while (place >= 0 && getCampaignLevelRecord(levels[static_cast<size_t>(place)].prefabName) <= 0) --place;
    return place;
}

int GE_GameData::getCampaignStars() {
    int stars = 0;
    for (const GE_LevelInfo& level : getCampaignLevels()) stars += getCampaignLevelRecord(level.prefabName);
    return stars;
}
// Sums the star records alone; high scores and best waves play no part.
int GE_GameData::getEndlessStars() {
    int stars = 0;
    for (const GE_EndlessLevelInfo& level : getEndlessLevels()) stars += getEndlessLevelRecord(level.prefabName);
    return stars;
}

// marks of the save slot

bool GE_GameData::getWeaponNotified(std::string_view title) {
    // A mark counts as set only if the stored number is exactly 1. The setters store a bool, which
    // becomes 1 or 0.
    return RVLocalStorage::getInt(key("weapon_notification_", title)) == 1;
}
bool GE_GameData::getArmourNotified(std::string_view title) {
    return RVLocalStorage::getInt(key("armour_notification_", title)) == 1;
}
bool GE_GameData::getSkillNotified(ENUM_HeroClass heroClass) {
    return RVLocalStorage::getInt(skillKey(heroClass)) == 1;
}

void GE_GameData::setWeaponNotified(std::string_view title, bool notified) {
    RVLocalStorage::setInt(key("weapon_notification_", title), notified);
}
void GE_GameData::setArmourNotified(std::string_view title, bool notified) {
    RVLocalStorage::setInt(key("armour_notification_", title), notified);
}
void GE_GameData::setSkillNotified(ENUM_HeroClass heroClass, bool notified) {
    RVLocalStorage::setInt(skillKey(heroClass), notified);
}

// Marks are keyed by title, not by template name, so the titles have to be looked up through the
// gear hook first. The starting gear of each class is passed over, as it is no news.
void GE_GameData::resetWeaponsNotified() {
    for (const HeroClass& heroClass : heroClasses())
        for (const std::string& title : titlesOfNews(GetWeaponList(heroClass.id))) setWeaponNotified(title, false);
}
void GE_GameData::resetArmoursNotified() {
    for (const HeroClass& heroClass : heroClasses())
        for (const std::string& title : titlesOfNews(GetArmourList(heroClass.id))) setArmourNotified(title, false);
}
void GE_GameData::resetSkillsNotified() {
    for (const HeroClass& heroClass : heroClasses()) setSkillNotified(heroClass.id, false);
}

int GE_GameData::getFreeRevivesUsed() { return RVLocalStorage::getInt("free_revives"); }
void GE_GameData::setFreeRevivesUsed(int count) { RVLocalStorage::setInt("free_revives", count); }

// The slot is tested first, so without a current slot the answer is false and the slot's storage
// is not asked.
bool GE_GameData::getSaveFileCheated() {
    return RVLocalStorage::getCurrentSaveSlot() != RVLocalStorage::noSlot && RVLocalStorage::getInt("cheated") == 1;
}
void GE_GameData::setSaveFileCheated(bool cheated) { RVLocalStorage::setInt("cheated", cheated); }

// marks of the device

int GE_GameData::getDaysPlayed(std::string_view id) {
    // The default of -1 tells "nothing stored yet" apart from a stored 0.
    return RVLocalStorage::getGlobalInt(key("days_played_", id), -1);
}
void GE_GameData::setDaysPlayed(std::string_view id, int value) {
    RVLocalStorage::setGlobalInt(key("days_played_", id), value);
}
// Kept as a global value, so it does not depend on which save slot is current.
int GE_GameData::getAchievementData(std::string_view achievementID) {
    return RVLocalStorage::getGlobalInt(key("Achievements_", achievementID));
}
void GE_GameData::setAchievementData(std::string_view achievementID, int value) {
    RVLocalStorage::setGlobalInt(key("Achievements_", achievementID), value);
}
bool GE_GameData::getAskedToReview() { return RVLocalStorage::getGlobalInt("Reviewed") == 1; }
void GE_GameData::setAskedToReview(bool asked) { RVLocalStorage::setGlobalInt("Reviewed", asked); }
// Until an amount has been stored, 3 is used.
int GE_GameData::getGibAmount() { return RVLocalStorage::getGlobalInt("gibs_amount", 3); }
void GE_GameData::setGibAmount(int amount) { RVLocalStorage::setGlobalInt("gibs_amount", amount); }
bool GE_GameData::getEnemyDiscovered(std::string_view unitName) {
    return RVLocalStorage::getGlobalInt(key("enemy_found_", unitName)) == 1;
}
// Discovery goes one way: this stores 1, and there is no parameter to take it back.
void GE_GameData::setEnemyDiscovered(std::string_view unitName) {
    RVLocalStorage::setGlobalInt(key("enemy_found_", unitName), 1);
}
