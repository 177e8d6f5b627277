// A hero's frame in battle: what hurts him, what he shows, and how he dies.
#include <algorithm>
#include <cmath>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/heroes/GE_BasePassiveSkill.h"
#include "battle/core/status/GE_BaseUnitAffector.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "battle/field/BattleHud.h"
#include "driver/GE_Main.h"
#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/AchievementManager.h"
#include "platform/StoreServices.h"

// A clone has his hero's record, but a life of its own. A villain's record is nobody's.
bool GE_BaseHero::isDead() const { return isClone || isVillain ? _isDead : !datafile || datafile->IsDead(); }

// His path and the attackers he remembers are let go before the base class ends the unit.
void GE_BaseHero::destruct() {
    repairs.destruct();
    clearPath();
    recentThreats.clear();
    GE_BaseUnit::destruct();
}

// Choices come first, then skills, healing, repairs and the path; the base step runs last, on the
// state these have left. A dead record stops the abilities' clocks, but isDying() reads a timer of
// its own, so stepDying still runs while the hero falls. A model in a menu gets only its voice,
// its selection cylinder and the base step.
void GE_BaseHero::onStep() {
    voice.step();
    if (!isInUI) {
        lookForBetterTarget();
        stepDecisions();
        genericSortingMetric = getHealthP();
        if (!isDead()) useAbilities();
        regenerate();
        repairs.step();
        followPath();
        if (isClone) stepClone();
        if (isDying()) stepDying();
        stepCardWarning();
        forgetOldThreats();
    } else if (uiSelectedCylinder) {
        uiSelectedCylinder->object().setPosition(object().position() + Vec3(0.0f, 0.0f, 80.0f));
    }
    GE_BaseUnit::onStep();
}

void GE_BaseHero::useAbilities() {
    for (const Ref<GE_BaseActiveAbility>& ability : _activeAbilities)
        if (ability) ability->activeUpdate();
}

void GE_BaseHero::applyOngoingEffects() {
    for (const Ref<GE_BasePassiveSkill>& skill : _constantEffectPassiveSkills)
        if (skill) skill->applyOngoingEffect(*this);
}

// Each hit he survives sets secondsUnhurt back to zero in dealDamage, so healing starts only after
// 15 seconds without one.
void GE_BaseHero::regenerate() {
    constexpr float secondsOfPeace = 15.0f, sharePerFrame = 0.0005f;
    secondsUnhurt += RVTime::deltaTime;
    if (secondsUnhurt > secondsOfPeace && !isDying()) heal(_healSpeed * sharePerFrame * RVTime::deltaP);
}

// damage

void GE_BaseHero::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (isDying()) return;
    const float before = getHealthP();
    // From half health up the damage stays whole. At 40% it is multiplied by 0.8, and from 25%
    // down by the floor of 0.5.
    if (before < 0.5f) damage *= std::max(2.0f * before, 0.5f);  // the weaker he is, the less he takes
    if (source && source != this) {                              // a shield may have thrown his own shot back
        // Erasing before adding keeps an attacker in the list only once and moves the latest to
        // its end.
        std::erase(recentThreats, Ref<GE_BaseUnit>(source));
        recentThreats.push_back(source);
        lastAttacker = source;
        const bool fightsBack = std::ranges::find(recentThreats, _aggressionTarget) != recentThreats.end();
        // If his present target is none of those who hurt him, the timer jumps to the full
        // interval, so he need not wait out the two seconds before he chooses again.
        if (!fightsBack) sinceTargetCheck = targetCheckInterval;  // he looks around once his magazine is empty
        if (defenderMine) defenderMine->activateDefense(source);
    }
    GE_BaseUnit::dealDamage(damage, type, source);
    if (isDead()) return;
    if (heroCard) warnOnCard();
    voice.noteLoss(before - getHealthP());
    sinceAttacked = secondsUnhurt = 0.0f;
}

