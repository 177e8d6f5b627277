/*
 * Animates the shellfish and ties their fighting to it. The clam's hinge is its central value: the
 * attack and movement displays open and close it, and canAttack, the damage multipliers and the
 * lid all read it. The crabtaur lets its animator decide when it may fire and how fast it walks.
 * The other crab and the arm sway by sine waves, with offsets between their parts.
 */
#include "battle/enemies/Shellfish.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr Vec3 largeHealthBar = {30.0f, 140.0f, -90.0f};

}  // namespace

// ---- GE_EnemySC_GunClam

void GE_EnemySC_GunClam::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("mainBody", mainBody);
    f("gcTop", gcTop);
    f("isHyper", isHyper);
}

void GE_EnemySC_GunClam::init() {
    GE_BaseEnemy::init();
    // Kept as upper limits, since updateResistance overwrites the multipliers in each step.
    basePhysical = phys_dmg_multiplyer;
    baseEnergy = energy_dmg_multiplyer;
    baseFire = fire_dmg_multiplyer;
    hoppingSpeed = moveSpeedBase;
    _movementEaseThreshhold = _wpDistThresh = 75.0f;
}

void GE_EnemySC_GunClam::updateTotalTargets() {
    _totalTargetUnitsArray = GE_SubSys_UnitManager::instance()->getHeroes();
}

void GE_EnemySC_GunClam::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    // A hero who hurts it becomes its target at once; damage from others, or without a source,
    // leaves the target alone.
    if (source && source->asHero()) {
        _interuptVal = 2.0f;
        movementProgressionInterupt();
        _aggressionTarget = source;
    }
    GE_BaseEnemy::dealDamage(damage, type, source);
}

bool GE_EnemySC_GunClam::isFacingTarget() const {
    if (!_aggressionTarget) return false;
    const Vec3 way = _aggressionTarget->object().position() - object().position();
    return angleBetween(_currentTurnRotation, lookRotation(way)) < 10.0f;
}

void GE_EnemySC_GunClam::setAttackDisplay(bool) {
    if (!_aggressionTarget) return;
    const bool opens = isFacingTarget();
    // Holding the time on the ground at 0 keeps it from hopping off while it faces its target.
    if (opens) secondsOnGround = 0.0f;
    // Closes the same way when the target is no longer in front, so the shell stays shut while it
    // has yet to turn.
    hingeOpen += ((opens ? 1.0f : 0.0f) - hingeOpen) * RVTime::deltaTime * 10.0f;
}

void GE_EnemySC_GunClam::setMovementDisplay() { hingeOpen -= hingeOpen * RVTime::deltaTime * 5.0f; }

// The shell must be three quarters open before the base class is even asked.
bool GE_EnemySC_GunClam::canAttack() { return isFacingTarget() && hingeOpen >= 0.75f && GE_BaseEnemy::canAttack(); }

void GE_EnemySC_GunClam::setHQMode() {
    GE_BaseEnemy::setHQMode();
    _targetLocationThreshhold = 900.0f;
    _movementEaseThreshhold = 120.0f;
    // Doubles the turning speed that hop sets in the air.
    turnBoost = 2.0f;
}

void GE_EnemySC_GunClam::onStep() {
    GE_BaseEnemy::onStep();
    if (!isAlive() || isInUI) return;
    updateResistance();
    if (gcTop) gcTop->setLocalEuler({0.0f, 0.0f, hingeOpen * 45.0f - 8.0f});
    hop();
}

void GE_EnemySC_GunClam::updateResistance() {
    // Shut, it takes a tenth of the damage; half open, 0.1 + 0.45 = 0.55. A hyper clam takes at
    // most 0.25 of energy and fire, however far it opens. The stored values cap all three, so
    // opening never makes it weaker than it was made.
    const float exposed = 0.1f + 0.9f * hingeOpen;
    const float exposedToHeat = isHyper ? std::min(exposed, 0.25f) : exposed;
    phys_dmg_multiplyer = std::min(exposed, basePhysical);
    energy_dmg_multiplyer = std::min(exposedToHeat, baseEnergy);
    fire_dmg_multiplyer = std::min(exposedToHeat, baseFire);
}

