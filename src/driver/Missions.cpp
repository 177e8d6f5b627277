// How the game gets from the menus into a mission, and back.
#include "driver/BattleMap.h"
#include "driver/DeviceClass.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"

// Puts all five factors back to 1, the developers' one included, so no pause or slow motion
// carries over into the next mission.
void GE_Main::resetTimeScales() {
    baseTimeScale = pauseTimeScaleMultiplyer = engineTimeScaleMultiplier = debugTimeScaleMultiplier =
        ffTimeScaleMultiplier = 1.0f;
}

// The old battle is closed before the new values are set, and beginPendingLevel() then works from
// these members alone.
void GE_Main::startNewGame(const Mission& mission) {
    closeGame();
    currentMap = mission.map;
    currentMission = mission.type;
    GE_GameData::currentLevelNum = mission.levelNumber;
    currentWorldNum = mission.worldNumber;
    beginPendingLevel();
}

void GE_Main::launchTutorial() { startNewGame({.map = "tutorial"}); }

void GE_Main::startMissionOnSelectedLevel(std::string_view type) {
    // Everything is copied into a Mission first. restartLevel() passes a view of currentMission,
    // which startNewGame() overwrites.
    startNewGame({.map = currentMap,
                  .type = std::string(type),
                  .levelNumber = GE_GameData::currentLevelNum,
                  .worldNumber = currentWorldNum});
}

void GE_Main::restartLevel() { startMissionOnSelectedLevel(currentMission); }

void GE_Main::beginPendingLevel() {
    // The launch sets the map to "tutorial", so the second pass through here doesn't come back to
    // this branch.
    if (currentMap.empty()) {
        launchTutorial();
        return;
    }
    // Has to come before the map is loaded, so that the new battle is built with the lower class.
    DeviceClass::stepDownIfTooSlow();
    const bool isTutorial = currentMap == "tutorial" && !endlessMode;
    currentState = gameState::mission_running;
    Resources::keepAll(true);
    // Level 0 brings tech level 1, level 1 brings 2; endless missions bring none.
    newTechlevel = endlessMode ? 0 : GE_GameData::currentLevelNum + 1;
    gameMap->setTutorialMode(isTutorial);
    // The map "harbour" with the type "endless" asks for "missions/harbour_endless".
    if (!gameMap->loadMapAndMission(currentMap, "missions/" + currentMap + "_" + currentMission)) {
        logWarning("the mission '{}' can't be played yet", currentMap);
        // Takes back the running state and the hold on resources set above before the player
        // returns to the level select.
        closeGame();
        menuSystem->openUIScreen("levelSelect", "missionMissing");
        return;
    }
    menuSystem->openUIScreen("gameplay");
    if (isTutorial)
        gameMap->hideSpawnPlacements();
    else
        gameMap->spawnRevuriza(autoStart);
    gameMap->beginMission();
}

// Also runs before each new mission, so it has to work when no battle is open. The hold on
// resources ends last, after the map that uses them has been cleared.
void GE_Main::closeGame() {
    soundManager->setMusic("music_menu");
    logInfo("--- called close game");
    resetTimeScales();
    currentState = gameState::menu;
    gameMap->clearMap();
    Resources::keepAll(false);
}

void GE_Main::endLevel() {
    gameMap->EnableFF(false);
    closeGame();
    gameMap->closeGame();
    // New seeds come only when a level is left this way; a restart keeps the old ones.
    GE_GameData::GenerateNewBulletinSeeds();
    menuSystem->openUIScreen("levelSelect");
}

void GE_Main::pauseGame() {
    gameMap->EnableFF(false);
    pauseTimeScaleMultiplyer = 0.0f;
    // Fast-forward is dropped here, so a resumed mission goes on without it.
    ffTimeScaleMultiplier = 1.0f;
    currentState = gameState::mission_paused;
}

void GE_Main::resumeGame() {
    pauseTimeScaleMultiplyer = 1.0f;
    if (isPaused()) currentState = gameState::mission_running;
}

void GE_Main::missionFail() {
    // The state changes first, so missionRunning() is already false while the map suspends the
    // mission.
    currentState = gameState::mission_fail;
    const int wave = gameMap->suspendMission();
    logInfo("@@@ FAILED - wave: {}", wave);
}

std::string GE_Main::handConsoleCommand_unlocklevels() {
    if (RVLocalStorage::getCurrentSaveSlot() == RVLocalStorage::noSlot) return "can't unlock levels - no save slot set";
    RVLocalStorage::setInt("unlockOverride", 1);
    const RVUIScreenBase* screen = menuSystem->getCurrentScreen();
    // An open level select is opened again so that it is built with the override in place.
    if (screen && screen->screenKey == "levelSelect") menuSystem->openUIScreen("levelSelect");
    return "";
}
