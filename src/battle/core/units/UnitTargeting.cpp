// How a unit finds whom to attack, turns to it, and attacks.
#include <algorithm>
#include <cmath>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/log/Log.h"
#include "framework/tools/RVTime.h"

namespace {

float squared(Vec3 vector) { return glm::dot(vector, vector); }

// In degrees; tiny differences are none.
float differenceOf(const Quat& wanted, const Quat& current) {
    // A quaternion and its negative are the same rotation, hence the absolute value; the upper
    // limit keeps rounding from pushing acos out of its domain. A cosine of 0.7071 gives 90
    // degrees.
    const float cosine = std::min(std::abs(glm::dot(wanted, current)), 1.0f);
    return cosine > 0.999999f ? 0.0f : 2.0f * std::acos(cosine) * degreesPerRadian;
}

Quat yawOnly(const Quat& rotation) { return fromEuler({0.0f, toEuler(rotation).y, 0.0f}); }

}  // namespace

// Two clocks: one renews the list of near targets, the other picks from it. The sight ages advance
// here too and limit the rays of doLOSRayCastOnTarget().
void GE_BaseUnit::searchTargets() {
    sightDistanceAge += RVTime::deltaTime;
    sightAge += RVTime::deltaTime;
    _nearTargetsUpdateTimer += RVTime::deltaTime;
    if (_nearTargetsUpdateTimer > _nearTargetsUpdateInterval) {
        _nearTargetsUpdateTimer = 0.0f;
        updateNearTargets();
    }
    _seekTargetTimer += RVTime::deltaTime;  // goes on while it has a target: a lost one is replaced at once
    if (_seekTargetTimer > _seekTargetInterval && !_aggressionTarget) {
        _seekTargetTimer = 0.0f;
        findAggressionTarget();
    }
}

// A coarse choice that isInReach() narrows later. With a sqrRange of 90000 (300 units) and no
// modifier, targets closer than about 360 units are listed, since 90000 + 40000 is roughly 360
// squared.
void GE_BaseUnit::updateNearTargets() {
    updateTotalTargets();
    _nearbyTargetUnitsArray.clear();
    if (!_wpn) return;
    constexpr float margin = 40000.0f;  // squared: it may come nearer before the next look around
    for (const Ref<GE_BaseUnit>& target : _totalTargetUnitsArray) {
        if (!target || !target->hasLanded()) continue;
        if (!(target->airBourne ? canHitAirUnits : canHitGroundUnits)) continue;
        if (squared(target->groundPosition - groundPosition) <
            _wpn->sqrRange + margin + target->targettableSqrRangeExtendModifier)
            _nearbyTargetUnitsArray.push_back(target);
    }
}

void GE_BaseUnit::sortNearbyTargetsList() { sortByMetric(_nearbyTargetUnitsArray); }

// A unit that is hard to reach can't use that against somebody whom it shoots at itself.
float GE_BaseUnit::reachBonusFor(const GE_BaseUnit& target) const {
    // The modifier is added to a squared range. With -10000, a radius of 200 shrinks to about 173
    // (40000 - 10000 = 30000), unless the target is aiming at this unit. Positive values always
    // count.
    const float bonus = target.targettableSqrRangeExtendModifier;
    return bonus < 0.0f && target.isTargeting(*this) ? 0.0f : bonus;
}

bool GE_BaseUnit::isInReach(const GE_BaseUnit& target) const {
    return squared(target.groundPosition - groundPosition) < attackRadius() * attackRadius() + reachBonusFor(target);
}

void GE_BaseUnit::findAggressionTarget() {
    if (_pickFirstAggressionTargetInSortedList && !_nearbyTargetUnitsArray.empty()) sortNearbyTargetsList();
    GE_BaseUnit* found = nullptr;
    for (const Ref<GE_BaseUnit>& target : _nearbyTargetUnitsArray) {
        // The cheap distance test comes first, as validation may cast a ray.
        if (!target || !isInReach(*target) || !validateAggressionTarget(*target)) continue;
        found = target.get();
        // In a sorted list the first fit target is the best; otherwise the loop runs on and the
        // last fit one stays.
        if (_pickFirstAggressionTargetInSortedList) break;
    }
    // Homing weapons fall back on the first marked target from the full list, however far away it
    // is.
    if (!found && _hasHomingWeapon)
        for (const Ref<GE_BaseUnit>& target : _totalTargetUnitsArray)
            if (target && target->isMarked()) {
                found = target.get();
                break;
            }
    if (found) _aggressionTarget = found;
}

void GE_BaseUnit::shiftFirstUnitNearByTargetsToLast() {
    if (_nearbyTargetUnitsArray.empty()) return;
    // A, B, C becomes B, C, A, and B is then tried. If it isn't valid, the present target stays.
    std::ranges::rotate(_nearbyTargetUnitsArray, _nearbyTargetUnitsArray.begin() + 1);
    const Ref<GE_BaseUnit>& next = _nearbyTargetUnitsArray.front();
    if (next && validateAggressionTarget(*next)) _aggressionTarget = next;
}

