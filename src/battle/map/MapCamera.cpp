// How the player looks around: panning, zooming, and where the camera goes by itself.
#include <algorithm>
#include <cmath>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/field/BattleHud.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Fingers.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/levels/GroundShapes.h"

namespace {

Vec3 screenCenter() {
    return {static_cast<float>(Device::width()) * 0.5f, static_cast<float>(Device::height()) * 0.5f, 0.0f};
}

float between(float out, float in, float zoom) { return out + (in - out) * zoom; }

float nearestZoom() {
    using Setting = GE_Main::performanceSetting;
    const Setting setting = GE_Main::currentPerformanceSetting;
    return setting == Setting::low ? 0.6f : setting == Setting::medium ? 0.7f : 0.75f;
}

// Then the camera shows how it ended, and no longer who dies meanwhile.
bool isMatchDecided() {
    using enum GE_Main::gameState;
    const GE_Main::gameState state = GE_Main::instance()->currentState;
    return state == mission_pass || state == mission_fail;
}

}  // namespace

// How far one can look on ground of the level's shape, with a screen of this one.
void GE_GameMap::setViewLimits() {
    const float ratio = RVDeviceData::ratioMultier(), surplus = RVDeviceData::ratioSurplusP();
    const float topMiddle = limits.topMiddle;
    // clang-format off
    switch (level->groundConfig) {
        case GROUND_CONFIG_PROFILE::small2x2:
        case GROUND_CONFIG_PROFILE::tall2x4: {
            // A tall level is a small one with a row of tiles more at both ends.
            const bool isTall = level->groundConfig == GROUND_CONFIG_PROFILE::tall2x4;
            const float further = isTall ? groundTileSize.y : 0.0f;
            limits = {.xOut = 800.0f / (ratio * ratio), .xIn = 950.0f / ((ratio - 1.0f) * 0.5f + 1.0f),
                      .topOut = -385.0f + further, .topIn = 50.0f + further,
                      .topMiddle = isTall ? 150.0f : topMiddle,
                      .bottomOut = -1735.0f - further, .bottomIn = -2500.0f - further,
                      .xForTurn = 1225.0f / ratio, .distance = 3170.0f};
            break;
        }
        case GROUND_CONFIG_PROFILE::square3x3:
            limits = {.xOut = 1060.0f / ratio, .xIn = 1420.0f * ratio - 1525.0f * surplus,
                      .topOut = 80.0f, .topIn = 800.0f, .topMiddle = topMiddle,
                      .bottomOut = -2200.0f, .bottomIn = -3370.0f,
                      .xForTurn = 2400.0f / ratio, .distance = 4200.0f};
            break;
        case GROUND_CONFIG_PROFILE::wide4x2:
            limits = {.xOut = 2000.0f / ratio - 600.0f * surplus, .xIn = 2000.0f * ratio - 2200.0f * surplus,
                      .topOut = -450.0f, .topIn = -50.0f, .topMiddle = 150.0f,
                      .bottomOut = -1420.0f, .bottomIn = -2300.0f,
                      .xForTurn = 2100.0f, .distance = 4200.0f};
            break;
    }
    // clang-format on
    limits.screenRatio = ratio;
}

void GE_GameMap::setUpCamera() {
    setViewLimits();
    goal = {784.3f, goalHeight, -1603.1f};
    zoomLevel = level->initialCameraZoom;
    if (level->initialCameraTarget) {
        goal = level->initialCameraTarget->position() + Vec3(0.0f, goalHeight, -goalHeight);
        place = goal;
    }
    updateCamera(true);
}

void GE_GameMap::setZoom(float zoom) {
    if (!isMatchDecided()) zoomLevel = std::clamp(zoom, 0.0f, 1.0f);
}

Vec2 GE_GameMap::getCamPosition() const {
    const Vec3 seen = view->object().position();
    return {seen.x, seen.z + goalHeight};
}

void GE_GameMap::targetCameraOnObject(const RVBaseObject& object, float focus) {
    if (isMatchDecided()) return;
    focusObject = object;
    focusStrength = {focus, focus};
    focusIsNew = true;
}

void GE_GameMap::targetCameraOnUnit(const GE_BaseUnit& unit, float focus) { targetCameraOnObject(unit, focus); }

// It stands at the edge of most levels, where a near view ends before it.
void GE_GameMap::showWholeHQ() {
    zoomLevel = std::min(zoomLevel, 0.33f);
    if (const GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ()) targetCameraOnObject(*hq, 1.0f);
}

bool GE_GameMap::getGroundCoordinateFromScreenInput(Vec3 screen, Vec3& groundPoint) const {
    static const LayerMask layers = {"groundPlane"};
    const auto hit = Physics::castRay(view->rayThrough(Vec2(screen)), layers, 10000.0f);
    groundPoint = hit ? hit->point : Vec3();
    return hit.has_value();
}

