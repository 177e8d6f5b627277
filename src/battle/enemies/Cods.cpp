/*
 * Moves the cods and the tank that tends them. A cod's step runs the base step, advances its
 * wiggle, then lets swim or chase set the turning and moving speeds before the base display,
 * wiggle and fall act on them. The doctor adds a search for hurt friends after that step and makes
 * the nearest its aggression target. The tank heals and shields cods around it before its base
 * step runs. Both healers wait until they are a second old.
 */
#include "battle/enemies/Cods.h"

#include <algorithm>
#include <cmath>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "combat/status/UnitAffectors.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"

namespace {

// Left squared to spare a root, so callers compare it with a squared reach: 350 becomes 122500.
float squaredDistance(const GE_BaseUnit& a, const GE_BaseUnit& b) {
    const Vec3 way = a.object().position() - b.object().position();
    return glm::dot(way, way);
}

}  // namespace

// ---- GE_DeathCod

void GE_DeathCod::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("propellor", propellor);
    f("swimModifier", swimModifier);
}

void GE_DeathCod::init() {
    GE_BaseEnemy::init();
    _movementEaseThreshhold = 100.0f;
    _wpDistThresh = 60.0f;
    // Remembers the speed it was made with, because swim and chase overwrite moveSpeedBase step by
    // step and need a fixed value to ease towards.
    cruisingSpeed = moveSpeedBase;
    wigglePhase = Random::uniform() * MathLib::R360;
}

void GE_DeathCod::onStep() {
    GE_BaseEnemy::onStep();
    if (!isAlive()) return;
    if (propellor)
        propellor->setLocalRotation(propellor->localRotation() * fromEuler({0.0f, 0.0f, RVTime::deltaTime * 900.0f}));
    if (isInUI || RVTime::deltaTime == 0.0f) return;
    // The phase runs faster during a push: the factor is 0.6 at stroke 1 and sinks towards 0.1 in
    // a glide.
    wigglePhase += (stroke * 0.5f + 0.1f) * RVTime::deltaP * _moveSpeedMultiplyer * swimModifier;
    if (_aggressionTarget)
        chase();
    else
        swim();
    // Named with its base class since the override here is empty; a plain call would do nothing.
    // It follows swim or chase so that this frame's speeds are already set.
    GE_BaseEnemy::setBaseDisplay();
    if (!_isAtTargetPosition) wiggle();
    fall();
}

void GE_DeathCod::swim() {
    turnSpeed = 0.025f;
    sinceStroke += RVTime::deltaTime;
    if (sinceStroke > strokeInterval) {
        sinceStroke = 0.0f;
        strokeInterval = Random::between(2.0f, 8.0f);
        stroke = 1.0f;
    }
    // Each step takes away a share of what is left, so the push fades quickly at first and then
    // ever more slowly.
    stroke -= stroke * RVTime::delta10 * 0.05f;
    // With a cruising speed of 1 the goal is 2.9 at the start of a push and 0.4 when it has worn
    // off. moveSpeedBase only eases towards it, so the jump of stroke to 1 causes no jerk.
    const float speed = cruisingSpeed * (0.4f + 2.5f * stroke);
    moveSpeedBase += RVTime::delta20 * (speed - moveSpeedBase);
}

void GE_DeathCod::chase() {
    turnSpeed = 0.15f;
    moveSpeedBase += RVTime::delta20 * (cruisingSpeed - moveSpeedBase);
}

void GE_DeathCod::wiggle() {
    const float yaw = std::sin(wigglePhase) * stroke * 5.5f * RVTime::deltaP * _moveSpeedMultiplyer;
    // Multiplied from the left, the yaw turns about the upright axis of the world and not about
    // the cod's own. Its size follows stroke, which chase leaves as it was.
    _currentTurnRotation = fromEuler({0.0f, yaw, 0.0f}) * _currentTurnRotation;
}

// Puffalins drop them from above.
void GE_DeathCod::fall() {
    if (object().position().y <= 0.0f) {
        fallSpeed = 0.0f;
        return;
    }
    fallSpeed -= 0.5f;
    Vec3 place = object().position() + object().up() * fallSpeed;
    place.y = std::max(place.y, 0.0f);
    object().setPosition(place);
}

// ---- GE_DrCod

