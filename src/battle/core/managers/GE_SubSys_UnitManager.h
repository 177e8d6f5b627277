// Who is in the battle: the lists of all units, the enemies' paths, and the player's orders to his own.
//
// It creates every unit and hears when one goes. Lists may change while you walk them: take a UnitSnapshot when what
// you do may kill somebody.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/units/UnitList.h"
#include "framework/screens/RVSubSystem.h"

class GE_BaseActiveAbility;
class GE_BaseHero;
class GE_BaseSupportVehicle;
class GE_BaseTower;
class GE_EditorWayPoint;
class GE_RevuRizaHQ;

// Damage to everybody around a point, measured on the ground.
struct SplashDamage {
    float physical = 0.0f, energy = 0.0f, fire = 0.0f;
    float radius = 0.0f;
    GE_BaseUnit* source = nullptr;
    bool affectGroundUnits = true, affectAirUnits = true;
};

class GE_SubSys_UnitManager : public RVSubSystem {
public:
    static GE_SubSys_UnitManager* instance() { return _instance.get(); }

    void init(RVCoreSystem* parentSystem) override;
    void reset() override;
    void onStep() override;

    // who there is
    const UnitList& getEnemies() const { return _enemies; }
    const UnitList& getVillains() const { return _villains; }
    const UnitList& getHeroes() const { return _heroes; }  // as they came
    const UnitList& getTowers() const { return _towers; }  // bare places as well, and those to come
    const UnitList& getSupportVehicles() const { return _supportVehicles; }
    GE_RevuRizaHQ* getHQ() const { return _hq.get(); }
    GE_BaseHero* getHero(int index) const;  // none outside the list

    // newcomers; none, with a message, if the template makes something else
    GE_BaseEnemy* spawnEnemyFromPrefab(const Template& prefab, int path);  // none as well if there is no such path
    GE_BaseTower* spawnTowerFromPrefab(const Template& prefab);
    GE_RevuRizaHQ* spawnHQ(const Template& prefab);
    GE_BaseHero* spawnHeroFromPrefab(const Template& prefab);
    GE_BaseHero* spawnVillainFromPrefab(const Template& prefab);
    GE_BaseSupportVehicle* spawnSupportVehicle(const Template& prefab, Vec3 position);
    GE_BaseHero* createScientistCloneOf(GE_BaseHero& hero, bool hasExpiry, float durationFactor);
    void removeObject(const GE_BaseUnit& unit);

    // the enemies' paths
    void addWaypoint(const GE_EditorWayPoint& waypoint);  // in walking order
    bool checkPathExists(int path) const { return _mapPaths.contains(path); }
    EnemyPath getWaypointsForPathID(int path) const;
    std::vector<EnemyPath> getMapPaths() const;

    // nearest ones; none within the radius
    GE_BaseTower* getClosestTowerToLocationWithMaxRadius(Vec3 point, float radius,
                                                         const GE_BaseUnit* except = nullptr) const;
    GE_BaseUnit* getClosestAllyToLocationWithMaxRadius(Vec3 point, float radius,
                                                       const GE_BaseUnit* except = nullptr) const;
    GE_BaseUnit* getClosestEnemyToLocationWithMaxRadius(Vec3 point, float radius) const;

    void dealEnemySplashDamageAtLocation(Vec3 point, const SplashDamage& damage);     // half of it at the edge
    void dealRevuRizaSplashDamageAtLocation(Vec3 point, const SplashDamage& damage);  // nothing at the edge
    void healHeroesWithinRangeAtLocation(float share, Vec3 point, float range, const GE_BaseHero* except);

    // selection
    GE_BaseUnit* findUnitAtScreenPosition(Vec3 screen) const;  // of the player's
    GE_BaseUnit* findEnemyByScreenPosition(Vec3 screen) const;
    void selectUnit(GE_BaseUnit& unit, bool centerCamera);
    void deselectUnits();
    void selectAllHeroes();
    void selectHQ();
    const UnitList& getSelectedUnits() const { return _selectedUnits; }
    GE_BaseUnit* getSelectedEnemy() const { return _selectedEnemy.get(); }
    bool unitIsContainedInSelectedUnitsArray(const GE_BaseUnit& unit) const;
    bool validateTargetMovePosition(Vec3 point, const GE_BaseUnit* except) const;  // somebody could stand there

    // the ability that waits for its target; preview: it is only looked at
    void prepAbility(GE_BaseActiveAbility& ability, bool preview);
    void clearPreppedAbility();
    GE_BaseActiveAbility* getPreppedAbility() const { return _preppedHeroAbility.get(); }

    // touches on the map
    bool handleDown(int finger, Vec3 position) override;
    bool handleUp(int finger, Vec3 position) override;
    bool handleHover(int finger, Vec3 position) override;

    // for the console
    void killEnemies();
    void killUnitByName(std::string_view name);
    void hellabaddass();

private:
    template <class Kind>
    Kind* spawn(const Template& prefab, std::string_view operation, std::string_view kind, UnitList* list);
    void dealSplash(GE_BaseUnit& unit, Vec3 point, const SplashDamage& damage, bool halfAtEdge) const;
    GE_BaseUnit* findEntityByScreenPosition(Vec3 screen, LayerMask layers) const;

    void sortEnemies();
    void orderSelectionTo(Vec3 ground);
    void tapUnit(GE_BaseUnit* unit);
    void readPointer();
    void readHeroKeys();
    void readAbilityKeys();

    inline static Ref<GE_SubSys_UnitManager> _instance;

    UnitList _enemies, _villains, _heroes, _towers, _supportVehicles;
    Ref<GE_RevuRizaHQ> _hq;
    std::map<int, std::shared_ptr<std::vector<GE_PathWayPoint>>> _mapPaths;
    float _enemySortTimer = 0.0f;

    UnitList _selectedUnits;
    Ref<GE_BaseUnit> _selectedEnemy, _downUnit, _hoveredUnit;
    Ref<GE_BaseActiveAbility> _preppedHeroAbility;
};
