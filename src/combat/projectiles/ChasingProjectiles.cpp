#include "combat/projectiles/ChasingProjectiles.h"

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "combat/projectiles/Factions.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

using dmgType = GE_GameConst::dmgType;

void ChasingProjectile::launch(const Launch& start) {
    GE_BaseProjectile::launch(start);
    _targetLoc = start.target ? start.target->hitPosition() : Vec3();
}

void ChasingProjectile::onStep() {
    GE_BaseProjectile::onStep();
    if (!isAwake() || RVTime::deltaTime == 0.0f) return;
    if (_targetUnit) _targetLoc = _targetUnit->hitPosition();
    _lastPosition = object().position();
    const Vec3 way = _targetLoc - _lastPosition;
    const float step = unitsPerFrame() * RVTime::deltaP, distance = glm::length(way);
    if (distance > step) {
        object().setPosition(_lastPosition + way * (step / distance));
        return;
    }
    object().setPosition(_targetLoc);
    impact();
    destruct();
}

// disruptor ball

void GE_DisruptorBall::init() {
    customExplosionMaterial = BruntkeepAssets::instance()->mat_electro;
    const Template& sparks = BruntkeepAssets::instance()->fx_particleExplosionElectro;
    customParticleExplosionPrefab = &sparks;
    ChasingProjectile::init();
}

void GE_DisruptorBall::launch(const Launch& start) {
    ChasingProjectile::launch(start);
    peripheralDMG = -1.0f;
    nextBystander = 0;
    bystanders.clear();
    const float reachSquared = AOERadius * AOERadius * 1.5f;
    forEachUnitOf(targetFaction, [&](GE_BaseUnit& unit) {
        const Vec3 way = unit.hitPosition() - _targetLoc;
        if (glm::dot(way, way) < reachSquared) bystanders.push_back(unit);
    });
}

void GE_DisruptorBall::onStep() {
    if (peripheralDMG < 0.0f) peripheralDMG = (dmgPhysical + dmgEnergy + dmgFire) * 0.1f;
    if (RVTime::deltaTime > 0.0f && !bystanders.empty()) touchNext();
    ChasingProjectile::onStep();
}

void GE_DisruptorBall::touchNext() {
    const Ref<GE_BaseUnit> unit = bystanders[nextBystander];
    nextBystander = (nextBystander + 1) % bystanders.size();
    if (!unit || peripheralDMG <= 0.0f) return;
    if (glm::distance(unit->object().position(), object().position()) < AOERadius)
        GE_SubSys_FXManager::instance()->createXZLightningRay(
            object().position(), unit->hitPosition(),
            {.rays = 2, .color = BruntkeepAssets::gcol_dmgEnergy, .linger = 30.0f, .fadeBy = 0.96f});
    const float drop = peripheralDMG * 0.1f;
    peripheralDMG -= drop;
    unit->dealDamage(drop, dmgType::energy, projectileOwner.get());
}

void GE_DisruptorBall::impact() {
    ChasingProjectile::impact();
    dmgEnergy = std::max(peripheralDMG, 0.0f) + dmgEnergy * 0.5f;
    dmgPhysical = dmgFire = 0.0f;
    if (_targetUnit) _targetUnit->dealDamage(dmgEnergy, dmgType::energy, projectileOwner.get());
    splash(true, false);
    explode();
}

// energy pellet

void GE_EnergyPellet::onStep() {
    const Vec3 tail = _lastPosition;
    constexpr Color glow = BruntkeepAssets::gcol_dmgEnergy;
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(
        object().position(), tail, {.width = 2.0f, .to = glow * 0.9f, .from = glow, .linger = 10.0f, .fadeBy = 0.9f});
    ChasingProjectile::onStep();
}

void GE_EnergyPellet::impact() {
    ChasingProjectile::impact();
    if (_targetUnit) _targetUnit->dealDamage(dmgEnergy, dmgType::energy, projectileOwner.get());
}
