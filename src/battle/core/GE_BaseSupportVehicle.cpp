/*
 * Takes all that a support vehicle may target from the unit manager's enemies.
 */
#include "battle/core/GE_BaseSupportVehicle.h"

#include "battle/core/GE_SubSys_UnitManager.h"

void GE_BaseSupportVehicle::updateTotalTargets() {
    _totalTargetUnitsArray = GE_SubSys_UnitManager::instance()->getEnemies();
}
