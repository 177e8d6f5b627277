// A weapon's firing: when a round leaves it, and what the round does.
#include "battle/core/weapons/GE_BaseWeapon.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseProjectile.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// Empty hands leave here at once, so they get no timing, magazine or barrel. The others derive
// sqrRange, fill the magazine and choose the first flash as barrel exit.
void GE_BaseWeapon::init() {
    RVBaseObject::init();
    if (isEmptyHands) return;
    if (!dischargeSoundName.empty()) dischargeSound = RVSoundManager::instance()->getSoundObjByName(dischargeSoundName);
    sqrRange = range * range;
    updateInternalVales();

    // Rest places are kept under the same index as the parts; recoverFromRecoil() pulls part i
    // back to entry i.
    for (const Ref<SceneObject>& part : recoilObjects) recoilRestPositions.push_back(part->localPosition());
    hasRecoil = !recoilObjects.empty();
    if (muzzleFlashes.empty()) {
        logError("weapon has no barrel exit: {} muzzleFlashes.Count: 0 ({})", describe(), weaponName);
        logError("###ERROR: weapon must have a barrel exit: {}", describe());
        hasVisibleMuzzleFlash = false;
    } else {
        barrelExit = muzzleFlashes.front();
        _barrelExitPosition = barrelExit->position();
        for (const Ref<SceneObject>& flash : muzzleFlashes) flash->setActive(false);
    }
    // recoilObj() looks up recoilObjects with _mfIndex, which runs over the flashes. With three
    // flashes and two recoil parts, index 2 would lie beyond the list, so recoil is switched off.
    if (hasRecoil && recoilObjects.size() < muzzleFlashes.size()) {
        logError("###ERROR: if recoil list used it must be equal to mf to list count (disabling)");
        hasRecoil = false;
    }
}

// owner

void GE_BaseWeapon::setWeaponOwner(GE_BaseUnit* unit) {
    if (energyIfOwnedByScientist && unit && unit->heroClass() == ENUM_HeroClass::scientist) {
        energyIfOwnedByScientist = false;  // once: the next owner finds it as it is
        // The physical figure replaces the energy one and is not added to it: 40 physical and 10
        // energy become 0 and 40.
        energyDamage = std::exchange(physicalDamage, 0.0f);
        trailColorA = BruntkeepAssets::instance()->gcol_dmgEnergy;
        trailColorB = BruntkeepAssets::instance()->gcol_btnBlue;
        hasVisibleMuzzleFlash = false;
    }
    owner = unit;
}

// timing

void GE_BaseWeapon::updateInternalVales() {
    // Seconds between rounds: 4 rounds a second give 0.25. A call also fills the magazine, even in
    // the middle of a fight.
    _rateOfFire = 1.0f / roundsPerSec;
    _magRemaining = magSize;
}

void GE_BaseWeapon::resetAndReload() {
    // With _timeSig at zero, the first shot afterwards waits a whole _rateOfFire, though the
    // magazine is full.
    _timeSig = reloadProgress = 0.0f;
    _reloading = false;
    _magRemaining = magSize;
}

void GE_BaseWeapon::setWpnRange(float newRange) {
    // range and sqrRange have to change together, since the point-blank bonus divides by the
    // square.
    range = newRange;
    sqrRange = newRange * newRange;
}

// While it fires, no moment is lost, however long the frame is. Else the next shot is ready, and waits.
void GE_BaseWeapon::cycle(float seconds) {
    if (isInFiringSequence || _timeSig < _rateOfFire) _timeSig += seconds;
}

void GE_BaseWeapon::timeBoost(float share) {
    // This comes on top of the frame's ordinary time: a share of 0.5 makes it count one and a half
    // times. The share is kept because dps() reckons with it.
    cycle(RVTime::deltaTime * share);
    reloadProgress += RVTime::deltaTime * share;
    lastTimeBoost = share;
}

// onStep() calls this while _reloading is set. The magazine is filled in one go when reloadTime
// has passed, not round by round.
void GE_BaseWeapon::reload() {
    discharging = isInFiringSequence = false;
    reloadProgress += RVTime::deltaTime;
    if (reloadProgress <= reloadTime) return;
    _reloading = false;
    reloadProgress = 0.0f;
    _magRemaining = magSize;
}

