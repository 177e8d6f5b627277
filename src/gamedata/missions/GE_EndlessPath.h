// One path of an endless mission: what it may spend on enemies in each wave, and on which kinds.
//
// The mission manager makes the waves from it and keeps its notes here.
#pragma once

#include <string>
#include <vector>

#include "gamedata/kinds/EnemyKinds.h"

class Template;

struct GE_EndlessUnit {
    std::string unitName;
    int cost = 1;
    int minWave = 1;  // the first wave in which it may come, from 1
    int currentSpawnCount = 0;
    float maxPerWave = 0.0f, maxPerWaveInc = 0.0f;  // 0: as many as there is money for
    int waveMod = 0, waveModOffset = 0;             // above 0: only in every so-manieth wave
    int cluster = 0;
    float clusterGap = 0.0f;  // seconds
    float clusterInc = 0.0f;  // more in a cluster with each wave
    float spawnEvery = 0.0f;  // seconds

    // the manager's notes
    float spawnBufferTime = 0.0f, clusterGapCurrent = 0.0f, costBuffer = 0.0f, timeBuffer = 0.0f;

    const Template* unitPrefab = nullptr;
    const EnemyKind* unitObj = nullptr;  // its strengths

    void init();  // finds the last two by name
};

struct GE_EndlessPath {
    enum class ENUM_WAVETHEME { speed, health, damage, resImpact, resFire, resEnergy };

    bool didInit = false;
    std::string pathTag;
    int pathID = -1;
    int baseBudget = -1, budgetIncrement = -1;
    float budgetExponent = -1.0f;
    int maxUnitCost = 1, maxUnitCostInc = 1;

    // the manager's notes
    int currentWaveBudget = -1, currentWave = -1;
    float unitSpawnTimeBuffer = 0.0f, unitSpawnCostBuffer = 0.0f, endlessSpawnClusterBreak = 0.0f;
    int endlessClusterCount = 0;
    GE_EndlessUnit* currentClusterUnit = nullptr;  // one of the path's own
    int currentClusterCount = 0;
    float unitClusterGap = 0.0f;
    ENUM_WAVETHEME currentTheme = ENUM_WAVETHEME::damage;
    float themeChangeBUffer = 0.0f;
    std::string lastUnitType;
    float lastUnitSpeed = 0.0f;

    std::vector<GE_EndlessUnit> endlessUnits;

    void init();  // all units; call it once before the path is used
};
