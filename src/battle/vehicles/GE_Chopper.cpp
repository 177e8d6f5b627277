/*
 * Steers a flying helper by moving a goal point, while its height is handled apart. The frame step
 * looks around, then chases or leaves, fires its volley, runs down the support time and climbs.
 * Looking around refills the enemy list and the hover offset, which the chase uses until the next
 * look. Leaving starts when the support time is over or the spawner is gone, and ends in
 * destruction far off to the side.
 */
#include "battle/vehicles/GE_Chopper.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/weapons/GE_BaseProjectile.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/screens/RVCoreSystem.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"

void GE_Chopper::fields(Fields& f) {
    GE_BaseSupportVehicle::fields(f);
    f("patrolRadius", patrolRadius);
    f("hasSecondaryRockets", hasSecondaryRockets);
    f("missilePrefab", missilePrefab);
    f("secondaryRocketExit", secondaryRocketExit);
}

void GE_Chopper::init() {
    GE_BaseSupportVehicle::init();
    supportTimer = 55.0f;
}

void GE_Velocadrone::init() {
    GE_Chopper::init();
    // The 55 seconds that were just set are not counted down then, so the drone leaves once its
    // spawner is gone.
    useSupportTimer = false;
}

void GE_Velocadrone::applyOngoingEffects() {
    if (spawnerUnit) arbitraryDynamicDMGBonusMultipier += spawnerUnit->arbitraryDynamicDMGBonusMultipier;
}

void GE_Chopper::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    GE_BaseSupportVehicle::dealDamage(damage, type, source);
    if (_wpn) _wpn->showDamage();
}

void GE_Chopper::onStep() {
    constexpr float flightHeight = 175.0f;
    GE_BaseSupportVehicle::onStep();
    if (isInUI || !isAlive()) return;
    lookAround();
    if (spawnerUnit && isActivelySupporting)
        chase();
    else
        leave();
    if (hasSecondaryRockets) fireVolley();
    if (useSupportTimer && (supportTimer -= RVTime::deltaTime) < 0.0f) isActivelySupporting = false;
    // Closes 13% of the gap a frame: from 0 it climbs 22.75 first, then about 19.8. The cap at 1
    // keeps a long frame from overshooting.
    elevate += (flightHeight - elevate) * std::min(0.13f * RVTime::deltaP, 1.0f);
    setY(elevate);
}

void GE_Chopper::lookAround() {
    constexpr float interval = 2.0f, distance = 150.0f;
    _hoverOffsetTimer += RVTime::deltaTime;
    if (_hoverOffsetTimer <= interval) return;
    _hoverOffsetTimer = 0.0f;
    _hoverOffset = MathLib::radiansToXZVector3(Random::uniform() * MathLib::R360, distance);

    _chaseTargets.clear();
    for (const Ref<GE_BaseUnit>& enemy : GE_SubSys_UnitManager::instance()->getEnemies()) {
        if (!enemy) continue;
        const Vec3 way = enemy->groundPosition - groundPosition;
        if (glm::dot(way, way) < patrolRadius * patrolRadius) _chaseTargets.push_back(enemy);
    }
    // Highest metric first, so that the chase can take the front. Empty references were skipped
    // above because the sort reads the metric through them.
    std::ranges::sort(_chaseTargets, std::ranges::greater(),
                      [](const Ref<GE_BaseUnit>& enemy) { return enemy->genericSortingMetric; });
}

// The point that it steers to swings around whom it follows, as if on a spring.
void GE_Chopper::chase() {
    constexpr float mostSpeed = 4.0f;  // a frame
    // The front enemy may have vanished since the last look; dropping it here keeps the
    // dereference below valid.
    if (!_chaseTargets.empty() && !_chaseTargets.front()) {
        _chaseTargets.erase(_chaseTargets.begin());  // it glides on for a frame
    } else {
        const GE_BaseUnit& anchor = _chaseTargets.empty() ? *spawnerUnit : *_chaseTargets.front();
        _hoverVel += (anchor.object().position() + _hoverOffset - _targetPosition) * (RVTime::delta10 * 0.5f);
    }
    const float speed = glm::length(_hoverVel);
    // Cuts the length and keeps the direction: a speed of 10 is scaled by 0.4 to 4.
    if (speed > mostSpeed) _hoverVel *= mostSpeed / speed;
    _targetPosition += _hoverVel * RVTime::deltaP;
    _targetPosition.y = 0.0f;
}

void GE_Chopper::leave() {
    constexpr float farAway = 2300.0f, outOfSight = 2200.0f;
    _targetPosition = {farAway, 0.0f, 0.0f};
    if (x() > outOfSight) destruct();
}

void GE_Chopper::fireVolley() {
    constexpr float interval = 5.0f, fireDamage = 800.0f;
    constexpr int rockets = 5;
    if (!secondaryRocketExit || !missilePrefab) return;
    _rocketVolleyTimer += RVTime::deltaTime;
    if (_rocketVolleyTimer <= interval) return;
    // Restarted before a target is sought, so finding none costs another five seconds.
    _rocketVolleyTimer = 0.0f;
    if (_nearbyTargetUnitsArray.empty()) return;
    const Ref<GE_BaseUnit> target = RVTools::getRandomElementFromList(_nearbyTargetUnitsArray);
    if (!target) return;
    for (int count = 0; count < rockets; ++count) {
        auto* rocket = parentSystem()->reuseObjectFromPrefab<GE_BaseProjectile>(*missilePrefab);
        if (!rocket) return;
        rocket->launch({.position = secondaryRocketExit->position(),
                        .rotation = lookRotation(object().up()),
                        .target = target.get(),
                        .owner = this});
        rocket->dmgFire = fireDamage;
    }
}
