#include "service/screens/ServiceOverlay.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/routines/Later.h"
#include "engine/scene/Scene.h"
#include "engine/text/TextLayout.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/tools/RVDeviceData.h"
#include "service/screens/HubScreen.h"

namespace {

constexpr Vec3 farFromTheMenus{0.0f, 20000.0f, 0.0f};
constexpr float depth = 8000.0f;           // of all screens together, in front of each other
constexpr float depthOfAScreen = 1000.0f;  // as the menus' camera sees

bool isInTheAir(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

}  // namespace

void ServiceOverlay::onCreate() {
    theOne = this;
    RVDeviceData::init();
    if (!RVAtlasLoader::checkSpriteExists("gWhiteSquare")) RVAtlasLoader::reset();
    RVAtlasLoader::loadSheet("spritesheets/", "ui_shared", true);
    RVAtlasLoader::loadSheet("spritesheets/", "ui_depth", true, "Unlit/TransparentWithDepthBuffer");
    startInBackground(TextLayout::prepare);  // or the first text would cost some frames
    Scene::keep(object());
    object().setPosition(farFromTheMenus);
    object().setLayer(Layer("RVUI"));
    init();
    constexpr int overTheGame = 20;  // the menus' cameras have 10 and 11
    _currentCam = addCamera("RVUI", overTheGame);
    maskCamera = addCamera("RVUIMask", overTheGame + 1);
    followScreenSize();
}

Camera& ServiceOverlay::addCamera(std::string_view layer, int order) {
    SceneObject& holder = SceneObject::create("camera", &object());
    holder.setLocalPosition({0.0f, 0.0f, -depth});
    Camera& camera = holder.add<Camera>();
    camera.orthographic = true;
    camera.farPlane = depth + depthOfAScreen;
    camera.clear = CameraClear::DepthOnly;
    camera.layers = Layer(layer);
    camera.order = order;
    return camera;
}

void ServiceOverlay::raise(HubScreen& screen) {
    if (bottom == &screen) return;
    drop(screen);
    const auto place = static_cast<float>(shown.size() + 1);  // in front of the one that stands on the game's menus
    screen.object().setLocalPosition({0.0f, 0.0f, -depthOfAScreen * place});
    shown.emplace_back(screen);
}

void ServiceOverlay::drop(const HubScreen& screen) {
    std::erase_if(shown, [&](const Ref<HubScreen>& other) { return other == &screen; });
}

void ServiceOverlay::onStep() {
    followScreenSize();
    hearPlayer();
    RVCoreSystem::onStep();
}

void ServiceOverlay::followScreenSize() {
    const std::pair size(Device::width(), Device::height());
    if (laidOutFor == size) return;
    laidOutFor = size;
    UI_MenuSystem::fitCamera(*_currentCam);
    UI_MenuSystem::fitCamera(*maskCamera);
    const auto open = shown;
    for (const Ref<HubScreen>& screen : open)
        if (screen) screen->layOutAgain();
    if (bottom && bottom->isShown()) bottom->layOutAgain();
}

void ServiceOverlay::hearPlayer() {
    const bool isOpen = !shown.empty();
    _currentScreen = isOpen ? shown.back() : bottom;
    const bool used = _currentScreen && handleUserInput();
    if (isOpen && Input::wasPressed(Key::Back) && _currentScreen) _currentScreen->goBackHandler();

    const bool isTouched = !std::ranges::all_of(Input::touches(), isInTheAir) || Input::isHeld(Key::Back);
    keepsInput = isOpen || used || (keepsInput && isTouched);
    if (keepsInput) Input::keepFromOthers();
}
