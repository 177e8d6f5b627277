#include "battle/map/TowerOrders.h"

#include <algorithm>

#include "battle/core/towers/GE_BaseTower.h"
#include "battle/map/GE_GameMap.h"
#include "gamedata/kinds/TowerTable.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/Progress.h"

namespace TowerOrders {
namespace {

// The price is paid once the installation is on its way.
bool install(GE_BaseTower& tower, const GE_GameMap::TowerOrder& order, float price) {
    GE_GameMap& map = *GE_GameMap::instance();
    const int coins = static_cast<int>(price);
    if (tower.pendingDeployment || coins > map.buildMoney()) return false;
    if (!map.setTowerInstallationInMotion(tower, order)) return false;
    map.spendBuildMoney(coins);
    return true;
}

}  // namespace

bool isUnlocked(std::string_view kind) {
    const TowerKind* row = TowerTable::towerKindNamed(kind);
    return row && (kind == "gatling" || row->techLevel < Progress::getTechLevel());
}

bool build(GE_BaseTower& place, const std::string& kind) {
    if (place.hasInstallation() || !isUnlocked(kind)) return false;
    if (!install(place, {.buildName = kind}, place.getBuildCostForTowerName(kind))) return false;
    GE_GameMap::instance()->TowerBuilt(TowerTable::getTowerType(kind));
    return true;
}

bool upgrade(GE_BaseTower& tower) {
    if (!tower.hasInstallation() || tower.isDisabled() || tower.atMaxLevel()) return false;
    if (!install(tower, {.isUpgrade = true}, tower.getUpgradeCost(-1))) return false;
    GE_GameMap::instance()->TowerUpgraded();
    const int level = tower.getCurrentLevel();
    AchievementManager::AchievementTowerUpgraded(level);
    if (tower.towerType == GE_GameConst::towerArchType::disruptorchet)
        AchievementManager::AchievementDeathbeamerUpgraded(level);
    return true;
}

bool transform(GE_BaseTower& tower, int path) {
    if (!tower.hasInstallation() || tower.isDisabled() || tower.hasSpecialization()) return false;
    if (!isUnlocked(tower.getTransormationIDByPathNum(path))) return false;
    return install(tower, {.transformPath = path}, tower.getUpgradeCost(path));
}

bool sell(GE_BaseTower& tower) {
    if (!tower.hasInstallation() || tower.pendingDeployment) return false;
    GE_GameMap::instance()->giveBuildMoney(static_cast<int>(tower.getSellValue()));
    tower.sell();
    return true;
}

bool repair(GE_BaseTower& tower) {
    GE_GameMap& map = *GE_GameMap::instance();
    const auto price = static_cast<int>(tower.getRepairCost());
    const int paid = std::min(price, map.buildMoney());
    if (paid <= 0) return false;
    map.spendBuildMoney(paid);
    tower.repair(tower.getDamageP() * static_cast<float>(paid) / static_cast<float>(price), true);
    return true;
}

}  // namespace TowerOrders
