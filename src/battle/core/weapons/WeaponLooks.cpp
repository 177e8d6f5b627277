// What a shot looks and sounds like: flash, light, recoil, the line to its target.
#include <algorithm>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "driver/GE_Main.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// Runs whether the owner fires or idles, so reloading, recoil and the aiming delay go on in both
// cases. The exit position is refreshed here because the barrel moves with its owner.
void GE_BaseWeapon::onStep() {
    RVBaseObject::onStep();
    stopIdleLoop();
    if (recoilTurnStiffness > 0.0f)
        recoilTurnStiffnessCurrent = std::max(recoilTurnStiffnessCurrent - RVTime::deltaTime, 0.0f);
    if (barrelExit) _barrelExitPosition = barrelExit->position();
    // The flash of a hit weapon counts in sixtieths of a second, not in seconds.
    hitFlash.step(RVTime::deltaTime * 60.0f);
    if (_reloading) reload();
    if (recoilAmount > 0.0f && hasRecoil) recoverFromRecoil();
}

void GE_BaseWeapon::stopIdleLoop() {
    // The countdown is the last test, so it moves only while a loop plays and the weapon is not
    // firing. fire() sets it to 5: five such steps pass and the sixth ends the loop, which keeps
    // short pauses from cutting the sound.
    if (!loopIsActive || isInFiringSequence || --framesUntilLoopStops >= 0) return;
    // The sound object is shared, so just this weapon's attachment is taken out. A loop is started
    // only with a dischargeSound, so the pointer is set here.
    std::erase(dischargeSound->loopAttachments, Ref<RVBaseObject>(this));
    loopIsActive = false;
}

// the line to the target

void GE_BaseWeapon::doWeaponFX(GE_BaseUnit* target) {
    // Draws the shot and deals no damage. The line runs from the current barrel exit to the
    // target's hit position, and a custom type draws nothing here.
    if (!target) return;
    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    const Vec3 goal = target->hitPosition();
    switch (fxType) {
        case ENUM_FXType::custom: return;
        case ENUM_FXType::lightning:
            effects.createXZLightningRay(
                _barrelExitPosition, goal,
                {.rays = 2, .segments = lightningSeg, .color = trailColorA, .segmentVariance = lightningVariance});
            return;
        case ENUM_FXType::fxPooledEnergyLine:
            effects.setEnergyDischargeLine(_barrelExitPosition, goal, energyLineWidthMultiplier);
            effects.createHitSparks(goal, trailColorA, 75.0f);
            return;
        case ENUM_FXType::autoGeo: {
            // Spreads the end of the line sideways and leaves its height alone. Tracer and sparks
            // use the same offset so that they meet; whether the target is hurt does not depend on
            // it.
            const Vec3 scatter(MathLib::rsplit() * trailSpread, 0.0f, MathLib::rsplit() * trailSpread);
            drawTracer(goal + scatter);
            effects.createHitSparks(goal + scatter, trailColorA, 42.0f);
            return;
        }
    }
}

void GE_BaseWeapon::drawTracer(Vec3 goal) const {
    // One factor between 0.5 and 1 for both colours, so shots flicker in brightness while the
    // gradient keeps its hues.
    const float brightness = 0.5f + 0.5f * Random::uniform();
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(
        _barrelExitPosition, goal,
        {.width = trailThickness - trailThickness * Random::uniform() * lineFXWidthVariance,
         .to = trailColorA * brightness,
         .from = trailColorB * brightness,
         .linger = trailLinger,
         .fadeBy = trailFadeBy});
}

// recoil

SceneObject* GE_BaseWeapon::recoilObj() const { return hasRecoil ? recoilObjects[_mfIndex].get() : nullptr; }

void GE_BaseWeapon::recoil() {
    SceneObject* barrel = recoilObj();
    if (!barrel) return;
    // Pushes the barrel back against its firing direction from wherever it is now, so quick shots
    // add up until recoverFromRecoil() has caught up.
    barrel->setPosition(barrel->position() - barrel->right() * recoilAmount);
    recoilPhase = 1.0f;
}

void GE_BaseWeapon::recoverFromRecoil() {
    // Part of the remaining way to go back in this frame. At 60 frames a second and a
    // recoilRecover of 0.2 it is a fifth; at 10 frames it would be 1.2, and the limit of 1 keeps
    // the barrel from overshooting its rest place.
    const float share = std::min(RVTime::deltaTime * 60.0f * recoilRecover, 1.0f);
    for (size_t index = 0; index < recoilObjects.size(); ++index) {
        const Vec3 place = recoilObjects[index]->localPosition();
        recoilObjects[index]->setLocalPosition(place + (recoilRestPositions[index] - place) * share);
    }
    // Fades by the same share as the barrels return, so recoilP() follows their movement.
    recoilPhase -= recoilPhase * share;
}

