// Which weapons and armour there are: names of templates by class, first tier first.
#pragma once

#include <string>
#include <vector>

#include "gamedata/kinds/HeroClasses.h"

struct XmlElement;

class GearLists {
public:
    // Until it has run, each list is empty and each num_ count is 0. It throws on a class name
    // that the enums don't have.
    static void readGear(const XmlElement& file);  // data/gear; at start-up

    // The reference is to the stored list itself, so another readGear changes what it shows.
    static const std::vector<std::string>& GetWeaponList(ENUM_weaponClass weaponClass);  // empty for random
    static const std::vector<std::string>& GetArmourList(ENUM_armourClass armourClass);
    // Looks up the weapon class of the hero class first: engineer gives the machineGun list. Empty
    // for UNUSED and MAX.
    static const std::vector<std::string>& GetWeaponList(ENUM_HeroClass heroClass);
    // Goes through the armour class because the two enums number differently: recon is 2 as a hero
    // class but 4 as an armour class.
    static const std::vector<std::string>& GetArmourList(ENUM_HeroClass heroClass);

    // tiers
    static constexpr int defaultGearIndex = 1;
    static int GetBestWeaponTier(ENUM_weaponClass weaponClass);
    // This count and those below are taken from the lists at each call, so they follow the data:
    // three templates for a class give 3.
    static int num_machineGuns() { return tiersOf(ENUM_weaponClass::machineGun); }
    static int num_pistols() { return tiersOf(ENUM_weaponClass::pistol); }
    static int num_rocketLaunchers() { return tiersOf(ENUM_weaponClass::rocketLauncher); }
    static int num_mortarCannons() { return tiersOf(ENUM_weaponClass::mortar); }
    static int num_heavy() { return tiersOf(ENUM_weaponClass::heavy); }
    static int num_sniperRifles() { return tiersOf(ENUM_weaponClass::sniper); }
    static int num_assaultArmour() { return tiersOf(ENUM_armourClass::assault); }
    static int num_bombardierArmour() { return tiersOf(ENUM_armourClass::bombardier); }
    static int num_engineerArmour() { return tiersOf(ENUM_armourClass::engineer); }
    static int num_rocketeerArmour() { return tiersOf(ENUM_armourClass::rocketeer); }
    static int num_reconArmour() { return tiersOf(ENUM_armourClass::recon); }
    static int num_saboteurArmour() { return tiersOf(ENUM_armourClass::saboteur); }
    static int num_scientistArmour() { return tiersOf(ENUM_armourClass::scientist); }

private:
    static int tiersOf(ENUM_weaponClass weaponClass) { return static_cast<int>(GetWeaponList(weaponClass).size()); }
    static int tiersOf(ENUM_armourClass armourClass) { return static_cast<int>(GetArmourList(armourClass).size()); }
};
