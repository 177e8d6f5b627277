/*
 * Counts down a delay, lets a visual fall where the mode asks for it, and then puts a turret on a
 * tower or brings out a hero or another unit. setMode picks the way and the delay;
 * initateDeployment marks the place and releases the modes that wait for an order. From there
 * onStep runs the clock, then the fall, and lands once, after which the object destroys itself.
 * The order of the modes matters, since several steps compare them with < and >=.
 */
#include "battle/core/towers/GE_DelayedDeployment.h"

#include <cmath>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "engine/scene/Fields.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// Only x and z of the place count: the dust lies at a fixed height of 10, whatever the height of
// what landed.
void raiseDust(Vec3 place, float size) {
    RVBaseObject* dust = GE_SubSys_FXManager::instance()->spawnFromPrefab(
        BruntkeepAssets::instance()->fx_groundSmokeSplash, {place.x, 10.0f, place.z});
    if (dust) dust->object().setLocalScale(size);
}

}  // namespace

void GE_DelayedDeployment::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("delayMode", delayMode);
    f("fallingFX", fallingFX);
    f("shakeVel", shakeVel);
    f("motionLineOffsetWidth", motionLineOffsetWidth);
    f("dropBlurScale", dropBlurScale);
    f("markerScale", markerScale);
}

void GE_DelayedDeployment::setMode(ENUM_DelayMode mode, float delaySeconds) {
    delayMode = mode;
    secondsLeft = delaySeconds;
}

void GE_DelayedDeployment::initateDeployment() {
    if (landed) return;
    // The flag is swapped, so that a second call can't mark the place twice. Call setMode first:
    // in a mode below hasInstall_delayedDeploy nothing is marked, and later calls won't make up
    // for it.
    const bool wasDeploying = std::exchange(isDeploying, true);
    if (!wasDeploying && delayMode >= ENUM_DelayMode::hasInstall_delayedDeploy && fallingFX) markPlace();
}

void GE_DelayedDeployment::markPlace() {
    fallingFX->setLocalPosition({0.0f, 2000.0f, 0.0f});
    fallingFX->setLocalScale(dropBlurScale);

    RVCoreSystem& field = *BattleField::instance();
    marker = field.createObjectFromPrefab(BruntkeepAssets::instance()->mapHUD_incomingDeployment);
    if (marker) {
        marker->object().setParent(&object(), Reparent::KeepLocalPlace);
        marker->object().setLocalPosition({0.0f, 2.5f, 0.0f});
        marker->object().setLocalScale(markerScale);
    }
    caption = field.createCustomObject<RVSpriteString>("deploymentName");
    caption->object().setParent(&object(), Reparent::KeepLocalPlace);
    // In front of the marker, as wide as three heroes leave it room; drawn out, for it is seen from a slant.
    const float size = 0.3f + 0.15f * markerScale;
    // With the default markerScale of 4.5, size is 0.975, the text is stretched to 1.365 and lies
    // 112.5 in front.
    caption->object().setLocalPosition({0.0f, 10.0f, -25.0f * markerScale});
    caption->object().setLocalScale({size, 1.4f * size, 1.0f});
    caption->alignment = stringAlignment::center;
    caption->setString(RVTools::ToUpper(deployMSG), Palette::font_heading, {});
    caption->object().setLocalEuler({90.0f, 0.0f, 0.0f});
}

void GE_DelayedDeployment::onStep() {
    RVBaseObject::onStep();
    if (delayMode == ENUM_DelayMode::inactive || delayMode == ENUM_DelayMode::hasInstall_delayedDeploy) return;
    const bool waitsForOrder =
        delayMode == ENUM_DelayMode::noInstall_customReveal || delayMode == ENUM_DelayMode::hasInstall_customDeploy;
    if (waitsForOrder && !isDeploying) return;
    // Asked after the wait for an order, so a deployment not yet ordered stays even without its
    // unit. land() and its steps rely on this test and use unit unchecked.
    if (!unit) {  // it is gone; nothing will ever land here
        destruct();
        return;
    }

    secondsLeft -= RVTime::deltaTime;
    const bool falls = delayMode >= ENUM_DelayMode::towerInstall && fallingFX;
    // fall() moves the visual, so it must run only after the delay; the order of the tests sees to
    // that. While it returns false, the caption goes on flashing.
    if (secondsLeft < 0.0f && (!falls || fall()))
        land();
    else if (falls)
        flashCaption();
}

