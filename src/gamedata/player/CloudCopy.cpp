/*
 * Carries the saved games between the device's storage and the cloud, as single values plus two
 * lists that describe them: the keys, and the kind of each key at the same place. Saving first
 * completes each slot's list of names, then writes the values, the two lists and a few facts about
 * the copy. Loading reads and checks the whole copy in memory before it deletes the first slot, so
 * an unusable copy costs the player nothing. A slot's values have its digit in front of their
 * names; other keys are used as they are.
 */
#include "gamedata/player/CloudCopy.h"

#include <algorithm>
#include <ctime>
#include <map>
#include <optional>
#include <variant>

#include "engine/log/Log.h"
#include "engine/resources/Xml.h"
#include "engine/time/Time.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/WholeNumbers.h"
#include "gamedata/player/HeroTeam.h"
#include "gamedata/player/Progress.h"
#include "gamedata/player/SaveSlots.h"
#include "gamedata/player/TRV_Cloud.h"

namespace {

using Kind = RVLocalStorage::eTypeData;
using Value = std::variant<int, std::string, float>;  // in the order of their kinds

// Candidates only, without a slot digit: FindLostKeys asks the device which of them hold a value.
// A name that is missing here cannot be recovered once it has dropped out of a slot's list.
std::vector<std::string> namesWorthLookingFor() {
    std::vector<std::string> names = {"heroSlotsUnlocked", "heroCoins", "gems"};
    for (int number = 0; number < HeroTeam::largestTeam; ++number)
        names.push_back(fmt::format("heroTeam_slot{}", number));
    names.insert(names.end(), {"activeSlot1", "activeSlot2", "activeSlot3", "wpnInventory", "armourInventory",
                               "techLevel", "free_revives", "unlockOverride", "hasData", "hasplayedIntro", "cheated"});

    // These keys end in the title that players read, not in the template's name, so a changed
    // title means a different key.
    for (const std::string& weapon : CloudCopy::GetAllWeaponNames()) names.push_back("weapon_notification_" + weapon);
    for (const GE_LevelInfo& level : LevelList::getCampaignLevels())
        names.insert(names.end(), {level.prefabName, Progress::messagesKey(level.levelNum)});
    for (const GE_EndlessLevelInfo& level : LevelList::getEndlessLevels())
        names.insert(names.end(),
                     {"E_" + level.prefabName, "E_highscore_" + level.prefabName, "E_bestwave_" + level.prefabName});
    for (size_t heroClass = 0; heroClass < heroClasses().size(); ++heroClass)
        names.push_back(fmt::format("skill_notification_{}", heroClass));
    return names;
}

constexpr std::string_view installDateKey = "install_date";  // of the device; 2015_6_30

// "2gems" is the value "gems" of slot 2. One digit is all that is looked at, which limits slots to
// 0 to 9.
bool isSlotKey(std::string_view key) { return !key.empty() && key[0] >= '0' && key[0] <= '9'; }

std::optional<Value> readFromDevice(const std::string& key) {
    const Kind kind = RVLocalStorage::FindLocalType(key);
    if (kind == Kind::Int) return RVLocalStorage::getGlobalInt(key);
    if (kind == Kind::String) return RVLocalStorage::getGlobalString(key);
    if (kind == Kind::Float) return RVLocalStorage::getGlobalFloat(key);
    return std::nullopt;
}

// The number is the variant index that SaveToCloud wrote: 0 for int, 1 for string, 2 for float.
// The order of the variant's types is therefore part of the saved format. Text that is no number
// becomes -1 and gives nothing.
std::optional<Value> readFromCloud(const std::string& key, std::string_view kindNumber) {
    const auto kind = static_cast<Kind>(parseInt(kindNumber).value_or(-1));
    if (kind == Kind::Int) return TRV_Cloud::Find<int>(key);
    if (kind == Kind::String) return TRV_Cloud::Find<std::string>(key);
    if (kind == Kind::Float) return TRV_Cloud::Find<float>(key);
    return std::nullopt;
}

// Everything in the copy, or nothing if any of it is unusable.
std::optional<std::map<std::string, Value>> loadCopy() {
    const std::vector<std::string> keys = splitText(TRV_Cloud::Get<std::string>("cloudKeys", ""), ',');
    const std::vector<std::string> kinds = splitText(TRV_Cloud::Get<std::string>("cloudTypes", ""), ',');
    // Keys and kinds belong together by place, so lists of different lengths cannot be matched up.
    if (keys.empty() || keys.size() != kinds.size()) return std::nullopt;
    std::map<std::string, Value> copy;
    for (size_t place = 0; place < keys.size(); ++place) {
        const std::string& key = keys[place];
        // A lone digit names a slot but no value in it.
        const bool isNameless = key.empty() || (isSlotKey(key) && key.size() == 1);
        const bool hasNoSlot = isSlotKey(key) && key[0] - '0' >= RVLocalStorage::slotCount;
        const auto value = readFromCloud(key, kinds[place]);
        if (isNameless || hasNoSlot || !value) {
            logError("the copy in the cloud is unusable: \"{}\" of kind {}", key, kinds[place]);
            return std::nullopt;
        }
        // If a key is listed twice, the first one stays.
        copy.emplace(key, *value);
    }
    return copy;
}

// std::visit picks one of these three by the type that the variant holds, so each value is stored
// as the kind it had.
void store(const std::string& key, int value) { RVLocalStorage::setGlobalInt(key, value); }
void store(const std::string& key, float value) { RVLocalStorage::setGlobalFloat(key, value); }
void store(const std::string& key, const std::string& value) { RVLocalStorage::setGlobalString(key, value); }

}  // namespace

