#include "battle/towers/ShootingTurrets.h"

#include <algorithm>
#include <cmath>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

namespace {

GE_SubSys_FXManager& effects() { return *GE_SubSys_FXManager::instance(); }

}  // namespace

// gatling

void GE_TurretGatling::fields(Fields& f) {
    GE_BaseTurret::fields(f);
    f("aimFromOverride", aimFromOverride);
}

SceneObject* GE_TurretGatling::aimFrom() const {
    return aimFromOverride ? aimFromOverride.get() : GE_BaseTurret::aimFrom();
}

void GE_TurretGatling::doWeaponFXBoosted(GE_BaseUnit* target) {
    const Vec3 scatter(MathLib::rsplit() * trailSpread, 0.0f, MathLib::rsplit() * trailSpread);
    const float narrowing = Random::uniform() * lineFXWidthVariance * trailThickness * 3.0f;
    effects().addGradientGeometryLine(_barrelExitPosition, target->hitPosition() + scatter,
                                      {.width = trailThickness - narrowing + 6.0f * Random::uniform(),
                                       .to = {1.0f, 1.0f, 1.0f, 1.0f},
                                       .from = trailColorB * (0.5f + 0.5f * Random::uniform()),
                                       .linger = trailLinger * 3.0f,
                                       .fadeBy = trailFadeBy + (1.0f - trailFadeBy) * 0.75f});
    effects().createHitSparks(target->hitPosition() + scatter, trailColorA, 60.0f);
}

// pulse cannon

void GE_TurretPulseCannon::doWeaponFXBoosted(GE_BaseUnit* target) {
    effects().setEnergyDischargeLine(_barrelExitPosition, target->hitPosition(), 2.0f);
    effects().createHitSparks(target->hitPosition(), trailColorA, 110.0f);
}

// omnicannon

void GE_TurretOmnicannon::fields(Fields& f) {
    GE_BaseTurret::fields(f);
    f("cannonLayers", cannonLayers);
}

SceneObject* GE_TurretOmnicannon::layerFacing(const GE_BaseUnit& target) const {
    const Vec3 here = object().position();
    const float wanted = MathLib::getXZVec3DiffRadians(here, target.object().position());
    for (const Ref<SceneObject>& layer : cannonLayers) {
        const float heading = MathLib::getXZVec3DiffRadians(here, here + layer->forward());
        if (std::abs(MathLib::getShortestAngleDiff(heading, wanted)) < MathLib::R11) return layer.get();
    }
    return nullptr;
}

void GE_TurretOmnicannon::doWeaponFX(GE_BaseUnit* target) {
    const SceneObject* layer = facingLayer.get();
    if (!layer) return;
    constexpr float muzzleHeight = 15.0f, muzzleDistance = 75.0f;  // in the model of a layer
    _barrelExitPosition = layer->position() + layer->up() * muzzleHeight + layer->forward() * muzzleDistance;
    effects().createXZLightningRay(
        _barrelExitPosition, target->hitPosition(),
        {.color = trailColorA, .segmentVariance = 25.0f, .angleVariance = MathLib::R11 * 0.5f});
}

void GE_TurretOmnicannon::onStep() {
    _reloading = false;
    secondsFacing = 0.0f;
    const GE_BaseTower* tower = WeaponOwner() ? WeaponOwner()->asTower() : nullptr;
    if (tower && !tower->isDisabled()) turnLayers(tower->getAggressionTarget());
    GE_BaseTurret::onStep();
}

// In sixtieths of a second: in fast-forward, a layer sweeps past its target within a frame.
void GE_TurretOmnicannon::turnLayers(const GE_BaseUnit* target) {
    const int slices = std::max(1, static_cast<int>(std::lround(RVTime::deltaP)));
    const float share = 1.0f / static_cast<float>(slices);
    for (int slice = 0; slice < slices; ++slice) {
        float slower = 0.0f, side = 1.0f;
        for (const Ref<SceneObject>& layer : cannonLayers) {
            const float degrees = (slower - 3.1f * side) * RVTime::deltaP * share;
            layer->setLocalEuler({0.0f, layer->localEuler().y + degrees, 0.0f});
            slower += 0.5f;
            side = -side;
        }
        SceneObject* facing = target ? layerFacing(*target) : nullptr;
        if (!facing) continue;
        facingLayer = facing;
        secondsFacing += RVTime::deltaTime * share;
    }
}

