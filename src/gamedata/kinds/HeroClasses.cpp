/*
 * Holds the table of hero classes and looks them up by position. The array is static, so spans and
 * pointers into it stay valid.
 */
#include "gamedata/kinds/HeroClasses.h"

std::span<const HeroClass> heroClasses() {
    using enum ENUM_HeroClass;
    using Weapon = ENUM_weaponClass;
    using Armour = ENUM_armourClass;
    // Rows must stand in the order of ENUM_HeroClass: heroClassOf indexes by number without
    // comparing ids, so a misplaced row would hand out another class's health and gear.
    static constexpr HeroClass classes[] = {
        {engineer, "engineer", 1500, "gHeroPortraitEngineer", Weapon::machineGun, Armour::engineer, "ultratower"},
        {assault, "assault", 2100, "gHeroPortraitAssault", Weapon::heavy, Armour::assault, "shockWave"},
        {recon, "recon", 1000, "gHeroPortraitRecon", Weapon::sniper, Armour::recon, "markEnemy"},
        {rocketeer, "rocketeer", 1200, "gHeroPortraitRocketeer", Weapon::rocketLauncher, Armour::rocketeer, "jetpack"},
        {saboteur, "saboteur", 1100, "gHeroPortraitSaboteur", Weapon::pistol, Armour::saboteur, "landmine"},
        {bombardier, "bombardier", 1750, "gHeroPortraitBombardier", Weapon::mortar, Armour::bombardier, "firebomb"},
        {scientist, "scientist", 650, "gHeroPortraitScientist", Weapon::pistol, Armour::scientist, "clone"},
    };
    return classes;
}

const HeroClass* heroClassOf(ENUM_HeroClass id) {
    const auto classes = heroClasses();
    // UNUSED is -1 and becomes the largest size_t, and MAX is 7, the number of rows, so one
    // comparison turns both away.
    const auto index = static_cast<size_t>(id);
    return index < classes.size() ? &classes[index] : nullptr;
}
