/*
 * Shows the pending level and then moves on by itself. Steps add up UI time while the window has
 * focus; once that passes four seconds, goOn() either opens the screen named by the custom input
 * or loads the mission's textures and starts the driver.
 */
#include "frontend/levels/UI_Screen_LoadingInterstitial.h"

#include "driver/CVPlusHelper.h"
#include "driver/GE_Main.h"
#include "engine/platform/Window.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/tools/RVTime.h"
#include "frontend/levels/UIO_PendingLevelDisplay.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UI_Screen_LoadingInterstitial::createScreenArrangement() {
    UI_MenuSystem::instance()->CreateBG();
    UI_MenuSystem::instance()->setLoading(true);  // there is no way back
    CVPlusHelper::SetButtonsActive(false, false);
    auto* display = createCustomObject<UIO_PendingLevelDisplay>("PendingDisplay");
    display->LPZ();
    display->initDisplay();
    _pendingTimer = 0.0f;
    isWaiting = true;
}

void UI_Screen_LoadingInterstitial::onStep() {
    if (!isWaiting || !Window::hasFocus()) return;  // nobody wants to miss how his mission begins
    constexpr float timeToRead = 4.0f;
    _pendingTimer += RVTime::deltaTimeUI;
    if (_pendingTimer <= timeToRead) return;
    // Cleared before goOn(), so later steps return at once and the mission is not started twice.
    isWaiting = false;
    goOn();
}

void UI_Screen_LoadingInterstitial::goOn() {
    if (_customInputVal != "game_normal") {
        UI_MenuSystem::instance()->openUIScreen(_customInputVal);
        return;
    }
    // The textures must be loaded before the driver starts the mission that uses them.
    BruntkeepAssets::LoadMissionTextures();
    UI_MenuSystem::instance()->DestructBG(false);
    GE_Main& driver = *GE_Main::instance();
    driver.startMissionOnSelectedLevel(driver.endlessMode ? "endless" : "normal");
    if (!driver.missionInProgress()) BruntkeepAssets::UnloadMissionTextures();  // its map is not there yet
}