// Stored names keep their order and new ones are only added behind them. The result is thus never
// shorter than the input, and SaveToCloud can tell from the length alone whether something was
// recovered.
std::vector<std::string> CloudCopy::FindLostKeys(int slot, const std::vector<std::string>& storedKeys) {
    std::vector<std::string> keys = storedKeys;
    for (const std::string& name : namesWorthLookingFor()) {
        if (std::ranges::count(keys, name)) continue;
        if (RVLocalStorage::FindLocalType(RVLocalStorage::slotKey(slot, name)) == Kind::Unknown) continue;
        keys.push_back(name);
        logInfo("------ Lost key: {}", name);
    }
    logInfo("------:: Recovered keys: {}", keys.size() - storedKeys.size());
    return keys;
}

// A weapon for which the hook gives no title is left out.
std::vector<std::string> CloudCopy::GetAllWeaponNames() {
    using enum ENUM_weaponClass;
    std::vector<std::string> names;
    for (const auto weaponClass : {heavy, machineGun, mortar, pistol, rocketLauncher, sniper})
        for (const std::string& weapon : GearLists::GetWeaponList(weaponClass))
            if (const auto title = gameDataHooks().gearTitle(weapon)) names.push_back(*title);
    return names;
}

// Completes the names for its result only; unlike SaveToCloud, it does not write the completed
// lists back to the device.
std::vector<std::string> CloudCopy::GetAllKeys() {
    std::vector<std::string> keys;
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot)
        for (const std::string& name : FindLostKeys(slot, RVLocalStorage::listedKeys(slot)))
            keys.push_back(RVLocalStorage::slotKey(slot, name));
    return keys;
}

void CloudCopy::rememberInstallDate() {
    if (!RVLocalStorage::getGlobalString(installDateKey).empty()) return;
    const std::time_t moment = Time::now();
    // The tm structure counts years from 1900 and months from 0: 115, 5 and 30 become 2015_6_30.
    // LoadFromCloud accepts a date only if it has three such parts.
    const std::tm& today = *std::localtime(&moment);
    RVLocalStorage::setGlobalString(installDateKey,
                                    fmt::format("{}_{}_{}", today.tm_year + 1900, today.tm_mon + 1, today.tm_mday));
}

