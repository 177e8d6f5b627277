// Endless missions: each path spends a budget on its enemies, larger with each wave, and in a mood of its own.
#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/field/BattleField.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/RVTime.h"
#include "gamedata/missions/GE_MissionLoader.h"

namespace {

using Theme = GE_EndlessPath::ENUM_WAVETHEME;

// What makes one enemy better than another in this wave.
struct Taste {
    // Factors on the challenger's figures before they are compared. A factor of 0.25 means that it
    // must have more than four times the value to win on that point.
    float speed, damage, health;
};
Taste tasteOf(Theme theme) {
    switch (theme) {
        case Theme::speed: return {1.0f, 0.5f, 0.25f};
        case Theme::health: return {0.5f, 0.25f, 1.0f};
        default: return {0.25f, 1.0f, 0.5f};
    }
}

// A win on one point is enough, since a challenger that has become best is afterwards compared
// only with itself. In the damage theme, 12 damage against 10 wins whatever the speed; with 9
// against 10 it needs more than twice the health or more than four times the speed.
GE_EndlessUnit* better(GE_EndlessUnit* known, GE_EndlessUnit& other, const Taste& taste) {
    // Without unitObj there are no figures to compare, so the one already known stays.
    if (!known || !known->unitObj || !other.unitObj) return known ? known : &other;
    GE_EndlessUnit* best = taste.speed * other.unitObj->moveSpeed > known->unitObj->moveSpeed ? &other : known;
    if (taste.damage * other.unitObj->damagePerSecond > best->unitObj->damagePerSecond) best = &other;
    return taste.health * other.unitObj->health > best->unitObj->health ? &other : best;
}

size_t enemiesOnMap() { return GE_SubSys_UnitManager::instance()->getEnemies().size(); }

float mostInWave(const GE_EndlessUnit& unit, int wave) {
    return unit.maxPerWave + unit.maxPerWaveInc * static_cast<float>(wave - unit.minWave);
}

}  // namespace

bool GE_SubSys_MissionManager::loadEndlessMission(std::string_view path) {
    logInfo("loadEndlessMission() > missionName: {}", path);
    _currentWave = 0;
    _currentMissionType = missionType::endless;
    // The same value that startNextEndlessWave() would give for wave 0: 4 * 0 + 30.
    _endlessModeWaveLeadout = 30.0f;
    _endlessWaveTimer = 0.0f;
    _didFireTowerReveal = false;
    GE_MissionLoader loader;
    _endlessPaths = loader.loadEndlessMission(path);
    startingCash = loader.startingCash;
    maxEndlessWaveDuration = loader.maxEndlessWaveDuration;
    maxEndlessWaveDurationInc = loader.maxEndlessWaveDurationInc;
    return !_endlessPaths.empty();
}

// A wave has two phases. While a path has budget left, enemies are sent; once all budgets are
// spent, the leadout runs until fewer than two enemies remain or its time is up.
void GE_SubSys_MissionManager::runEndlessMission() {
    if (!_didFireTowerReveal) {
        BattleField::instance()->handleEngineEvent("tutorialEvent_spawnTowers", 1.0f);
        _didFireTowerReveal = true;
    }
    _endlessWaveTimer += RVTime::deltaTime;
    updateWaveNumDisplay(_currentWave + 1, _totalWaves);

    bool isSpending = false;
    for (GE_EndlessPath& path : _endlessPaths) {
        if (!path.didInit) path.init();
        runEndlessPath(path);
        // Noted before the time limit is applied, so a path cut off below still holds the wave
        // open for this frame.
        isSpending |= path.currentWaveBudget > 0;
        const float limit = maxEndlessWaveDuration + maxEndlessWaveDurationInc * static_cast<float>(_currentWave);
        if (_endlessWaveTimer <= limit || path.currentWaveBudget <= 0) continue;
        _endlessWaveTimer = 0.0f;  // so this path alone loses its budget, and the next one has as long again
        path.currentWaveBudget = 0;
    }
    if (isSpending) return;
    _endlessModeWaveLeadout -= RVTime::deltaTime;
    if (enemiesOnMap() < 2 || _endlessModeWaveLeadout < 0.0f) startNextEndlessWave();
}