// Falling below 40% gives one strong warning of a second, and hasWarnedAt40 blocks another until
// stepCardWarning finds him above 40% again. Below 25% every hit sets it to five seconds anew. The
// weak warning is renewed by each hit as well.
void GE_BaseHero::warnOnCard() {
    const float health = getHealthP();
    if (health < 0.4f && !hasWarnedAt40) {
        hasWarnedAt40 = true;
        strongWarning = 1.0f;
    }
    if (health < 0.25f) strongWarning = 5.0f;
    if (hasShield())
        heroCard->shieldFlash();
    else
        heroCard->warningFlash();
    weakWarning = 0.5f;
}

void GE_BaseHero::stepCardWarning() {
    if (!heroCard || isDead()) return;
    if (getHealthP() > 0.4f) hasWarnedAt40 = false;
    // The weak warning runs down only when no strong one is left, so its half second comes
    // afterwards. With 0.25 seconds to go, the colour's last component is 0.5.
    if (strongWarning <= 0.0f) {
        weakWarning -= RVTime::deltaTime;
        if (weakWarning < 0.0f)
            heroCard->hideDamage();
        else
            heroCard->showDamage({0.85f, 0.1f, 0.1f, weakWarning / 0.5f});
        return;
    }
    strongWarning -= RVTime::deltaTime;
    strongWarningClock += RVTime::deltaTime;
    // Ten steps at 65 a second make a flicker of about 0.15 seconds, bright for the first six. At
    // 0.05 seconds the step is 3, bright; at 0.1 it is 6, dark.
    const bool isBright = static_cast<int>(strongWarningClock * 65.0f) % 10 < 6;
    heroCard->showDamage(isBright ? Color{1.0f, 0.75f, 0.75f, 1.0f} : Color{0.85f, 0.1f, 0.1f, 1.0f});
}

// death

void GE_BaseHero::killUnit(GE_BaseUnit* killedBy) {
    // A fallen hero's record is already dead, so another call during his death sequence ends here.
    if (!canDie || isDead()) return;
    const bool isStandIn = isClone && !hasCloneExpiry;  // whom the next one replaces
    // The hero himself and a clone without expiry leave a successor; a clone with expiry leaves
    // none. For the hero this happens before his record is killed below.
    if (cloneOnDeath && (!isClone || isStandIn)) BattleUnits::instance()->createScientistCloneOf(*this, false, 1.0f);
    clearPath();
    voice.triggerDeathSound();
    if (heroCard) heroCard->setDead();
    // Clones and villains end at once through the base class and return, so the record, the save
    // and the achievement further down are touched only for the player's own hero.
    if (isClone) {
        explodeAsClone();
        GE_BaseUnit::killUnit(killedBy);
        return;
    }
    if (isVillain) {
        burst();
        GE_BaseUnit::killUnit(killedBy);
        return;
    }

    AchievementManager::AchievementHeroDied();
    // The record must exist here: isDead() counts a hero without one as dead, and clones and
    // villains have already returned.
    datafile->KillHero(true);
    GE_GameData::dataSave_heroTeam();
    // The base killUnit is not called for him. The 2.15 seconds of stepDying take its place, which
    // is why the affectors are told of the death directly below.
    _deathSequence = 2.15f;
    BattleField& field = *BattleField::instance();
    field.setSoldierDown(*this);
    field.targetCameraOnUnit(*this, 1.0f);
    Analytics::LogEvent("Game - Hero Death", {{"mission name", GE_Main::instance()->currentMap},
                                              {"class", datafile->getDefaultArmourPrefabName()},
                                              {"hero level", std::to_string(datafile->getHeroLevel())}});
    _unitAffectors.forEach(
        [](GE_BaseUnitAffector& effect) { effect.interceptEvent(GE_BaseUnitAffector::ENUM_AffectorEventType::death); });
}

