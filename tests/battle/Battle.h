// A battle of the whole game, without menus: a level, its mission, and a team. Headless unless a picture is wanted.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Scene.h"
#include "framework/FingerTap.h"
#include "framework/ResetFramework.h"
#include "frontend/GameStart.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// Owns the engine and brings the game to the point where a level can begin. Make one, call
// begin(), then move time on with run(), runSeconds() or waitFor(); nothing advances between those
// calls.
class Battle {
public:
    explicit Battle(Display display = Display::Headless, int width = 1365, int height = 768)
        : engine({.display = display,
                  .width = width,
                  .height = height,
                  .density = phoneDensity,
                  .contentFolder = CONTENT_DIR,
                  .fixedStep = true}) {
        // Clears what an earlier battle in the same process left behind. The destructor does the
        // same while the engine still exists, since members go after its body.
        resetFramework();
        connectGame();
        // Seeded before the scene loads, so that random draws made while loading repeat as well.
        Random::seed(seed());
        Scene::load(1);
        while (!GE_Main::instance() || !GE_Main::instance()->loadFinished) engine.runFrame();
        if (SceneObject* menus = Scene::root().find("menus")) menus->setActive(false);
        // The slot is chosen before the first hero is created and joins the team.
        GE_GameData::chooseSlot(0);
        BruntkeepAssets::LoadMissionTextures();  // as the loading screen does
        hire(ENUM_HeroClass::engineer);
    }
    ~Battle() { resetFramework(); }

    void hire(ENUM_HeroClass kind) {
        const HeroRecord hero = GE_GameData::createNewHero(kind);
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::createDefaultArmourForHero(*hero);
        GE_GameData::addHeroToTeam(hero);
    }

    void begin(std::string_view map, int levelNumber = 0, std::string_view type = "normal") {
        // Set before the game starts, so that the start already finds the right mode.
        GE_Main::instance()->endlessMode = type == "endless";
        GE_Main::instance()->startNewGame(
            {.map = std::string(map), .type = std::string(type), .levelNumber = levelNumber});
    }
    void takePicture(const std::string& name) {
        std::filesystem::create_directories("pictures");
        engine.capture("pictures/" + name + ".png");
    }
    void run(int frames) {
        while (frames-- > 0) engine.runFrame();
    }
    // Fractions of a frame are cut off: 1.5 s gives 90 frames, 0.01 s gives none.
    void runSeconds(float seconds) { run(static_cast<int>(seconds * 60.0f)); }
    template <class Condition>
    bool waitFor(const Condition& condition, float mostSeconds) {  // false: it did not happen in time
        // The condition is asked before each frame and once more at the end, so it may come true
        // in the very last frame. It can be called again after it held and should have no side
        // effects.
        for (int frames = static_cast<int>(mostSeconds * 60.0f); frames > 0 && !condition(); --frames) run(1);
        return condition();
    }

    // These follow the instance pointers directly, so the managers must exist; call begin() first.
    GE_GameMap& map() { return *GE_GameMap::instance(); }
    GE_SubSys_UnitManager& units() { return *GE_SubSys_UnitManager::instance(); }
    GE_SubSys_MissionManager& mission() { return *GE_SubSys_MissionManager::instance(); }
    GE_BaseTower& tower(size_t index) { return *units().getTowers().at(index)->asTower(); }

    // Tests hold with any: SEED=3 ./test -R battle
    static uint64_t seed() {
        const char* wanted = std::getenv("SEED");
        // Without SEED the seed is 7. A value that does not begin with a number counts as 0.
        return wanted ? std::strtoull(wanted, nullptr, 10) : 7;
    }

    Engine engine;
};
