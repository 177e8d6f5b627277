// The lists: who comes, who goes, who is near, whom a blast hits.
#include "battle/core/managers/GE_SubSys_UnitManager.h"

#include <algorithm>
#include <limits>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/player/Progress.h"

namespace {

// Asked here when a unit is spawned, so a change of the setting does not reach units already on
// the map through this.
bool showsShadows() { return GE_Main::currentPerformanceSetting != GE_Main::performanceSetting::low; }

}  // namespace

void GE_SubSys_UnitManager::init(RVCoreSystem* parentSystem) {
    RVSubSystem::init(parentSystem);
    current = this;
}

// Forgets what belongs to the map: paths, headquarters, buildings and selection. The lists of
// enemies, heroes and towers are not emptied here; removeObject() takes units out of those.
void GE_SubSys_UnitManager::reset() {
    deselectUnits();
    _mapPaths.clear();
    _hq = nullptr;
    _buildings.clear();
    _selectedEnemy = _hoveredUnit = nullptr;
    _downUnits.clear();
    _enemySortTimer = 0.0f;
}

// The upkeep comes first and runs even when the mission is halted, so an ability prepared by a
// hero who has died is dropped in any case. Pointer and keys are read only past the test for a
// running mission.
void GE_SubSys_UnitManager::onStep() {
    sortEnemies();
    lookWhereBuildingsStand();
    const GE_BaseActiveAbility* prepped = _preppedHeroAbility.get();
    if (prepped && prepped->heroUnit && prepped->heroUnit->isDead()) clearPreppedAbility();
    if (!GE_Main::instance()->missionRunning() || Time::scale() == 0.0f) return;  // no orders while time stands still
    readPointer();
    readHeroKeys();
    readAbilityKeys();
}

// The one that is furthest along its path comes first.
void GE_SubSys_UnitManager::sortEnemies() {
    constexpr float interval = 1.5f;  // seconds
    _enemySortTimer += RVTime::deltaTime;
    // Between two sorts the order may be out of date by up to this interval, and newly spawned
    // enemies stand at the end whatever their progress.
    if (_enemySortTimer <= interval) return;
    _enemySortTimer = 0.0f;
    sortByMetric(_enemies);
}

void GE_SubSys_UnitManager::lookWhereBuildingsStand() {
    constexpr float hqRadius = 125.0f, towerRadius = 60.0f;
    // Built anew in each frame, so a building that is gone, or has not landed yet, needs no notice
    // of its own to be left out.
    _buildings.clear();
    if (_hq && _hq->hasLanded()) _buildings.add(_hq->object().position(), hqRadius);
    for (const Ref<GE_BaseUnit>& unit : _towers) {
        const GE_BaseTower* tower = unit ? unit->asTower() : nullptr;
        // Towers marked as isHQTower add no circle; the headquarters brings its own, larger one
        // above.
        if (tower && !tower->isHQTower && tower->hasLanded() && tower->hasInstallation())
            _buildings.add(tower->object().position(), towerRadius);
    }
}

GE_BaseHero* GE_SubSys_UnitManager::getHero(int index) const {
    // Heroes count from 0. Null comes back for an index out of range as well as for an entry whose
    // unit is gone, so callers have to test the result.
    if (index < 0 || index >= static_cast<int>(_heroes.size())) return nullptr;
    const Ref<GE_BaseUnit>& unit = _heroes[static_cast<size_t>(index)];
    return unit ? unit->asHero() : nullptr;
}

// newcomers

template <class Kind>
Kind* GE_SubSys_UnitManager::spawn(const Template& prefab, std::string_view operation, std::string_view kind,
                                   UnitList* list) {
    // The kind can only be checked once the object exists. If the prefab turns out to hold
    // something else, the object is destroyed again, so that it does not stay on the map without a
    // manager or a list.
    RVBaseObject* made = createObjectFromPrefab(prefab);
    Kind* unit = dynamic_cast<Kind*>(made);
    if (!unit) {
        logError("GE_SubSys_UnitManager > {} - couldn't cast {} as {}", operation, prefab.name(), kind);
        if (made) made->destruct();
        return nullptr;
    }
    unit->setUnitManager(this);
    // Without a list the unit belongs to the caller's care alone: the headquarters is kept in _hq,
    // and clones are not recorded here at all.
    if (list) list->push_back(unit);
    return unit;
}