// Twice as fast as its rate says, but only while a layer looks at the target.
void GE_TurretOmnicannon::fire(GE_BaseUnit* target) {
    isInFiringSequence = true;
    cycle(2.0f * secondsFacing - RVTime::deltaTime);
    GE_BaseTurret::fire(target);
}

// disruptorchet

void GE_TurretDisruptorchet::doWeaponFX(GE_BaseUnit* target) {
    const Vec3 start = _barrelExitPosition + Vec3(MathLib::rsplit(), 0.0f, MathLib::rsplit()) * 25.0f;
    const auto bolt = [&](int segments, float variance, float angle) {
        effects().createXZLightningRay(
            start, target->hitPosition(),
            {.segments = segments, .color = trailColorA, .segmentVariance = variance, .angleVariance = angle});
    };
    bolt(8, 16.0f, MathLib::R45);
    bolt(6, 8.0f, MathLib::R22);
    bolt(4, 4.0f, MathLib::R11);
}

// anti-air battery

void GE_TurretAABAttery::updateInternalVales() {
    GE_BaseTurret::updateInternalVales();
    if (WeaponOwner()) WeaponOwner()->canHitGroundUnits = false;
}

void GE_TurretAABAttery::doWeaponFX(GE_BaseUnit* target) {
    burstOffset = Vec3(100.0f, 50.0f, 100.0f) * Vec3(MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit());
    const Vec3 burst = target->hitPosition() + burstOffset;
    drawTracer(burst);
    effects().createAntiAirBurstAtLocation(burst);
}

void GE_TurretAABAttery::dischargeRound(GE_BaseUnit* target) {
    if (!target) return;
    constexpr float burstRadius = 250.0f;
    GE_SubSys_UnitManager::instance()->dealEnemySplashDamageAtLocation(
        target->hitPosition() + burstOffset,
        {.fire = fireDamage, .radius = burstRadius, .source = WeaponOwner(), .affectGroundUnits = false});
}

// shock

void GE_TurretShock::fields(Fields& f) {
    GE_BaseTurret::fields(f);
    f("turret", turret);
}

void GE_TurretShock::onStep() {
    GE_BaseTurret::onStep();
    constexpr float degreesPerSecond = 30.0f;
    if (turret) turret->setLocalEuler({0.0f, turret->localEuler().y + degreesPerSecond * RVTime::deltaTime, 0.0f});
}

void GE_TurretShock::dischargeRound(GE_BaseUnit* target) {
    using dmgType = GE_GameConst::dmgType;
    constexpr int mostRoundsAtTarget = 20;
    const Ref<GE_BaseUnit> victim = target;
    const auto hit = [&](float damage, dmgType type) {
        if (victim && damage > 0.0f) victim->dealDamage(damage, type, WeaponOwner());
    };
    if (victim) victim->applySlow(0.1f, 5.0f);
    hit(physicalDamage, dmgType::physical);
    hit(energyDamage, dmgType::energy);
    hit(fireDamage, dmgType::fire);
    if (++roundsAtTarget <= mostRoundsAtTarget) return;
    roundsAtTarget = 0;
    if (WeaponOwner()) WeaponOwner()->setAggressionTargetNull();
}

void GE_TurretShock::setWeaponReloading() {
    GE_BaseTurret::setWeaponReloading();
    roundsAtTarget = 0;
}

void GE_TurretShock::doWeaponFX(GE_BaseUnit* target) {
    effects().createXZLightningRay(_barrelExitPosition, target->hitPosition(),
                                   {.color = trailColorA, .segmentVariance = 16.0f, .angleVariance = MathLib::R45});
}
