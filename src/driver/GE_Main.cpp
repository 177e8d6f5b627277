/*
 * Starts the game and then drives it frame by frame. onCreate() hooks up the device's events and
 * opens the first loading screen, LoadData() brings up settings, services, assets and game data in
 * steps, and loadFinished then lets the focus and quit events through. In each step the clock is
 * set before input is handed out, so whatever reacts to a touch sees the times of the current
 * frame. The speed comes from five factors that pausing, fast-forward and others change
 * separately.
 */
#include "driver/GE_Main.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "driver/BattleMap.h"
#include "driver/CVPlusHelper.h"
#include "driver/DeviceClass.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Fields.h"
#include "engine/storage/Preferences.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/CloudCopy.h"
#include "platform/StoreServices.h"
#include "platform/TRV_LocalNotifications.h"
#include "platform/TRV_ScoresAndAchievements.h"

namespace {

constexpr int done = 100;  // the last progress of every loader

// One that ends early would leave the loading screen for ever.
void checkLoader(const RoutineRef& loader) {
    // A loader that has stopped below 100 has either failed or returned early. Without this check,
    // the loops in LoadData() would wait for it endlessly.
    if (loader.isRunning() || loader.progress() >= done) return;
    throw std::runtime_error(loader.failure().empty() ? "loading ended too early" : loader.failure());
}

}  // namespace

void GE_Main::fields(Fields& f) {
    f("menuSystem", menuSystem);
    f("gameMap", gameMap);
    f("assets", assets);
    f("soundManager", soundManager);
    f("notices", noticeAddress);
    f("debugConsole", debugConsole);
}

void GE_Main::onCreate() {
    _instance = this;
    currentPerformanceSetting = performanceSetting::extreme;
    currentGibSetting = gibsSetting::off;
    SupportsLights = false;
    // The callback holds a Ref and not a bare pointer, so it can tell when the driver is gone.
    // Changes of focus during loading are passed over here; LoadData() makes up for them at its
    // end.
    Device::onFocusChanged([driver = Ref(this)](bool hasFocus) {
        if (driver && driver->loadFinished) hasFocus ? driver->focusRegained() : driver->focusLost();
    });
    Device::onQuit([driver = Ref(this)] {
        // Before loading is done the stored settings may not have been read yet, and saving would
        // put the defaults in their place.
        if (!driver || !driver->loadFinished) return;
        GE_Settings::SaveData();  // the options may be open
        Preferences::flushForGood();
    });
    RVDeviceData::init();
    assets->initialInit();
    menuSystem->init();
    menuSystem->openUIScreen("preGameLoading");
}

Routine GE_Main::LoadData() {
    GE_Settings::LoadData();
    const StoreKeys keys = StoreKeys::read();
    TRV_BugTracking::Initialize(keys.crashReports, GE_GameData::game_version_string);
    Analytics::Init(keys.analytics);
    CloudCopy::rememberInstallDate();
    co_yield 2;
    Device::setMaySleep(false);
    co_yield 5;
    Device::setTargetFrameRate(60);
    co_yield 10;

    // Overwrites the lighting quality among the settings, so it has to come after they are loaded.
    DeviceClass::takeStored();  // whatever quality was chosen
    currentGibSetting = static_cast<gibsSetting>(GE_GameData::getGibAmount());
    co_yield 15;
    TRV_ScoresAndAchievements::Initialize();
    co_yield 20;

    // The loader runs as a routine of its own, and this one only looks at its progress once a
    // step.
    const RoutineRef assetLoader = startRoutine(*this, assets->init());
    while (assetLoader.progress() < done) {
        checkLoader(assetLoader);
        // Maps the loader's 0 to 100 onto 30 to 70: at 50 the bar shows 30 + 50 * 40 / 100 = 50.
        co_yield 30 + assetLoader.progress() * 40 / done;
    }
    const RoutineRef dataLoader = startRoutine(*this, GE_GameData::init());
    while (dataLoader.progress() < done) {
        checkLoader(dataLoader);
        // Maps the second loader onto 70 to 90, so that its 50 shows as 80.
        co_yield 70 + dataLoader.progress() * 20 / done;
    }
    gameMap->init();
    co_yield 95;

    AchievementManager::InitAchievements();
    CheckDaysOfPlay();
    startRoutine(*this, followScreenSize());
    if (!noticeAddress.empty()) TRV_LocalNotifications::Initialise(noticeAddress);
    // From here on the focus callback acts. If the window is in the background now, the
    // focusLost() below also sets leftAt, without which the next focusRegained() would return at
    // once.
    loadFinished = true;
    // Who has left while the game was loading may have come back already.
    Window::hasFocus() ? soundManager->pauseMusic(CVPlusHelper::IsCVPOverlayActive()) : focusLost();
    co_yield done;
}

