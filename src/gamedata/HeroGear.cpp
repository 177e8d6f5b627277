// Weapons and armour: which there are, and which of them the player owns.
#include <algorithm>
#include <limits>
#include <sstream>
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/RVTools.h"
#include "gamedata/EnumNames.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/GameDataHooks.h"

namespace {

using Templates = std::vector<std::string>;  // first tier first
// The value of the enum is the index into these arrays, one list for each named class.
std::array<Templates, enumNames(ENUM_weaponClass{}).size()> weaponLists;
std::array<Templates, enumNames(ENUM_armourClass{}).size()> armourLists;

template <class Class, class Lists>
const Templates& listOf(Class gearClass, const Lists& lists) {
    // Lets a class outside the array return a reference like any other, to a list that is empty
    // and outlives the call.
    static const Templates none;
    const auto index = static_cast<size_t>(gearClass);
    return index < lists.size() ? lists[index] : none;
}

template <class Class, class Lists>
void readList(const XmlElement& row, Lists& lists) {
    const std::string_view name = row.attribute("class", "");
    const auto gearClass = valueNamed<Class>(name);
    if (!gearClass) throw std::runtime_error(fmt::format("data/gear: there are no {} of class \"{}\"", row.name, name));
    std::istringstream templates{std::string(row.attribute("templates", ""))};
    // The names are separated by white space and appended, so their order in the file sets the
    // tiers, and a second row of the same class continues the first.
    for (std::string prefabName; templates >> prefabName;) lists[static_cast<size_t>(*gearClass)].push_back(prefabName);
}

// Tiers count from 1; what lies beyond the list is its nearest end.
const std::string& templateOfTier(const Templates& list, int tier) {
    // In a list of five, tier 0 gives the first entry and tier 9 the fifth. The list must not be
    // empty, or the clamp's bounds would cross; both callers check that first.
    return list[static_cast<size_t>(std::clamp(tier, 1, static_cast<int>(list.size())) - 1)];
}

// Without a space find returns npos, and substr then gives the whole text.
std::string firstWord(const std::string& text) { return text.substr(0, text.find(' ')); }

std::string serializeGear(const GE_HeroGear& gear, int gearClass) {
    // deserializeGear relies on this order of fields. It splits at commas, so no name in here may
    // contain one.
    return fmt::format("{},{},{},{}", gear.prefabName, gear.uniqueID, gearClass, gear.owner);
}

// What cannot be read stays as it was.
template <class Class>
void deserializeGear(std::string_view text, GE_HeroGear& gear, Class& gearClass) {
    std::vector<std::string> fields = splitText(text, ',');
    // Short text is padded with empty fields, so that all four can be read. The number and the
    // class keep their old values when unreadable, but the two names are overwritten, even with
    // nothing.
    fields.resize(4);
    gear.prefabName = fields[0];
    gear.uniqueID = parseInt(fields[1]).value_or(gear.uniqueID);
    gearClass = valueWritten<Class>(fields[2]).value_or(gearClass);
    gear.owner = fields[3];
}

bool isGoneForGood(const GE_HeroGear* gear) {
    // While the gear is not complete, an unknown title proves nothing, so no item is given up
    // before that. Null is not gone either.
    return gear && gameDataHooks().isGearComplete() && !gameDataHooks().gearTitle(gear->prefabName);
}

}  // namespace

std::string GE_HeroWeapon::serialize() const { return serializeGear(*this, static_cast<int>(weaponClass)); }
std::string GE_HeroArmour::serialize() const { return serializeGear(*this, static_cast<int>(armourClass)); }
void GE_HeroWeapon::deserializeData(std::string_view text) { deserializeGear(text, *this, weaponClass); }
void GE_HeroArmour::deserializeData(std::string_view text) { deserializeGear(text, *this, armourClass); }

// what there is

void GE_GameData::readGear(const XmlElement& file) {
    // readList appends, so without this a second reading would double every list.
    weaponLists = {};
    armourLists = {};
    for (const XmlElement& row : file.children) {
        if (row.name == "weapons")
            readList<ENUM_weaponClass>(row, weaponLists);
        else
            readList<ENUM_armourClass>(row, armourLists);
    }
}

const std::vector<std::string>& GE_GameData::GetWeaponList(ENUM_weaponClass weaponClass) {
    return listOf(weaponClass, weaponLists);
}
const std::vector<std::string>& GE_GameData::GetArmourList(ENUM_armourClass armourClass) {
    return listOf(armourClass, armourLists);
}
const std::vector<std::string>& GE_GameData::GetWeaponList(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return GetWeaponList(own ? own->weapon : ENUM_weaponClass::random);
}
const std::vector<std::string>& GE_GameData::GetArmourList(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    // As an index, -1 becomes a huge number, lies beyond the lists and so gives the empty one.
    return GetArmourList(own ? own->armour : ENUM_armourClass(-1));
}

int GE_GameData::GetBestWeaponTier(ENUM_weaponClass weaponClass) {
    // A value without a name has no list to count, and gets a limit that no tier can exceed.
    return nameOf(weaponClass).empty() ? std::numeric_limits<int>::max() : tiersOf(weaponClass);
}

