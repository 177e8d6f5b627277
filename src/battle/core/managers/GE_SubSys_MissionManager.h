// Plays the mission: the waves of a campaign mission one after the other, or endless ones made from a budget.
#pragma once

#include <string_view>
#include <vector>

#include "framework/screens/RVSubSystem.h"
#include "gamedata/missions/GE_EndlessPath.h"
#include "gamedata/missions/GE_MissionWave.h"

class GE_SubSys_MissionManager : public RVSubSystem {
public:
    enum class missionType { normal, endless };
    enum class missionState { suspended, running };  // won or lost is the map's to say

    static GE_SubSys_MissionManager* instance() { return _instance.get(); }

    void init(RVCoreSystem* parentSystem) override;
    void onStep() override;

    // the mission; false if there is none to play
    void clearMissionData();
    bool loadMission(std::string_view path);
    bool loadEndlessMission(std::string_view path);
    void beginMission() { _currentMissionState = missionState::running; }
    void setMissionState(missionState state) { _currentMissionState = state; }
    missionState getMissionState() const { return _currentMissionState; }
    bool missionIsRunning() const { return _currentMissionState == missionState::running; }
    int startingCash = 0;

    // waves
    int currentWave() const { return _currentWave; }  // from 0
    void setCurrentWave(int wave) { _currentWave = wave; }
    int totalWaves() const { return _totalWaves; }  // 0 in endless missions
    int displayedCurrentWave() const { return _displayedCurrentWave; }
    const std::vector<GE_MissionWave>& getWaves() const {
        return _missionWaves;
    }  // still to play, the current one first
    bool hasSpawnedAllEnemies() const { return _currentMissionType == missionType::normal && _missionWaves.empty(); }
    float currentWaveDelay() const { return _missionWaves.empty() ? 0.0f : _missionWaves.front().initialDelay; }
    float currentWaveLeadout() const { return _missionWaves.empty() ? 0.0f : _missionWaves.front().leadOut; }
    bool currentWaveEnemiesKilled() const { return !_missionWaves.empty() && _missionWaves.front().allEnemiesKilled(); }
    bool currentMissionHasLatentTechUnlockEvent() const;

    // shortcuts
    void hurryWave();  // begins it now, and pays for the seconds saved
    void skipWaveLeadout();
    void waveSkip();  // pays for all that would still have come
    void clearRemainingWaves();
    void clearEarlierMessageEvents();

private:
    void runNormalMission();
    void updateWaveNumDisplay(int current, int total);

    // endless waves (EndlessWaves.cpp)
    void runEndlessMission();
    void runEndlessPath(GE_EndlessPath& path);
    void beginWave(GE_EndlessPath& path) const;
    bool isAllowed(const GE_EndlessPath& path, const GE_EndlessUnit& unit) const;
    GE_EndlessUnit* chooseUnit(GE_EndlessPath& path, int& cheapest) const;
    GE_EndlessUnit* nextOfCluster(GE_EndlessPath& path) const;
    bool spawn(GE_EndlessPath& path, GE_EndlessUnit& unit) const;
    void startNextEndlessWave();

    inline static Ref<GE_SubSys_MissionManager> _instance;

    missionType _currentMissionType = missionType::normal;
    missionState _currentMissionState = missionState::suspended;
    std::vector<GE_MissionWave> _missionWaves;
    int _currentWave = -1, _totalWaves = 0;
    int _displayedCurrentWave = -1, _displayedTotalWaves = -1;

    std::vector<GE_EndlessPath> _endlessPaths;
    float _endlessModeWaveLeadout = 0.0f;  // seconds
    float _endlessWaveTimer = 0.0f;        // of the current wave
    float maxEndlessWaveDuration = 0.0f, maxEndlessWaveDurationInc = 0.0f;
    bool _didFireTowerReveal = false;
};
