/*
 * Carries a shot from launch to impact. init() has to run first: it fetches the sound, fills in
 * the explosion's look and saves the configured values, from which refresh() and launch() later
 * restore what a single shot may have changed. While flying, a limited lifespan can end the shot.
 * impact() here marks the hit and plays the sound; damage and explosion are separate calls.
 */
#include "battle/core/weapons/GE_BaseProjectile.h"

#include <algorithm>
#include <map>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/models/ShapeModel.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_BaseProjectile::init() {
    RVBaseObject::init();
    if (!impactSoundName.empty()) impactSound = RVSoundManager::instance()->getSoundObjByName(impactSoundName);
    GetExplosionAssets();
    usual = {targetFaction, AOERadius, dmgPhysical, dmgEnergy, dmgFire};
}

// The faction isn't restored here because launch() sets it anew for each shot.
void GE_BaseProjectile::refresh() {
    RVBaseObject::refresh();
    AOERadius = usual.radius;
    dmgPhysical = usual.physical;
    dmgEnergy = usual.energy;
    dmgFire = usual.fire;
}

void GE_BaseProjectile::GetExplosionAssets() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto look = [&](const std::shared_ptr<Material>& material, const Template& particles) {
        // A look that is already set stays; only gaps are filled.
        if (!customExplosionMaterial) customExplosionMaterial = material;
        if (!customParticleExplosionPrefab) customParticleExplosionPrefab = &particles;
    };
    // The first kind above zero decides, not the largest: 5 physical and 50 energy still look like
    // an impact. With neither, it is fire.
    if (dmgPhysical > 0.0f)
        look(assets.mat_impact, assets.fx_particleExplosionImpact);
    else if (dmgEnergy > 0.0f)
        look(assets.mat_electro, assets.fx_particleExplosionElectro);
    else
        look(assets.mat_fire, assets.fx_particleExplosionFire);
}

float GE_BaseProjectile::radiusOf(const Template& projectile) {
    static std::map<std::string, float> known;  // by path; shops ask for it row by row
    const auto found = known.find(projectile.path());
    if (found != known.end()) return found->second;
    const UnseenModels unseen;
    SceneObject& sample = projectile.copy();
    const auto* made = sample.get<GE_BaseProjectile>();
    const float radius = made ? made->AOERadius : 0.0f;
    sample.destroy();
    // A template without a projectile is remembered too, with radius 0, so it isn't copied again.
    return known[projectile.path()] = radius;
}

void GE_BaseProjectile::launch(const Launch& start) {
    projectileOwner = start.owner;
    const bool isVillains = start.owner && start.owner->fightsAgainstPlayer();  // heroes' weapons serve both sides
    targetFaction = isVillains ? ENUM_targetFaction::revuriza : usual.faction;
    object().setPosition(start.position);
    // Only the yaw is kept, so the shot starts out level.
    object().setEuler({0.0f, toEuler(start.rotation).y, 0.0f});
    _targetUnit = start.target;
    // Noted now, so splashLikeTarget() still knows it when the target is gone. Without a target it
    // counts as on the ground.
    targetFlies = start.target && start.target->airBourne;
    // Starts at the launch point, so nothing remains of an earlier flight.
    _lastPosition = start.position;
    turnSpeedCurrent = turnSpeedTarget = turnSpeed * start.turnFactor;
    _moveSpeedCurrent = _moveSpeedTarget = moveSpeed * start.speedFactor;
    // The shot flies without a time limit until something sets one after the launch.
    _hasFiniteLifespan = _didImpact = false;

    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    if (useSmokeTrail) effects.attachedSmokeEntrailToObject(object());
    if (usePuffTrail) effects.attachedPuffEntrailToObject(object());
    if (useLineTrail) effects.attachedLineTrailToObject(object(), trailColor);
}

void GE_BaseProjectile::onStep() {
    RVBaseObject::onStep();
    if (!_hasFiniteLifespan) return;
    _lifespan -= RVTime::deltaTime;
    if (_lifespan >= 0.0f) return;
    impact();
    // impact() may already have put the object to rest, and then it must not be destroyed again.
    if (isAwake()) destruct();
}

void GE_BaseProjectile::impact() {
    _didImpact = true;
    constexpr float volume = 0.45f;
    if (impactSound) RVSoundManager::instance()->playSoundObj(*impactSound, true, volume);
}

void GE_BaseProjectile::splash(bool hitsGround, bool hitsAir) {
    const SplashDamage damage{.physical = dmgPhysical,
                              .energy = dmgEnergy,
                              .fire = dmgFire,
                              .radius = AOERadius,
                              .source = projectileOwner.get(),
                              .affectGroundUnits = hitsGround,
                              .affectAirUnits = hitsAir};
    BattleUnits& units = *BattleUnits::instance();
    // Any faction other than enemies sends the damage to the other side's units.
    if (targetFaction == ENUM_targetFaction::enemies)
        units.dealEnemySplashDamageAtLocation(object().position(), damage);
    else
        units.dealRevuRizaSplashDamageAtLocation(object().position(), damage);
}

// Hits only the layer the target was in at launch: air or ground, not both.
void GE_BaseProjectile::splashLikeTarget() { splash(!targetFlies, targetFlies); }

void GE_BaseProjectile::explode() {
    // A radius of 50 gives scale 1, and 100 gives 2. The particles must be set by then, which
    // GetExplosionAssets() sees to.
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(object().position(), AOERadius / 50.0f,
                                                               customExplosionMaterial, *customParticleExplosionPrefab);
}

void GE_BaseProjectile::turnTowardsPoint(Vec3 goal) {
    const Vec3 way = goal - object().position();
    // At the goal itself there is no direction to turn to.
    if (glm::dot(way, way) < 1e-10f) return;
    // turnSpeedCurrent is in degrees per sixtieth of a second: 3 allows 180 degrees in a second,
    // at any frame rate.
    const float mostDegrees = turnSpeedCurrent * RVTime::deltaTime * 60.0f;
    object().setRotation(turnTowards(object().rotation(), lookRotation(way), mostDegrees));
}

void GE_BaseProjectile::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("targetFaction", targetFaction);
    f("explosionType", explosionType);
    f("customExplosionMaterial", customExplosionMaterial);
    f("customParticleExplosionPrefab", customParticleExplosionPrefab);
    f("moveSpeed", moveSpeed);
    f("turnSpeed", turnSpeed);
    f("AOERadius", AOERadius);
    f("dmgPhysical", dmgPhysical);
    f("dmgEnergy", dmgEnergy);
    f("dmgFire", dmgFire);
    f("impactSoundName", impactSoundName);
    f("useSmokeTrail", useSmokeTrail);
    f("usePuffTrail", usePuffTrail);
    f("useLineTrail", useLineTrail);
    f("trailColor", trailColor);
}
