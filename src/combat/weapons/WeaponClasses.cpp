/*
 * Registers the weapon classes under text names, each spelled exactly like its C++ class; a class
 * without a line below isn't registered here.
 */
#include "combat/weapons/WeaponClasses.h"

#include "combat/weapons/HandWeapons.h"
#include "engine/scene/Classes.h"

void registerWeaponClasses() {
    Classes::add<GE_BaseWeapon>("GE_BaseWeapon");
    Classes::add<GE_DirectForceGrenadeLauncher>("GE_DirectForceGrenadeLauncher");
    Classes::add<GE_WeaponGeneric_ElectroRay>("GE_WeaponGeneric_ElectroRay");
    Classes::add<GE_Weapon_Eraser>("GE_Weapon_Eraser");
    Classes::add<GE_Weapon_Flux>("GE_Weapon_Flux");
    Classes::add<GE_Weapon_Hottenschitzer>("GE_Weapon_Hottenschitzer");
}
