#include "battle/enemies/GE_Syringe.h"

#include "battle/core/GE_BaseEnemy.h"
#include "engine/scene/Fields.h"

void GE_Syringe::fields(Fields& f) {
    GE_BaseWeapon::fields(f);
    f("healing", healing);
}

void GE_Syringe::dischargeRound(GE_BaseUnit* target) {
    if (target && target->asEnemy())
        target->heal(healing);
    else
        GE_BaseWeapon::dischargeRound(target);
}
