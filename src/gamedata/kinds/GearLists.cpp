/*
 * Keeps the template names of weapons and armour in two arrays, one list per class, indexed by the
 * class's number. readGear fills both from the rows of the gear data, and the getters lend
 * references into them. A hero class is first turned into its weapon or armour class through
 * heroClassOf.
 */
#include "gamedata/kinds/GearLists.h"

#include <array>
#include <limits>
#include <sstream>
#include <stdexcept>

#include "engine/log/Log.h"
#include "framework/tools/TableRows.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

using Templates = std::vector<std::string>;  // first tier first
std::array<Templates, enumNames(ENUM_weaponClass{}).size()> weaponLists;
std::array<Templates, enumNames(ENUM_armourClass{}).size()> armourLists;

template <class Class, class Lists>
const Templates& listOf(Class gearClass, const Lists& lists) {
    static const Templates none;
    // random is -1 and becomes the largest size_t, so this one comparison turns away negative
    // numbers as well as those past the end.
    const auto index = static_cast<size_t>(gearClass);
    return index < lists.size() ? lists[index] : none;
}

template <class Class, class Lists>
void readList(const XmlElement& row, Lists& lists) {
    const std::string_view name = row.attribute("class", "");
    const auto gearClass = valueNamed<Class>(name);
    if (!gearClass) throw std::runtime_error(fmt::format("data/gear: there are no {} of class \"{}\"", row.name, name));
    std::istringstream templates{std::string(row.attribute("templates", ""))};
    // Names are split at white space and appended, so their order in the file becomes the order of
    // tiers.
    for (std::string prefabName; templates >> prefabName;) lists[static_cast<size_t>(*gearClass)].push_back(prefabName);
}

}  // namespace

void GearLists::readGear(const XmlElement& file) {
    checkRows(file, "data/gear", {{"weapons", {"class", "templates"}}, {"armour", {"class", "templates"}}});
    // Emptied first because readList only appends: a second reading would otherwise double the
    // tiers.
    weaponLists = {};
    armourLists = {};
    for (const XmlElement& row : file.children) {
        if (row.name == "weapons") readList<ENUM_weaponClass>(row, weaponLists);
        if (row.name == "armour") readList<ENUM_armourClass>(row, armourLists);
    }
}

const std::vector<std::string>& GearLists::GetWeaponList(ENUM_weaponClass weaponClass) {
    return listOf(weaponClass, weaponLists);
}
const std::vector<std::string>& GearLists::GetArmourList(ENUM_armourClass armourClass) {
    return listOf(armourClass, armourLists);
}
const std::vector<std::string>& GearLists::GetWeaponList(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return GetWeaponList(own ? own->weapon : ENUM_weaponClass::random);
}
const std::vector<std::string>& GearLists::GetArmourList(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    // -1 stands for no armour class and makes listOf return its empty list.
    return GetArmourList(own ? own->armour : ENUM_armourClass(-1));
}

int GearLists::GetBestWeaponTier(ENUM_weaponClass weaponClass) {
    // What has no name gets the largest int instead of the 0 that its empty list would give.
    return nameOf(weaponClass).empty() ? std::numeric_limits<int>::max() : tiersOf(weaponClass);
}
