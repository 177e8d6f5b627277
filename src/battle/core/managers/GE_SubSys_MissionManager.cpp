/*
 * Steps the mission while its state is running, and hands each frame to the campaign waves or the
 * endless ones, as set by the load method called last. Campaign waves form a queue: the front one
 * is updated, and once complete it is cleaned up and erased, so an empty queue means that all have
 * been played. Both modes report their numbers through updateWaveNumDisplay(), which acts only on
 * a change. The shortcuts mostly work by changing the wave at the front.
 */
#include "battle/core/managers/GE_SubSys_MissionManager.h"

#include <algorithm>

#include "battle/field/BattleField.h"
#include "battle/field/BattleHud.h"
#include "engine/log/Log.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/missions/GE_MissionLoader.h"

void GE_SubSys_MissionManager::init(RVCoreSystem* parentSystem) {
    RVSubSystem::init(parentSystem);
    _instance = this;
}

void GE_SubSys_MissionManager::clearMissionData() {
    for (GE_MissionWave& wave : _missionWaves) wave.cleanUp();
    _missionWaves.clear();
    _endlessPaths.clear();
    _totalWaves = 0;
    // No real wave number is -1, so the next mission refreshes the display even if it starts with
    // the same numbers.
    _displayedCurrentWave = _displayedTotalWaves = -1;
}

bool GE_SubSys_MissionManager::loadMission(std::string_view path) {
    _currentMissionType = missionType::normal;
    _currentWave = 0;
    GE_MissionLoader loader;
    _missionWaves = loader.loadMission(path);
    _totalWaves = static_cast<int>(_missionWaves.size());
    startingCash = loader.startingCash;
    return !_missionWaves.empty();
}

void GE_SubSys_MissionManager::onStep() {
    if (!missionIsRunning()) return;
    if (_currentMissionType == missionType::normal)
        runNormalMission();
    else
        runEndlessMission();
}

void GE_SubSys_MissionManager::runNormalMission() {
    if (_missionWaves.empty()) {
        updateWaveNumDisplay(_totalWaves, _totalWaves);
        return;
    }
    const GE_MissionWave& current = _missionWaves.front();
    // Wave 3 with a delay still to run is shown as 2, and the first wave as 0 until it begins.
    const int counted = current.waveNum - (current.initialDelay > 0.0f ? 1 : 0);  // it does not count before it comes
    updateWaveNumDisplay(std::max(0, counted), _totalWaves);

    BattleField& field = *BattleField::instance();
    _missionWaves.front().updateWave(RVTime::deltaTime, field);
    // Tested again because the update had the whole field to work on, and front() on an empty
    // vector is undefined.
    if (_missionWaves.empty() || !_missionWaves.front().waveComplete(field)) return;
    _missionWaves.front().cleanUp();
    // Moves the later waves forward, so a reference such as current must not be used after this.
    _missionWaves.erase(_missionWaves.begin());
    _currentWave = std::min(_totalWaves, _currentWave + 1);
}

void GE_SubSys_MissionManager::updateWaveNumDisplay(int current, int total) {
    // Called in every frame of both modes; without this test each frame would write to storage.
    if (current == _displayedCurrentWave && total == _displayedTotalWaves) return;
    _displayedCurrentWave = current;
    _displayedTotalWaves = total;
    BattleHud::instance().updateWaveNum(current, total);
    RVLocalStorage::saveAll();  // kills for medals, and enemies met: the device may end the game in the next wave
}

// Sees only the waves not yet finished, since completed ones have been erased.
bool GE_SubSys_MissionManager::currentMissionHasLatentTechUnlockEvent() const {
    return std::ranges::any_of(_missionWaves, [](const GE_MissionWave& wave) {
        return std::ranges::any_of(wave.getWaveEvents(), [](const auto& event) {
            return event->eventType == GE_WaveEvent::ENUM_EventType::engineEvent &&
                   event->engineEvent == "latentTechUnlock";
        });
    });
}

// shortcuts

void GE_SubSys_MissionManager::hurryWave() {
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_bringItOn);
    if (_missionWaves.empty()) return;
    constexpr float moneyPerSecond = 5.0f, mostMoney = 300.0f;
    float& delay = _missionWaves.front().initialDelay;
    // Has to be worked out before the delay is cleared. 12.5 seconds pay 62, the fraction being
    // cut off, and anything from 60 seconds up pays 300.
    BattleField::instance()->giveBuildMoney(static_cast<int>(std::clamp(moneyPerSecond * delay, 0.0f, mostMoney)));
    delay = 0.0f;
}

void GE_SubSys_MissionManager::skipWaveLeadout() {
    if (!_missionWaves.empty()) _missionWaves.front().leadOut = 0.0f;
}

void GE_SubSys_MissionManager::waveSkip() {
    if (!_missionWaves.empty()) _missionWaves.front().skipWaveContent(*BattleField::instance());
    // Budget left over from the skipped wave is not carried along: beginWave() overwrites it.
    if (_currentMissionType == missionType::endless) startNextEndlessWave();
}

void GE_SubSys_MissionManager::clearRemainingWaves() {
    // The emptied waves stay in the list, and runNormalMission() still takes them off one at a
    // time.
    for (GE_MissionWave& wave : _missionWaves) wave.clearWaveContent();
}

void GE_SubSys_MissionManager::clearEarlierMessageEvents() {
    const size_t wave = static_cast<size_t>(std::max(_currentWave, 0));
    if (wave < _missionWaves.size()) _missionWaves[wave].clearEarlierMessageEvents();
}