// Only the number is raised here; each path notices in runEndlessPath() that its own is behind and
// calls beginWave(). The leadout grows by 4 seconds a wave up to its cap: wave 7 gets 58, wave 8
// gets 60 instead of 62.
void GE_SubSys_MissionManager::startNextEndlessWave() {
    ++_currentWave;
    _endlessWaveTimer = 0.0f;
    _endlessModeWaveLeadout = std::min(4.0f * static_cast<float>(_currentWave) + 30.0f, 60.0f);
}

void GE_SubSys_MissionManager::runEndlessPath(GE_EndlessPath& path) {
    if (path.currentWave < _currentWave) beginWave(path);

    // Stays at the maximum if no kind is allowed in this wave. The budget is then below it and
    // gets cleared, so the path cannot hold up the wave for ever.
    int cheapest = std::numeric_limits<int>::max();
    // Called during a cluster too: it sets cheapest to 0 then, which keeps the budget from being
    // cleared while the cluster waits for its next member.
    GE_EndlessUnit* next = chooseUnit(path, cheapest);
    if (path.currentClusterUnit) next = nextOfCluster(path);
    if (enemiesOnMap() <= 1) {  // no pause while there is nothing to do
        path.endlessSpawnClusterBreak = 0.0f;
        path.endlessClusterCount = 0;
    }
    constexpr size_t mostEnemies = 40;
    if (next && enemiesOnMap() < mostEnemies && path.endlessSpawnClusterBreak <= 0.0f) {
        if (!spawn(path, *next)) path.currentWaveBudget = 0;  // the map lacks the path: asking again is no use
    } else if (path.currentWaveBudget < cheapest) {
        path.currentWaveBudget = 0;
    }
    path.endlessSpawnClusterBreak = std::max(0.0f, path.endlessSpawnClusterBreak - RVTime::deltaTime);
}

// The budget grows with the wave in two ways. With a base of 100, an increment of 20 and an
// exponent of 0.5, wave 2 gives 100 + 20 * 3 = 160, times 0.5 * 2 + 1 = 2, so 320. The factor is
// linear, and fractions are cut off.
void GE_SubSys_MissionManager::beginWave(GE_EndlessPath& path) const {
    const auto wave = static_cast<float>(_currentWave);
    const int base = path.baseBudget + path.budgetIncrement * (_currentWave + 1);
    path.currentWaveBudget = static_cast<int>((path.budgetExponent * wave + 1.0f) * static_cast<float>(base));
    path.currentWave = _currentWave;
    path.currentClusterUnit = nullptr;
    path.currentClusterCount = path.endlessClusterCount = 0;
    path.unitClusterGap = path.endlessSpawnClusterBreak = 0.0f;
    constexpr Theme themes[] = {Theme::damage, Theme::health, Theme::speed};
    path.currentTheme = themes[Random::below(3)];
    // Only the counts start afresh; the rest times and cluster gaps of the kinds run on from the
    // wave before.
    for (GE_EndlessUnit& unit : path.endlessUnits) unit.currentSpawnCount = 0;
}

bool GE_SubSys_MissionManager::isAllowed(const GE_EndlessPath& path, const GE_EndlessUnit& unit) const {
    // minWave counts from 1, _currentWave from 0.
    if (_currentWave + 1 < unit.minWave) return false;
    if (unit.maxPerWave > 0.0f &&
        std::floor(mostInWave(unit, _currentWave)) <= static_cast<float>(unit.currentSpawnCount))
        return false;
    // With waveMod 3 and waveModOffset 1 the kind comes when _currentWave is 2, 5, 8 and so on.
    if (unit.waveMod > 0 && (_currentWave + unit.waveModOffset) % unit.waveMod != 0) return false;
    // A maxUnitCost of 0 or less means no limit. Otherwise 50 with an increment of 10 admits a
    // cost of up to 80 in wave 3.
    return path.maxUnitCost <= 0 || path.maxUnitCost + path.maxUnitCostInc * _currentWave >= unit.cost;
}