// new items

std::optional<GE_HeroWeapon> GE_GameData::createHeroWeapon(int tier, ENUM_weaponClass weaponClass) {
    GE_HeroWeapon weapon;
    weapon.weaponClass = weaponClass;
    if (weaponClass == ENUM_weaponClass::random)
        weapon.weaponClass = static_cast<ENUM_weaponClass>(RVTools::randomIndex(weaponLists.size()));
    const Templates& list = GetWeaponList(weapon.weaponClass);
    if (list.empty()) {
        logError("bad wpn class");
        return std::nullopt;
    }
    weapon.prefabName = templateOfTier(list, tier);

    // A product of five draws is mostly small, which makes bonuses rare. Five draws of 0.9 give
    // 0.59, and 5 * 0.59 = 2.95 is cut to 2 bonuses; below 0.2 there are none.
    float luck = 1.0f;
    for (int draw = 0; draw < 5; ++draw) luck *= Random::uniform();
    for (int bonuses = static_cast<int>(5.0f * luck); bonuses > 0; --bonuses)
        weapon.addBonusEffect(Random::below(static_cast<int>(WeaponBonus::xp) + 1), 1);
    return weapon;
}

std::optional<GE_HeroArmour> GE_GameData::createHeroArmour(int tier, ENUM_armourClass armourClass) {
    const Templates& list = GetArmourList(armourClass);
    // Unlike the weapons, armour has no random class, so the caller must name one that has a list.
    if (list.empty()) {
        logError("bad armour class");
        return std::nullopt;
    }
    GE_HeroArmour armour;
    armour.armourClass = armourClass;
    armour.prefabName = templateOfTier(list, tier);
    return armour;
}

std::optional<GE_HeroWeapon> GE_GameData::createDefaultWeaponByClass(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? createHeroWeapon(defaultGearIndex, own->weapon) : std::nullopt;
}
std::optional<GE_HeroArmour> GE_GameData::createDefaultArmourByClass(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? createHeroArmour(defaultGearIndex, own->armour) : std::nullopt;
}

void GE_GameData::createDefaultWeaponForHero(GE_HeroDataFile& hero) {
    auto weapon = createDefaultWeaponByClass(hero.heroClass);
    if (!weapon) return;
    // The owner is entered before the weapon goes into the inventory, so that it is stored with
    // him.
    weapon->owner = firstWord(hero.heroName());
    addWeaponToInventory(*weapon);
    // Read after the adding, which takes the weapon by reference and can still set its number.
    // Only the inventory is saved below; the hero's changed record is not.
    hero.equippedWpnID = weapon->uniqueID;
    dataSave_wpnInventory();
}

void GE_GameData::createDefaultArmourForHero(GE_HeroDataFile& hero) {
    auto armour = createDefaultArmourByClass(hero.heroClass);
    if (!armour) return;
    armour->owner = firstWord(hero.heroName());
    addArmourToInventory(*armour);
    hero.equippedArmourID = armour->uniqueID;
    dataSave_armourInventory();
}

// what the player owns

void GE_GameData::addWeaponToInventory(GE_HeroWeapon& weapon) { weapons.add(weapon); }
void GE_GameData::addArmourToInventory(GE_HeroArmour& armour) { armours.add(armour); }
const std::map<int, GE_HeroWeapon>& GE_GameData::getWeaponInventory() { return weapons.all(); }
const std::map<int, GE_HeroArmour>& GE_GameData::getArmourInventory() { return armours.all(); }
GE_HeroWeapon* GE_GameData::getWeaponByID(int id) { return weapons.byNumber(id); }
GE_HeroArmour* GE_GameData::getArmourByID(int id) { return armours.byNumber(id); }
GE_HeroWeapon* GE_GameData::getWeaponByPrefabName(std::string_view name) { return weapons.byTemplate(name); }
GE_HeroArmour* GE_GameData::getArmourByPrefabName(std::string_view name) { return armours.byTemplate(name); }

void GE_GameData::purgeMissingWeapon(int id) {
    const GE_HeroWeapon* weapon = getWeaponByID(id);
    if (!isGoneForGood(weapon)) return;
    // Logged before the removal, since the name is read through a pointer that may lead into the
    // inventory.
    logInfo("### NB: purging a weapon that had no associated prefab: {}", weapon->prefabName);
    weapons.remove(id);
}
void GE_GameData::purgeMissingArmour(int id) {
    const GE_HeroArmour* armour = getArmourByID(id);
    if (!isGoneForGood(armour)) return;
    logInfo("### NB: purging a armour that had no associated prefab: {}", armour->prefabName);
    armours.remove(id);
}

// The key must be the same one that the matching load below uses.
void GE_GameData::dataSave_wpnInventory() { RVLocalStorage::setString("wpnInventory", weapons.serialize()); }
void GE_GameData::dataSave_armourInventory() { RVLocalStorage::setString("armourInventory", armours.serialize()); }
void GE_GameData::dataLoad_wpnInventory() { weapons.deserialize(RVLocalStorage::getString("wpnInventory")); }
void GE_GameData::dataLoad_armourInventory() { armours.deserialize(RVLocalStorage::getString("armourInventory")); }
