/*
 * Keeps the stack of open service screens and gives the player's input to the one in front. raise
 * and drop change the stack. Each step first lays the screens out again if the device's size has
 * changed, then hears the player, then runs the base class's step. hearPlayer also decides whether
 * the game may see the input of this frame.
 */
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

bool isInTheAir(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

// The game forgets all sheets when it begins to load, and takes a while until it has its own.
void loadSheets() {
    RVAtlasLoader::loadSheet("spritesheets/", "ui_shared", true);
    RVAtlasLoader::loadSheet("spritesheets/", "ui_depth", true, "Unlit/TransparentWithDepthBuffer");
}

}  // namespace

void ServiceOverlay::onCreate() {
    theOne = this;
    RVDeviceData::init();
    RVAtlasLoader::reset();
    loadSheets();
    startInBackground(TextLayout::prepare);  // or the first text would cost some frames
    Scene::keep(object());
    object().setPosition(farFromTheMenus);
    object().setLayer(Layer("RVUI"));
    init();
    followScreenSize();
}

void ServiceOverlay::raise(HubScreen& screen) {
    // Repeated at each raise, because the game may have forgotten the sheets since the last one.
    loadSheets();
    // Dropped first, so that a screen which is already open moves to the front instead of standing
    // in the list twice. Storeys may get gaps but still rise towards the front: of 1, 2, 3,
    // raising the second leaves 1, 3, 4.
    drop(screen);
    screen.setStorey(shown.empty() ? 1 : shown.back()->storey() + 1);
    shown.emplace_back(screen);
    _currentCam = screen.screenCamera();
}

void ServiceOverlay::drop(const HubScreen& screen) {
    // References to screens that no longer exist are swept out along with the one that leaves.
    std::erase_if(shown, [&](const Ref<HubScreen>& other) { return !other || other == &screen; });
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
    // A copy, because a screen that is raised or dropped during its layout would change the list
    // under the loop.
    const auto open = shown;
    for (const Ref<HubScreen>& screen : open)
        if (screen) screen->layOutAgain();
}

const ServiceOverlay::Heard& ServiceOverlay::heardBy(const HubScreen& screen) const {
    static const Heard nothing;
    return _currentScreen == &screen ? heard : nothing;
}

void ServiceOverlay::hearPlayer() {
    const bool isOpen = !shown.empty();
    const Ref<RVUIScreenBase> before = std::exchange(_currentScreen, isOpen ? shown.back() : nullptr);
    // The screen that was in front until now lets go of its input before another one takes over.
    if (before && before != _currentScreen) before->letGo();
    _currentCam = _currentScreen ? _currentScreen->screenCamera() : nullptr;
    heard = {{Input::touches().begin(), Input::touches().end()}, Input::wheel()};
    const bool used = _currentScreen && handleUserInput();
    // Tested once more, since the handling of the touches may have taken the screen away. isOpen
    // still tells how things stood before that.
    if (isOpen && Input::wasPressed(Key::Back) && _currentScreen) _currentScreen->goBackHandler();

    if (before && shown.empty()) {
        Input::letGo();  // a finger that rests on the glass would keep the game deaf
        _currentScreen = nullptr;
    }
    const bool isTouched = !std::ranges::all_of(Input::touches(), isInTheAir) || Input::isHeld(Key::Back);
    // Input that was kept once stays kept until every touch has ended and the back key is up. When
    // Back closes the last screen, isOpen is still true in this frame; in the next it is false,
    // but as long as the key counts as held the game hears nothing of it.
    keepsInput = isOpen || used || (keepsInput && isTouched);
    if (keepsInput) Input::keepFromOthers();
}