void GE_BaseUnit::turnToNextTarget() {
    _aggressionTarget = nullptr;
    // One round at most, so it ends even if nobody fits. The target is cleared beforehand because
    // a set one ends the loop; with a single entry, the same unit may be chosen again.
    for (size_t turns = _nearbyTargetUnitsArray.size(); turns > 0 && !_aggressionTarget; --turns) {
        shiftFirstUnitNearByTargetsToLast();
        // The shift doesn't look at the distance, so that is checked here.
        if (_aggressionTarget && !isInReach(*_aggressionTarget)) _aggressionTarget = nullptr;
    }
}

bool GE_BaseUnit::isValidAggressionTarget() const { return !_isInvisible || isMarked(); }

bool GE_BaseUnit::validateAggressionTarget(GE_BaseUnit& target) {
    // A new target gets a fresh ray at once instead of the benefit of the doubt.
    return target.isValidAggressionTarget() && (!lineOfSightRestricted || doLOSRayCastOnTarget(&target, true));
}

// Rays are dear, so one a second must do: in between, what was seen is still there.
bool GE_BaseUnit::doLOSRayCastOnTarget(GE_BaseUnit* target, bool now, const SceneObject* from) {
    constexpr float secondsBetweenRays = 1.0f, secondsBetweenMeasures = 2.0f;
    if (!target) return false;
    if (!_wpn) {
        logError("doLOSRayCastOnTarget() > no weapon! this: {} health: {} isDead: {}", unitName, getHealthP(),
                 isDead());
        return false;
    }
    // Walls don't hide flying targets.
    if (target->airBourne) return true;
    if (!now && sightAge < secondsBetweenRays) return true;
    sightAge = 0.0f;

    const Vec3 muzzle = _wpn->barrelExitPosition();
    const Vec3 way = target->hitPosition() - muzzle;
    // The direction is measured for each ray, but its length is kept for up to two seconds unless
    // the target changes or the caller insists.
    if (now || sightDistanceAge >= secondsBetweenMeasures || sightTarget != target) {
        sightDistanceAge = 0.0f;
        sightTarget = target;
        sightDistance = glm::length(way);
    }
    // Without a distance there is no direction to cast in.
    if (sightDistance <= 0.0f) return false;
    static const LayerMask walls = {"solidColliders"};
    const Vec3 origin = from ? from->position() : muzzle + LOSRaySourceOffset;
    // A wall hit within that distance means no sight.
    return !Physics::castRay({origin, normalizedOrZero(way)}, walls, sightDistance);
}

void GE_BaseUnit::turnBody() {
    const Quat before = _currentTurnRotation;
    Quat wanted = before;
    // Who can only go forwards has to face the way until he arrives; others turn to their target
    // even while walking.
    const bool isWalking = !_isAtTargetPosition && (canOnlyMoveForwards || !_aggressionTarget);
    if (isWalking) {
        const Vec3 way = wayToTarget();
        // A way of almost no length gives no direction, so the old one stays.
        if (squared(way) >= 1e-10f) wanted = lookRotation(way);
    } else if (_aggressionTarget) {
        const Vec3 goal =
            restrictMainRotationToYAxis ? _aggressionTarget->object().position() : _aggressionTarget->hitPosition();
        const Vec3 way = goal - object().position();
        if (squared(way) >= 1e-10f) wanted = lookRotation(way);
    }
    if (isWalking || _aggressionTarget) {
        _currentTurnRotation = slerp(before, wanted, turnSpeed * RVTime::deltaP);
        // Walking and restricted units stay upright: pitch and roll are dropped.
        if (isWalking || restrictMainRotationToYAxis) _currentTurnRotation = yawOnly(_currentTurnRotation);
    }
    // What is left after this step, for doMovement() to slow down by and canAttack() to judge the
    // aim. With nothing to turn to it is zero.
    _turnDiffAngle = differenceOf(wanted, _currentTurnRotation);
}

void GE_BaseUnit::aimWeapon() {
    // Every early return below leaves 90 degrees, which canAttack() takes as not aimed for any
    // tolerance under 90.
    _aimDiffAngle = 90.0f;
    if (!_aggressionTarget || !hasIndependantlyRotatingWeapon || !_wpn) return;
    if (!canMoveAndShoot && !_isAtTargetPosition) return;

    const Vec3 goal = _aggressionTarget->hitPosition();
    const Vec3 muzzle = _wpn->aimFrom() ? _wpn->aimFrom()->position() : object().position();
    const bool isNear = glm::length(goal - muzzle) <= nearAimThreshhold;
    // Close to the muzzle, small moves of the target would swing the aim wildly. The line then
    // starts above the unit's own position, and for a unit at height 0 it is level.
    const Vec3 origin = isNear ? object().position() + Vec3(0.0f, goal.y, 0.0f) : muzzle;
    const Vec3 way = goal - origin;
    if (squared(way) < 1e-10f) return;
    // Recoil slows the aiming: a current stiffness of 0.25 halves it, and from 0.5 on the weapon
    // doesn't follow at all.
    const float stiffness = _wpn->recoilTurnStiffness > 0.0f
                                ? std::clamp(1.0f - 2.0f * _wpn->recoilTurnStiffnessCurrent, 0.0f, 1.0f)
                                : 1.0f;
    const Quat wanted = lookRotation(way);
    _currentWeaponRotation = slerp(_currentWeaponRotation, wanted, stiffness * aimSpeed * RVTime::deltaP);
    _aimDiffAngle = differenceOf(wanted, _currentWeaponRotation);
}

