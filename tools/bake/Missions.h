// Missions: sources that tell who comes and how (content/missions/), turned into waves with all their numbers.
#pragma once

#include <string>
#include <vector>

#include "Battlefields.h"
#include "Enemies.h"

namespace bake {

// What every mission is checked against and computed from.
struct MissionTables {
    explicit MissionTables(const Path& contentDir);

    const Battlefield& map(const std::string& name, const Path& askedBy) const;

    Balance balance;
    Enemies enemies;
    std::vector<Battlefield> maps;
    ScriptNames script;
    std::vector<std::string> campaign, endless;  // maps in playing order
};

// One child of a wave: a scripted step, or enemies on one path.
struct WaveEvent {
    std::string type;  // "spawn:helicrab", "msg:Look up!", "waitCondition:allEnemiesDead"
    double initialDelay = 0;

    double duration = 0;
    bool waitBeforeProceed = false;
    std::string lesson;  // what the player is told while a condition waits for him

    const Enemy* enemy = nullptr;  // none for scripted steps
    int path = 0, count = 0;
    double emitEvery = 0;
    int cluster = 0;
    double clusterGap = 0;
    int group = 0;
    double towerHalt = 0, heroHalt = 0, temper = 0;
};

struct Wave {
    std::string tag;
    double initialDelay = 0, leadOut = 0;
    std::vector<WaveEvent> events;
};

struct Mission {
    int startingCash = 0;
    std::vector<Wave> waves;
};

// `index` is the mission's place in the campaign, from 0.
Mission readMission(const Path& file, int index, const MissionTables& tables);
std::string missionXml(const Mission& mission);

struct EndlessUnit {
    const Enemy* enemy = nullptr;
    int cost = 1, minWave = 1;
    double maxPerWave = 0, maxPerWaveInc = 0;
    int waveMod = 0, waveModOffset = 0;
    int cluster = 0;
    double clusterGap = 0, clusterInc = 0, spawnEvery = 1;
};

struct EndlessPath {
    int path = 0, baseBudget = 0, budgetIncrement = 0;
    double budgetExponent = 0;
    std::vector<EndlessUnit> units;

    int budget(int wave) const;  // waves count from 0
};

struct EndlessMission {
    int startingCash = 0;
    double maxWaveDuration = 0, maxWaveDurationInc = 0;
    std::vector<EndlessPath> paths;
};

EndlessMission readEndlessMission(const Path& file, int index, const MissionTables& tables);
std::string endlessMissionXml(const EndlessMission& mission);

// The enemy that an element names, checked against the path it is sent on.
const Enemy& expectEnemy(const XmlElement& at, const MissionTables& tables, const Battlefield& map,
                         const std::vector<int>& paths);

}  // namespace bake
