// Weapons and armour that the player owns: a template's name, and whose it is. The inventories keep them by number.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/kinds/HeroClasses.h"

enum class WeaponBonus {
    dmg,
    range,
    crit,
    reload,
    movement,
    chanceSlow,
    chanceCripple,
    rof,
    magSize,
    airBonus,
    aoe,
    xp,
};
enum class ArmourBonus { health, movement, xp, reflect, detectRadius, repairSpeed, repairRange, healSpeed };

struct GE_HeroGear {
    struct BonusEffect {
        int id;  // a WeaponBonus or an ArmourBonus
        int strength;
    };

    int uniqueID = -1;                      // in its inventory; -1 until it is in one
    std::string prefabName;                 // of its template, which has the title, the price and the looks
    std::string owner;                      // first word of a hero's name; empty for nobody's
    std::vector<BonusEffect> bonusEffects;  // not saved

    void addBonusEffect(int effectID, int effectStrength) { bonusEffects.push_back({effectID, effectStrength}); }
};

struct GE_HeroWeapon : GE_HeroGear {
    ENUM_weaponClass weaponClass{};

    std::string serialize() const;  // "wpn_tube_tankbuster,10,3,boomer"
    void deserializeData(std::string_view text);
};

struct GE_HeroArmour : GE_HeroGear {
    ENUM_armourClass armourClass{};

    std::string serialize() const;
    void deserializeData(std::string_view text);
};
