/*
 * Animates the signs on the battle map and takes down those whose time is up. Each class does its
 * work in onStep(), after the base step, and shares no state with the others, except that a tip
 * creates and replaces its own ground marker. A tip needs its box before its ground marker,
 * because the stem is measured against the box. Several animations advance by a fixed amount per
 * step, while lifetimes count elapsed time.
 */
#include "battle/effects/MapMarkers.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/time/Time.h"
#include "framework/screens/RVCoreSystem.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

void spin(const Ref<SceneObject>& part, float degrees) {
    // Multiplied on the right, so the part turns about its own y axis. The angle is per step,
    // however much time has passed.
    if (part) part->setLocalRotation(part->localRotation() * fromEuler({0.0f, degrees, 0.0f}));
}

}  // namespace

// tips

void UIO_GroundTipMarker::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("groundRadial", groundRadial);
    f("vertical", vertical);
}

void UIO_GroundTipMarker::onStep() {
    RVBaseObject::onStep();
    spin(vertical, 1.0f);
    spin(groundRadial, 2.0f);
}

void UIO_HUDMapMarker::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("mainBox", mainBox);
}

void UIO_HUDMapMarker::setBoxSprite(std::string_view sprite) {
    boxSprite = parentSystem()->createSpriteNamed(sprite);
    if (!boxSprite) return;
    boxSprite->object().setParent(mainBox ? mainBox.get() : &object(), Reparent::KeepLocalPlace);
    boxSprite->LPZ();
}

void UIO_HUDMapMarker::setTimer(float seconds) {
    secondsLeft = seconds;
    // Without this flag the marker stays; another call restarts the countdown.
    expires = true;
}

void UIO_HUDMapMarker::setGroundMarker(Vec3 groundPoint) {
    if (groundMarker) groundMarker->destruct();
    groundMarker = parentSystem()->createTypedObjectFromPrefab<UIO_GroundTipMarker>(
        BruntkeepAssets::instance()->ui_groundTipMarker);
    if (!groundMarker) return;
    groundMarker->object().setPosition(groundPoint + Vec3(0.0f, 0.1f, 0.0f));
    groundMarker->object().setParent(&object());
    if (!boxSprite || !groundMarker->vertical) return;
    constexpr float stemHeight = 50.0f;
    // A box at y 120 with an h2() of 20 gives (120 - 20) / 50 * 0.5 = 1. It is measured only here,
    // so the stem doesn't follow a box that moves later.
    const float height = (boxSprite->y() - boxSprite->h2()) / stemHeight * 0.5f;  // up to the box
    groundMarker->vertical->setLocalScale({2.0f, height, 1.0f});
}

float UIO_HUDMapMarker::w() const { return boxSprite ? boxSprite->w() : RVBaseObject::w(); }
float UIO_HUDMapMarker::h() const { return boxSprite ? boxSprite->h() : RVBaseObject::h(); }

void UIO_HUDMapMarker::onStep() {
    RVBaseObject::onStep();
    if (expires && (secondsLeft -= RVTime::deltaTime) < 0.0f) destruct();
}

// incoming

void UIO_IncomingDeploymentMarker::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("groundMF", groundMF);
    f("columnMF", columnMF);
}

void UIO_IncomingDeploymentMarker::init() {
    RVBaseObject::init();
    if (!columnMF || !columnMF->mesh) return;
    const auto uvs = RVMeshUtil::ownMesh(*columnMF).uvs();
    columnUVs.assign(uvs.begin(), uvs.end());
}

void UIO_IncomingDeploymentMarker::onStep() {
    RVBaseObject::onStep();
    glowRadians += 5.0f * RVTime::deltaTime;
    // Swings between 0.05 and 0.15, once in about 1.26 seconds.
    const float glow = 0.1f + 0.05f * std::sin(glowRadians);
    if (groundMF && groundMF->mesh) RVMeshUtil::setMeshColor(*groundMF, {glow, glow, glow, glow});
    // Every corner slides by the same amount, so the texture runs along the column undistorted.
    // The list is empty if init() found no mesh.
    for (Vec2& uv : columnUVs) uv.y -= 0.005f * RVTime::deltaP;
    if (!columnUVs.empty() && columnMF) columnMF->mesh->setUVs(columnUVs);
}

// a fallen hero

void GE_HUDObj_SoldierDown::init() {
    RVBaseObject::init();
    setFramerate(1.0f);
    loopAnimation = true;
}

void GE_HUDObj_SoldierDown::onStep() {
    RVBaseObject::onStep();
    // Counts on Time::delta(), not on RVTime::deltaTime as the tips do.
    lifespan -= Time::delta();
    if (lifespan < 0.0f) destruct();
}

// a strike to come

void GE_groundTargetWarningBlip::init() {
    RVBaseObject::init();
    object().setLocalScale(0.0f);
}

void GE_groundTargetWarningBlip::onStep() {
    RVBaseObject::onStep();
    constexpr float framesShown = 120.0f;
    pulse += 0.15f;
    // Without useTimer this stays at 0, so the blip never starts to shrink.
    if (useTimer) displayFrames += RVTime::deltaTime * 60.0f;
    if (displayFrames < framesShown) {
        // Closes a tenth of the gap per step: with a maxScale of 0.6 it goes 0, 0.06, 0.114.
        displayScale += (maxScale - displayScale) * 0.1f;
        pulseSize += (0.2f - pulseSize) * 0.05f;
    } else {
        // From 0.6 it takes about 49 steps to fall below 0.05, where the blip is destroyed.
        displayScale *= 0.95f;
        pulseSize *= 0.95f;
        if (displayScale < 0.05f) {
            destruct();
            return;
        }
    }
    // The pulse approaches 0.2, so a small maxScale such as 0.1 could give a negative scale; it is
    // held at 0.
    object().setLocalScale(std::max(displayScale + std::sin(pulse) * pulseSize, 0.0f));
}

// a hero's way

void GE_MovementLocatorNode::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("outer", outer);
    f("inner", inner);
}

void GE_MovementLocatorNode::setPrimary() {
    for (const Ref<SceneObject>& ring : {outer, inner})
        if (ring) ring->setActive(true);
}

void GE_MovementLocatorNode::setAsSubNode() {
    // The inner ring stays as it is; setPrimary() brings the outer one back.
    if (outer) outer->setActive(false);
}

void GE_MovementLocatorNode::onStep() {
    RVBaseObject::onStep();
    spin(outer, 3.0f);
    spin(inner, -1.0f);
}