bool CloudCopy::SaveToCloud(std::string_view cloudSaveId) {
    std::vector<std::string> found;
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
        const std::vector<std::string> listed = RVLocalStorage::listedKeys(slot);
        const std::vector<std::string> names = FindLostKeys(slot, listed);
        // The device's own list is mended as well, so that the names are not lost again after this
        // copy.
        if (names.size() > listed.size()) {
            RVLocalStorage::setListedKeys(slot, names);
            logWarning("---- FIXED LOCAL KEYS AS THEY WERE CORRUPTED");
        }
        for (const std::string& name : names) found.push_back(RVLocalStorage::slotKey(slot, name));
    }
    // These keys are already complete and get no slot digit.
    for (std::string& key : Progress::keysOfDiscoveredEnemies()) {
        logInfo("Found: {}", key);
        found.push_back(std::move(key));
    }

    std::vector<std::string> keys, kinds;
    for (const std::string& key : found) {
        const auto value = readFromDevice(key);
        // A key without a readable value is left out of both lists, which keeps them equally long.
        // Listing it would make loadCopy refuse the whole copy.
        if (!value) {
            logWarning("({})  Not good, Unknown DataType: {}", key, key.substr(1));
            continue;
        }
        std::visit([&](const auto& content) { TRV_Cloud::Set(key, content); }, *value);
        keys.push_back(key);
        kinds.push_back(std::to_string(value->index()));
    }
    TRV_Cloud::Set("cloudKeys", joinTexts(keys, ','));
    TRV_Cloud::Set("cloudTypes", joinTexts(kinds, ','));
    TRV_Cloud::Set("cloudIterator", saturatedSum(TRV_Cloud::Get("cloudIterator", 0), 1));
    TRV_Cloud::Set("cloud_install_date", RVLocalStorage::getGlobalString(installDateKey));
    TRV_Cloud::Set("cloudTimeStamp", std::string(cloudSaveId));
    // The Set calls above do not decide the outcome; only a successful Save counts as a copy made.
    if (!TRV_Cloud::Save()) {
        logError("the cloud did not take the copy");
        return false;
    }
    logInfo("##### Done Saving To the Cloud #####");
    return true;
}

bool CloudCopy::LoadFromCloud(const std::function<void()>& onDone) {
    const auto copy = loadCopy();
    if (copy) {
        for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
            const SaveSlotScope scope(slot);
            // The list is completed before the deletion so that values whose names had dropped out
            // of it count as part of the old game too.
            RVLocalStorage::setListedKeys(slot, FindLostKeys(slot, RVLocalStorage::listedKeys(slot)));
            RVLocalStorage::deleteCurrentSlot();
            std::vector<std::string> names;
            // The slot's new list comes from the copy alone: "2gems" adds "gems" to slot 2. The
            // values themselves follow after all slots have been emptied.
            for (const auto& [key, value] : *copy)
                if (isSlotKey(key) && key[0] - '0' == slot) names.push_back(key.substr(1));
            RVLocalStorage::setListedKeys(slot, names);
        }
        const auto installDate = TRV_Cloud::Get<std::string>("cloud_install_date", "");
        // A copy without a proper date leaves the device's own date alone.
        if (splitText(installDate, '_').size() == 3) RVLocalStorage::setGlobalString(installDateKey, installDate);
        for (const auto& [key, value] : *copy) std::visit([&](const auto& content) { store(key, content); }, value);
        Progress::readOldEnemyMarks();
        logInfo("Saved: {} x values to local storage", copy->size());
        // What is in memory belongs to a game that is gone.
        if (RVLocalStorage::getCurrentSaveSlot() != RVLocalStorage::noSlot) SaveSlots::loadSlot();
        logInfo("DONE LOADING FROM THE CLOUD! :)");
    }
    // The default argument is an empty function, and calling one would throw.
    if (onDone) onDone();
    return copy.has_value();
}