std::optional<Vec3> GE_GameMap::groundUnder(Vec2 screen) const {
    Vec3 point;
    if (!getGroundCoordinateFromScreenInput(Vec3(screen, 0.0f), point)) return std::nullopt;
    return point;
}

// the frame

void GE_GameMap::updateCamera(bool atOnce) {
    if (limits.screenRatio != RVDeviceData::ratioMultier()) setViewLimits();
    zoomLevel = std::min(zoomLevel, nearestZoom());
    secondsSincePan += RVTime::deltaTime;
    const std::optional<Touch> finger = panFinger();
    if (finger) panView(*finger);
    if (focusStrength.x > 0.0f || focusStrength.y > 0.0f) followFocus();
    goal.y = goalHeight;
    keepWithinLimits();

    const float away = (1.0f - zoomLevel) * limits.distance;  // as far up as back: it looks down at 45 degrees
    const float easing = atOnce ? 1.0f : std::min(15.0f * RVTime::deltaTime, 1.0f);
    place += (goal + Vec3(0.0f, away, -away) - place) * easing;

    float shake = 0.0f;
    if (shakeAmplitude > 0.01f) {
        shakeAmplitude -= shakeAmplitude * 0.1f * RVTime::deltaP;
        shakePhase += RVTime::deltaP * 0.5f;
        shake = shakeAmplitude * std::sin(shakePhase);
    }
    view->object().setPosition(place + Vec3(0.0f, shake, 0.0f));
    panFrom = finger ? groundUnder(finger->position) : std::nullopt;
    aimCamera();
    if (zoomPoint) holdZoomPoint(easing);

    if (!overlayView) return;
    overlayView->object().setPosition(view->object().position());
    overlayView->object().setRotation(view->object().rotation());
    overlayView->nearPlane = view->nearPlane;
    overlayView->farPlane = view->farPlane;
    overlayView->fieldOfView = view->fieldOfView;
}

// Two fingers zoom; the one that is left, whichever it is, takes hold where it is then.
std::optional<Touch> GE_GameMap::panFinger() const {
    const std::vector<Touch> fingers = touches();
    return fingers.size() == 1 && !holdingFF ? std::optional(fingers.front()) : std::nullopt;
}

// The ground under the finger stays there.
void GE_GameMap::panView(const Touch& finger) {
    const auto now = groundUnder(finger.position);
    _activePanFingerID = finger.finger;
    if (!now || !panFrom || !isDrag(finger)) return;
    if (focusObject == sign) focusStrength = {};  // his finger knows better
    secondsSincePan = 0.0f;
    const Vec3 moved = *now - *panFrom;
    pannedX += std::abs(moved.x);
    pannedZ += std::abs(moved.z);
    goal -= Vec3(moved.x, 0.0f, moved.z);
}

// Draws the view towards the object until it is well within the screen, and so is the ground below a sign that hangs
// high. What is there already moves nothing.
void GE_GameMap::followFocus() {
    constexpr float wellWithin = 0.75f;  // of the half screen
    focusStrength -= RVTime::deltaTime;
    const auto center = groundUnder(Vec2(screenCenter()));
    if (!focusObject || !center) return;
    const Vec3 target = focusObject->object().position();
    const auto distanceOf = [&](Vec3 place) {
        const Vec2 middle(screenCenter());
        return glm::abs((middle - Vec2(view->toScreen(place))) / middle);
    };
    const Vec2 distance = glm::max(distanceOf(target), distanceOf({target.x, 0.0f, target.z}));
    for (const int axis : {0, 1})
        if (distance[axis] < wellWithin) focusStrength[axis] *= focusIsNew ? 0.0f : 0.9f;
    focusIsNew = false;
    const Vec2 pull = glm::clamp(focusStrength, 0.0f, 1.0f) * distance * RVTime::delta10;
    goal.x += (target.x - center->x) * pull.x;
    goal.z += (target.z - center->z) * pull.y;
}

void GE_GameMap::keepWithinLimits() {
    const float side = between(limits.xOut, limits.xIn, zoomLevel);
    const float middle = 1.0f - std::abs(zoomLevel - 0.5f) * 2.0f;
    const float top = between(limits.topOut, limits.topIn, zoomLevel) - middle * limits.topMiddle;
    const float bottom = between(limits.bottomOut, limits.bottomIn, zoomLevel);
    goal.x = std::clamp(goal.x, -side, side);
    goal.z = std::max(std::min(goal.z, top), bottom);
}

