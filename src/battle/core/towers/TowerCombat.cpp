// How a tower fights, is knocked out, and is repaired.
#include <algorithm>
#include <cmath>

#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/towers/GE_BaseTurret.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/math/Random.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

float distanceSquared(const GE_BaseUnit& one, const GE_BaseUnit& other) {
    const Vec3 way = one.groundPosition - other.groundPosition;
    return glm::dot(way, way);
}

Vec3 scatter(float size, float height) {
    return {size * MathLib::rsplit(), height * MathLib::rsplit(), size * MathLib::rsplit()};
}

}  // namespace

// targets

void GE_BaseTower::updateTotalTargets() {
    const BattleUnits& units = *BattleUnits::instance();
    _totalTargetUnitsArray.clear();
    const auto add = [&](const UnitList& list) {
        _totalTargetUnitsArray.insert(_totalTargetUnitsArray.end(), list.begin(), list.end());
    };
    if (targetType == towerTargettingType::enemies) {
        add(units.getEnemies());
        add(units.getVillains());
        return;
    }
    // Any type but enemies gets the heroes, and heroes stops there. The others also get the
    // towers, which can include this one; selfTargetCheck deals with that.
    add(units.getHeroes());
    if (targetType == towerTargettingType::heroes) return;
    add(units.getTowers());
    add(units.getSupportVehicles());
}

void GE_BaseTower::updateNearTargets() {
    if (!hasInstallation() || _towerDisabled || previewMode) {
        _nearbyTargetUnitsArray.clear();
        return;
    }
    GE_BaseUnit::updateNearTargets();
    if (!selfTargetCheck) return;
    if (isTargeting(*this)) setAggressionTargetNull();
    // A tower that could pick itself is taken out here, and a healthGun also drops units at full
    // health: 1.0 goes, 0.99 stays.
    std::erase_if(_nearbyTargetUnitsArray, [this](const Ref<GE_BaseUnit>& unit) {
        return unit == this || (towerType == towerArchType::healthGun && unit->getHealthP() >= 1.0f);
    });
}

// Those that help take whoever is left at the end of the list; those that shoot, the first one.
void GE_BaseTower::findAggressionTarget() {
    if (_towerDisabled) return;
    const bool heals = towerType == towerArchType::healthGun;
    if ((!heals && towerType != towerArchType::shieldEmitter) || !_wpn) {
        GE_BaseUnit::findAggressionTarget();
        return;
    }
    // There is no break, so each match overwrites the one before. With A, B and C all valid and in
    // range, C is taken.
    for (const Ref<GE_BaseUnit>& unit : _nearbyTargetUnitsArray) {
        if (!unit || (heals && unit->getHealthP() >= 1.0f)) continue;
        if (distanceSquared(*unit, *this) < _wpn->sqrRange && validateAggressionTarget(*unit)) _aggressionTarget = unit;
    }
}

bool GE_BaseTower::canAttack() { return !_towerDisabled && !previewMode && GE_BaseUnit::canAttack(); }

void GE_BaseTower::attackTarget(GE_BaseUnit* target) {
    if (!hasInstallation() || _towerDisabled || previewMode) return;
    GE_BaseUnit::attackTarget(target);
    if (!_distributeRoundsThoughMultipleTargets) return;
    // Forgetting the target calls for a new search, and with the list turned the next one comes
    // first: A, B, C becomes B, C, A.
    setAggressionTargetNull();
    shiftFirstUnitNearByTargetsToLast();
}

void GE_BaseTower::setAttackDisplay(bool rewind) {
    GE_BaseUnit::setAttackDisplay(rewind);
    if (rewind && _distributeRoundsThoughMultipleTargets) shiftFirstUnitNearByTargetsToLast();
}

bool GE_BaseTower::isValidAggressionTarget() const {
    const GE_BaseTurret* gun = turret();
    return hasInstallation() && !isHQTower && !_isInvisible && gun && gun->canBeAttacked() && !_towerDisabled &&
           !previewMode && object().isActive();
}

// damage and repair

void GE_BaseTower::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (!hasInstallation() || !_wpn || isHQTower) return;  // what is still on its way can't be hit
    // Damage without a source, such as stepDisabled deals, doesn't rouse the mine.
    if (_defenderMine && source) _defenderMine->activateDefense(source);
    GE_BaseUnit::dealDamage(damage, type, source);
    if (_wpn) _wpn->showDamage();
}

