/*
 * Attacks like other support vehicles but only within its own reach, and poses its arm after the
 * base step by how far it has grown.
 */
#include "battle/heroes/GE_ScientistTentacle.h"

#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/RVTime.h"

void GE_ScientistTentacle::fields(Fields& f) {
    GE_BaseSupportVehicle::fields(f);
    arm.fields(f);
}

void GE_ScientistTentacle::init() {
    GE_BaseSupportVehicle::init();
    canFireAtAnyAngle = true;
    arm.start();
    _currentTurnRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
    _currentWeaponRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
}

bool GE_ScientistTentacle::canAttack() {
    constexpr float reach = 500.0f;
    if (!_aggressionTarget || !weaponParent) return false;
    // The reach counts from the weapon's mount, not from the object's origin.
    return glm::distance(_aggressionTarget->object().position(), weaponParent->position()) < reach &&
           GE_BaseSupportVehicle::canAttack();
}

void GE_ScientistTentacle::onStep() {
    GE_BaseSupportVehicle::onStep();
    // Whoever scales the object sets the growth: a height of 0.0575 is half of fullScale and gives
    // 0.5.
    const float growth = object().localScale().y / fullScale;
    arm.pose(RVTime::deltaP, growth, 1.0f);
}
