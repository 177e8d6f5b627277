// How a unit walks to where it wants to be.
#include <algorithm>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

void GE_BaseUnit::doMovement() {
    _targetPosition.y = 0.0f;
    if (_shadow && !restrictMainRotationToYAxis) _shadow->setPosition(object().position() + Vec3(0.0f, 0.1f, 0.0f));

    const Vec3 way = _targetPosition - object().position();
    const float distanceSquared = glm::dot(way, way);
    // This threshold is compared with the squared distance: 100 means 10 units.
    // _movementEaseThreshhold is a plain length and is squared below.
    if (distanceSquared <= _targetLocationThreshhold) {
        // The speed fades instead of dropping to zero, so a unit sent on soon keeps some of it.
        moveSpeed -= moveSpeed * RVTime::delta20;
        if (!_attackingTarget) setIdleDisplay();
        _isAtTargetPosition = true;
        return;
    }

    constexpr float slowest = 0.05f;
    float share = 1.0f;
    // Who can only go forwards slows down while facing the wrong way: 22.5 degrees off gives half
    // speed, 45 or more the minimum.
    if (canOnlyMoveForwards && dampenMovementByTurnDiff)
        share = std::clamp(1.0f - _turnDiffAngle / 45.0f, slowest, 1.0f);
    const float easeSquared = _movementEaseThreshhold * _movementEaseThreshhold;
    // Half the easing distance leaves a quarter of the speed. The lower limit keeps the unit
    // moving until it arrives.
    if (distanceSquared < easeSquared) share = std::clamp(share * distanceSquared / easeSquared, slowest, 1.0f);

    _isAtTargetPosition = false;
    moveSpeed += (moveSpeedBase * _moveSpeedMultiplyer - moveSpeed) * RVTime::delta20;
    // A unit that only moves forwards goes where it faces and so walks a curve; others head
    // straight along the way.
    const Vec3 heading =
        canOnlyMoveForwards ? _currentTurnRotation * Vec3(0.0f, 0.0f, 1.0f) : normalizedOrZero(wayToTarget());
    const Vec3 wanted = Vec3(heading.x, 0.0f, heading.z) * (share * moveSpeed);
    _currentMovementVector += (wanted - _currentMovementVector) * RVTime::delta10;
    object().setPosition(object().position() + _currentMovementVector * RVTime::deltaP);

    setMovementDisplay();
    if (hasIndependantlyRotatingWeapon && (!_aggressionTarget || !canMoveAndShoot)) conformAimToTurn();
}

// The detour around buildings is for walkers with a unit manager; the rest take the direct line.
Vec3 GE_BaseUnit::wayToTarget() const {
    const Vec3 place = object().position();
    const bool mustGoRound = _unitManager && walks();
    return (mustGoRound ? _unitManager->buildings().wayAround(place, _targetPosition) : _targetPosition) - place;
}

std::optional<RayHit> GE_BaseUnit::rayCastAgainstMovementBlocksFromPointToPoint(Vec3 from, Vec3 to,
                                                                                float angleOffset) const {
    static const LayerMask blockers = {"solidColliders", "cantWalk"};
    static constexpr Vec3 ankle(0.0f, 0.5f, 0.0f);  // on the ground itself, a ray slips through below them
    const Vec3 way = to - from;
    Vec3 direction = normalizedOrZero(way);
    // The offset turns the ray but not its length, which stays the distance between the points. No
    // hit means the way is free.
    if (angleOffset != 0.0f)
        direction = MathLib::radiansToXZVector3(MathLib::getXZVec3DiffRadians(from, to) + angleOffset, 1.0f);
    return Physics::castRay({from + ankle, direction}, blockers, glm::length(way));
}

// The model follows the turn a little later, so that it never jerks.
void GE_BaseUnit::setBaseDisplay() {
    constexpr float mostDegrees = 5.0f;  // a frame
    object().setRotation(turnTowards(object().rotation(), _currentTurnRotation, mostDegrees * RVTime::deltaP));
}