// A layout is made for one size of the screen: when the player has changed that, the open one is made anew.
Routine GE_Main::followScreenSize() {
    const auto size = [] { return std::pair(Device::width(), Device::height()); };
    while (true) {
        RVDeviceData::init();
        menuSystem->ResetUICameras();
        const auto laidOut = size();
        // The lambda keeps a copy of the old size and compares it with the present one each time
        // it is asked.
        co_await until([=] { return size() != laidOut; });

        // Starts from the old size, which differs by now, so at least one pause follows. The loop
        // ends once the size has stayed the same for 0.2 s. Real seconds are used because game
        // time may stand still.
        auto latest = laidOut;
        while (latest != size()) {  // he may still be pulling at the window
            latest = size();
            co_await realSeconds(0.2f);
        }
        co_await until([this] { return !menuSystem->Loading(); });
        menuSystem->DestructBG(false);
        const RVUIScreenBase* screen = menuSystem->getCurrentScreen();
        // Only menus are opened anew, with their own key and input; during a mission the open
        // screen stays.
        if (screen && !missionInProgress()) menuSystem->openUIScreen(screen->screenKey, screen->readCustomInputVal());
    }
}

// GE_Settings::LightingQuality must be set before this call, because the renderer takes its
// quality from there and not from the parameter. DeviceClass::set() keeps to that order.
void GE_Main::SetHighQualityMode(bool highQuality) {
    SupportsLights = highQuality;
    Renderer::setQuality(GE_Settings::LightingQuality);
    Material::setGlobal("_HIGH_QUALITY_MODE", highQuality ? 1.0f : 0.0f);
    gameMap->showLights(highQuality);
    QualitySettingsChanged();
}

void GE_Main::QualitySettingsChanged() { Device::setVerticalSync(GE_Settings::VSyncCount); }

// Changes the amount in use and hands it to GE_GameData, where LoadData() fetches it at the next
// start.
void GE_Main::SetGibsAmount(gibsSetting amount) {
    currentGibSetting = amount;
    GE_GameData::setGibAmount(static_cast<int>(amount));
}

void GE_Main::makeDebugConsole() {
    if (_hasDebugConsole || !debugConsole) return;
    _hasDebugConsole = true;
    debugConsole->copy();
}

void GE_Main::onStep() {
    // Real time is measured, since slow motion or fast-forward would distort the scaled one. Menus
    // and paused missions don't count towards the device's class.
    if (missionRunning()) DeviceClass::addFrame(Time::unscaledDelta());
    setTimes();
    // Runs from 0 to 1000 and then starts again at 0.
    ++soundManager->frameID %= 1001;
    routeInput();
    CheckEscapeButton();
}

void GE_Main::setTimes() {
    // A single 0 among the factors stops the game, whatever the others are. Fast-forward at 4
    // during slow motion at 0.5 gives a speed of 2.
    speed.set(baseTimeScale * pauseTimeScaleMultiplyer * engineTimeScaleMultiplier * debugTimeScaleMultiplier *
              ffTimeScaleMultiplier);

    constexpr float longestStep = 0.09996f;  // of game time: after a stall, nothing leaps
    const float scale = Time::scale();
    RVTime::deltaTime = std::min(Time::delta(), longestStep);
    // Worked out from the capped step, so it is capped too: at a scale of 4 it never exceeds about
    // 0.025 s. While the scale is 0 the result is 0 and nothing is divided.
    RVTime::deltaTimeUnscaled = scale > 0.0f ? RVTime::deltaTime / scale : 0.0f;
    // Counts in sixtieths of a second: a step of 1/60 s gives 1, and the longest step just under
    // 6.
    RVTime::deltaP = scale > 0.0f ? RVTime::deltaTime * 60.0f : 0.0f;
    // These are shares of a way to go in one step. The limit of 1 keeps a slow frame from
    // overshooting the goal: a deltaP of 3 would give 1.5 here.
    RVTime::delta50 = std::min(RVTime::deltaP * 0.5f, 1.0f);
    RVTime::delta25 = std::min(RVTime::deltaP * 0.25f, 1.0f);
    RVTime::delta20 = std::min(RVTime::deltaP * 0.2f, 1.0f);
    RVTime::delta10 = std::min(RVTime::deltaP * 0.1f, 1.0f);

    // While the game stands still, menus go on with the last step.
    RVTime::deltaTimeUI = RVTime::deltaTime;
    if (RVTime::deltaTimeUI > 0.0f) RVTime::deltaPUI = RVTime::deltaTimeUI * 60.0f;
    RVTime::delta25UI = std::min(RVTime::deltaPUI * 0.5f, 1.0f);
}

void GE_Main::routeInput() {
    // The menus are asked first, in every state of the game; the battle gets only the input that
    // they leave, and only while it runs.
    const bool used = menuSystem->handleUserInput();
    if (missionRunning() && !used) gameMap->handleUserInput();
}

void GE_Main::CheckEscapeButton() {
    const bool isHeld = Input::isHeld(Key::Back);
    if (isHeld && !androidBackIsDown) {
        if (menuSystem->Loading()) return;  // a key that is still held then acts on the new screen
        if (RVUIScreenBase* screen = menuSystem->getCurrentScreen()) screen->goBackHandler();
    }
    androidBackIsDown = isHeld;
}
