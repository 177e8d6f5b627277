/*
 * Makes weapons and armour from the lists of templates, keeps those the player owns in two
 * inventories, and equips heroes with them. A hero holds only the number of a piece, and adding
 * the piece to its inventory is what settles that number, so adding comes before equipping.
 * Changes stay in memory until a save call writes them; buying and handing out default gear make
 * that call themselves.
 */
#include "gamedata/player/Armoury.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/RVTools.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/HeroTeam.h"

namespace {

// Tiers count from 1; what lies beyond the list is its nearest end.
const std::string& templateOfTier(const std::vector<std::string>& list, int tier) {
    // The list must not be empty, which both callers check first. With 8 templates, tier 0 gives
    // the first and tier 12 the eighth.
    return list[static_cast<size_t>(std::clamp(tier, 1, static_cast<int>(list.size())) - 1)];
}

// Without a space, find gives npos and substr returns the whole text.
std::string firstWord(const std::string& text) { return text.substr(0, text.find(' ')); }

// Shared by weapons and armour: the member pointer says which number of the hero to compare, the
// function how to re-equip him. Does nothing if the number isn't owned or the template isn't lost.
template <class Item>
void purgeMissing(int id, GearInventory<Item>& inventory, std::string_view kind, int GE_HeroDataFile::*equipped,
                  void (*equipDefault)(GE_HeroDataFile&)) {
    const Item* item = inventory.byNumber(id);
    if (!item || !gameDataHooks().isGearLost(item->prefabName)) return;
    // Logged before the removal, as item points into the inventory.
    logInfo("### NB: purging a {} that had no associated prefab: {}", kind, item->prefabName);
    inventory.remove(id);
    // Nobody may keep the number: after a restart, something else can have it.
    for (const auto& [number, hero] : HeroTeam::getHeroTeam())
        if ((*hero).*equipped == id) equipDefault(*hero);
}

}  // namespace

// new items

std::optional<GE_HeroWeapon> Armoury::createHeroWeapon(int tier, ENUM_weaponClass weaponClass) {
    GE_HeroWeapon weapon;
    weapon.weaponClass = weaponClass;
    if (weaponClass == ENUM_weaponClass::random)
        weapon.weaponClass = static_cast<ENUM_weaponClass>(RVTools::randomIndex(enumNames(ENUM_weaponClass{}).size()));
    // Asks for the class in the weapon, not the parameter, which may still be random.
    const std::vector<std::string>& list = GearLists::GetWeaponList(weapon.weaponClass);
    if (list.empty()) {
        logError("bad wpn class");
        return std::nullopt;
    }
    weapon.prefabName = templateOfTier(list, tier);

    // The product of five draws makes bonuses rare. Five draws of 0.9 give 0.59, times 5 is 2.95,
    // cut to 2 bonuses; five draws of 0.5 give 0.16, so none. The product must reach 0.2 for the
    // first one.
    float luck = 1.0f;
    for (int draw = 0; draw < 5; ++draw) luck *= Random::uniform();
    // Each bonus is drawn on its own, so the same kind can come up twice. The + 1 lets xp, too, be
    // drawn.
    for (int bonuses = static_cast<int>(5.0f * luck); bonuses > 0; --bonuses)
        weapon.addBonusEffect(Random::below(static_cast<int>(WeaponBonus::xp) + 1), 1);
    return weapon;
}

std::optional<GE_HeroArmour> Armoury::createHeroArmour(int tier, ENUM_armourClass armourClass) {
    const std::vector<std::string>& list = GearLists::GetArmourList(armourClass);
    if (list.empty()) {
        logError("bad armour class");
        return std::nullopt;
    }
    GE_HeroArmour armour;
    armour.armourClass = armourClass;
    armour.prefabName = templateOfTier(list, tier);
    return armour;
}

// Empty if the class is unknown or its weapon list has no templates.
std::optional<GE_HeroWeapon> Armoury::createDefaultWeaponByClass(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? createHeroWeapon(GearLists::defaultGearIndex, own->weapon) : std::nullopt;
}
std::optional<GE_HeroArmour> Armoury::createDefaultArmourByClass(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? createHeroArmour(GearLists::defaultGearIndex, own->armour) : std::nullopt;
}

// Differs from the default armour in the tier alone: 1 instead of defaultGearIndex.
std::optional<GE_HeroArmour> Armoury::createEarlybirdArmourByClass(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? createHeroArmour(1, own->armour) : std::nullopt;
}

