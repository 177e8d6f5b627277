// The game's driver: starts the game, sets its clock, hands out touches and the back key, and looks after the game
// while the player is away. There is one, from the first scene to the end.
#pragma once

#include <ctime>
#include <optional>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

class BattleMap;
class BruntkeepAssets;
class RVSoundManager;
class Template;
class UI_MenuSystem;

class GE_Main : public Component {
public:
    enum class gameState { menu, mission_running, mission_paused, mission_pass, mission_fail };
    enum class performanceSetting { low, medium, high, extreme };
    enum class gibsSetting { off, low, medium, high };

    static GE_Main* instance() { return _instance.get(); }

    // Everything that takes time at the start, a step a frame, up to a progress of 100. The first loading screen runs
    // it; it fails with a message for the player.
    Routine LoadData();
    bool loadFinished = false;

    // state of the game
    gameState currentState = gameState::menu;
    bool missionInProgress() const { return currentState != gameState::menu; }
    bool missionRunning() const { return currentState == gameState::mission_running; }
    bool isPaused() const { return currentState == gameState::mission_paused; }
    void pauseGame();   // and ends fast-forward
    void resumeGame();  // a mission that has ended stays so
    void missionPass() { currentState = gameState::mission_pass; }
    void missionFail();

    // into a mission and back (Missions.cpp)
    struct Mission {
        std::string map;  // a level's name
        std::string type = "normal";  // or "endless"
        int levelNumber = 0, worldNumber = 1;
    };
    void startNewGame(const Mission& mission);
    void launchTutorial();
    void startMissionOnSelectedLevel(std::string_view type);
    void restartLevel();
    void closeGame();  // ends the battle; the caller opens the next screen
    void endLevel();   // and leads back to the level select
    std::string handConsoleCommand_unlocklevels();  // a message if it can't be done

    // the mission that is being played, or will be next; its level's number is GE_GameData::currentLevelNum
    std::string currentMap;      // a level's name; empty for the tutorial
    std::string currentMission;  // "normal" or "endless"
    std::string selectedLevel;   // on the level select screen
    int currentWorldNum = 1;
    bool endlessMode = false;
    void SetEndless(bool isEndless) { endlessMode = isEndless; }
    bool autoStart = false;  // levels are played by the team that they recommend
    bool heroAI = false;     // all heroes decide for themselves, as clones do
    int newTechlevel = 0;    // that the mission in play brings; 0: none

    // for developers
    void makeDebugConsole();  // once
    bool DebugConsoleActivated() const { return _hasDebugConsole; }
    void RegisterCheated() {}  // nobody minds

    // The game's speed is the product of these.
    float baseTimeScale = 1.0f;
    float pauseTimeScaleMultiplyer = 1.0f;   // 0 while paused
    float engineTimeScaleMultiplier = 1.0f;  // slow motion, or 0 while a hero is mourned
    float debugTimeScaleMultiplier = 1.0f;
    float ffTimeScaleMultiplier = 1.0f;  // 4 in fast-forward

    // What this device can show, and what the player wants to see; battles read it.
    inline static performanceSetting currentPerformanceSetting = performanceSetting::extreme;
    inline static gibsSetting currentGibSetting = gibsSetting::off;
    inline static bool SupportsLights = false;
    void SetHighQualityMode(bool highQuality);
    void QualitySettingsChanged();
    void SetGibsAmount(gibsSetting amount);

    static constexpr int stepOrder = -1;  // all that steps after it reads this frame's times, and sees the touches done
    void onCreate() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    void beginPendingLevel();
    void resetTimeScales();

    // steps of a frame
    void setTimes();
    void routeInput();
    void CheckEscapeButton();

    Routine followScreenSize();

    // the player comes and goes (Absence.cpp)
    void CheckDaysOfPlay();
    void focusLost();
    void focusRegained();

    inline static Ref<GE_Main> _instance;

    Ref<UI_MenuSystem> menuSystem;
    Ref<BattleMap> gameMap;
    Ref<BruntkeepAssets> assets;
    Ref<RVSoundManager> soundManager;
    const Template* debugConsole = nullptr;
    bool _hasDebugConsole = false;
    std::string noticeAddress;  // on the web

    TimeScaleFactor speed{"game"};
    bool androidBackIsDown = false;  // one action a press, however long it lasts
    std::optional<std::time_t> leftAt;  // none while the player is here
};
