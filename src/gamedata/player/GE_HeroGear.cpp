/*
 * Turns weapons and armour into a line of four fields and back, with one shared pair of functions
 * for both kinds.
 */
#include "gamedata/player/GE_HeroGear.h"

#include "engine/log/Log.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

// The class is saved as its number, so the order of the class enums is part of the saved format.
std::string serializeGear(const GE_HeroGear& gear, int gearClass) {
    return fmt::format("{},{},{},{}", gear.prefabName, gear.uniqueID, gearClass, gear.owner);
}

// What cannot be read stays as it was.
template <class Class>
void deserializeGear(std::string_view text, GE_HeroGear& gear, Class& gearClass) {
    std::vector<std::string> fields = splitText(text, ',');
    // A short line gets empty fields, which keeps the accesses below in range. Name and owner then
    // become empty, while number and class keep their values.
    fields.resize(4);
    gear.prefabName = fields[0];
    gear.uniqueID = parseInt(fields[1]).value_or(gear.uniqueID);
    gearClass = valueWritten<Class>(fields[2]).value_or(gearClass);
    gear.owner = fields[3];
}

}  // namespace

std::string GE_HeroWeapon::serialize() const { return serializeGear(*this, static_cast<int>(weaponClass)); }
std::string GE_HeroArmour::serialize() const { return serializeGear(*this, static_cast<int>(armourClass)); }
void GE_HeroWeapon::deserializeData(std::string_view text) { deserializeGear(text, *this, weaponClass); }
void GE_HeroArmour::deserializeData(std::string_view text) { deserializeGear(text, *this, armourClass); }