bool GE_DelayedDeployment::fall() {
    constexpr float speed = 120.0f, ground = 50.0f;  // units a frame; the visual's own height
    fallingFX->setActive(true);
    // From 2000 with deltaP at 1, 16 steps leave it at 80 and the 17th at -40, which is down.
    fallingFX->setLocalPosition(fallingFX->localPosition() - Vec3(0.0f, speed * RVTime::deltaP, 0.0f));
    const Vec3 place = fallingFX->position();
    const auto line = [&](float aside, float from, float to) {
        GE_SubSys_FXManager::instance()->addGradientGeometryLine(
            place + Vec3(aside, from, 0.0f), place + Vec3(aside, to * RVTime::deltaP, 0.0f),
            {.width = 20.0f, .to = {1.0f, 1.0f, 1.0f, 1.0f}, .from = {0.9f, 0.9f, 0.9f, 0.9f}, .linger = 10.0f});
    };
    line(0.0f, 0.0f, 150.0f);
    line(motionLineOffsetWidth, 30.0f, 120.0f);
    line(-motionLineOffsetWidth, 30.0f, 120.0f);
    return fallingFX->localPosition().y <= ground;
}

void GE_DelayedDeployment::land() {
    landed = true;
    if (delayMode >= ENUM_DelayMode::towerInstall) {
        const Vec3 place = fallingFX ? fallingFX->position() : object().position();
        raiseDust(place, std::max(3.0f * dropBlurScale, 1.0f));  // it is to be seen beside what has come
        BattleField::instance()->shakeCamera(shakeVel);
    }
    if (delayMode == ENUM_DelayMode::towerInstall)
        installOnTower();
    else
        revealUnit();
    // Reset last, because revealUnit still reads the mode to tell a fall from a plain reveal.
    delayMode = ENUM_DelayMode::inactive;
    destruct();
}

void GE_DelayedDeployment::installOnTower() {
    RVSoundManager::instance()->playSoundByName("towerThud", true);
    GE_BaseTower* tower = unit->asTower();
    if (!tower) return;
    tower->installTurretByName(towerInstallationName, {.level = installationLevel});
    tower->pendingDeployment = nullptr;
}

void GE_DelayedDeployment::revealUnit() {
    const bool fell = delayMode == ENUM_DelayMode::hasInstall_customDeploy;
    if (fell && !landingSound.empty()) RVSoundManager::instance()->playSoundByName(landingSound, true);
    if (GE_BaseHero* hero = unit->asHero()) {
        hero->setPosition(deployPosition);
        hero->finaliseDeploy();
        return;
    }
    if (delayMode < ENUM_DelayMode::towerInstall) raiseDust(unit->object().position(), 0.6f);  // out of the ground
    unit->object().setActive(true);
    if (GE_BaseWeapon* weapon = unit->weapon()) weapon->object().setActive(true);
}

// Bright for a twelfth of a second, three times a second.
void GE_DelayedDeployment::flashCaption() {
    if (!caption) return;
    // The 500 keeps the number positive while secondsLeft runs below 0 during the fall; a negative
    // beat would give a negative remainder, never 3. At 0.95 seconds left beat is 6011, remainder
    // 3, bright; at 1.0 it is 6012, dim.
    const int beat = static_cast<int>((secondsLeft + 500.0f) * 12.0f);
    const bool bright = beat % 4 == 3;
    if (bright == captionIsBright) return;
    captionIsBright = bright;
    caption->setColor({1.0f, 1.0f, 1.0f, bright ? 0.8f : 0.3f});
}