void GE_DrCod::updateTotalTargets() { _totalTargetUnitsArray = GE_SubSys_UnitManager::instance()->getEnemies(); }

void GE_DrCod::onStep() {
    GE_DeathCod::onStep();
    if (!isAlive() || isInUI) return;
    age += RVTime::deltaTime;
    GE_BaseUnit* patient = age > 1.0f ? findPatient() : nullptr;
    if (!patient) return;
    _aggressionTarget = patient;
    movementProgressionInterupt();
}

// Doctors among themselves would heal each other for ever, far from any tower.
GE_BaseUnit* GE_DrCod::findPatient() const {
    const auto isDoctor = [](const Ref<GE_BaseUnit>& unit) { return dynamic_cast<const GE_DrCod*>(unit.get()); };
    // With no enemies listed all_of is true as well, and there is no patient. An empty reference
    // fails the cast and so counts as no doctor.
    if (std::ranges::all_of(GE_SubSys_UnitManager::instance()->getEnemies(), isDoctor)) return nullptr;
    GE_BaseUnit* nearest = nullptr;
    float distance = 500.0f * 500.0f;
    for (const Ref<GE_BaseUnit>& ally : _nearbyTargetUnitsArray) {
        if (!ally || ally == this || ally->getHealth() >= ally->healthBase) continue;
        const float way = squaredDistance(*this, *ally);
        // The limit shrinks to the nearest patient found so far; of two equally near, the first in
        // the list stays.
        if (way >= distance) continue;
        nearest = ally.get();
        distance = way;
    }
    return nearest;
}

// ---- GE_EnemySC_FishTank

void GE_EnemySC_FishTank::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("mf_treads", mf_treads);
}

void GE_EnemySC_FishTank::onStep() {
    if (!isDead() && _wpn && RVTime::deltaTime > 0.0f) {
        if (!isInUI) careForCods();
        rollTreads();
    }
    GE_BaseEnemy::onStep();
}

void GE_EnemySC_FishTank::careForCods() {
    constexpr float reach = 350.0f;
    age += RVTime::deltaTime;
    sinceShield += RVTime::deltaTime;
    if (age <= 1.0f) return;
    for (const Ref<GE_BaseUnit>& unit : GE_SubSys_UnitManager::instance()->getEnemies()) {
        auto* cod = dynamic_cast<GE_DeathCod*>(unit.get());
        if (cod && squaredDistance(*this, *cod) < reach * reach) care(*cod);
    }
}

void GE_EnemySC_FishTank::care(GE_BaseUnit& cod) {
    // One description serves both rays: a single strand in green for healing, then three in white
    // for the shield.
    GE_SubSys_FXManager::LightningRay ray = {
        .rays = 1, .segments = 10, .segmentVariance = 8.0f, .angleVariance = MathLib::R22};
    if (cod.getHealth() < cod.healthBase) {
        cod.heal(0.01f * RVTime::deltaP);
        ray.color = Palette::gcol_healthGreen;
        GE_SubSys_FXManager::instance()->createXZLightningRay(_wpn->barrelExitPosition(), cod.hitPosition(), ray);
    }
    // The timer belongs to the tank and not to the cod. The first cod in reach after three seconds
    // gets the shield, and the others in the same loop find the timer at 0 again.
    if (sinceShield <= 3.0f) return;
    sinceShield = 0.0f;
    ray.rays = 3;
    ray.color = {1.0f, 1.0f, 1.0f, 1.0f};
    GE_SubSys_FXManager::instance()->createXZLightningRay(_wpn->barrelExitPosition(), cod.hitPosition(), ray);
    giveEffect<GE_UnitAffector_BasicShield>(cod, 10.0f);
}

void GE_EnemySC_FishTank::rollTreads() {
    if (!mf_treads || !mf_treads->mesh) return;
    // Read from the mesh just once; afterwards this array holds the current state, and is shifted
    // and written back as a whole.
    if (treadUVs.empty()) {
        const auto uvs = RVMeshUtil::ownMesh(*mf_treads).uvs();
        treadUVs.assign(uvs.begin(), uvs.end());
    }
    for (Vec2& uv : treadUVs) uv.x += 0.003f;
    mf_treads->mesh->setUVs(treadUVs);
}
