// The towers of content/towers.xml with the numbers that the balance model gives them.
#pragma once

#include <string>
#include <vector>

#include "Balance.h"

namespace bake {

constexpr int highestTowerLevel = 3;

struct Tower {
    std::string type, from, title, icon, description;
    std::string damage;  // "physical", "energy" or "fire"
    std::string resists;
    int techLevel = 0;
    double price = 0;  // to build it, or to turn its base into it
    double power = 1, targets = 1, duty = 1, dutyPerLevel = 0;
    double rate = 1, magazine = 1, reload = 0;
    double range = 0, turning = 0;
    bool isSupport = false;  // helps instead of shooting
    double heals = 0;        // percent a shot, at level 1

    double basePrice = 0;  // of the tower it is made from

    // Levels count from 1.
    double priceOfLevel(int level, const Balance& balance) const;
    double worth(int level, const Balance& balance) const;            // money in it, upgrades counting less
    double dutyOf(int level) const { return duty + dutyPerLevel * (level - 1); }
    double damagePerSecond(int level, const Balance& balance) const;  // to all targets together
};

std::vector<Tower> readTowers(const Path& file);
std::string towerTable(const std::vector<Tower>& towers, const Balance& balance);

}  // namespace bake
