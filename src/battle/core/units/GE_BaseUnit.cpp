// A unit's life: how it begins, steps, suffers, heals and ends.
#include "battle/core/units/GE_BaseUnit.h"

#include <algorithm>
#include <utility>

#include "battle/core/status/GE_BaseUnitAffector.h"
#include "battle/core/status/ImpairingAffectors.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_BaseUnit::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("unitName", unitName);
    f("healthBase", healthBase);
    f("phys_dmg_multiplyer", phys_dmg_multiplyer);
    f("energy_dmg_multiplyer", energy_dmg_multiplyer);
    f("fire_dmg_multiplyer", fire_dmg_multiplyer);
    f("global_dmg_multiplyer", global_dmg_multiplyer);
    f("shieldScale", shieldScale);
    f("canDie", canDie);
    f("healSpeed", healSpeed);
    f("explodeOnDeath", explodeOnDeath);
    f("canMove", canMove);
    f("canMoveAndShoot", canMoveAndShoot);
    f("canOnlyMoveForwards", canOnlyMoveForwards);
    f("dampenMovementByTurnDiff", dampenMovementByTurnDiff);
    f("restrictMainRotationToYAxis", restrictMainRotationToYAxis);
    f("airBourne", airBourne);
    f("moveSpeedBase", moveSpeedBase);
    f("turnSpeed", turnSpeed);
    f("aimSpeed", aimSpeed);
    f("minimumSlowAmount", minimumSlowAmount);
    f("canHitAirUnits", canHitAirUnits);
    f("canHitGroundUnits", canHitGroundUnits);
    f("hasIndependantlyRotatingWeapon", hasIndependantlyRotatingWeapon);
    f("canFireAtAnyAngle", canFireAtAnyAngle);
    f("lineOfSightRestricted", lineOfSightRestricted);
    f("attackAngleTolerance", attackAngleTolerance);
    f("nearAimThreshhold", nearAimThreshhold);
    f("targettableSqrRangeExtendModifier", targettableSqrRangeExtendModifier);
    f("hitLoc", hitLoc);
    f("hitBox", hitBox);
    f("weaponParent", weaponParent);
    f("weaponPrefab", weaponPrefab);
    f("wpnRotationYObject", wpnRotationYObject);
    f("wpnRotationXObject", wpnRotationXObject);
    f("customShadow", customShadow);
    f("selectionRingScale", selectionRingScale);
    f("hitSelectionRadius", hitSelectionRadius);
    f("hitSelectionOffset", hitSelectionOffset);
    f("selfSourcedGibs_small", selfSourcedGibs_small);
    f("selfSourcedGibs_large", selfSourcedGibs_large);
    f("selfSourcedGibLifespanMultiplier", selfSourcedGibLifespanMultiplier);
    f("bigGibExplosiveMultiplier", bigGibExplosiveMultiplier);
}

void GE_BaseUnit::init() {
    RVBaseObject::init();
    if (!hitLoc) hitLoc = object();

    // Units that arrive together must not all look around in the same frame.
    _seekTargetTimer = Random::uniform() * _seekTargetInterval;
    _nearTargetsUpdateTimer = Random::uniform() * _nearTargetsUpdateInterval;

    _health = healthBase;
    _healthBarOffset = {0.0f, h() + 90.0f, -25.0f};
    if (_automaticallyLinkHitStateMaterials) findAndLinkHitStateMaterials();
    installDefaultWeapon();
    if (hitBox) _initialHitBoxScale = hitBox->object().localScale();
}

// Leaves the manager's list, then ends what belongs to the unit: shadow, health bar, weapon and
// effects. A pooled unit keeps _hasDestructed false, since it may live and end again without the
// warning.
void GE_BaseUnit::destruct() {
    if (_hasDestructed) logWarning("calling destruct more than once on BaseUnit: {}", unitName);
    if (_unitManager) _unitManager->removeObject(*this);
    _unitManager = nullptr;
    if (_shadow) _shadow->destroy();
    if (_healthBar) _healthBar->destruct();
    if (_wpn) _wpn->destruct();
    _unitAffectors.clear();
    _hasDestructed = !isMemberOfObjectPool();
    RVBaseObject::destruct();
}