// Leaves the hero as he was if no weapon can be made. If the player already owns the template, the
// hero gets that one's number. Only the inventory is stored here, not the hero's record.
void Armoury::createDefaultWeaponForHero(GE_HeroDataFile& hero) {
    auto weapon = createDefaultWeaponByClass(hero.heroClass);
    if (!weapon) return;
    weapon->owner = firstWord(hero.heroName());
    addWeaponToInventory(*weapon);
    hero.equippedWpnID = weapon->uniqueID;
    dataSave_wpnInventory();
}

void Armoury::createDefaultArmourForHero(GE_HeroDataFile& hero) {
    auto armour = createDefaultArmourByClass(hero.heroClass);
    if (!armour) return;
    armour->owner = firstWord(hero.heroName());
    addArmourToInventory(*armour);
    hero.equippedArmourID = armour->uniqueID;
    dataSave_armourInventory();
}

// The weapon is a copy, so the number it gets doesn't reach the caller's own. Ownership goes by
// template name; for an owned one the price isn't looked at and no purchase is reported.
bool Armoury::buy(GE_HeroDataFile& hero, GE_HeroWeapon weapon, const Price& price) {
    if (!getWeaponFromInventory(weapon)) {
        // Before any change, so a failed payment leaves hero and inventory untouched.
        if (!Progress::pay(price)) return false;
        const std::vector<std::string>& shelf = GearLists::GetWeaponList(weapon.weaponClass);
        // The place on the shelf counts from 0 and tiers from 1: the third weapon has place 2 and
        // tier 3.
        const auto place = std::ranges::find(shelf, weapon.prefabName) - shelf.begin();
        AchievementManager::AchievementPurchaseWeapon(weapon.weaponClass, static_cast<int>(place) + 1);
    }
    // Runs for an owned weapon too, since this is how the copy learns the number to equip.
    addWeaponToInventory(weapon);
    hero.equippedWpnID = weapon.uniqueID;
    // Both are stored, because the hero's number means something only together with the inventory
    // that holds it.
    dataSave_wpnInventory();
    HeroTeam::dataSave_heroTeam();
    return true;
}

bool Armoury::buy(GE_HeroDataFile& hero, GE_HeroArmour armour, const Price& price) {
    // The order matters: pay is reached only if the piece isn't owned yet.
    if (!getArmourFromInventory(armour) && !Progress::pay(price)) return false;
    addArmourToInventory(armour);
    hero.equippedArmourID = armour.uniqueID;
    dataSave_armourInventory();
    HeroTeam::dataSave_heroTeam();
    return true;
}

// what the player owns

void Armoury::addWeaponToInventory(GE_HeroWeapon& weapon) { weapons.add(weapon); }
void Armoury::addArmourToInventory(GE_HeroArmour& armour) { armours.add(armour); }
const std::map<int, GE_HeroWeapon>& Armoury::getWeaponInventory() { return weapons.all(); }
const std::map<int, GE_HeroArmour>& Armoury::getArmourInventory() { return armours.all(); }
GE_HeroWeapon* Armoury::getWeaponByID(int id) { return weapons.byNumber(id); }
GE_HeroArmour* Armoury::getArmourByID(int id) { return armours.byNumber(id); }
GE_HeroWeapon* Armoury::getWeaponByPrefabName(std::string_view name) { return weapons.byTemplate(name); }
GE_HeroArmour* Armoury::getArmourByPrefabName(std::string_view name) { return armours.byTemplate(name); }

void Armoury::purgeMissingWeapon(int id) {
    purgeMissing(id, weapons, "weapon", &GE_HeroDataFile::equippedWpnID, createDefaultWeaponForHero);
}
void Armoury::purgeMissingArmour(int id) {
    purgeMissing(id, armours, "armour", &GE_HeroDataFile::equippedArmourID, createDefaultArmourForHero);
}

// Each inventory is one string under its own key, and saving and loading must use the same key.
void Armoury::dataSave_wpnInventory() { RVLocalStorage::setString("wpnInventory", weapons.serialize()); }
void Armoury::dataSave_armourInventory() { RVLocalStorage::setString("armourInventory", armours.serialize()); }
void Armoury::dataLoad_wpnInventory() { weapons.deserialize(RVLocalStorage::getString("wpnInventory")); }
void Armoury::dataLoad_armourInventory() { armours.deserialize(RVLocalStorage::getString("armourInventory")); }

void Armoury::forgetInventories() {
    weapons.clear();
    armours.clear();
}
