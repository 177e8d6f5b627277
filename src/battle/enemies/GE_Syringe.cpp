/*
 * A weapon whose rounds heal enemies and do ordinary harm to others.
 */
#include "battle/enemies/GE_Syringe.h"

#include <algorithm>

#include "battle/core/units/GE_BaseEnemy.h"
#include "engine/scene/Fields.h"

void GE_Syringe::fields(Fields& f) {
    GE_BaseWeapon::fields(f);
    f("healing", healing);
}

void GE_Syringe::dischargeRound(GE_BaseUnit* target) {
    constexpr float dose = 600.0f;  // health; a Kraken needs more than one doctor
    if (target && target->asEnemy())
        target->heal(std::min(healing, dose / target->healthBase));
    else
        GE_BaseWeapon::dischargeRound(target);
}