void GE_BaseUnit::setUnitManager(BattleUnits* manager) { _unitManager = manager; }

// The target place moves along; otherwise a unit that can move would head back towards its old
// one.
void GE_BaseUnit::setPosition(Vec3 position) {
    object().setPosition(position);
    _targetPosition = position;
}

// The order matters. A target is sought before body and weapon turn to it, and the bonuses of the
// status effects are rebuilt before the attack uses them. Movement comes ahead of the effects, so
// a change of speed that an effect makes here is first felt in the next step. destruct() comes
// last, as nothing may use the unit after it.
void GE_BaseUnit::onStep() {
    if (isInUI) return;
    if (framesDisrupted > 0) --framesDisrupted;
    groundPosition = {x(), 0.0f, z()};
    if (_isInvisible) shimmer();
    if (_shadow) updateShadowPosition();

    searchTargets();
    if (turnSpeed > 0.0f) turnBody();
    aimWeapon();
    turnWeaponParts();

    stepHealthBar();
    _hitFlash.step(RVTime::deltaP, _baseMaterialOverride);
    setBaseDisplay();
    if (canMove) doMovement();

    stepStatusEffects();
    applyOngoingEffects();
    attackOrIdle();
    easeSpeedBack();
    if (_isDead && _destructOnDeath) destruct();
}

void GE_BaseUnit::stepHealthBar() {
    if (!_healthBar && (_health < healthBase || _healthBarUpdateOverride)) createHealthBar();
    if (_healthBar) updateHealthBar();
}

void GE_BaseUnit::stepStatusEffects() {
    // Zeroed first because the effects give their share anew in each step; without this the
    // bonuses would pile up.
    arbitraryDynamicDMGBonusMultipier = 0.0f;
    additionalDamage = 0.0f;
    _unitAffectors.forEach([](GE_BaseUnitAffector& effect) { effect.updateAffector(); });
    _unitAffectors.removeExpired();
}

void GE_BaseUnit::easeSpeedBack() {
    // The buffer only runs down while the speed is changed. With deltaP at 1, a buffer of 5 falls
    // to 4, 3, 2, 1 and 0, which all still hold; the sixth step begins to ease.
    if (_moveSpeedMultiplyer == 1.0f || (_moveSpeedMultiplyerBuffer -= RVTime::deltaP) >= 0.0f) return;
    _moveSpeedMultiplyer += RVTime::delta10 * (1.0f - _moveSpeedMultiplyer);
    // Easing by shares only creeps towards 1, so the last hundredth is skipped and the early
    // return above applies again.
    if (std::abs(1.0f - _moveSpeedMultiplyer) < 0.01f) _moveSpeedMultiplyer = 1.0f;
}

void GE_BaseUnit::setMoveSpeedMultiplyer(float factor) {
    _moveSpeedMultiplyer = std::max(factor, minimumSlowAmount);
    _moveSpeedMultiplyerBuffer = 5.0f;  // frames
}

// health

void GE_BaseUnit::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (_isDead) return;
    // Each effect gets what the one before it let through, ahead of the unit's own multipliers. If
    // an effect halves 100 fire damage, with fire_dmg_multiplyer 0.5 and global_dmg_multiplyer
    // 0.8, it costs 20 health.
    _unitAffectors.forEach([&](GE_BaseUnitAffector& effect) { damage = effect.interceptDMG(damage, type, source); });
    switch (type) {
        case dmgType::physical: damage *= phys_dmg_multiplyer; break;
        case dmgType::energy: damage *= energy_dmg_multiplyer; break;
        case dmgType::fire: damage *= fire_dmg_multiplyer; break;
        case dmgType::special: break;
    }
    _hitFlash.start(_baseMaterialOverride);
    _health -= damage * global_dmg_multiplyer;
    if (_health > 0.0f) return;
    _health = 0.0f;
    killUnit(source);
}

