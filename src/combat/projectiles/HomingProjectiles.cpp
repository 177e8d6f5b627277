#include "combat/projectiles/HomingProjectiles.h"

#include <algorithm>
#include <cmath>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "battle/field/BattleField.h"
#include "battle/field/BattleHud.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr Steering heavySteering{.nearDistance = 75.0f, .arrivalDistance = 50.0f, .acceleration = 10.0f};

Vec3 scatterOnGround(float span) { return {MathLib::rsplit() * span, 0.0f, MathLib::rsplit() * span}; }

}  // namespace

// what they share

void HomingProjectile::fields(Fields& f) {
    GE_BaseProjectile::fields(f);
    f("lightSettings", lightSettings);
}

void HomingProjectile::init() {
    GE_BaseProjectile::init();
    constexpr int bestLighting = 3;
    if (!lightSettings.useLight || lightSettings.lightIntensity <= 0.0f || GE_Settings::LightingQuality < bestLighting)
        return;
    lightSettings.light = BruntkeepAssets::instance()->weaponLight->copy(&object()).get<Light>();
    if (!lightSettings.light) return;
    lightSettings.light->intensity = lightSettings.lightIntensity;
    lightSettings.light->color = lightSettings.overrideColor ? lightSettings.lightOverrideColor : trailColor;
    lightSettings.light->range = lightSettings.lightRange;
}

void HomingProjectile::launch(const Launch& start) {
    GE_BaseProjectile::launch(start);
    _targetPosition = start.target ? start.target->hitPosition() : Vec3();
    turnSpeedCurrent = 0.0f;
    turnSpeedIncreaseBy = Random::between(0.011f, 0.033f);
    _hasFiniteLifespan = true;
    _lifespan = 20.0f;  // one that can't turn sharply enough would circle for ever
}

bool HomingProjectile::flyTo(Vec3 aim, const Steering& steering) {
    const float distance = glm::length(aim - object().position());
    if (turnSpeedCurrent < turnSpeedTarget) turnSpeedCurrent += turnSpeedIncreaseBy * RVTime::deltaP;
    if (distance < steering.nearDistance) turnSpeedCurrent += 0.05f * RVTime::deltaP;
    if (distance < steering.arrivalDistance) return true;
    if (_moveSpeedCurrent < _moveSpeedTarget) _moveSpeedCurrent += steering.acceleration * RVTime::deltaP;
    _lastPosition = object().position();
    turnTowardsPoint(aim);
    // No further than to where it strikes: in fast-forward it would come closer, and hurt more.
    const float step = std::min(_moveSpeedCurrent * RVTime::deltaTime, distance - steering.arrivalDistance + 1.0f);
    object().setPosition(object().position() + object().forward() * step);
    return false;
}

void HomingProjectile::hitTarget(float share) {
    using dmgType = GE_GameConst::dmgType;
    const auto hit = [&](float damage, dmgType type) {
        if (_targetUnit && damage > 0.0f) _targetUnit->dealDamage(damage * share, type, projectileOwner.get());
    };
    hit(dmgPhysical, dmgType::physical);
    hit(dmgEnergy, dmgType::energy);
    hit(dmgFire, dmgType::fire);
}

// rocket

void GE_ProjectileRocket::fields(Fields& f) {
    HomingProjectile::fields(f);
    f("wanderAmount", wanderAmount);
}

void GE_ProjectileRocket::launch(const Launch& start) {
    HomingProjectile::launch(start);
    _moveSpeedCurrent = _moveSpeedTarget * 0.25f;
    wanderGoal = currentWander = {};
    sinceWanderGoal = 0.0f;
    aimHeight = 5.0f;
}

void GE_ProjectileRocket::wander() {
    sinceWanderGoal += RVTime::deltaTime;
    if (sinceWanderGoal > 1.0f) {
        sinceWanderGoal = 0.0f;
        wanderGoal = scatterOnGround(wanderAmount);
    }
    currentWander += (wanderGoal - currentWander) * RVTime::delta10;
    _targetPosition += currentWander;
}

void GE_ProjectileRocket::onStep() {
    HomingProjectile::onStep();
    if (!isAwake()) return;
    if (_targetUnit) {
        _targetPosition = _targetUnit->hitPosition();
        wander();
    }
    if (RVTime::deltaTime == 0.0f) return;

    const Vec3 aim = _targetPosition + Vec3(0.0f, aimHeight, 0.0f);
    const Vec3 way = aim - object().position();
    if (flyTo(aim, {.nearDistance = 150.0f, .arrivalDistance = 55.0f, .acceleration = 5.0f})) {
        impact();
        destruct();
        return;
    }
    const Vec3 ahead = object().forward();
    const bool isBehind = ahead.x * way.x + ahead.z * way.z < 0.0f;
    aimHeight += ((isBehind ? 100.0f : 5.0f) - aimHeight) * RVTime::delta20;
}

void GE_ProjectileRocket::impact() {
    HomingProjectile::impact();
    hitTarget(0.25f);
    splashLikeTarget();
    explode();
}

// styx rocket

void GE_ProjectileStyxRocket::fields(Fields& f) {
    GE_ProjectileRocket::fields(f);
    f("spawnedRocket", spawnedRocket);
}

