/*
 * Times an enemy's shot by its swing rather than by its magazine. Starting an attack display arms
 * the throw and restarts two clocks; the step then discharges the weapon by hand once the wind-up
 * has run out, and disarms it, so a swing throws at most once. The cultist adds a cloak on its own
 * clock, which he shares with the cultists near him.
 */
#include "battle/enemies/Throwers.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "combat/forces/GE_DynamicForce_ConstantField.h"
#include "engine/scene/Fields.h"
#include "framework/tools/RVTime.h"

void GE_Thrower::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    legs.fields(f);
    f("launchDelay", launchDelay);
    f("postThrowAnimationRecoverDuration", postThrowAnimationRecoverDuration);
}

void GE_Thrower::init() {
    GE_BaseEnemy::init();
    legs.findAnimator(object());
}

void GE_Thrower::onStep() {
    GE_BaseEnemy::onStep();
    if (isInUI) return;
    recovery -= RVTime::deltaTime;
    // Without a target or while disrupted the wind-up stands still, so the throw is postponed and
    // not lost.
    if (!isArmed || !_aggressionTarget || isDisrupted()) return;
    windUp += RVTime::deltaTime;
    if (windUp <= launchDelay || !_wpn) return;
    _wpn->manualDischarge(_aggressionTarget.get());
    isArmed = false;
}

float GE_Thrower::secondsARound() const {
    // The longer of the two counts: if the weapon needs 1 second and the swing 3, a round takes 3.
    return std::max(postThrowAnimationRecoverDuration, GE_BaseEnemy::secondsARound());
}

// The weapon waits until he can swing again: what it fires before, nobody throws.
bool GE_Thrower::canAttack() {
    return GE_BaseEnemy::canAttack() && recovery < 0.0f && legs.anim && legs.anim->isIn("base.attack");
}

void GE_Thrower::setAttackDisplay(bool rewind) {
    legs.setFlags(false, true);
    if (!legs.anim) return;
    legs.anim->speed = 1.0f;
    if (!rewind) return;
    legs.anim->play("base.attack");
    isArmed = true;
    recovery = postThrowAnimationRecoverDuration;
    windUp = 0.0f;
}

void GE_Thrower::setIdleDisplay() {
    legs.setFlags(false, false);
    if (legs.anim) legs.anim->speed = _moveSpeedMultiplyer * 0.6f;
}

void GE_Thrower::setMovementDisplay() {
    moveSpeed = moveSpeedBase * _moveSpeedMultiplyer * legs.pace();
    legs.walk(_moveSpeedMultiplyer);
}

void GE_Thrower::conformAimToTurn() {
    // With a target, the aim is left as it is.
    if (!_aggressionTarget) GE_BaseEnemy::conformAimToTurn();
}

void GE_Cultist::onStep() {
    constexpr float interval = 16.0f, cloakedSeconds = 5.0f, reach = 250.0f;
    GE_Thrower::onStep();
    if (isInUI || isDead()) return;
    // Nobody is left out of the loop below, so his own clock, at distance 0, restarts there with
    // the others.
    sinceCloak += RVTime::deltaTime;
    if (sinceCloak <= interval) return;
    // Who hides with him waits as long as he does: two who took turns would never be seen again.
    for (const Ref<GE_BaseUnit>& unit : GE_SubSys_UnitManager::instance()->getEnemies())
        if (auto* friendly = dynamic_cast<GE_Cultist*>(unit.get());
            friendly && glm::distance(friendly->groundPosition, groundPosition) < reach)
            friendly->sinceCloak = 0.0f;
    GE_DynamicForce_ConstantField* cloak =
        BattleField::instance()->spawnConstantFieldAtLocation(object().position(), this, ENUM_FieldType::enemyCloak);
    // The clocks have restarted by now, so a cloak that fails is tried again only after another 16
    // seconds.
    if (!cloak) return;
    cloak->lifeSpan = cloakedSeconds;
    cloak->setRadius(reach);
    cloak->carrier = this;
}