void GE_BaseTower::killUnit(GE_BaseUnit*) {
    // stepDisabled keeps dealing damage at no health; should that lead back here, the sound must
    // not repeat nor the wait for repair start again. The base isn't called: the tower stays in
    // place.
    if (_towerDisabled) return;
    RVSoundManager::instance()->playSoundByName("tower_broken", true, 0.5f);
    _towerDisabled = true;
    setAggressionTargetNull();
    _nearbyTargetUnitsArray.clear();
    if (_wpn) _wpn->hideFlash();
    _disableRepairBuffer = 2.0f;
    fillHealthBar(0.0f);
}

void GE_BaseTower::heal(float share) {
    if (share <= 0.0f) return;
    GE_BaseUnit::heal(share);
    _healthBarUpdateOverride = !isHQTower;
    if (!_towerDisabled) return;
    // Cleared before updateNearTargets, which would otherwise empty the list instead of filling
    // it.
    _towerDisabled = false;
    setAggressionTargetNull();
    updateNearTargets();
}

void GE_BaseTower::repair(float share, bool instant) {
    // The wait runs down only through these calls, so a knocked-out tower needs about two seconds
    // of being repaired. With deltaTime 0.25, eight calls bring 2.0 to 0, which still waits; the
    // ninth heals. An instant repair skips the wait.
    _disableRepairBuffer -= RVTime::deltaTime;
    if (_disableRepairBuffer >= 0.0f && !instant) return;
    // Held at -1, so later calls heal at once until the next knock-out sets it to 2.
    _disableRepairBuffer = -1.0f;
    heal(share);
}

void GE_BaseTower::chainRepair(float chainLevel, float share) {
    constexpr float reachSquared = 422500.0f;  // 650 units
    GE_BaseTower* from = this;
    while (true) {
        // Marked towers aren't chosen again, so the chain can't run back or in circles; onStep
        // clears the mark.
        from->isInRepairChain = true;
        GE_BaseTower* nearest = nullptr;
        // Starting at the reach makes one comparison serve for both range and nearness: 600 units
        // off gives 360000 and passes, exactly 650 doesn't.
        float nearestSquared = reachSquared;
        for (const Ref<GE_BaseUnit>& unit : BattleUnits::instance()->getTowers()) {
            GE_BaseTower* tower = unit ? unit->asTower() : nullptr;
            if (!tower || !tower->hasLanded() || tower->isInRepairChain || tower->getHealthP() >= 1.0f) continue;
            const Vec3 way = tower->object().position() - from->object().position();
            if (glm::dot(way, way) >= nearestSquared) continue;
            nearest = tower;
            nearestSquared = glm::dot(way, way);
        }
        if (!nearest) return;

        const float width = 7.0f * Random::uniform(), start = Random::uniform(), end = Random::uniform();
        GE_SubSys_FXManager::instance()->addGradientGeometryLine(from->hitPosition(), nearest->hitPosition(),
                                                                 {.feathered = false,
                                                                  .width = width,
                                                                  .to = {start, start, start, start},
                                                                  .from = {end, end, end, end},
                                                                  .fadeBy = 0.0f});
        // A chainLevel of 2 goes to 1, then 0, each with a repair, and ends at -1: at most two
        // towers are repaired, the one it starts from not among them.
        if (--chainLevel < 0.0f) return;
        nearest->repair(share, false);
        from = nearest;
    }
}

void GE_BaseTower::setDefenderMine(GE_BaseSupportVehicle& mine) {
    // One mine a tower: a new one moves to the tower's position and the old one is destroyed. The
    // first stays where it was put.
    if (_defenderMine) {
        mine.setPosition(object().position());
        _defenderMine->destruct();
    }
    _defenderMine = mine;
}

// health bar: a half ring around the foot

void GE_BaseTower::createShadow() {
    GE_BaseUnit::createShadow();
    if (_shadow) _shadow->setActive(false);
}

void GE_BaseTower::createHealthBar() {
    if (isHQTower || _healthBar) return;
    layHealthBar("gRadialProgressQuarter", "gRadialProgressQuarterEmpty");
    _healthBar->object().setLocalScale(0.65f);
    fillHealthBar(getHealthP());
}

void GE_BaseTower::fillHealthBar(float share) {
    // This may be called while there is no bar. The two parts share the half ring: 0.75 fills the
    // bar and leaves 0.25 to the one under it.
    if (!_healthBar) return;
    _healthBar->Fill(FillType::Radial180, share, true);
    _healthBarUnder->Fill(FillType::Radial180, 1.0f - share);
}