// flash and light

void GE_BaseWeapon::showFlash(GE_BaseUnit* target) {
    // init() clears hasVisibleMuzzleFlash if there are no flashes, so the index is valid whenever
    // this is reached with the flag left as it was.
    if (hasVisibleMuzzleFlash) muzzleFlashes[_mfIndex]->setActive(true);
    WeaponLightSettings& settings = lightSettings;
    if (!settings.useLight || !settings.light) return;
    // One lamp serves several barrels and is moved to the one that fires. It hangs under the first
    // flash's parent, so local places fit only if the flashes share that parent.
    if (muzzleFlashes.size() > 1) settings.light->object().setLocalPosition(lightPlace(*muzzleFlashes[_mfIndex]));
    settings.light->setEnabled(true);
    if (settings.lightSustain > 0.0f) {
        // fadeLight() has dimmed the lamp since the last shot, so it is set back to full. Without
        // a sustain the intensity is not touched and stays as addLight() gave it.
        settings.light->intensity = settings.lightIntensity;
        settings.currentLightSustain = settings.lightSustain;
    }
    if (!settings.lightOnEnemy || !settings.enemyLight || !target) return;
    // Remembered so that fadeLight() can let the second light follow a moving target.
    settings.target = target;
    settings.enemyLight->object().setPosition(target->object().position());
    settings.enemyLight->setEnabled(true);
    if (settings.lightSustain > 0.0f) settings.enemyLight->intensity = settings.light->intensity * 2.0f;
}

void GE_BaseWeapon::hideFlash() {
    // Switches off the whole list and not just the current flash, since nextBarrel() has already
    // moved _mfIndex past the one that was lit.
    if (hasVisibleMuzzleFlash)
        for (const Ref<SceneObject>& flash : muzzleFlashes) flash->setActive(false);
    if (lightSettings.useLight && lightSettings.light) fadeLight();
}

void GE_BaseWeapon::fadeLight() {
    WeaponLightSettings& settings = lightSettings;
    // With a sustain of 0.2 seconds, 0.1 left and an intensity of 2, the lamp shines at 1. Once
    // the time is used up, or if there is no sustain, the next call turns it off.
    const bool shines = settings.lightSustain > 0.0f && settings.currentLightSustain > 0.0f;
    if (shines) {
        settings.light->intensity = settings.currentLightSustain / settings.lightSustain * settings.lightIntensity;
        settings.currentLightSustain -= RVTime::deltaTime;
    } else {
        settings.light->setEnabled(false);
    }
    if (!settings.enemyLight) return;
    // The second light stays on the target at twice the lamp's intensity, and goes out early if
    // the target is gone.
    if (shines && settings.target) {
        settings.enemyLight->object().setPosition(settings.target->object().position());
        settings.enemyLight->intensity = settings.light->intensity * 2.0f;
    } else {
        settings.enemyLight->setEnabled(false);
    }
}

Vec3 GE_BaseWeapon::lightPlace(const SceneObject& flash) const {
    // A bigger flash puts the lamp further out in front: 5 units at a scale of 1, 10 at a scale of
    // 2.
    return flash.localPosition() + flash.right() * (5.0f * flash.localScale().x);
}

Ref<Light> GE_BaseWeapon::addLight(SceneObject& flash) {
    // Placed under the flash's parent, the space in which lightPlace() reckons. It stays dark
    // until showFlash() enables it, and the result is null if the copied lamp has no Light.
    SceneObject& lamp = BruntkeepAssets::instance()->weaponLight->copy(flash.parent());
    lamp.setLocalPosition(lightPlace(flash));
    Ref<Light> light = lamp.get<Light>();
    if (!light) return nullptr;
    light->intensity = lightSettings.lightIntensity;
    light->color = lightSettings.overrideColor ? lightSettings.lightOverrideColor : trailColorA;
    light->range = lightSettings.lightRange;
    light->setEnabled(false);
    return light;
}

void GE_BaseWeapon::SetLightImportance(int importance) {
    WeaponLightSettings& settings = lightSettings;
    // A higher importance number asks for a higher quality setting: 2 is refused at quality 1. A
    // weapon without flashes gets no light, as there is nowhere to put it.
    const bool isWanted = GE_Main::SupportsLights && settings.useLight && GE_Settings::LightingQuality >= importance &&
                          settings.lightIntensity > 0.0f && !muzzleFlashes.empty();
    // Lights that exist are kept, so calling this again makes no second lamp.
    if (isWanted && !settings.light) settings.light = addLight(*muzzleFlashes.front());
    settings.useLight = isWanted && settings.light;
    if (!settings.useLight) {
        // Makes the refusal last: an intensity of zero fails the test above in later calls too,
        // even if the setting is raised.
        settings.lightIntensity = 0.0f;
        return;
    }
    if (!settings.lightOnEnemy || settings.enemyLight) return;
    settings.enemyLight = addLight(*muzzleFlashes.front());
    // The light on the target is twice as bright but reaches a quarter as far: a range of 100
    // becomes 25.
    settings.enemyLight->intensity *= 2.0f;
    settings.enemyLight->range *= 0.25f;
}