// It turns only in the air, and gets on by a hop and a slide.
void GE_EnemySC_GunClam::hop() {
    constexpr float weight = 20.0f, slide = 0.2f;
    if (secondsOnGround > 0.6f) {
        // Set and not added, because rise goes on sinking below 0 while the clam lies on the
        // ground.
        rise = 5.0f;
        secondsOnGround = 0.0f;
    }
    if (mainBody) {
        mainBody->setLocalPosition({0.0f, height, 0.0f});
        mainBody->setLocalEuler({0.0f, -90.0f, height * 0.75f});
    }
    // From 5 and losing 20 a second, rise reaches 0 after a quarter of a second, so a hop lasts
    // about half a second.
    const float riseBefore = std::exchange(rise, rise - RVTime::deltaTime * weight);
    // Uses the mean of the rise before and after, which keeps the hop's height nearly the same at
    // any frame rate.
    height = std::max(0.0f, height + 0.5f * (riseBefore + rise) * RVTime::deltaP);
    const bool isInAir = height > 0.0f;
    turnSpeed = isInAir ? turnBoost * 0.1f * _moveSpeedMultiplyer : 0.0f;
    // On the ground a fifth of the speed is left for the slide. moveSpeedBase is overwritten here,
    // which is why init saved it as hoppingSpeed.
    moveSpeedBase = isInAir ? hoppingSpeed : hoppingSpeed * slide;
    moveSpeed = _moveSpeedMultiplyer * moveSpeedBase;
    if (!isInAir) secondsOnGround += RVTime::deltaTime;
}

// ---- GE_KaiserCrab

void GE_KaiserCrab::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("_useSeperateObjects", _useSeperateObjects);
    f("clawL", clawL);
    f("clawR", clawR);
    f("legQuad", legQuad);
    f("legmiddle", legmiddle);
    f("body", body);
}

void GE_KaiserCrab::init() {
    GE_BaseEnemy::init();
    phase = Random::uniform() * pi * 2.0f;
}

void GE_KaiserCrab::onStep() {
    GE_BaseEnemy::onStep();
    if (!isAlive()) return;
    phase += RVTime::deltaTime * 5.0f;
    if (!_useSeperateObjects) return;
    // The waves are half a turn and a quarter turn apart, so the claws, legs and body don't all
    // swing as one.
    const float sway = std::sin(phase), counterSway = std::sin(phase + pi), lateSway = std::sin(phase + pi / 2.0f);
    const auto turn = [](const Ref<SceneObject>& part, Vec3 degrees) {
        if (part) part->setLocalEuler(degrees);
    };
    turn(clawL, {0.0f, sway * 8.0f, 0.0f});
    turn(clawR, {0.0f, lateSway * 8.0f, 0.0f});
    turn(legQuad, {0.0f, sway * -11.0f, counterSway * 8.0f});
    turn(legmiddle, {0.0f, counterSway * -11.0f, 0.0f});
    turn(body, {sway * 4.0f, sway * -3.0f, counterSway * 3.0f});
}

// ---- GE_Crabtaur

void GE_Crabtaur::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("moveAnimSpeed", moveAnimSpeed);
}

void GE_Crabtaur::init() {
    GE_BaseEnemy::init();
    anim = object().get<Animator>();
}

void GE_Crabtaur::onStep() {
    if (isInUI) return;
    GE_BaseEnemy::onStep();
    recovery -= RVTime::deltaTime;
}

void GE_Crabtaur::setFlags(bool moving, bool aiming) {
    if (!anim) return;
    anim->setFlag("moving", moving);
    anim->setFlag("aiming", aiming);
}

