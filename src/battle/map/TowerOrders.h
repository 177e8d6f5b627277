// The player's orders to a tower, paid for as they are given. Each looks again whether it may be given at all: false,
// and nothing was paid, if not.
#pragma once

#include <string>
#include <string_view>

class GE_BaseTower;

namespace TowerOrders {

bool isUnlocked(std::string_view kind);  // the gatling always is; others come with the mission after their own

bool build(GE_BaseTower& place, const std::string& kind);
bool upgrade(GE_BaseTower& tower);
bool transform(GE_BaseTower& tower, int path);  // 0 to 2
bool sell(GE_BaseTower& tower);
bool repair(GE_BaseTower& tower);  // as much of the damage as there is money for

}  // namespace TowerOrders
