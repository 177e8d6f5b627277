/*
 * Moves the game between save slots and keeps the static state of HeroTeam, Armoury and Progress
 * in step with the chosen one. The slot has to be set before anything is loaded or written,
 * because their storage calls go to the current slot. Memory is cleared before each load and
 * deletion, so nothing of one game gets into another.
 */
#include "gamedata/player/SaveSlots.h"

#include "framework/storage/RVLocalStorage.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/Product.h"
#include "gamedata/player/Armoury.h"
#include "gamedata/player/HeroTeam.h"
#include "gamedata/player/Progress.h"

namespace {

constexpr float minumDataVersion = 0.67f;  // of the oldest saves that can still be read
constexpr int firstGems = 10;

// Heroes outlive a lost mark: a new game would take their places.
bool hasGame() { return RVLocalStorage::getInt("hasData") == 1 || HeroTeam::countStoredHeroes() > 0; }

}  // namespace

void SaveSlots::clearListsAndDictionaries() {
    HeroTeam::forgetTeam();
    Armoury::forgetInventories();
    Progress::forgetCoreValues();
}

void SaveSlots::loadSlot() {
    // Has to come before the early return, or an empty slot would show the former slot's heroes
    // and gear.
    clearListsAndDictionaries();
    Progress::loadCoreValuesOnCurrentSlot();
    if (!hasGame()) return;
    HeroTeam::dataLoad_heroTeam();
    Armoury::dataLoad_wpnInventory();
    Armoury::dataLoad_armourInventory();
}

void SaveSlots::chooseSlot(int slot) {
    RVLocalStorage::setSaveSlot(slot);
    loadSlot();
    // Asked before "hasData" is set on the next line; afterwards each slot would pass for an old
    // game, and none would get its first gems.
    const bool isNew = !hasGame();
    RVLocalStorage::setInt("hasData", 1);
    if (!isNew) return;
    Progress::setGems(firstGems);
    // Stores the empty battle places as -1, since loading takes a missing one for hero 0, and
    // calls saveAll() for the new game.
    HeroTeam::dataSave_heroTeam();
}

void SaveSlots::deleteSlot(int slot) {
    // The inventories and the team are saved below from memory, so they must be empty by then.
    clearListsAndDictionaries();
    RVLocalStorage::setSaveSlot(slot);
    RVLocalStorage::deleteCurrentSlot();

    // Memory already holds 0, and without evenIfLower the setter would return before storing it.
    Progress::setTechLevel(0, true);
    Progress::setHeroSlotsUnlocked(0, true);
    Progress::setHeroCoins(0);
    Progress::setGems(0);
    LevelList::currentLevelNum = 1;
    Armoury::dataSave_wpnInventory();
    Armoury::dataSave_armourInventory();
    Progress::resetWeaponsNotified();
    Progress::resetSkillsNotified();
    Progress::resetFreeRevivesUsed();
    RVLocalStorage::setInt("hasData", 0);
    RVLocalStorage::setInt("unlockOverride", 0);
    for (const GE_LevelInfo& level : LevelList::getCampaignLevels())
        Progress::setCampaignLevelRecord(level.prefabName, 0, true);
    for (const GE_EndlessLevelInfo& level : LevelList::getEndlessLevels()) {
        Progress::setEndlessLevelRecord(level.prefabName, 0, true);
        Progress::setEndlessLevelHighscore(level.prefabName, 0, true);
        Progress::setEndlessLevelBestWave(level.prefabName, 0, true);
    }
    // Comes last because it ends with saveAll(), which then covers all the resets above.
    HeroTeam::dataSave_heroTeam();
}

void SaveSlots::deleteOutdatedSlots() {
    // Each deleteSlot() below changes the current slot.
    const SaveSlotScope keepsCurrentSlot(RVLocalStorage::getCurrentSaveSlot());
    const bool keepsAll = RVLocalStorage::getGlobalFloat("alwaysKeepData") == 1.0f;
    // Without a stored version there is no telling how old the saves are, so they stay.
    const bool isOutdated = RVLocalStorage::getGlobalFloat("gameVersion", Product::game_version) < minumDataVersion;
    // A version equal to the minimum stays. Deleting also empties what is in memory, so a game has
    // to be loaded afterwards.
    for (int slot = 0; isOutdated && !keepsAll && slot < RVLocalStorage::slotCount; ++slot) deleteSlot(slot);
    // Written even if nothing was deleted, so the next start compares against this version.
    RVLocalStorage::setGlobalFloat("gameVersion", Product::game_version);
}

SaveSlots::SlotSummary SaveSlots::summariseSlot(int slot) {
    // What is read below comes from storage, so the game in memory is left as it is.
    const SaveSlotScope scope(slot);
    return {
        .hasData = hasGame(),
        .heroCoins = RVLocalStorage::getInt("heroCoins"),
        .gems = RVLocalStorage::getInt("gems"),
        .campaignStars = Progress::getCampaignStars(),
        .endlessStars = Progress::getEndlessStars(),
        .heroes = HeroTeam::countStoredHeroes(),
    };
}

bool SaveSlots::hasAnyGame() {
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
        const SaveSlotScope scope(slot);
        if (hasGame()) return true;
    }
    return false;
}
