/*
 * Triggers the weapon's fire animation, when it has an animator and is discharging.
 */
#include "battle/core/towers/GE_BaseTurret.h"

void GE_BaseTurret::init() {
    GE_BaseWeapon::init();
    animator = object().get<Animator>();
}

void GE_BaseTurret::fire(GE_BaseUnit* target) {
    GE_BaseWeapon::fire(target);
    if (discharging && animator) animator->trigger("fire");
}
