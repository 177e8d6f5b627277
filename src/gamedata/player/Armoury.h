// The weapons and armour that the player owns, and how new ones come to him.
#pragma once

#include <map>
#include <optional>
#include <string_view>

#include "gamedata/player/GE_HeroGear.h"
#include "gamedata/player/GearInventory.h"
#include "gamedata/player/Progress.h"

class GE_HeroDataFile;

class Armoury {
public:
    // new items
    static std::optional<GE_HeroWeapon> createHeroWeapon(int tier, ENUM_weaponClass weaponClass);
    static std::optional<GE_HeroArmour> createHeroArmour(int tier, ENUM_armourClass armourClass);
    static std::optional<GE_HeroWeapon> createDefaultWeaponByClass(ENUM_HeroClass heroClass);
    static std::optional<GE_HeroArmour> createDefaultArmourByClass(ENUM_HeroClass heroClass);
    static std::optional<GE_HeroArmour> createEarlybirdArmourByClass(ENUM_HeroClass heroClass);  // of the first tier
    static void createDefaultWeaponForHero(GE_HeroDataFile& hero);  // owned, equipped and saved
    static void createDefaultArmourForHero(GE_HeroDataFile& hero);

    // The item's number is the one it gets, or the number of the same template that the player owns already.
    static void addWeaponToInventory(GE_HeroWeapon& weapon);
    static void addArmourToInventory(GE_HeroArmour& armour);

    // Equips the hero with a piece, which the player pays for unless he owns one. False, and nothing happens, if he
    // can't.
    static bool buy(GE_HeroDataFile& hero, GE_HeroWeapon weapon, const Price& price);
    static bool buy(GE_HeroDataFile& hero, GE_HeroArmour armour, const Price& price);

    // what he owns
    static const std::map<int, GE_HeroWeapon>& getWeaponInventory();
    static const std::map<int, GE_HeroArmour>& getArmourInventory();
    static GE_HeroWeapon* getWeaponByID(int id);  // none if he owns no such thing
    static GE_HeroArmour* getArmourByID(int id);
    static GE_HeroWeapon* getWeaponByPrefabName(std::string_view prefabName);
    static GE_HeroArmour* getArmourByPrefabName(std::string_view prefabName);
    static GE_HeroWeapon* getWeaponFromInventory(const GE_HeroWeapon& alike) {
        return getWeaponByPrefabName(alike.prefabName);
    }
    static GE_HeroArmour* getArmourFromInventory(const GE_HeroArmour& alike) {
        return getArmourByPrefabName(alike.prefabName);
    }
    static void purgeMissingWeapon(int id);  // if its template is gone for good; who carried it gets his class's first
    static void purgeMissingArmour(int id);

    // The inventories are stored when somebody asks for it.
    static void dataSave_wpnInventory();
    static void dataSave_armourInventory();
    static void dataLoad_wpnInventory();
    static void dataLoad_armourInventory();
    static void forgetInventories();  // in memory only

private:
    inline static GearInventory<GE_HeroWeapon> weapons;
    inline static GearInventory<GE_HeroArmour> armours;
};
