/*
 * Plays the waves of a mission step by step. updateWave waits out the wave's delay, then runEvents
 * goes through the list, drops events that are complete and updates those whose turn it is; once
 * the list is empty the lead-out runs down, and waveComplete tells when the wave is over. Events
 * count down their own delay, then act on the battle through MissionBattle. Delays, durations and
 * unit counts are used up in place, so a wave can be played only once.
 */
#include "gamedata/missions/GE_MissionWave.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "framework/sprites/RVBaseObject.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

const Template* enemyTemplate(std::string_view name) {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    return assets ? assets->getEnemyTransformByLookup(name) : nullptr;
}

void reportBadPath(int path, const MissionBattle& battle) {
    if (!battle.hasPath(path))
        logError("invalid pathID ({}) for mission wave", path);
    else if (!battle.hasWaypoints(path))
        logError("pathID ({}) has no waypoints", path);
}

}  // namespace

// events

bool GE_WaveEvent::isComplete(MissionBattle& battle) const {
    // Set by doSkipSpawn, and stronger than any kind's own test.
    if (_overrideEventComplete) return true;
    switch (eventType) {
        case ENUM_EventType::spawn: return unitCount <= 0;
        case ENUM_EventType::msg:
        case ENUM_EventType::engineEvent:
        // Strictly below zero, so an event with a duration of 0 is still updated once before it
        // counts as complete.
        case ENUM_EventType::customDeploy: return duration < 0.0f;
        case ENUM_EventType::waitCondition: return battle.getWaitConditionMet(waitCondition);
        case ENUM_EventType::clearMessages:
        case ENUM_EventType::BruntModeSetter: break;
    }
    return true;
}

void GE_WaveEvent::updateWaveEvent(float dt, MissionBattle& battle) {
    initialDelay -= dt;
    if (eventType == ENUM_EventType::spawn && initialDelay > 0.0f && !battle.hasEnemies()) {
        // Nobody likes to look at an empty map: after a second of it the delay runs down a second a frame.
        _hastedClearDelayBuffer += dt;
        // The buffer isn't emptied when enemies turn up, so the second may be made of several
        // short pauses. A delay with 9 seconds left is then over in about nine frames.
        if (_hastedClearDelayBuffer > 1.0f) initialDelay -= 1.0f;
    }
    if (initialDelay >= 0.0f) return;

    switch (eventType) {
        case ENUM_EventType::spawn: updateSpawn(dt, battle); return;
        case ENUM_EventType::msg: showMessage(battle); break;
        case ENUM_EventType::engineEvent:
            // The event stays in the list until its duration is over and is updated in each step,
            // so the flag keeps it from being sent again. The battle gets the full duration, as
            // the countdown below comes later.
            if (!std::exchange(_didSendEvent, true)) battle.handleEngineEvent(engineEvent, duration);
            break;
        case ENUM_EventType::customDeploy:
            if (!std::exchange(_didSendEvent, true)) battle.handleCustomDeploy(customDeploy);
            break;
        case ENUM_EventType::waitCondition:
        case ENUM_EventType::clearMessages:
        // These leave before the countdown. For a wait condition this keeps the duration whole,
        // since remind uses it as the time a lesson is shown.
        case ENUM_EventType::BruntModeSetter: return;
    }
    duration -= dt;
}

void GE_WaveEvent::showMessage(MissionBattle& battle) {
    if (_msgTxtSent) return;
    // Tries again in the next step, but the duration runs on meanwhile: a message of 5 seconds
    // that has to wait for 2 is shown for the remaining 3.
    if (!battle.showsMessages()) return;
    battle.setCustomHUDMSG(eventMSG, duration);
    _msgTxtSent = true;
}

void GE_WaveEvent::remind(float dt, MissionBattle& battle) {
    constexpr float pause = 4.0f;  // leaves room for what else the screen has to tell
    _secondsToReminder -= dt;
    if (lesson.empty() || _secondsToReminder > 0.0f) return;
    // The clock starts again only if the battle took the reminder; otherwise the next step asks
    // once more. A lesson of 3 seconds comes back after 7.
    if (battle.remind(lesson, duration)) _secondsToReminder = duration + pause;
}

void GE_WaveEvent::updateSpawn(float dt, MissionBattle& battle) {
    if (unitCount <= 0) return;
    _emitTimer += dt;
    if (_emitTimer <= emitEvery) return;
    doSpawn(battle);
    --unitCount;  // also when nobody came, or the mission would never end
    _emitTimer = 0.0f;
    if (++_clusterCounter >= cluster && cluster > 0) {
        _clusterCounter = 0;
        // A negative timer makes the break. With cluster 3, emitEvery 1 and clusterGap 5, the
        // fourth unit comes a little over 6 seconds after the third. With cluster 0 there is no
        // break.
        _emitTimer = -clusterGap;
    }
}