void GE_BaseUnit::killUnit(GE_BaseUnit*) {
    if (_isDead) return;
    // dealDamage() has set the health to 0 by now, so with healthBase 100 and healSpeed 0.004 such
    // a unit goes on with 0.4.
    if (!canDie) {
        heal(healSpeed);
        return;
    }
    _unitAffectors.forEach(
        [](GE_BaseUnitAffector& effect) { effect.interceptEvent(GE_BaseUnitAffector::ENUM_AffectorEventType::death); });
    // Only a mark: onStep() destructs the unit at its end, and only if _destructOnDeath holds.
    _isDead = true;
}

// Counts from 0 if health is negative and stops at full: 90 of 100 healed by a share of 0.25 gives
// 100, not 115.
void GE_BaseUnit::heal(float share) { _health = std::min(healthBase, std::max(_health, 0.0f) + healthBase * share); }

void GE_BaseUnit::setUnitHealth(float health) { healthBase = _health = health; }

// status effects

void GE_BaseUnit::addAffector(std::shared_ptr<GE_BaseUnitAffector> affector) {
    affector->onAffectorAdded(*this);  // which names it
    _unitAffectors.add(std::move(affector));
}

void GE_BaseUnit::applySlow(float multiplier, float seconds) {
    // A running slow is overwritten, not stacked: the new multiplier and time count even if they
    // are weaker or shorter.
    if (auto* slow = dynamic_cast<GE_UnitAffector_Slow*>(getAffectorNamed("slow"))) {  // some are renewed each frame
        slow->slowAmount = multiplier;
        slow->effectLifespan = seconds;
        return;
    }
    giveEffect<GE_UnitAffector_Slow>(*this, seconds).slowAmount = multiplier;
}

void GE_BaseUnit::ruin(float seconds, float crippleAmount) {
    giveEffect<GE_UnitAffector_Ruin>(*this, seconds).crippleAmount = crippleAmount;
}

void GE_BaseUnit::cripple(float seconds, float crippleAmount) {
    giveEffect<GE_UnitAffector_Cripple>(*this, seconds).crippleAmount = crippleAmount;
}

void GE_BaseUnit::hack(float seconds) {
    giveEffect<GE_UnitAffector_Hacked>(*this, seconds);
    updateNearTargets();
}

void GE_BaseUnit::disrupt() {
    framesDisrupted = 2;  // its next step counts one off, and takes place in the other
    // applySlow() would overwrite a slow that is already running, so this brief one is given only
    // where there is none.
    if (!hasSlowEffect()) applySlow(0.1f, 0.5f);
    if (_aggressionTarget && (_aggressionTarget->asHero() || _aggressionTarget->asTower())) setAggressionTargetNull();
}

// stealth

void GE_BaseUnit::goInvisible(float seconds) {
    // With 2 seconds left, a call for 5 gives 5 and a call for 1 keeps 2. For a visible unit the
    // timer is ignored, as it may hold a leftover.
    _invisibleTimer = _isInvisible ? std::max(_invisibleTimer, seconds) : seconds;
    if (std::exchange(_isInvisible, true)) return;
    _baseMaterialOverride = BruntkeepAssets::instance()->mat_stealth;
    updateMaterials(false);
}

void GE_BaseUnit::endInvisible() {
    _isInvisible = false;
    _baseMaterialOverride = nullptr;
    updateMaterials(false);
}

void GE_BaseUnit::shimmer() {
    // Three random factors give mostly faint values with rare brighter flickers: the product stays
    // below 0.72 and averages 0.09.
    const float alpha = Random::uniform() * (0.9f * Random::uniform()) * (0.8f * Random::uniform());
    BruntkeepAssets::instance()->mat_stealth->setColor("_Color", {1.0f, 1.0f, 1.0f, alpha});
    _invisibleTimer -= RVTime::deltaTime;
    if (_invisibleTimer < 0.0f) endInvisible();
}
