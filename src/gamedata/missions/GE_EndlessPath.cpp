/*
 * Looks up by name the template and the strengths of each enemy kind that an endless path may
 * send. GE_EndlessPath::init does so for all its units, and a failed lookup is logged without
 * stopping the others.
 */
#include "gamedata/missions/GE_EndlessPath.h"

#include "engine/log/Log.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_EndlessUnit::init() {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    unitPrefab = assets ? assets->getEnemyTransformByLookup(unitName) : nullptr;
    if (!unitPrefab) {
        logError("GE_EndlessPath > bad transform lookup: {}", unitName);
        return;
    }
    unitObj = enemyKindNamed(unitName);
    if (!unitObj) logError("GE_EndlessPath > couldn't get GE_BaseEnemy component on: {}", unitName);
}

void GE_EndlessPath::init() {
    if (endlessUnits.empty()) logError("GE_EndlessPath > called init but has no units");
    for (GE_EndlessUnit& unit : endlessUnits) unit.init();
    // Says only that the lookups were made: a unit whose name wasn't found stays in the list with
    // a null pointer.
    didInit = true;
}
