// A headless game whose data is loaded, on a device that nobody has played on yet.
#pragma once

#include <vector>

#include "engine/frame/Engine.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Scene.h"
#include "framework/ResetFramework.h"
#include "framework/storage/GE_Settings.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/player/AchievementManager.h"

class LoadedGame {
public:
    explicit LoadedGame(const std::filesystem::path& contentFolder = CONTENT_DIR,
                        const std::filesystem::path& dataFolder = {})
        : engine({.contentFolder = contentFolder, .dataFolder = dataFolder, .fixedStep = true}) {
        RVLocalStorage::reset();
        gameDataHooks() = {};
        GE_GameData::lastLevelLost = GE_GameData::lastLevelEndless = false;

        Component& owner = SceneObject::create("loader").add<Component>();
        const RoutineRef loading = startRoutine(owner, GE_GameData::init());
        while (loading.isRunning()) {
            progress.push_back(loading.progress());
            engine.runFrame();
        }
        failure = loading.failure();
        AchievementManager::InitAchievements();
    }
    ~LoadedGame() { resetFramework(); }  // then, since tests choose options before the game starts

    Engine engine;
    std::vector<int> progress;  // that the loading screen saw
    std::string failure;
};