void GE_WaveEvent::doSpawn(MissionBattle& battle) {
    const Template* kind = enemyTemplate(unitType);
    if (kind && !battle.spawnEnemy(*kind, path, mood)) logError("failed to spawn enemy: {}", unitType);
}

void GE_WaveEvent::doSkipSpawn(MissionBattle& battle) {
    _overrideEventComplete = true;
    // Looked up before the exchange below sets the count to 0. Units that already came aren't paid
    // for: with 3 of 8 left, the battle pays three times, and a second skip pays nothing.
    const Template* kind = unitCount > 0 ? enemyTemplate(unitType) : nullptr;
    for (int left = std::exchange(unitCount, 0); kind && left > 0; --left) battle.payForSkipped(*kind, path);
}

// waves

void GE_MissionWave::addEvent(GE_WaveEvent event) {
    _waveEvents.push_back(std::make_shared<GE_WaveEvent>(std::move(event)));
}

void GE_MissionWave::updateWave(float dt, MissionBattle& battle) {
    initialDelay -= dt;
    if (initialDelay < 0.0f) runEvents(dt, battle);
    if (_waveEvents.empty()) leadOut -= dt;
}

void GE_MissionWave::runEvents(float dt, MissionBattle& battle) {
    bool groupIsRunning = false;
    for (size_t index = 0; index < _waveEvents.size();) {
        // A copy of the pointer, as the event may be erased from the list just below and is still
        // used after that.
        const std::shared_ptr<GE_WaveEvent> event = _waveEvents[index];
        const bool isOfGroup = event->unitSpawnGroup == _currentSpawnGroup;
        const bool isDone = event->isComplete(battle);
        if (isDone) _waveEvents.erase(_waveEvents.begin() + static_cast<std::ptrdiff_t>(index));
        // When an event is erased, the next one moves to its index, so the index must not go up.
        // clearEarlierMessageEvents also relies on this count, which has to be set before it is
        // called.
        visitedCount = isDone ? index : index + 1;

        // The first event in the list runs even if its group's turn hasn't come, as long as it
        // isn't complete.
        if (isOfGroup || (index == 0 && !isDone)) {
            if (event->eventType == GE_WaveEvent::ENUM_EventType::clearMessages) {
                clearEarlierMessageEvents();
                battle.clearMessages();
            }
            event->updateWaveEvent(dt, battle);
            if (!isDone) event->remind(dt, battle);
            if (event->path >= 0) reportBadPath(event->path, battle);
        }
        groupIsRunning |= isOfGroup;
        // Holds for an event that was completed in this very step too: those behind it get their
        // turn in the next one.
        if (event->waitBeforeProceed) break;
        index = visitedCount;
    }
    // The group number rises only after a pass that met no event of the current group. The pass
    // that erases the last one still counts as running.
    if (!groupIsRunning) ++_currentSpawnGroup;
}

// Shortens the events in front of the one being handled, whatever their kind. With a duration of
// 0, a message falls below zero at its next update and is erased in the pass after that.
void GE_MissionWave::clearEarlierMessageEvents() {
    for (size_t index = 0; index < std::min(visitedCount, _waveEvents.size()); ++index)
        _waveEvents[index]->duration = 0.0f;
}

bool GE_MissionWave::waveComplete(const MissionBattle& battle) {
    if (!_waveEvents.empty()) return false;
    // With no enemies left there is nothing to wait for, so a lead-out of 20 seconds ends at once.
    // With enemies still about, the wave is complete when the lead-out has run down.
    if (!battle.hasEnemies()) leadOut = 0.0f;
    return leadOut <= 0.0f;
}

// Pays for the units that are left, where clearWaveContent drops them without pay. The events stay
// in the list, marked as complete, and the next updates take them out.
void GE_MissionWave::skipWaveContent(MissionBattle& battle) {
    initialDelay = leadOut = 0.0f;
    // Goes through a copy, so the loop holds even if the wave's own list changes while the battle
    // is paying.
    const auto pending = _waveEvents;
    for (const std::shared_ptr<GE_WaveEvent>& event : pending) event->doSkipSpawn(battle);
}

void GE_MissionWave::clearWaveContent() {
    _waveEvents.clear();
    initialDelay = leadOut = 0.0f;
}

void GE_MissionWave::cleanUp() {
    if (_spawnWarning) _spawnWarning->destruct();
}
