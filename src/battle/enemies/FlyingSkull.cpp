/*
 * Lets the skull stop, aim and spit its eyes at its target. The step counts the time since the
 * last shot and switches isAiming on; aim then holds the skull still, turns it and calls spit
 * after a second and a half. spit switches isAiming off, and the speeds come back bit by bit.
 */
#include "battle/enemies/FlyingSkull.h"

#include <algorithm>

#include "battle/field/BattleField.h"
#include "combat/projectiles/BallisticProjectiles.h"
#include "engine/scene/Fields.h"
#include "framework/tools/RVTime.h"

void GE_FlyingSkull::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("eye_l", eye_l);
    f("eye_r", eye_r);
    f("offset", offset);
    f("projectilePrefab", projectilePrefab);
}

void GE_FlyingSkull::onStep() {
    GE_BaseEnemy::onStep();
    if (isDead() || isInUI || !isAlive() || isDisrupted()) return;
    constexpr float interval = 6.0f;
    sinceLastEyes += RVTime::deltaTime;
    // The wait goes on without a target, so after six idle seconds it aims as soon as it has one.
    if (sinceLastEyes > interval && _aggressionTarget) isAiming = true;
    sinceAim += RVTime::deltaTime;
    if (sinceAim > 0.66f) recoverSpeed();
    if (isAiming)
        aim();
    else
        aimingFor = 0.0f;
}

void GE_FlyingSkull::recoverSpeed() {
    if (moveSpeed < moveSpeedBase * _moveSpeedMultiplyer) moveSpeed += 0.001f * RVTime::deltaP;
    if (turnSpeed < 0.06f) turnSpeed += 0.005f * RVTime::deltaP;
}

void GE_FlyingSkull::aim() {
    // Draws the eyes back to their place in the head, from where spit has set them.
    for (const Ref<SceneObject>& eye : {eye_l, eye_r})
        if (eye) eye->setLocalPosition(eye->localPosition() * (1.0f - RVTime::delta10));
    if (!_aggressionTarget) {
        isAiming = false;
        return;
    }
    // Zeroing sinceAim in each aiming step holds back recoverSpeed, which starts 0.66 seconds
    // after the last of them.
    moveSpeed = turnSpeed = sinceAim = 0.0f;
    const float step = std::min(1.0f, 0.1f * RVTime::deltaP);
    const Quat towards = lookRotation(_aggressionTarget->hitPosition() - object().position());
    const Quat turned = slerp(object().rotation(), towards, step);
    // The head goes a second step from where the body got to: with a step of 0.1 the body covers
    // 10 percent of the way, the head 19.
    if (offset) offset->setRotation(slerp(turned, towards, step));
    object().setEuler({0.0f, toEuler(turned).y, 0.0f});
    // Keeps the base class's own idea of the turn in line with the rotation set here.
    _currentTurnRotation = object().rotation();

    aimingFor += RVTime::deltaTime;
    if (aimingFor > 1.5f) spit();
}

// Each eye hurts as much as a second of its looks.
void GE_FlyingSkull::spit() {
    constexpr float push = 25.0f;
    for (const Ref<SceneObject>& eye : {eye_l, eye_r}) {
        if (!eye || !projectilePrefab) continue;
        auto* projectile = BattleField::instance()->reuseObjectFromPrefab<GE_Grenade>(*projectilePrefab);
        if (!projectile) continue;
        projectile->launchDirect({.position = eye->position(), .target = _aggressionTarget.get(), .owner = this}, push);
        const Vec3 way = _aggressionTarget->hitPosition() - eye->position();  // not at its feet
        // Changes the direction only, and keeps the speed that the launch gave.
        projectile->rb->setVelocity(normalizedOrZero(way) * glm::length(projectile->rb->velocity()));
        projectile->dmgPhysical = unitDPS();
        eye->setLocalPosition({0.0f, 0.0f, -12.0f});
    }
    isAiming = false;
    sinceLastEyes = 0.0f;
}
