// A wave of a campaign mission: a delay, then events one after the other, then a pause before the next wave.
//
// Events run in groups. All spawn events of the current group run side by side; besides, the first pending event runs
// whatever its group. An event may hold back all that stand behind it until it is done.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "gamedata/missions/MissionBattle.h"

class RVBaseObject;

class GE_WaveEvent {
public:
    enum class ENUM_EventType { spawn, msg, engineEvent, customDeploy, waitCondition, clearMessages, BruntModeSetter };

    ENUM_EventType eventType{};
    std::string eventMSG, engineEvent, customDeploy, waitCondition;  // one of them, by type
    std::string lesson;  // what the player is told while a condition waits for him
    bool BruntEnableDisable = false;
    std::string BruntSpawnerProfile;

    float initialDelay = 0.0f;       // seconds
    float duration = 0.0f;           // of what is not a spawn; done once it is below 0
    bool waitBeforeProceed = false;  // holds back the events behind it

    // enemies
    std::string unitType;
    int unitCount = 0;  // still to come
    int path = -1;
    float emitEvery = 0.0f;   // seconds
    int cluster = 0;          // so many come close together; 0: no pauses
    float clusterGap = 0.0f;  // seconds between clusters
    int unitSpawnGroup = 0;
    EnemyMood mood;

    void initSpawn() { _emitTimer = emitEvery; }  // the first one comes without a wait
    void updateWaveEvent(float dt, MissionBattle& battle);
    void remind(float dt, MissionBattle& battle);  // of the lesson, again and again
    bool isComplete(MissionBattle& battle) const;
    void doSkipSpawn(MissionBattle& battle);  // pays for all that would still have come

private:
    void updateSpawn(float dt, MissionBattle& battle);
    void doSpawn(MissionBattle& battle);
    void showMessage(MissionBattle& battle);

    float _emitTimer = 0.0f;
    int _clusterCounter = 0;
    float _hastedClearDelayBuffer = 0.0f;  // seconds that it waited on an empty map
    bool _didSendEvent = false;
    bool _msgTxtSent = false;
    float _secondsToReminder = 0.0f;
    bool _overrideEventComplete = false;
};

constexpr auto enumNames(GE_WaveEvent::ENUM_EventType) {  // as missions write them
    return std::to_array<std::string_view>(
        {"spawn", "msg", "engineEvent", "customDeploy", "waitCondition", "clearMessages", "setBruntSpawner"});
}

class GE_MissionWave {
public:
    float initialDelay = 0.0f;  // seconds before its events begin
    float leadOut = 0.0f;       // seconds that it lasts after them while enemies remain
    std::string tag;
    int waveNum = 0;  // from 1

    void addEvent(GE_WaveEvent event);
    const std::vector<std::shared_ptr<GE_WaveEvent>>& getWaveEvents() const { return _waveEvents; }

    void updateWave(float dt, MissionBattle& battle);
    bool waveComplete(const MissionBattle& battle);                // on an empty map it doesn't wait for its lead-out
    bool allEnemiesKilled() const { return _waveEvents.empty(); }  // all were sent, rather

    void skipWaveContent(MissionBattle& battle);  // pays for all enemies that have not come yet
    void clearWaveContent();
    void clearEarlierMessageEvents();  // ends the events that have had their turn

    void cleanUp();
    Ref<RVBaseObject> _spawnWarning;  // goes with the wave

private:
    void runEvents(float dt, MissionBattle& battle);

    // Pending ones, first to last. Shared: an event may clear or skip the very wave that runs it.
    std::vector<std::shared_ptr<GE_WaveEvent>> _waveEvents;
    int _currentSpawnGroup = 0;
    size_t visitedCount = 0;  // of those, how many have had their turn in this frame
};