void GE_Crabtaur::setMovementDisplay() {
    setFlags(true, false);
    if (!anim) return;
    anim->setFlag("firing", false);
    const float factor = _moveSpeedMultiplyer;
    // Slower until the walk has fully set in, as the legs can't yet carry the full speed.
    const float pace = anim->isIn("base.walk") ? 1.0f : 0.33f + 0.77f * anim->transitionProgress();
    moveSpeed = factor * moveSpeedBase * pace;
    // The factor counts more than once: 1 gives 1.2 times moveAnimSpeed, 2 gives 2 * 1.5 * 1.2 =
    // 3.6 times.
    anim->speed = factor * ((factor - 1.0f) * 0.5f + 1.0f) * moveAnimSpeed * 1.2f;
}

void GE_Crabtaur::setIdleDisplay() {
    setFlags(false, false);
    if (!anim) return;
    anim->setFlag("firing", false);
    anim->speed = _moveSpeedMultiplyer * 0.6f;
}

bool GE_Crabtaur::canAttack() {
    if (_aimDiffAngle > 10.0f || _turnDiffAngle > 10.0f) return false;
    // Asking also raises the aiming flag. The animator needs it to get into the aim, and the next
    // line waits for three quarters of that.
    setFlags(false, true);
    return anim && anim->isIn("base.aim") && anim->normalizedTime() > 0.75f && GE_BaseEnemy::canAttack();
}

void GE_Crabtaur::attackTarget(GE_BaseUnit* target) {
    setFlags(false, true);
    // Lowers the flag during the three seconds after a shot, so the animator isn't told to fire
    // again.
    if (anim && recovery > 0.0f) anim->setFlag("firing", false);
    GE_BaseEnemy::attackTarget(target);
}

void GE_Crabtaur::setAttackDisplay(bool rewind) {
    setFlags(false, true);
    if (!anim) return;
    anim->speed = 1.0f;
    // Only a rewind during the aim starts the shot; other calls just keep the aiming flags up.
    if (!rewind || !anim->isIn("base.aim")) return;
    anim->setFlag("firing", true);
    anim->play("base.fire");
    recovery = 3.0f;
}

void GE_Crabtaur::conformAimToTurn() {
    if (!_aggressionTarget) GE_BaseEnemy::conformAimToTurn();
}

// ---- GE_Wartoise, GE_HeadTenant

void GE_Wartoise::init() {
    GE_BaseEnemy::init();
    anim = object().get<Animator>();
    _healthBarOffset = largeHealthBar;
}

void GE_Wartoise::onStep() {
    GE_BaseEnemy::onStep();
    if (!anim) return;
    anim->setFlag("moving", true);
    anim->speed = 0.58f;
}

void GE_HeadTenant::init() {
    GE_Wartoise::init();
    findAndLinkHitStateMaterials();
}

// ---- GE_ShanktopusArm

void GE_ShanktopusArm::fields(Fields& f) { f("tParts", tParts); }

void GE_ShanktopusArm::onCreate() {
    phase = Random::uniform() * MathLib::R360;
    restDegrees = object().localEuler();
    // One lag for each part, drawn once. onStep reads both lists by the same index, so tParts must
    // be filled before this and not grow later.
    for (size_t part = 0; part < tParts.size(); ++part) lags.push_back(0.33f + Random::uniform());
}

void GE_ShanktopusArm::onStep() {
    phase += RVTime::deltaP * 0.04f;
    float lag = 0.0f;
    Vec3 rest = restDegrees;
    for (size_t part = 0; part < tParts.size(); ++part) {
        const float wave = std::sin(lag + phase);
        // The first angle swings between -60 and 10 degrees about its rest, the other two by 25
        // either way.
        if (tParts[part]) tParts[part]->setLocalEuler(rest + Vec3(-25.0f + wave * 35.0f, wave * 25.0f, wave * 25.0f));
        // Lags add up along the arm, so the wave runs through the parts: the second is 0.33 to
        // 1.33 radians ahead of the first, the third further still.
        lag += lags[part];
        rest = {};  // the others hang on the first
    }
}
