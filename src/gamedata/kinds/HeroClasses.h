// The seven hero classes, and what each of them begins with.
#pragma once

#include <array>
#include <span>
#include <string_view>

enum class ENUM_HeroClass { UNUSED = -1, engineer, assault, recon, rocketeer, saboteur, bombardier, scientist, MAX };
enum class ENUM_weaponClass { random = -1, pistol, machineGun, sniper, rocketLauncher, mortar, heavy };

// An order of its own: never turn one of these numbers into a hero class.
enum class ENUM_armourClass { assault, bombardier, engineer, rocketeer, recon, saboteur, scientist };

struct HeroClass {
    ENUM_HeroClass id;
    std::string_view name;  // of the bare body's template, too
    int health;
    std::string_view portrait;
    ENUM_weaponClass weapon;
    ENUM_armourClass armour;
    std::string_view firstAbility;
};

std::span<const HeroClass> heroClasses();         // in the order in which they open for hiring
const HeroClass* heroClassOf(ENUM_HeroClass id);  // none for UNUSED, MAX and what is no class at all

constexpr auto enumNames(ENUM_HeroClass) {
    return std::to_array<std::string_view>(
        {"engineer", "assault", "recon", "rocketeer", "saboteur", "bombardier", "scientist"});
}
constexpr auto enumNames(ENUM_weaponClass) {
    return std::to_array<std::string_view>({"pistol", "machineGun", "sniper", "rocketLauncher", "mortar", "heavy"});
}
constexpr auto enumNames(ENUM_armourClass) {
    return std::to_array<std::string_view>(
        {"assault", "bombardier", "engineer", "rocketeer", "recon", "saboteur", "scientist"});
}