void GE_BaseHero::stepDying() {
    setAggressionTargetNull();
    // Unscaled time makes the scene last equally long whatever the speed of the game.
    _deathSequence -= RVTime::deltaTimeUnscaled;
    BattleField& field = *BattleField::instance();
    field.targetCameraOnUnit(*this, 1.0f);
    field.setZoom(field.zoom() + 0.05f);
    // His goal is reset to where he stands in each frame, so no earlier order walks him on while
    // he dies.
    _targetPosition = object().position();
    // The flash changes in about half of the frames, which makes the flicker uneven.
    if (Random::uniform() < 0.5f) {
        updateMaterials(dyingFlash);
        dyingFlash = !dyingFlash;
    }
    if (_deathSequence >= 0.0f) return;
    burst();
    // Zero also makes isDying() false, so onStep does not come back here and he bursts only once.
    _deathSequence = 0.0f;
    _isDead = true;  // his record has been dead since he fell
}

// Shared by the villain, who bursts as he is killed, and the hero, who does so at the end of his
// sequence.
void GE_BaseHero::burst() {
    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    const Vec3 place = hitPosition();
    effects.createShrapExplosionAt(place, {.count = 100, .force = 0.8f, .kind = ENUM_gibType::pinata});
    effects.createShrapExplosionAt(place,
                                   {.count = 5, .force = 0.7f, .kind = ENUM_gibType::horror, .smokeTrail = true});
    effects.createShrapExplosionAt(place, {.count = 5, .force = 0.7f, .kind = ENUM_gibType::horror, .lineTrail = true});
    effects.createShrapExplosionAt(place, {.count = 5, .force = 0.7f, .kind = ENUM_gibType::horror, .puffs = true});
    RVSoundManager::instance()->playSoundByName("hero_death", true, 0.6f);
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    effects.createExplosionAtLocation(object().position(), 3.0f, assets.mat_impact, assets.fx_particleExplosionImpact);
    BattleField::instance()->shakeCamera(15.0f);
}

// Both killUnit and stepClone end here, so a clone leaves the same blast whether it is slain or
// its time runs out.
void GE_BaseHero::explodeAsClone() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const Vec3 place = object().position();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(place, 2.0f, assets.mat_impact,
                                                               assets.fx_particleExplosionImpact);
    BattleUnits::instance()->dealEnemySplashDamageAtLocation(
        place, {.fire = 5000.0f, .radius = 350.0f, .affectAirUnits = false});
}

// In its last second a clone runs at its target.
void GE_BaseHero::stepClone() {
    // A clone that is already dead must not count on and explode a second time.
    if (!hasCloneExpiry || _isDead) return;
    _cloneTimer -= RVTime::deltaTime;
    if (_cloneTimer < 0.0f) {
        explodeAsClone();
        // The base version is called on purpose: this class's own killUnit would set off the
        // explosion again.
        GE_BaseUnit::killUnit(nullptr);
        RVSoundManager::instance()->playSoundByName("hero_death", true, 0.1f);
        return;
    }
    // The target may move, so the order is renewed, but only once the last one is over 0.1 seconds
    // old. isCharging() has made sure that there is a target.
    if (isCharging() && sinceLastOrder > 0.1f) setTargetPosition(_aggressionTarget->object().position());
}

bool GE_BaseHero::isCharging() const { return isClone && hasCloneExpiry && _cloneTimer < 1.0f && _aggressionTarget; }

// helpers that belong to him

void GE_BaseHero::setDefenderMine(GE_BaseSupportVehicle& mine) {
    // He has one at a time: the old one is destructed before the new one is stored. Only a
    // replacement is moved to where he stands; a first one stays where it is.
    if (defenderMine) {
        mine.setPosition(object().position());
        defenderMine->destruct();
    }
    defenderMine = mine;
}

// poses: he shoots only while his animation shows it

void GE_BaseHero::setFlagOnBoth(std::string_view flag, bool value) {
    for (const Ref<Animator>& half : {topAnim, bottomAnim})
        if (half) half->setFlag(flag, value);
}

void GE_BaseHero::setSpeedOfBoth(float speed) {
    for (const Ref<Animator>& half : {topAnim, bottomAnim})
        if (half) half->speed = speed;
}

// The other half of setAttackDisplay: that one raises the flag and counts, the animator moves into
// the shooting state, and only then may he fire. The count is in sixtieths of a second, so 5 are
// about 0.083 seconds at any frame rate, and standing idle or walking sets it back to zero.
// Without an upper animator he cannot fire.
bool GE_BaseHero::canAttack() {
    constexpr float framesToRaiseGun = 5.0f;
    if (!topAnim || topAnim->isInTransition() || framesAttacking < framesToRaiseGun) return false;
    return topAnim->isIn(shootHash) && GE_BaseUnit::canAttack();
}