// Returns null if nothing can be bought now. cheapest tells the caller why: it also covers kinds
// that are resting, so a budget that still reaches it means wait, and a smaller one means the path
// is done.
GE_EndlessUnit* GE_SubSys_MissionManager::chooseUnit(GE_EndlessPath& path, int& cheapest) const {
    const Taste taste = tasteOf(path.currentTheme);
    GE_EndlessUnit* chosen = nullptr;
    for (GE_EndlessUnit& unit : path.endlessUnits) {
        if (!unit.unitPrefab) continue;
        if (unit.clusterGapCurrent > 0.0f) unit.clusterGapCurrent -= RVTime::deltaTime;
        // Read before the countdown, so the kind still rests in the frame in which its time runs
        // out.
        const bool rests = unit.spawnBufferTime > 0.0f;
        if (rests) unit.spawnBufferTime -= RVTime::deltaTime;
        if (path.currentClusterUnit) {  // only the first kind rests on meanwhile
            cheapest = 0;
            return nullptr;
        }
        if (!isAllowed(path, unit)) continue;
        cheapest = std::min(cheapest, unit.cost);
        if (rests || path.currentWaveBudget < unit.cost) continue;
        if (Random::uniform() > 0.99f) return &unit;  // now and then a surprise
        chosen = better(chosen, unit, taste);
    }
    return chosen;
}

// Gives the next member of the running cluster, or null while it waits. If the kind's cap is
// reached or the budget is too small, the cluster is dropped but the budget stays, so that
// chooseUnit() can pick something else in the next frame.
GE_EndlessUnit* GE_SubSys_MissionManager::nextOfCluster(GE_EndlessPath& path) const {
    if (path.currentClusterCount < 1) return nullptr;
    GE_EndlessUnit& unit = *path.currentClusterUnit;
    path.unitClusterGap += RVTime::deltaTime;
    if (unit.maxPerWave <= 0.0f || mostInWave(unit, _currentWave) <= static_cast<float>(unit.currentSpawnCount) ||
        path.currentWaveBudget < unit.cost) {
        path.currentClusterUnit = nullptr;
        return nullptr;
    }
    if (path.unitClusterGap <= unit.spawnEvery) return nullptr;
    // Reset when the member is offered, not when it appears: if the caller is held back by a pause
    // or a full map, the turn is lost and spawnEvery has to pass again.
    path.unitClusterGap = 0.0f;
    return &unit;
}

bool GE_SubSys_MissionManager::spawn(GE_EndlessPath& path, GE_EndlessUnit& unit) const {
    // Must come first: a failed attempt is neither paid for nor counted.
    if (!GE_SubSys_UnitManager::instance()->spawnEnemyFromPrefab(*unit.unitPrefab, path.pathID)) return false;
    unit.spawnBufferTime = unit.spawnEvery;
    if (!path.currentClusterUnit) {
        // The unit that opens the cluster is not part of size: a size of 4 brings four more, five
        // in all. With cluster 2 and clusterInc 0.5, wave 3 adds 1.5, rounded to 2, and so gives
        // 4.
        const int size =
            unit.cluster + static_cast<int>(std::nearbyint(unit.clusterInc * static_cast<float>(_currentWave)));
        if (size > 0 && unit.clusterGapCurrent <= 0.0f) {
            path.currentClusterUnit = &unit;
            path.currentClusterCount = size;
            unit.clusterGapCurrent = unit.clusterGap;
        }
    } else if (path.currentClusterUnit->unitName == unit.unitName && --path.currentClusterCount <= 0) {
        path.currentClusterUnit = nullptr;
    }
    path.currentWaveBudget -= unit.cost;
    ++unit.currentSpawnCount;

    constexpr int mostInARow = 11;
    constexpr float pause = 12.0f;  // seconds
    // Counts the units of all kinds on this path, in clusters or not. The eleventh starts the
    // pause, unless runEndlessPath() lifts it because the map is nearly empty.
    if (++path.endlessClusterCount >= mostInARow) {
        path.endlessSpawnClusterBreak = pause;
        path.endlessClusterCount = 0;
    }
    return true;
}
