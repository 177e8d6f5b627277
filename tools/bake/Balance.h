// The balance model: the constants of content/balance.xml and the rules that turn them into numbers.
// docs/balance.md explains it.
#pragma once

#include <string>
#include <vector>

#include "Bake.h"

namespace bake {

// How a wave comes at the player: "swarm", "push", "hunt" ...
struct Character {
    std::string name;
    double strength = 1;                 // of the health that the wave would have otherwise
    double seconds = 0;                  // from the first enemy to the last
    int bursts = 0;                      // 0: evenly
    double towerHalt = 0, heroHalt = 0;  // seconds that an enemy stops to fight them, in all
    double temper = 0;                   // percent of health lost to a hero that make it turn on him
};

struct Balance {
    struct Enemies {
        double health = 0, money = 0, moneyGrowth = 0, damagePerSecond = 0, damageGrowth = 0;
    } enemies;
    struct Towers {
        double price = 0, pricePerLevel = 0, upgradeValue = 0, damagePerMoney = 0, healthPerMoney = 0;
        double resistance = 0, rangePerLevel = 0, ratePerLevel = 0;
    } towers;
    struct Campaign {
        double firstWave = 0, growth = 0, acceleration = 0, lastWave = 0, lastWaveGrowth = 0;
        double startingMoney = 0, startingMoneyPerMission = 0;
        double firstDelay = 0, delay = 0, leadOut = 0;
    } campaign;
    struct Endless {
        double firstWave = 0, growth = 0, acceleration = 0;
        double startingMoney = 0, longestWave = 0, longestWaveGrowth = 0;
    } endless;
    double heroWeaponDamage = 0;
    std::vector<Character> characters;

    // Missions count from 0, waves from 0.
    double waveHealth(int mission, int wave, int waveCount) const;
    double endlessWaveHealth(int likeMission, int wave) const;
    double startingMoney(int mission) const;

    // for an enemy as tough as that
    int killMoney(double toughness) const;
    int enemyDamagePerSecond(double toughness) const;
};

Balance readBalance(const Path& file);

// To the nearest number with that many digits that count: 1234 becomes 1230 with three.
double rounded(double value, int digits = 3);

}  // namespace bake
