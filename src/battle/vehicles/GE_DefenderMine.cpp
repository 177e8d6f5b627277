/*
 * Keeps a small shooter near its spawner for 30 seconds and then ends it with an explosion. A
 * reported attacker is remembered and set as the target again in each frame until it can no longer
 * be targeted. Hovering moves the goal point around the spawner and turns the core.
 */
#include "battle/vehicles/GE_DefenderMine.h"

#include <algorithm>

#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_DefenderMine::fields(Fields& f) {
    GE_BaseSupportVehicle::fields(f);
    f("innerTransform", innerTransform);
}

void GE_DefenderMine::init() {
    GE_BaseSupportVehicle::init();
    supportTimer = 30.0f;
}

void GE_DefenderMine::activateDefense(GE_BaseUnit* target) {
    attacker = target;
    setAggressionTarget(target);
}

void GE_DefenderMine::onStep() {
    GE_BaseSupportVehicle::onStep();
    if (isInUI || !isAlive()) return;
    // At others it shoots once whenever it looks around, four times a second.
    if (attacker && !isTargeting(*attacker)) attacker = nullptr;
    setAggressionTarget(attacker.get());
    hover();
    supportTimer -= RVTime::deltaTime;
    if (supportTimer >= 0.0f) return;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(object().position(), 0.25f, assets.mat_impact,
                                                               assets.fx_particleExplosionImpact);
    destruct();
}

void GE_DefenderMine::hover() {
    constexpr float interval = 3.0f, distance = 80.0f;
    constexpr float spin = 5.0f;  // degrees a frame
    _hoverOffsetTimer += RVTime::deltaTime;
    if (_hoverOffsetTimer > interval) {
        _hoverOffsetTimer = 0.0f;
        _hoverOffset = MathLib::radiansToXZVector3(Random::uniform() * MathLib::R360, distance);
    }
    // With its spawner gone it keeps the last goal until the time runs out.
    if (spawnerUnit) {
        const Vec3 goal = spawnerUnit->object().position() + _hoverOffset;
        // Goes a share of the remaining way, so it slows down as it gets near; the cap at 1 keeps
        // a long frame from passing the goal.
        _targetPosition += (goal - _targetPosition) * std::min(RVTime::delta10 * 1.2f, 1.0f);
    }
    if (innerTransform)
        innerTransform->setLocalRotation(innerTransform->localRotation() *
                                         fromEuler({0.0f, spin * RVTime::deltaP, 0.0f}));
}