void GE_BaseWeapon::idle() {
    discharging = isInFiringSequence = false;
    _timeSig += RVTime::deltaTime;
    if (_timeSig >= _rateOfFire) {
        _timeSig = _rateOfFire;  // the next shot comes at once
        if (!_reloading) {
            // Rounds trickle back into a weapon at rest. With a reloadTime of 2 and a _rateOfFire
            // of 0.25, the first returns after 2 seconds of readiness and the next ones 0.25
            // seconds apart, because only that much is taken off the buffer. countRounds() empties
            // the buffer, so firing starts the wait again.
            passiveReloadBuffer += RVTime::deltaTime;
            if (passiveReloadBuffer >= reloadTime && _magRemaining < magSize) {
                _magRemaining += 1.0f;
                passiveReloadBuffer -= _rateOfFire;
            }
        }
    }
    hideFlash();
}

// After a long frame several are due at once; the magazine gives one for all of them.
int GE_BaseWeapon::countRounds() {
    cycle(RVTime::deltaTime);
    passiveReloadBuffer = 0.0f;
    if (_timeSig < _rateOfFire) return 0;

    constexpr int mostCaughtUp = 5;
    _magRemaining -= 1.0f;
    // The round that empties the magazine is still fired, as the count is returned all the same;
    // fire() refuses from the next call on.
    if (_magRemaining <= 0.0f) setWeaponReloading();
    _timeSig -= _rateOfFire;
    int rounds = 1;
    // With a _rateOfFire of 0.1 and a _timeSig of 0.35, the first round leaves 0.25 and the loop
    // takes two more, which makes 3 and leaves 0.05. It stops at 6 rounds, and time beyond that
    // stays in _timeSig for later frames.
    while (rounds <= mostCaughtUp && _timeSig > _rateOfFire) {
        _timeSig -= _rateOfFire;
        ++rounds;
    }
    return rounds;
}

// shots

void GE_BaseWeapon::fire(GE_BaseUnit* target) {
    if (!target) return;
    discharging = false;
    if (_reloading) {
        hideFlash();
        return;
    }
    const int rounds = countRounds();
    // Set after countRounds(), whose cycle() must still see the previous frame's value: a weapon
    // that waited ready then adds no time for the frame in which it starts.
    isInFiringSequence = true;
    framesUntilLoopStops = 5;
    if (rounds == 0) {
        hideFlash();
        return;
    }

    discharging = true;
    // The Ref is asked again before each round below, so the remaining rounds are dropped once the
    // target is gone.
    const Ref<GE_BaseUnit> victim = target;
    if (recoilAmount > 0.0f) recoil();
    recoilTurnStiffnessCurrent = recoilTurnStiffness;
    showFlash(target);
    nextBarrel();
    if (_dmgBonusMultiplier > 1.0f || _dmgBonusAdditional > 0.0f)
        doWeaponFXBoosted(target);
    else
        doWeaponFX(target);
    // The magazine and the time are already spent here. The damage and the sound follow when the
    // owner calls manualDischarge().
    if (deferredManualDischarge) return;

    // Of up to 6 rounds counted, at most 3 are discharged; the others are dropped and not saved
    // for the next frame.
    constexpr int mostInAFrame = 3;
    for (int round = 0; round < std::min(rounds, mostInAFrame) && victim; ++round) dischargeRound(victim.get());
    playDischarge();
}

// Goes past countRounds(), so it costs neither magazine nor time and works during a reload. The
// sound is played as a single one, even if soundIsLoop is set.
void GE_BaseWeapon::manualDischarge(GE_BaseUnit* target) {
    if (!target) return;
    if (recoilAmount > 0.0f) recoil();
    showFlash(target);
    nextBarrel();
    doWeaponFX(target);
    if (dischargeSound) RVSoundManager::instance()->playSoundObj(*dischargeSound, true, soundVol);
    dischargeRound(target);
}

void GE_BaseWeapon::nextBarrel() {
    if (muzzleFlashes.size() < 2) return;
    // Barrels take turns in list order: 0, 1, 2, 0 with three of them. The exit position is read
    // anew at once, since the shot needs it before the next onStep().
    _mfIndex = (_mfIndex + 1) % muzzleFlashes.size();
    barrelExit = muzzleFlashes[_mfIndex];
    _barrelExitPosition = barrelExit->position();
}