GE_BaseEnemy* GE_SubSys_UnitManager::spawnEnemyFromPrefab(const Template& prefab, int path) {
    if (const EnemyKind* kind = enemyKindNamed(prefab.name())) Progress::setEnemyDiscovered(*kind);
    // Settled before anything is created, so a missing path leaves nothing to undo.
    // checkPathExists() goes first because getWaypointsForPathID() would log an error of its own.
    // The null result makes the endless mode give up the budget of that path.
    const EnemyPath way = checkPathExists(path) ? getWaypointsForPathID(path) : nullptr;
    if (!way) {
        logError("tried to spawn enemy on path: {} but that pathID doesn't exist on this map", path);
        return nullptr;
    }
    auto* enemy = spawn<GE_BaseEnemy>(prefab, "spawnEnemy", "GE_BaseEnemy", &_enemies);
    if (!enemy) return nullptr;
    enemy->updateGibListFromPrefab();
    enemy->followPath(path, way);
    if (showsShadows()) enemy->createShadow();
    return enemy;
}

GE_BaseTower* GE_SubSys_UnitManager::spawnTowerFromPrefab(const Template& prefab) {
    return spawn<GE_BaseTower>(prefab, "spawnTowerFromPrefab", "GE_BaseTower", &_towers);
}

GE_RevuRizaHQ* GE_SubSys_UnitManager::spawnHQ(const Template& prefab) {
    auto* hq = spawn<GE_RevuRizaHQ>(prefab, "spawnHQ", "GE_RevuRizaHQ", nullptr);
    // A failed spawn leaves the earlier headquarters in place.
    if (hq) _hq = hq;
    return hq;
}

GE_BaseHero* GE_SubSys_UnitManager::spawnHeroFromPrefab(const Template& prefab) {
    auto* hero = spawn<GE_BaseHero>(prefab, "spawnHeroFromPrefab", "GE_BaseHero", &_heroes);
    if (hero && showsShadows()) hero->createShadow();
    return hero;
}

GE_BaseHero* GE_SubSys_UnitManager::spawnVillainFromPrefab(const Template& prefab) {
    // Villains are of the same class as heroes but have their own list, so getHero() does not
    // return them.
    auto* villain = spawn<GE_BaseHero>(prefab, "spawnVillainFromPrefab", "GE_BaseHero", &_villains);
    if (villain && showsShadows()) villain->createShadow();
    return villain;
}

GE_BaseSupportVehicle* GE_SubSys_UnitManager::spawnSupportVehicle(const Template& prefab, Vec3 position) {
    auto* vehicle =
        spawn<GE_BaseSupportVehicle>(prefab, "spawnSupportVehicle", "GE_BaseSupportVehicle", &_supportVehicles);
    if (!vehicle) return nullptr;
    vehicle->setPosition(position);
    if (showsShadows()) vehicle->createShadow();
    return vehicle;
}

// In no list: nobody selects it, and it finds its targets by itself.
GE_BaseHero* GE_SubSys_UnitManager::createScientistCloneOf(GE_BaseHero& hero, bool hasExpiry, float durationFactor) {
    // The prefab is the same whoever is cloned; the hero passed in gives only his record and his
    // position.
    auto* clone = spawn<GE_BaseHero>(BruntkeepAssets::instance()->hero_scientist, "createScientistCloneOf",
                                     "GE_BaseHero", nullptr);
    if (!clone) return nullptr;
    clone->isClone = clone->doHeroAI = true;
    clone->augmentCloneTimer(durationFactor);
    clone->hasCloneExpiry = hasExpiry;
    clone->runAIDecisionsNextFrame();
    clone->setUnitName("clone");
    clone->takeRecord(hero.datafile);
    // Being in no list does not stop the pointer from hitting its collider, so that is switched
    // off too, if the prefab has one.
    if (BoxCollider* touchArea = clone->object().getBelow<BoxCollider>()) touchArea->setEnabled(false);
    clone->initEquipment();
    clone->initSkills(true);
    BattleField::instance()->initHeroBasics(*clone, hero.object().position());
    if (showsShadows()) clone->createShadow();
    return clone;
}

