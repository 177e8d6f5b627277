// Whom a projectile may strike: all enemies, or whoever fights for the player.
#pragma once

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseProjectile.h"

template <class Visit>
void forEachUnitOf(GE_BaseProjectile::ENUM_targetFaction faction, const Visit& visit) {
    const GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    if (faction == GE_BaseProjectile::ENUM_targetFaction::enemies) {
        for (const Ref<GE_BaseUnit>& enemy : UnitSnapshot(units.getEnemies())) visit(*enemy);
        return;
    }
    for (const Ref<GE_BaseUnit>& ally :
         UnitSnapshot(units.getHeroes(), units.getTowers(), units.getSupportVehicles())) {
        const GE_BaseTower* tower = ally->asTower();
        if (!tower || (tower->hasInstallation() && tower->hasLanded())) visit(*ally);
    }
    if (units.getHQ()) visit(*units.getHQ());
}