void GE_BaseWeapon::playDischarge() {
    if (!dischargeSound) return;
    if (!soundIsLoop) {
        // A single sound starts with each discharge, while a loop is attached once and runs on
        // until stopIdleLoop() clears loopIsActive.
        RVSoundManager::instance()->playSoundObj(*dischargeSound, true, soundVol);
    } else if (!loopIsActive) {
        RVSoundManager::instance()->startAttachedLoop(*this, *dischargeSound, soundVol);
        loopIsActive = true;
    }
}

float GE_BaseWeapon::damageFactorOfRound() {
    // Drawn once a round, so its damage types and projectiles share the same luck. A bonus
    // multiplier of 1.2 becomes 3.6 on a critical hit, or 6 if the owner is cloaked.
    const float luck = Random::uniform();
    if (luck >= criticalChance()) return _dmgBonusMultiplier;
    return _dmgBonusMultiplier * (owner && owner->isCloaked() ? 5.0f : 3.0f);
}

void GE_BaseWeapon::dischargeRound(GE_BaseUnit* target) {
    if (!target) return;
    const float factor = damageFactorOfRound();
    ejectCasings();
    if (weaponType == eWeaponType::instant)
        dischargeInstantly(*target, factor);
    else
        launchProjectiles(*target, factor);
}

void GE_BaseWeapon::ejectCasings() {
    if (bulletCasings.bulletCasingNumber <= 0 || !owner) return;
    const Vec3 back = object().forward() * (bulletCasings.bulletCasingEjectBackwards ? -2.0f : 2.0f);
    GE_SubSys_FXManager::instance()->createBulletCasingAt(object().position(),
                                                          {.count = bulletCasings.bulletCasingNumber,
                                                           .chance = bulletCasings.bulletCasingChance,
                                                           .kind = bulletCasings.casingType,
                                                           .force = object().up() + back});
}

void GE_BaseWeapon::dischargeInstantly(GE_BaseUnit& target, float factor) {
    using dmgType = GE_GameConst::dmgType;
    // The additional damage goes onto each type that the weapon has, and a type at zero stays out.
    // With physical 10, fire 5, an addition of 4 and a factor of 3, the target takes 42 and 27.
    const auto hit = [&](float damage, dmgType type) {
        if (damage > 0.0f) target.dealDamage(factor * (damage + _dmgBonusAdditional), type, owner.get());
    };
    hit(physicalDamage, dmgType::physical);
    hit(energyDamage, dmgType::energy);
    hit(fireDamage, dmgType::fire);
    // Spent with this round; further rounds of the same frame go without it.
    _dmgBonusAdditional = 0.0f;
}

void GE_BaseWeapon::launchProjectiles(GE_BaseUnit& target, float factor) {
    if (!projectilePrefab) return;
    // Barrels point along their right() axis, which recoil() and lightPlace() rely on too. Without
    // a barrel the weapon's own rotation serves.
    const Quat direction = barrelExit ? lookRotation(barrelExit->right()) : object().rotation();
    for (int count = 0; count < projectileNum; ++count) {
        auto* projectile = parentSystem()->reuseObjectFromPrefab<GE_BaseProjectile>(*projectilePrefab);
        if (projectile) {
            projectile->launch({.position = _barrelExitPosition,
                                .rotation = direction,
                                .target = &target,
                                .owner = owner.get(),
                                .lead = weaponLead});
            // The projectiles divide the round among them: 30 damage over 3 gives 10 each at a
            // factor of 1. An addition of 6 makes the first one 12.
            const auto share = [&](float damage) {
                return factor * (damage + _dmgBonusAdditional) / static_cast<float>(projectileNum);
            };
            projectile->dmgPhysical = share(physicalDamage);
            projectile->dmgEnergy = share(energyDamage);
            projectile->dmgFire = share(fireDamage);
            // Multiplies in place, so it needs the radius that launch() has put back; otherwise
            // the bonus would pile up on a reused projectile.
            projectile->AOERadius *= AOEBonus;
        }
        _dmgBonusAdditional = 0.0f;  // the first one carries it
    }
}

// bonuses and figures

void GE_BaseWeapon::addDMGBonusMultiplierByAggressionTarget(const GE_BaseUnit* target, float distanceSquared) {
    if (!target) return;
    // These add to the base, so setDMGBonusMultiplierBase(), which overwrites the multiplier, has
    // to be called before.
    if (target->airBourne) _dmgBonusMultiplier += airUnitBonus;
    // Full at no distance, nothing at the edge of the range. With a range of 100 and a target at
    // 50, the share is 1 - 2500 / 10000 = 0.75.
    if (pointBlankBonus > 0.0f) _dmgBonusMultiplier += pointBlankBonus * (1.0f - distanceSquared / sqrRange);
}