// Nearer to the ground it sees wider, and at the edges it turns a little to the middle.
void GE_GameMap::aimCamera() {
    const float near = 1.0f - std::clamp((place.y - goal.y) / limits.distance, 0.0f, 1.0f);
    const float nearest = near * near * near;
    view->nearPlane = 900.0f - 750.0f * near;
    view->farPlane = (2.5f - near) * limits.distance;
    view->fieldOfView = 10.0f + 7.5f * nearest;
    const float aside = place.x / limits.xForTurn;
    const float pitch = 45.0f - 5.0f * nearest + 5.0f * nearest * (place.z + 1400.0f) / 1024.0f;
    const float yaw = -15.0f * (0.7f * aside + near * near * 0.4f * aside);
    view->object().setEuler({pitch, yaw, 0.0f});
}

// What was under the fingers when they began to zoom comes back under them.
void GE_GameMap::holdZoomPoint(float easing) {
    const auto [screen, before] = *std::exchange(zoomPoint, std::nullopt);
    const auto now = groundUnder(screen);
    if (easing <= 0.0f || !now) return;  // paused, or beside the ground
    const Vec3 slipped(now->x - before.x, 0.0f, now->z - before.z);
    goal -= slipped / easing;
    place -= slipped * easing;
    view->object().setPosition(view->object().position() - slipped * easing);
}

// touches

bool GE_GameMap::isHeldInFront(const Touch& touch) const {
    const RVUIScreenBase* hud = BattleHud::instance().screen();
    return hud && hud->holds(touch.finger);
}

bool GE_GameMap::handleDown(int finger, Vec3 position) {
    if (!holdingFF) BattleField::handleDown(finger, position);
    return false;
}

bool GE_GameMap::handleMoved(Vec3 movement, Vec3 position) {
    if (!holdingFF) BattleField::handleMoved(movement, position);
    return false;
}

bool GE_GameMap::handleUp(int finger, Vec3 position) {
    if (holdingFF) return false;
    BattleField::handleUp(finger, position);
    countSecretTap(position);
    return false;
}

// Behind the paddle wheel of the first level lies a secret: who knocks often enough may play all levels.
void GE_GameMap::countSecretTap(Vec3 position) {
    constexpr float radius = 60.0f, secondsOfJoy = 1000.0f;
    constexpr int knocks = 13;
    if (LevelList::currentLevelNum != 0 || GE_Main::instance()->endlessMode) return;
    const auto point = groundUnder(Vec2(position));
    if (!point || glm::distance(*point, secretPlace) >= radius) return;
    if (++secretTaps != knocks) return;
    GE_Main::instance()->handConsoleCommand_unlocklevels();
    gibFountainSeconds = secondsOfJoy;
}

void GE_GameMap::zoomAround(Vec2 screen) {
    if (const auto point = groundUnder(screen)) zoomPoint = {screen, *point};
}

// A tenth of the screen's width for each finger is the whole way, in or out.
void GE_GameMap::pinch(float share, Vec3 centroid) {
    constexpr float wholeWay = 0.2f;
    if (holdingFF) return;
    zoomAround(Vec2(centroid));
    setZoom(zoomLevel + share / wholeWay * nearestZoom());
}

bool GE_GameMap::handlePinchClose(float magnitude, float ratio, Vec3 centroid) {
    pinch(-magnitude * ratio, centroid);
    return false;
}

bool GE_GameMap::handlePinchOpen(float magnitude, float ratio, Vec3 centroid) {
    pinch(magnitude * ratio, centroid);
    return false;
}

bool GE_GameMap::handleMouseWheel(float steps, Vec3 pointer) {
    if (holdingFF || steps == 0.0f) return false;
    zoomAround(Vec2(pointer));
    const float step = Input::isHeld(Key::Shift) ? 1.0f : 0.1f;
    setZoom(zoomLevel + (steps > 0.0f ? step : -step));
    return false;
}

// keys

void GE_GameMap::readKeys() {
    if (Input::wasPressed(Key::Space))
        if (const GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ()) targetCameraOnObject(*hq, 1.0f);

    const bool fast = Input::isHeld(Key::Shift);
    const float along = fast ? 75.0f : 25.0f, aside = fast ? 105.0f : 35.0f;
    const auto held = [](Key letter, Key arrow) { return Input::isHeld(letter) || Input::isHeld(arrow); };
    if (held(Key::W, Key::Up)) goal.z += along;
    if (held(Key::S, Key::Down)) goal.z -= along;
    if (held(Key::A, Key::Left)) goal.x -= aside;
    if (held(Key::D, Key::Right)) goal.x += aside;

    const float zoomStep = fast ? 1.0f : 0.025f * RVTime::deltaP;
    if (Input::isHeld(Key::Z)) setZoom(zoomLevel - zoomStep);
    if (Input::isHeld(Key::X)) setZoom(zoomLevel + zoomStep);
}