// The aim is split between two parts: one takes the yaw in world space, the other the pitch
// relative to its parent.
void GE_BaseUnit::turnWeaponParts() {
    if (!wpnRotationYObject && !wpnRotationXObject) return;
    const Vec3 aim = toEuler(_currentWeaponRotation);
    if (wpnRotationYObject) {
        const Vec3 own = wpnRotationYObject->euler();
        wpnRotationYObject->setEuler({own.x, aim.y, own.z});
    }
    if (wpnRotationXObject) wpnRotationXObject->setLocalEuler({aim.x, wpnRotationXObject->localEuler().y, 0.0f});
}

// Lets the weapon swing back in line with the body.
void GE_BaseUnit::conformAimToTurn() {
    _currentWeaponRotation = slerp(_currentWeaponRotation, _currentTurnRotation, aimSpeed * RVTime::deltaP);
}

bool GE_BaseUnit::doHomingWeaponSubCheck() const { return _aggressionTarget && _aggressionTarget->isMarked(); }

// It lets go of a target that it can't reach or see, but not of one that it only has to turn to.
bool GE_BaseUnit::canAttack() {
    // A weapon that can't fire just now is no reason to drop the target.
    if (!_wpn || !_wpn->canFire(_aggressionTarget.get()) || !_aggressionTarget) return false;
    GE_BaseUnit& target = *_aggressionTarget;
    if (target.isValidAggressionTarget() && target.getHealth() > 0.0f) {
        const float difference = hasIndependantlyRotatingWeapon ? _aimDiffAngle : _turnDiffAngle;
        if (!canFireAtAnyAngle && difference > attackAngleTolerance) return false;
        // Stored before the range test because primeWeapon() passes it on to the weapon.
        _aggressionTargetProximity = squared(target.groundPosition - groundPosition);
        // For a homing weapon, a marked target is in range at any distance.
        const bool isInRange = (_hasHomingWeapon && doHomingWeaponSubCheck()) ||
                               _aggressionTargetProximity <= _wpn->sqrRange + reachBonusFor(target);
        if (isInRange && (!lineOfSightRestricted || target.airBourne || doLOSRayCastOnTarget(&target, false)))
            return true;
    }
    // Reached when the target is invalid, out of health, out of range or out of sight; the next
    // search may then choose another.
    _aggressionTarget = nullptr;
    return false;
}

void GE_BaseUnit::attackOrIdle() {
    // doMovement() reads this flag too, and shows a standing unit as idle only while it is false.
    _attackingTarget = _aggressionTarget && !isDisrupted() && (_isAtTargetPosition || canMoveAndShoot);
    if (_attackingTarget)
        attackTarget(_aggressionTarget.get());
    else if (_wpn)
        _wpn->idle();
}

void GE_BaseUnit::attackTarget(GE_BaseUnit*) {
    if (!_wpn || !_aggressionTarget) return;
    // canAttack() may clear the target, so only this branch may count on one.
    if (canAttack()) {
        _backstabBonusCurrent = 0.0f;
        if (backstabDMGBonusMultipier > 0.0f) {
            const Vec3 way = normalizedOrZero(_aggressionTarget->object().position() - object().position());
            // Positive when the target faces away from the attacker. Straight from behind gives
            // the whole bonus, 60 degrees off half of it, and from the side or front there is
            // none.
            const float away = glm::dot(way, _aggressionTarget->getCurrentTurnRotation() * Vec3(0.0f, 0.0f, 1.0f));
            if (away > 0.0f) _backstabBonusCurrent = std::min(away, 1.0f) * backstabDMGBonusMultipier;
        }
        primeWeapon();
        _wpn->fire(_aggressionTarget.get());
        // The weapon is checked again, as it may be gone after the shot.
        if (_wpn && _wpn->discharging) {
            setAttackDisplay(true);
            return;
        }
    } else {
        _wpn->idle();
    }
    setAttackDisplay(false);
}

// Needs a weapon. The base multiplier is set before the bonus for the target is added to it.
void GE_BaseUnit::primeWeapon() const {
    _wpn->setDMGBonusMultiplierBase(_backstabBonusCurrent + arbitraryDynamicDMGBonusMultipier);
    _wpn->addDMGBonusMultiplierByAggressionTarget(_aggressionTarget.get(), _aggressionTargetProximity);
    _wpn->addBonusDMG(additionalDamage);
    _wpn->criticlChanceBonus = criticalChanceBonus;
}
