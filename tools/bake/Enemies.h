// The kinds of enemies of content/enemies.xml, with the numbers that the balance model gives them.
#pragma once

#include <string>
#include <vector>

#include "Balance.h"

namespace bake {

struct Enemy {
    std::string name, title, world, description;
    double toughness = 0;
    double speed = 0;                           // world units a second
    double physical = 1, energy = 1, fire = 1;  // share of such damage that gets through
    double shelters = 1;
    double fury = 1;  // of what its toughness lets it deal
    bool flies = false;
    bool isBoss = false;  // sent by number, beside the wave's own enemies
    bool isSent = true;   // by missions
    std::string brings;
    int broughtCount = 0;
    std::vector<std::string> neededPlaces;

    int health = 0, killMoney = 0, damagePerSecond = 0;
    double effort = 0;  // damage it takes to be rid of it, with everything it hides and brings
};

class Enemies {
public:
    Enemies(const Path& file, const Balance& balance);

    const Enemy* find(const std::string& name) const;  // none when there is no such kind
    std::vector<std::string> names() const;            // of those that missions may send

    std::vector<Enemy> kinds;
};

// What the enemy templates read: one row a kind.
std::string enemyTable(const Enemies& enemies);

}  // namespace bake
