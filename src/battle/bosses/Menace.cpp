/*
 * Lets the HQ stand in as the target of a boss or boss part while no valid opponent is near, and
 * starts it feral with a health bar of its own size.
 */
#include "battle/bosses/Menace.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseWeapon.h"

void Menace::init() {
    _healthBarScale = 2.0f;
    GE_BaseEnemy::init();
    _healthBarOffset = {30.0f, 140.0f, -90.0f};
    goFeral();
}

// Without this a player whose defence has broken down could neither win nor lose.
void Menace::updateNearTargets() {
    GE_BaseEnemy::updateNearTargets();
    GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ();
    const bool isOpposed = std::ranges::any_of(
        _nearbyTargetUnitsArray, [](const Ref<GE_BaseUnit>& unit) { return unit && unit->isValidAggressionTarget(); });
    if (isOpposed || !_wpn || !hq || hq->isDead()) return;
    // The list may hold units that are no valid targets; they do not count as opposition, and the
    // HQ replaces them here.
    if (glm::distance(hq->groundPosition, groundPosition) < _wpn->range) _nearbyTargetUnitsArray = {hq};
}