// what templates give

void WeaponLightSettings::fields(Fields& f) {
    // Only the settings are listed. The lights, the time left and the target belong to a running
    // weapon and come from SetLightImportance() and showFlash().
    f("useLight", useLight);
    f("lightIntensity", lightIntensity);
    f("lightRange", lightRange);
    f("overrideColor", overrideColor);
    f("lightOverrideColor", lightOverrideColor);
    f("lightSustain", lightSustain);
    f("lightOnEnemy", lightOnEnemy);
}

void GE_BaseWeapon::GrowingWeaponStats::fields(Fields& f) {
    f("statsGrow", statsGrow);
    f("damageMultiplyerPer1000Health", damageMultiplyerPer1000Health);
}

void GE_BaseWeapon::BulletCasings::fields(Fields& f) {
    f("casingType", casingType);
    f("bulletCasingNumber", bulletCasingNumber);
    f("bulletCasingChance", bulletCasingChance);
    f("bulletCasingEjectBackwards", bulletCasingEjectBackwards);
}

void GE_BaseWeapon::fields(Fields& f) {
    // The strings are the keys under which templates give these values, so a changed spelling,
    // even of an odd one such as criticlChance, loses touch with them. Derived values such as
    // sqrRange are absent, because init() computes them.
    RVBaseObject::fields(f);
    f("weaponName", weaponName);
    f("weaponIconName", weaponIconName);
    f("weaponDescription", weaponDescription);
    f("weaponClass", weaponClass);
    f("qualityTier", qualityTier);
    f("isMortar", isMortar);
    f("isPistol", isPistol);
    f("isSniper", isSniper);
    f("isEmptyHands", isEmptyHands);
    f("isHoming", isHoming);
    f("exclusiveWeapon", exclusiveWeapon);
    f("energyIfOwnedByScientist", energyIfOwnedByScientist);
    f("weaponType", weaponType);
    f("physicalDamage", physicalDamage);
    f("energyDamage", energyDamage);
    f("fireDamage", fireDamage);
    f("roundsPerSec", roundsPerSec);
    f("magSize", magSize);
    f("reloadTime", reloadTime);
    f("range", range);
    f("criticlChance", criticlChance);
    f("airUnitBonus", airUnitBonus);
    f("pointBlankBonus", pointBlankBonus);
    f("AOEBonus", AOEBonus);
    f("projectilePrefab", projectilePrefab);
    f("projectileNum", projectileNum);
    f("deferredManualDischarge", deferredManualDischarge);
    f("growingStats", growingStats);
    f("fxType", fxType);
    f("trailColorA", trailColorA);
    f("trailColorB", trailColorB);
    f("trailSpread", trailSpread);
    f("trailThickness", trailThickness);
    f("trailLinger", trailLinger);
    f("trailFadeBy", trailFadeBy);
    f("lineFXWidthVariance", lineFXWidthVariance);
    f("energyLineWidthMultiplier", energyLineWidthMultiplier);
    f("lightningSeg", lightningSeg);
    f("lightningVariance", lightningVariance);
    f("hasVisibleMuzzleFlash", hasVisibleMuzzleFlash);
    // The order is the firing order, and entry i belongs to entry i of recoilObjects.
    f("muzzleFlashes", muzzleFlashes);
    f("wpnRotationYObject", wpnRotationYObject);
    f("wpnRotationXObject", wpnRotationXObject);
    f("recoilObjects", recoilObjects);
    f("recoilAmount", recoilAmount);
    f("recoilRecover", recoilRecover);
    f("recoilTurnStiffness", recoilTurnStiffness);
    f("bulletCasings", bulletCasings);
    f("lightSettings", lightSettings);
    f("dischargeSoundName", dischargeSoundName);
    f("soundIsLoop", soundIsLoop);
    f("soundVol", soundVol);
    f("explosiveGibs", explosiveGibs);
    f("directionalGibForce", directionalGibForce);
    f("explosiveGibForce", explosiveGibForce);
    // Any negative value means that the price is computed, while 0 is a real price of nothing. The
    // same holds for the gems.
    f("coinCostOverride", coinCostOverride);
    f("gemCostOverride", gemCostOverride);
    f("costAdjustment", costAdjustment);
    f("gemCostFactor", gemCostFactor);
    // Scales the burst part of dps() but not the tenth of the damage added to it; through dps() it
    // also moves the coin price.
    f("dpsDisplayCalculationAdjust", dpsDisplayCalculationAdjust);
}
