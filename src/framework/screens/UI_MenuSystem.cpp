/*
 * Delays the switch between screens and fits the interface to the device. A requested key waits in
 * the object until the countdown in onStep runs out and the base class opens the screen. fitCamera
 * works out the scale between pixels and interface units, and fillScreen sizes pictures by it, so
 * the cameras must be fitted before a background is created.
 */
#include "framework/screens/UI_MenuSystem.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/render/Image.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/Palette.h"

void UI_MenuSystem::fields(Fields& f) {
    f("uiCam", uiCam);
    f("uiCam_maskLayers", uiCam_maskLayers);
}

void UI_MenuSystem::init() {
    _instance = this;
    RVCoreSystem::init();
    _currentCam = uiCam;
    if (!isEnabled()) return;
    // Comes before ResetUICameras, which copies this position to the mask camera.
    uiCam->object().setPosition({0.0f, 0.0f, -uiCam->farPlane});
    ResetUICameras();
    for (const ScreenEntry& screen : gameHooks().screens) screen.add(*this, screen.key);
    setShowCustomCursor(false);
}

void UI_MenuSystem::openUIScreen(std::string_view key, std::string_view customInputVal) {
    // A second request before the switch replaces the first and starts the countdown again.
    _delayedScreenOpenDest = key;
    _delayedScreenInputVal = customInputVal;
    _delayedScreenCounter = 2;
    if (!_currentScreen) return;
    _loading = true;
    _currentScreen->object().setActive(false);
}

void UI_MenuSystem::onStep() {
    // From 2, the first step leaves 1 and returns, and the second reaches 0 and goes on. A counter
    // already at 0 means that nothing waits.
    if (_delayedScreenCounter == 0 || --_delayedScreenCounter > 0) return;
    _loading = false;  // before the screen is built: the loading interstitial sets it again meanwhile
    // Copies, because opening the screen may ask for another one and overwrite both members while
    // they are in use.
    const std::string key = _delayedScreenOpenDest, input = _delayedScreenInputVal;
    RVCoreSystem::openUIScreen(key, input);
}

void UI_MenuSystem::trackUIScreen(std::string_view screenName) {
    RVLocalStorage::saveAll();  // the player is between two things, and so is his progress
    gameHooks().logEvent("UI - " + std::string(screenName));
}

void UI_MenuSystem::fitCamera(Camera& camera) {
    constexpr float shorterSide = 768.0f;
    // On 1536 by 2048 pixels the scale is 1536 / 768 = 2, and half the camera's height is 2048 / 2
    // * 0.5 = 512 units.
    _uiScale = static_cast<float>(std::min(Device::width(), Device::height())) / shorterSide;
    camera.orthographicSize = static_cast<float>(Device::height()) / _uiScale * 0.5f;
}

void UI_MenuSystem::ResetUICameras() {
    fitCamera(*uiCam);
    if (!uiCam_maskLayers) return;
    uiCam_maskLayers->object().setPosition(uiCam->object().position());
    fitCamera(*uiCam_maskLayers);
}

void UI_MenuSystem::CreateBG() {
    if (_bg) {
        _bg->setVisible(true);
        return;
    }
    _bg = createSpriteNamed("gBG");
    _bg->setZ(-1.0f);
    fillScreen(*_bg);
    RVMeshUtil::setMeshColorOnGameObject(_bg->object(), Palette::gcol_bgDarken);
}

void UI_MenuSystem::fillScreen(RVBaseObject& picture) {
    constexpr float overlap = 1.1f;  // a little wider than the screen
    const float width = static_cast<float>(Device::width()) / _uiScale;
    const float height = static_cast<float>(Device::height()) / _uiScale;
    // The larger of the two ratios covers the screen both ways without distorting the picture.
    picture.object().setLocalScale(std::max(overlap * width / picture.baseW(), height / picture.baseH()));
}

void UI_MenuSystem::DestructBG(bool justHide) {
    if (!_bg) return;
    if (justHide)
        _bg->setVisible(false);
    else
        _bg->destruct();
}

void UI_MenuSystem::setShowCustomCursor(bool show) {
    showCustomCursor = show;
    const std::optional<Image> picture = show ? readPng(Resources::folder() / "textures/pointer.png") : std::nullopt;
    const Image own = picture.value_or(Image());
    Device::setPointer(own.pixels, own.width, own.height);
}