// The check for dying keeps him from being picked as a target while his death sequence still shows
// him on the field.
bool GE_BaseHero::isValidAggressionTarget() const {
    return !_isInvisible && !isDying() && GE_BaseUnit::isValidAggressionTarget();
}

void GE_BaseHero::setBaseDisplay() {
    if (bottomPivot) bottomPivot->setRotation(_currentTurnRotation);
}

void GE_BaseHero::setAttackDisplay(bool rewind) {
    voice.noteAttack();
    GE_BaseUnit::setAttackDisplay(rewind);
    constexpr float mostTwist = 37.0f;  // degrees between hips and gun
    if (!isInUI && angleBetween(_currentWeaponRotation, _currentTurnRotation) > mostTwist) {
        // Only the turn about the vertical axis is taken from the gun, so the hips do not tilt
        // when it points up or down. They follow by a part of the way each frame until the twist
        // is 37 degrees or less.
        const Quat heading = fromEuler({0.0f, toEuler(_currentWeaponRotation).y, 0.0f});
        _currentTurnRotation = slerp(_currentTurnRotation, heading, turnSpeed * RVTime::deltaP);
    }
    framesAttacking += RVTime::deltaTime * 60.0f;
    setFlagOnBoth(shootAnimName, true);
    setFlagOnBoth("moving", false);
    setFlagOnBoth("repair", false);
    setSpeedOfBoth(1.0f);
    // The shot is restarted only if he is already in it; otherwise play would cut short the
    // transition that canAttack waits for.
    if (!rewind || !topAnim || !topAnim->isIn(shootHash)) return;
    topAnim->play(shootHash);
    if (bottomAnim) bottomAnim->play(shootHash);
}

void GE_BaseHero::setIdleDisplay() {
    GE_BaseUnit::setIdleDisplay();
    framesAttacking = 0.0f;
    const bool mends = repairs.isRepairing();
    if (mends) aimRepairGun();
    setFlagOnBoth("repair", mends);
    setFlagOnBoth("moving", false);
    setFlagOnBoth(shootAnimName, false);
    setSpeedOfBoth(isInUI ? 0.1f : 1.0f);
}

// Without a direction from wayToAim the gun keeps its rotation. _aimDiffAngle is measured after
// the turn, so it holds what is still missing. The gun is held out only when the animation has
// reached the repair state and he has arrived at his place.
void GE_BaseHero::aimRepairGun() {
    if (const auto way = repairs.wayToAim()) {
        const Quat wanted = lookRotation(*way);
        _currentWeaponRotation = slerp(_currentWeaponRotation, wanted, aimSpeed * RVTime::deltaP);
        _aimDiffAngle = angleBetween(wanted, _currentWeaponRotation);
    }
    repairs.holdOut(topAnim && topAnim->isIn(repairHash) && _isAtTargetPosition);
}

void GE_BaseHero::setMovementDisplay() {
    GE_BaseUnit::setMovementDisplay();
    framesAttacking = 0.0f;
    const float fullSpeed = moveSpeedBase * _moveSpeedMultiplyer;
    const bool runs = topAnim && topAnim->isIn(moveHash);
    const float blend = topAnim ? topAnim->transitionProgress() : 1.0f;
    moveSpeed = runs ? fullSpeed : fullSpeed * (0.33f + 0.77f * blend);
    // Walking breaks off what aimRepairGun holds out while he stands.
    repairs.letGo();
    setFlagOnBoth("moving", true);
    setFlagOnBoth(shootAnimName, false);
    setFlagOnBoth("repair", false);
    // The animation follows only half of a change in speed: a multiplier of 1.5 plays it at 1.25,
    // times moveAnimSpeed.
    setSpeedOfBoth((1.0f + (_moveSpeedMultiplyer - 1.0f) * 0.5f) * moveAnimSpeed);
}
