/*
 * Stores named values through Preferences, putting the slot's number in front of the name, and
 * keeps for each slot a comma-separated list of the names written in it. A slot write passes
 * hasSlot, then addKeyEntry enters the name in the list, then the value goes to its prefixed key.
 * Global values skip both steps and appear in no list. Deleting a slot walks its list, so a value
 * goes only if its name is there. The sets in entries mirror the stored lists and have to be
 * dropped when a list changes other than through addKeyEntry.
 */
#include "framework/storage/RVLocalStorage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>
#include <set>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"

namespace {

constexpr std::string_view listKey = "slotEntryKeys";

// The names in each slot's list, read from it on the first write.
using KeySet = std::set<std::string, std::less<>>;
// An empty optional means that the list has not been read yet, which is not the same as a set
// without names.
std::array<std::optional<KeySet>, RVLocalStorage::slotCount> entries;

}  // namespace

std::vector<std::string> splitText(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    while (!text.empty()) {
        // At the last piece find gives npos, which min turns into the size of the text.
        const size_t end = std::min(text.find(separator), text.size());
        pieces.emplace_back(text.substr(0, end));
        // Without this "a," would give only "a": once the separator is removed, nothing is left
        // and the loop ends.
        if (end + 1 == text.size()) pieces.emplace_back();  // the text ends with a separator
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return pieces;
}

std::string joinTexts(const std::vector<std::string>& pieces, char separator) {
    std::string text;
    for (const std::string& piece : pieces) {
        // Compares addresses, not contents, so a later piece equal to the first still gets its
        // separator.
        if (&piece != &pieces.front()) text += separator;
        text += piece;
    }
    return text;
}

bool RVLocalStorage::hasSlot() {
    if (_saveSlot >= 0 && _saveSlot < slotCount) return true;
    logError("> no save slot set");
    return false;
}

std::string RVLocalStorage::slotKey(int slot, std::string_view name) { return std::to_string(slot).append(name); }

// Callers have passed hasSlot, since the slot number serves as an index here.
void RVLocalStorage::addKeyEntry(std::string_view key) {
    std::optional<KeySet>& known = entries[static_cast<size_t>(_saveSlot)];
    if (!known) {
        const std::vector<std::string> listed = listedKeys(_saveSlot);
        known.emplace(listed.begin(), listed.end());
    }
    // A name already in the set leaves the stored list alone; only its first write goes on.
    if (!known->emplace(key).second) return;
    const std::string list = slotKey(_saveSlot, listKey);
    const std::string before = Preferences::getText(list);
    // Appending keeps the order of first write, which the sorted set has lost. After "heroCoins",
    // the name "level" makes "heroCoins,level"; a name must hold no comma, as it would be read
    // back as two.
    Preferences::setText(list, before.empty() ? std::string(key) : before + "," + std::string(key));
}

void RVLocalStorage::setInt(std::string_view key, int value) {
    if (!hasSlot()) return;
    addKeyEntry(key);
    Preferences::setInt(slotKey(_saveSlot, key), value);
}

void RVLocalStorage::setFloat(std::string_view key, float value) {
    if (!hasSlot()) return;
    addKeyEntry(key);
    Preferences::setFloat(slotKey(_saveSlot, key), value);
}

void RVLocalStorage::setString(std::string_view key, std::string_view value) {
    if (!hasSlot()) return;
    addKeyEntry(key);
    Preferences::setText(slotKey(_saveSlot, key), value);
}

int RVLocalStorage::getInt(std::string_view key, int defaultValue) {
    return hasSlot() ? Preferences::getInt(slotKey(_saveSlot, key), defaultValue) : defaultValue;
}

float RVLocalStorage::getFloat(std::string_view key) {
    return hasSlot() ? Preferences::getFloat(slotKey(_saveSlot, key)) : 0.0f;
}

std::string RVLocalStorage::getString(std::string_view key) {
    return hasSlot() ? Preferences::getText(slotKey(_saveSlot, key)) : std::string();
}

void RVLocalStorage::setGlobalInt(std::string_view key, int value) { Preferences::setInt(key, value); }
void RVLocalStorage::setGlobalFloat(std::string_view key, float value) { Preferences::setFloat(key, value); }
void RVLocalStorage::setGlobalString(std::string_view key, std::string_view value) { Preferences::setText(key, value); }
int RVLocalStorage::getGlobalInt(std::string_view key, int defaultValue) {
    return Preferences::getInt(key, defaultValue);
}
float RVLocalStorage::getGlobalFloat(std::string_view key, float defaultValue) {
    return Preferences::getFloat(key, defaultValue);
}
std::string RVLocalStorage::getGlobalString(std::string_view key, std::string_view defaultValue) {
    return Preferences::getText(key, defaultValue);
}

void RVLocalStorage::deleteCurrentSlot() {
    if (!hasSlot()) return;
    for (const std::string& name : listedKeys(_saveSlot)) Preferences::remove(slotKey(_saveSlot, name));
    // The list is emptied last, as the loop needs its names. This also drops the set, so the next
    // write of an old name lists it again.
    setListedKeys(_saveSlot, {});
}

void RVLocalStorage::deleteAll() {
    Preferences::removeAll();
    // The stored lists went with the rest; sets that outlived them would keep names from being
    // listed again.
    entries = {};
}

void RVLocalStorage::saveAll() { Preferences::flush(); }

void RVLocalStorage::SetDifficulty(Difficulty difficulty) { setInt(difficultyKey, static_cast<int>(difficulty)); }

// Asks for the value as each type in turn, with a default that stands for absence. The first
// answer that differs from its default decides.
RVLocalStorage::eTypeData RVLocalStorage::FindLocalType(std::string_view deviceKey) {
    constexpr std::string_view missing = "<null>";
    constexpr int noNumber = std::numeric_limits<int>::min();
    if (Preferences::getText(deviceKey, missing) != missing) return eTypeData::String;
    // NaN is unequal even to itself, so a comparison with the default would not do here.
    if (!std::isnan(Preferences::getFloat(deviceKey, std::numeric_limits<float>::quiet_NaN()))) return eTypeData::Float;
    if (Preferences::getInt(deviceKey, noNumber) != noNumber) return eTypeData::Int;
    return eTypeData::Unknown;
}

std::vector<std::string> RVLocalStorage::listedKeys(int slot) {
    return splitText(Preferences::getText(slotKey(slot, listKey)), ',');
}

void RVLocalStorage::setListedKeys(int slot, const std::vector<std::string>& names) {
    Preferences::setText(slotKey(slot, listKey), joinTexts(names, ','));
    // The next addKeyEntry reads the set afresh from the new list. The slot must be 0 to 2, as it
    // is used as an index unchecked.
    entries[static_cast<size_t>(slot)].reset();
}

void RVLocalStorage::reset() {
    _saveSlot = noSlot;
    entries = {};
}
