/*
 * Sets up the player's supporting units, which look for targets four times a second among all the
 * enemies that the battle lists.
 */
#include "battle/core/units/GE_BaseSupportVehicle.h"

#include "battle/core/units/BattleUnits.h"

void GE_BaseSupportVehicle::init() {
    GE_BaseUnit::init();
    hitSelectionOffset = {0.0f, 0.0f, -30.0f};
    hitSelectionRadius = 1600.0f;
    selectionRingScale = 2.0f;
    _seekTargetInterval = _nearTargetsUpdateInterval = 0.25f;
    _pickFirstAggressionTargetInSortedList = true;
}

void GE_BaseSupportVehicle::updateTotalTargets() { _totalTargetUnitsArray = BattleUnits::instance()->getEnemies(); }