void GE_ProjectileStyxRocket::impact() {
    if (_targetUnit && !_didImpact && spawnedRocket) sendHeadsHome();
    constexpr float left = 0.6f;
    dmgPhysical *= left;
    dmgEnergy *= left;
    dmgFire *= left;
    GE_ProjectileRocket::impact();
}

void GE_ProjectileStyxRocket::sendHeadsHome() {
    constexpr int heads = 5;
    const UnitList& enemies = GE_SubSys_UnitManager::instance()->getEnemies();
    if (enemies.empty()) return;
    for (int head = 0; head < heads; ++head) {
        const Ref<GE_BaseUnit> enemy = enemies[static_cast<size_t>(Random::below(static_cast<int>(enemies.size())))];
        if (!enemy || enemy == _targetUnit) continue;
        auto* rocket = parentSystem()->reuseObjectFromPrefab<GE_BaseProjectile>(*spawnedRocket);
        if (!rocket) return;
        rocket->launch({.position = object().position(),
                        .rotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f}),
                        .target = enemy.get(),
                        .owner = projectileOwner.get()});
        constexpr float share = 0.2f;
        rocket->AOERadius = AOERadius * 0.5f;
        rocket->dmgPhysical = dmgPhysical * share;
        rocket->dmgEnergy = dmgEnergy * share;
        rocket->dmgFire = dmgFire * share;
    }
}

// air-to-ground rocket

void GE_AirToGroundRocket::fields(Fields& f) {
    HomingProjectile::fields(f);
    f("wanderAmount", wanderAmount);
}

void GE_AirToGroundRocket::launch(const Launch& start) {
    HomingProjectile::launch(start);
    _moveSpeedCurrent = 300.0f;
    _targetPosition += scatterOnGround(wanderAmount);
    warning = BattleField::instance()->createGroundWarningBlipAtLocation(_targetPosition, false);
    if (warning) warning->maxScale = 1.2f;
}

void GE_AirToGroundRocket::destruct() {
    if (warning) warning->destruct();
    HomingProjectile::destruct();
}

void GE_AirToGroundRocket::onStep() {
    HomingProjectile::onStep();
    if (!isAwake() || RVTime::deltaTime == 0.0f) return;
    if (!flyTo(_targetPosition + Vec3(0.0f, 5.0f, 0.0f), heavySteering)) return;
    impact();
    destruct();
}

void GE_AirToGroundRocket::impact() {
    HomingProjectile::impact();
    splashLikeTarget();
    explode();
}

// long-range missile

void GE_LongRangeMissile::fields(Fields& f) {
    HomingProjectile::fields(f);
    f("trailWidth", trailWidth);
    f("trailLinger", trailLinger);
    f("fadeBy", fadeBy);
}

void GE_LongRangeMissile::launch(const Launch& start) {
    HomingProjectile::launch(start);
    _moveSpeedCurrent = 2000.0f;
    createMarker();
}

void GE_LongRangeMissile::createMarker() {
    RVUIScreenBase* screen = BattleHud::instance().screen();
    if (!screen) return;
    marker = screen->createObjectFromPrefab(BruntkeepAssets::instance()->mapHUD_enemySeekerMarker);
    if (!marker) return;
    marker->object().setLocalScale(0.01f);
    if (const MeshRenderer* picture = marker->object().get<MeshRenderer>(); picture && picture->mesh)
        if (const auto& colors = picture->mesh->colors(); !colors.empty()) markerColor = colors.front();
}

void GE_LongRangeMissile::destruct() {
    if (marker) marker->destruct();
    HomingProjectile::destruct();
}

void GE_LongRangeMissile::onStep() {
    HomingProjectile::onStep();
    if (!isAwake()) return;
    if (_targetUnit) _targetPosition = _targetUnit->hitPosition();
    stepMarker();
    if (RVTime::deltaTime == 0.0f) return;
    const bool hasArrived = flyTo(_targetPosition + Vec3(0.0f, 60.0f, 0.0f), heavySteering);
    if (hasArrived || object().position().y < 0.0f) {
        impact();
        destruct();
        return;
    }
    drawTrail();
}

void GE_LongRangeMissile::stepMarker() {
    if (!marker) return;
    if (!_targetUnit) {
        marker->destruct();
        return;
    }
    BattleHud::instance().updateHUDItemLocationOnMapItem(_targetPosition, *marker, {});
    const float scale = marker->object().localScale().x;
    marker->object().setLocalScale(scale + (1.0f - scale) * RVTime::delta10);

    constexpr int round = 26, brightFrames = 14;  // of a 60-per-second clock
    secondsOfFlashing += RVTime::deltaTime;
    const bool isBright = static_cast<int>(secondsOfFlashing * 60.0f) % round < brightFrames;
    if (isBright == markerIsBright) return;
    markerIsBright = isBright;
    RVMeshUtil::setMeshColorOnGameObject(marker->object(), markerColor * (isBright ? 1.0f : 0.1f));
}

void GE_LongRangeMissile::drawTrail() const {
    constexpr Color head{0.5f, 0.425f, 0.35f, 0.5f};
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(
        object().position(), _lastPosition,
        {.width = trailWidth, .to = head * fadeBy, .from = head, .linger = trailLinger, .fadeBy = fadeBy});
}

void GE_LongRangeMissile::impact() {
    HomingProjectile::impact();
    hitTarget(0.33f);
    splashLikeTarget();
    explode();
}
