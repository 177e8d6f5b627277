/*
 * Waits for a ground enemy to come close, then hurts that one directly and everything on the
 * ground around it by splash. Each step searches the enemy list; the first match sets off impact()
 * and the mine destroys itself. Charging beforehand raises the splash, not the direct hit.
 */
#include "battle/core/weapons/GE_LandMine.h"

#include <algorithm>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "engine/scene/Fields.h"
#include "framework/tools/RVTime.h"

void GE_LandMine::fields(Fields& f) {
    GE_BaseProjectile::fields(f);
    f("dmgType", dmgType);
    f("superchargeMax", superchargeMax);
    f("superChargeCylinder", superChargeCylinder);
}

void GE_LandMine::onStep() {
    GE_BaseProjectile::onStep();
    constexpr float triggerSquared = 22500.0f;  // 150 units
    for (const Ref<GE_BaseUnit>& enemy : BattleUnits::instance()->getEnemies()) {
        if (!enemy || enemy->airBourne) continue;
        // Height is measured to the hit position, the rest to where the unit stands.
        const Vec3 way = Vec3(enemy->x(), enemy->hitPosition().y, enemy->z()) - object().position();
        if (glm::dot(way, way) >= triggerSquared) continue;
        // A Ref of its own, as dealDamage() may change the list that enemy refers into. For the
        // same reason the loop is left afterwards.
        const Ref<GE_BaseUnit> victim = enemy;
        victim->dealDamage((dmgFire + dmgEnergy + dmgPhysical) * 0.5f, dmgType, nullptr);
        impact();
        destruct();
        return;
    }
}

void GE_LandMine::impact() {
    if (_didImpact) return;
    GE_BaseProjectile::impact();
    // A charge of 0.5 makes the splash one and a half times as strong.
    const float factor = superchargeLevel + 1.0f;
    BattleUnits::instance()->dealEnemySplashDamageAtLocation(object().position(), {.physical = dmgPhysical * factor,
                                                                                   .energy = dmgEnergy * factor,
                                                                                   .fire = dmgFire * factor,
                                                                                   .radius = AOERadius,
                                                                                   .source = projectileOwner.get(),
                                                                                   .affectAirUnits = false});
    explode();
}

void GE_LandMine::supercharge(float blackhatLevel) {
    // The limit can rise with the skill but never falls here.
    superchargeMax = std::max(superchargeMax, GE_GameConst::getSkillVal_blackHatMaxBoost(blackhatLevel));
    superchargeLevel = std::min(superchargeLevel + (blackhatLevel * 0.05f + 0.1f) * RVTime::deltaTime, superchargeMax);
    // The cylinder grows from 0.1 to 0.75 in height; half charged it stands at 0.425.
    if (superChargeCylinder && superchargeLevel > 0.0f)
        superChargeCylinder->setLocalScale({0.05f, superchargeLevel / superchargeMax * 0.65f + 0.1f, 0.05f});
}