void GE_BaseWeapon::resetDMGAugments() {
    _dmgBonusMultiplier = 1.0f;
    _dmgBonusAdditional = 0.0f;
}

float GE_BaseWeapon::getCurrentDMGBonusMultiplier() const {
    if (!takesDamageBonus()) return 1.0f;
    if (!growingStats.statsGrow || !owner || !owner->asHero()) return _dmgBonusMultiplier;
    // An owner with a healthBase of 5000 and the default 0.1 adds 0.5. Rounds are reckoned from
    // _dmgBonusMultiplier alone, without this growth.
    return _dmgBonusMultiplier + growingStats.damageMultiplyerPer1000Health * owner->healthBase / 1000.0f;
}

float GE_BaseWeapon::AOERadius() const {
    const Template* projectile = usualProjectile();
    return projectile ? GE_BaseProjectile::radiusOf(*projectile) * AOEBonus : 0.0f;
}

float GE_BaseWeapon::dps() const {
    const float damage = (physicalDamage + energyDamage + fireDamage + (owner ? owner->additionalDamage : 0.0f)) *
                         getCurrentDMGBonusMultiplier();
    const float boost = lastTimeBoost + 1.0f;
    // Seconds to empty the magazine. Below one round a tiny fixed time stands in for it.
    const float firing = magSize < 1.0f ? 0.001f : magSize / (boost * roundsPerSec);
    const float cycle = reloadTime / boost + firing;
    const float burst = dpsDisplayCalculationAdjust * damage * magSize / cycle;
    if (healsInsteadOfDamaging) return std::nearbyint(burst);  // so few percent have to be right
    // Example: damage 20, magazine 10, 5 rounds a second and a reload of 3 seconds make a cycle of
    // 5 seconds and a burst of 40. A tenth of the damage lifts that to 42, and a radius of 500
    // multiplies it by 1.5 to 63.
    return std::nearbyint((AOERadius() * 0.001f + 1.0f) * (damage * 0.1f + std::floor(burst)));
}

int GE_BaseWeapon::calculateCoinCost() const {
    if (coinCostOverride >= 0) return coinCostOverride;
    const auto whole = [](double price) {  // a figure without bounds has the highest price, not a negative one
        constexpr double most = std::numeric_limits<int>::max();
        // std::clamp lets NaN through, and casting that to int is undefined, hence the test before
        // it.
        return std::isnan(price) ? 0.0 : std::trunc(std::clamp(price, 0.0, most));
    };
    const double damage = dps(), tier = qualityTier;
    // Damage above 400 counts twice: 500 is worth 600. At tier 2 the quality is 6.2, cut to 6, so
    // the sum below is 600 * 6 + 3500 = 7100.
    const double worth = whole(damage + std::max(0.0, damage - 400.0));
    const double quality = whole(costAdjustment * (tier * 0.25 * (tier * 0.31 * 20.0)));
    double cost = worth * quality + 3500.0;
    // Moves the price halfway towards 10000, from either side: 7100 becomes 8550.
    cost += std::trunc((10000.0 - cost) * 0.5);
    // What exceeds 50000 is halved: 80000 becomes 65000.
    if (cost > 50000.0) cost = std::trunc((50000.0 - cost) * 0.5 + cost);
    return static_cast<int>(whole(cost));
}

int GE_BaseWeapon::calculateGemCost() const {
    if (gemCostOverride >= 0) return gemCostOverride;
    // Tier 5 with a factor of 6 gives 2.5 - 0.5 = 2 gems. Tier 0 would come to -1, which the lower
    // bound turns into 0.
    return std::max(0, static_cast<int>(std::floor(static_cast<float>(qualityTier) * 3.0f / gemCostFactor - 0.5f)));
}

float GE_BaseWeapon::yAxisRadian() const { return object().euler().y * radiansPerDegree; }

Vec3 GE_BaseWeapon::getGibForceBias(const GE_BaseUnit& victim) const {
    // Without a force the bias is a zero vector; otherwise it points from the weapon to the
    // victim's hit position, with directionalGibForce as its length.
    if (directionalGibForce <= 0.0f) return {};
    return normalizedOrZero(victim.hitPosition() - object().position()) * directionalGibForce;
}
