// Battles on paper: enemies walk their paths, a sensible player spends all money on the best tower there is, and we see
// what is left of the HQ. It shows in a second what a change of the balance does to every mission.
//
// No aiming, no lines of sight, no abilities: a guide for tuning, not a promise.
#pragma once

#include "Missions.h"
#include "Towers.h"

namespace bake {

struct WaveForecast {
    int enemyCount = 0;
    double enemyHealth = 0;      // damage it takes to stop them all
    int income = 0;              // kill money
    double damagePerSecond = 0;  // of all towers, when the wave is over
    double headquarters = 1;     // share of its health that is left
};

struct Forecast {
    std::vector<WaveForecast> waves;  // those that began before the HQ fell

    double headquarters() const { return waves.empty() ? 1 : waves.back().headquarters; }
    WaveForecast total() const;
    int stars() const { return headquarters() > 0.9 ? 3 : headquarters() > 0.5 ? 2 : headquarters() > 0 ? 1 : 0; }
};

class Forecaster {
public:
    explicit Forecaster(const Path& contentDir);

    // `skill` is the share of all towers' and heroes' damage that gets to do any good.
    Forecast campaign(int index, double skill) const;
    Forecast endless(int index, double skill, int mostWaves) const;

    // The least skill that still earns three stars: how hard the mission is.
    double skillForThreeStars(int index) const;

    MissionTables tables;
    std::vector<Tower> towers;
    std::vector<Mission> missions;
    std::vector<EndlessMission> endlessMissions;
    std::vector<int> endlessLike;  // the campaign mission that each resembles
};

}  // namespace bake
