/*
 * Chooses icon and colour by testing the kinds of damage in a fixed order, so that the first one
 * above zero decides, however small it is.
 */
#include "frontend/widgets/DamageLook.h"

#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/tools/Figures.h"

// Physical 50 with fire 1 shows fire. Healing counts only where physical damage is left as the
// sole kind.
DamageLook damageLookOf(float physical, float energy, float fire, bool heals) {
    if (fire > 0.0f) return {"gIconFire", Palette::gcol_dmgFire};
    if (energy > 0.0f) return {"gIconEnergy", Palette::gcol_dmgEnergy};
    if (physical > 0.0f && heals) return {"gHealthIcon", Palette::gcol_healthGreen};
    if (physical > 0.0f) return {"gIconImpact", Palette::gcol_dmgImpact};
    return {};
}

DamageLook damageLookOf(const GE_BaseWeapon* weapon) {
    if (!weapon) return {};
    return damageLookOf(weapon->physicalDamage, weapon->energyDamage, weapon->fireDamage,
                        weapon->healsInsteadOfDamaging);
}

std::string damageText(float perSecond, bool heals) { return exactText(perSecond) + (heals ? "%" : ""); }
