// Beginning, continuing and deleting games.
#include "framework/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"

namespace {

constexpr float minumDataVersion = 0.67f;  // of the oldest saves that can still be read
constexpr int firstGems = 10;

}  // namespace

// Empties the game in memory and leaves the storage alone. A hero slot of -1 has no hero in it.
void GE_GameData::clearListsAndDictionaries() {
    heroTeam.clear();
    weapons.clear();
    armours.clear();
    activeHeroSlots.fill(-1);
    heroCoins = numGems = techLevel = heroSlotsUnlocked = 0;
}

// Clearing comes first, or heroes and gear of the slot played before would remain when the new one
// has no data. In that case the function returns early and the lists stay empty.
void GE_GameData::loadSlot() {
    clearListsAndDictionaries();
    loadCoreValuesOnCurrentSlot();
    if (RVLocalStorage::getInt("hasData") != 1) return;
    dataLoad_heroTeam();
    dataLoad_wpnInventory();
    dataLoad_armourInventory();
}

// The slot is set before loading because loadSlot reads the current one. The gift of gems comes
// after loading, which would otherwise overwrite the member. Since hasData is then 1, choosing the
// slot again gives no second gift.
void GE_GameData::chooseSlot(int slot) {
    RVLocalStorage::setSaveSlot(slot);
    loadSlot();
    if (RVLocalStorage::getInt("hasData") == 1) return;
    RVLocalStorage::setInt("hasData", 1);
    setGems(firstGems);
}

// Leaves the deleted slot current and the game in memory empty.
void GE_GameData::deleteSlot(int slot) {
    clearListsAndDictionaries();
    RVLocalStorage::setSaveSlot(slot);
    RVLocalStorage::deleteCurrentSlot();

    // The level in memory is already 0 here, so without true the setter would return and store
    // nothing.
    setTechLevel(0, true);
    setHeroSlotsUnlocked(0, true);
    setHeroCoins(0);
    setGems(0);
    currentLevelNum = 1;
    // These store the lists that were emptied at the top, so the clearing has to come before them.
    dataSave_heroTeam();
    dataSave_wpnInventory();
    dataSave_armourInventory();
    resetWeaponsNotified();
    resetSkillsNotified();
    resetFreeRevivesUsed();
    // Makes the next chooseSlot treat this slot as new and hand out the first gems.
    RVLocalStorage::setInt("hasData", 0);
    RVLocalStorage::setInt("unlockOverride", 0);
    for (const GE_LevelInfo& level : getCampaignLevels()) setCampaignLevelRecord(level.prefabName, 0, true);
    for (const GE_EndlessLevelInfo& level : getEndlessLevels()) {
        setEndlessLevelRecord(level.prefabName, 0, true);
        setEndlessLevelHighscore(level.prefabName, 0, true);
        setEndlessLevelBestWave(level.prefabName, 0, true);
    }
}

void GE_GameData::deleteOutdatedSlots() {
    // deleteSlot changes the current slot, so the one in use is held by this scope.
    const SaveSlotScope keepsCurrentSlot(RVLocalStorage::getCurrentSaveSlot());
    const bool keepsAll = RVLocalStorage::getGlobalFloat("alwaysKeepData") == 1.0f;
    // Without a stored version there is no telling how old the saves are, so they stay.
    const bool isOutdated = RVLocalStorage::getGlobalFloat("gameVersion", game_version) < minumDataVersion;
    for (int slot = 0; isOutdated && !keepsAll && slot < RVLocalStorage::slotCount; ++slot) deleteSlot(slot);
    // Written even if nothing was deleted, so later starts compare against this version.
    RVLocalStorage::setGlobalFloat("gameVersion", game_version);
}

// Reads the storage instead of the members, so the game that is loaded stays as it is.
GE_GameData::SlotSummary GE_GameData::summariseSlot(int slot) {
    const SaveSlotScope scope(slot);
    return {
        .hasData = RVLocalStorage::getInt("hasData") == 1,
        .heroCoins = RVLocalStorage::getInt("heroCoins"),
        .gems = RVLocalStorage::getInt("gems"),
        .campaignStars = getCampaignStars(),
        .endlessStars = getEndlessStars(),
        .heroes = countStoredHeroes(),
    };
}