void GE_BaseTower::updateHealthBar() {
    const bool isShown = hasInstallation();
    _healthBar->setVisible(isShown);
    _healthBarUnder->setVisible(isShown);
    if (!isShown) return;
    if (_healthBar->FillAmount() != getHealthP()) fillHealthBar(getHealthP());
    _healthBar->object().setPosition(object().position() + _healthBarOffset);
}

Vec3 GE_BaseTower::GetAffectorIconHeight() const {
    const bool isTall = towerType == towerArchType::omnicannon;
    // An omnicannon at level 1 gets 200 like the rest, at level 3 it gets 300.
    return {0.0f, isTall ? 150.0f + 50.0f * static_cast<float>(getCurrentLevel()) : 200.0f, 0.0f};
}

// the frame

void GE_BaseTower::onStep() {
    GE_BaseUnit::onStep();
    if (isInUI) return;
    if (_aggressionTarget && _wpn) lookAgain();
    isInRepairChain = false;
    stepDisabled();
    // Outside the UI this runs every frame while the tower isn't selected, so endPreview must put
    // up with having no preview to end.
    if (!isSelected) endPreview();
    if (!markerHasGrown) growMarker();
    if (_wpn) droopBarrel();
}

// While it reloads or idles, a better target may have come.
void GE_BaseTower::lookAgain() {
    constexpr float interval = 2.0f;  // seconds
    // The clock stands still while firing, so this search can't fall into a firing sequence.
    if (!_wpn->isInFiringSequence) recheckTimer += RVTime::deltaTime;
    if (recheckTimer <= interval) return;
    recheckTimer = 0.0f;
    findAggressionTarget();
}

void GE_BaseTower::stepDisabled() {
    if (getHealthP() > 0.0f) {
        _towerDisabled = false;
        return;
    }
    if (!_towerDisabled || RVTime::deltaTime <= 0.01f) return;
    crackle();
    _disabledTimer += RVTime::deltaTime;
    if (_disabledTimer > 0.25f) dealDamage(1.0f, dmgType::physical, nullptr);  // its turret goes on flashing
}

void GE_BaseTower::crackle() {
    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    const Vec3 middle = hitPosition();
    if (Random::uniform() > 0.95f) effects.createToonPuffAtLocation(middle + scatter(75.0f, 75.0f));
    if (Random::uniform() > 0.95f) {
        sparkFrames = 10.0f;
        sparkFrom = middle + scatter(75.0f, 0.0f);
        const Vec3 foot = middle + scatter(75.0f, 0.0f);
        sparkTo = {foot.x, 0.0f, foot.z};
    }
    // Counted down before drawing: a spark set to 10 shows for nine frames, unless a new one
    // replaces it.
    sparkFrames -= 1.0f;
    if (sparkFrames <= 0.0f) return;
    sparkTo += scatter(9.0f, 0.0f);
    effects.createXZLightningRay(sparkFrom, sparkTo,
                                 {.segments = 6, .color = BruntkeepAssets::instance()->color_fx_shockBolts});
}

void GE_BaseTower::growMarker() {
    if (!markerObj || !markerObj->isAwake()) return;
    const Vec3 scale = markerObj->localScale() + (Vec3(1.0f) - markerObj->localScale()) * RVTime::delta10;
    // Each step closes only part of the gap, so it would hardly ever reach 1; past 0.99 it is set
    // there and onStep stops calling.
    markerHasGrown = scale.x > 0.99f;
    markerObj->setLocalScale(markerHasGrown ? Vec3(1.0f) : scale);
}

void GE_BaseTower::droopBarrel() {
    constexpr float acceleration = 0.025f, mostDegrees = -35.0f;
    if (!_towerDisabled && droop <= 0.0f) return;
    // Going down and coming up both gather speed. With deltaP 1 the droop is 0.025, 0.075, 0.15
    // and reaches 1 on the ninth step. If repaired halfway, the speed carries over, so the barrel
    // sinks a little further before it rises.
    droopSpeed += RVTime::deltaP * (_towerDisabled ? acceleration : -acceleration);
    droop += RVTime::deltaP * droopSpeed;
    const bool hasArrived = _towerDisabled ? droop >= 1.0f : droop <= 0.0f;
    if (hasArrived) droopSpeed = 0.0f;
    droop = std::clamp(droop, 0.0f, 1.0f);
    const Vec3 angles = _wpn->object().euler();
    // Only the third angle is replaced; the other two stay as they were.
    _wpn->object().setEuler({angles.x, angles.y, droop * mostDegrees});
}