// Goes through all the lists, so the caller need not know the kind, and a selected enemy leaves
// both of its lists. Entries whose unit is already gone are swept out on the way.
void GE_SubSys_UnitManager::removeObject(const GE_BaseUnit& unit) {
    for (UnitList* list : {&_enemies, &_villains, &_heroes, &_towers, &_supportVehicles, &_selectedUnits})
        std::erase_if(*list, [&](const Ref<GE_BaseUnit>& listed) { return !listed || listed == &unit; });
}

// paths

void GE_SubSys_UnitManager::addWaypoint(const GE_EditorWayPoint& waypoint) {
    // The first waypoint of an ID creates its path. Nodes are numbered by arrival, the third
    // getting nodeID 2, so waypoints have to be added in the order in which they are walked.
    auto& path = _mapPaths[waypoint.pathID];
    if (!path) path = std::make_shared<std::vector<GE_PathWayPoint>>();
    path->push_back({.pathID = waypoint.pathID,
                     .nodeID = static_cast<int>(path->size()),
                     .nodePosition = waypoint.object().position()});
}

EnemyPath GE_SubSys_UnitManager::getWaypointsForPathID(int path) const {
    const auto found = _mapPaths.find(path);
    // Hands out shared ownership, not a copy: an enemy keeps its waypoints even after reset() has
    // cleared the map's paths.
    if (found != _mapPaths.end()) return found->second;
    logError("getWaypointsForPathID > no waypoints for path: {}", path);
    return nullptr;
}

std::vector<EnemyPath> GE_SubSys_UnitManager::getMapPaths() const {
    std::vector<EnemyPath> paths;
    for (const auto& [id, path] : _mapPaths) paths.push_back(path);
    return paths;
}

// for the heroes

void GE_SubSys_UnitManager::healHeroesWithinRangeAtLocation(float share, Vec3, float, const GE_BaseHero* except) {
    // Goes by _heroes alone, so clones and villains get nothing. A null except leaves nobody out.
    for (const Ref<GE_BaseUnit>& hero : UnitSnapshot(_heroes))
        if (hero && hero != except && !hero->isDead()) hero->heal(share);
}

// for the console

void GE_SubSys_UnitManager::killEnemies() {
    // Works on a snapshot because a death may lead to removeObject(), which erases from these very
    // lists and would upset a loop over them. Units may also vanish during the loop, hence the
    // test of each entry.
    for (const Ref<GE_BaseUnit>& unit : UnitSnapshot(_enemies, _villains))
        if (unit) unit->killUnit(nullptr);
}

void GE_SubSys_UnitManager::killUnitByName(std::string_view name) {
    // Both names are put in capitals, so case does not matter; the wanted one is converted once
    // and kept in the lambda.
    const auto isMeant = [called = RVTools::ToUpper(name)](const GE_BaseUnit& unit) {
        return RVTools::ToUpper(unit.UnitName()) == called;
    };
    for (const Ref<GE_BaseUnit>& unit : UnitSnapshot(_enemies, _villains, _towers, _heroes))
        if (unit && isMeant(*unit)) unit->killUnit(nullptr);
    // The headquarters is in none of the lists and has to be asked separately. Clones and support
    // vehicles are not reached by this method.
    if (_hq && isMeant(*_hq)) _hq->killUnit(nullptr);
}

void GE_SubSys_UnitManager::hellabaddass() {
    // An empty entry becomes null in the condition, which stops there before hasWeapon() is asked;
    // heroes without a weapon are passed over.
    for (const Ref<GE_BaseUnit>& unit : _heroes)
        if (GE_BaseHero* hero = unit ? unit->asHero() : nullptr; hero && hero->hasWeapon())
            hero->augmentWpnDamage(25.0f);
}
