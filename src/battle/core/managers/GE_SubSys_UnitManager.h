// Who comes and goes in the battle, the enemies' paths, and the player's orders to his own.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseEnemy.h"

class GE_BaseActiveAbility;
class GE_BaseSupportVehicle;
class GE_EditorWayPoint;

class GE_SubSys_UnitManager : public BattleUnits {
public:
    static GE_SubSys_UnitManager* instance() { return static_cast<GE_SubSys_UnitManager*>(BattleUnits::instance()); }

    void init(RVCoreSystem* parentSystem) override;
    void reset() override;
    void onStep() override;

    GE_BaseHero* getHero(int index) const;  // none outside the list

    // newcomers; none, with a message, if the template makes something else
    GE_BaseEnemy* spawnEnemyFromPrefab(const Template& prefab, int path) override;
    GE_BaseTower* spawnTowerFromPrefab(const Template& prefab);
    GE_RevuRizaHQ* spawnHQ(const Template& prefab);
    GE_BaseHero* spawnHeroFromPrefab(const Template& prefab);
    GE_BaseHero* spawnVillainFromPrefab(const Template& prefab);
    GE_BaseSupportVehicle* spawnSupportVehicle(const Template& prefab, Vec3 position);
    GE_BaseHero* createScientistCloneOf(GE_BaseHero& hero, bool hasExpiry, float durationFactor) override;
    void removeObject(const GE_BaseUnit& unit) override;

    // the enemies' paths
    void addWaypoint(const GE_EditorWayPoint& waypoint);  // in walking order
    bool checkPathExists(int path) const { return _mapPaths.contains(path); }
    EnemyPath getWaypointsForPathID(int path) const;
    std::vector<EnemyPath> getMapPaths() const;

    void healHeroesWithinRangeAtLocation(float share, Vec3 point, float range, const GE_BaseHero* except);

    // whom a tap means: who stands under the finger, or else nearest to the ground there
    GE_BaseUnit* pickEnemy(Vec3 location, Vec3 screen) const;
    GE_BaseUnit* pickAlly(Vec3 location, Vec3 screen) const;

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
    bool validateTargetMovePosition(Vec3 point, const GE_BaseUnit* except) const override;

    // the ability that waits for its target; preview: it is only looked at
    void prepAbility(GE_BaseActiveAbility& ability, bool preview);
    void clearPreppedAbility();
    GE_BaseActiveAbility* getPreppedAbility() const { return _preppedHeroAbility.get(); }

    // touches on the map
    SecondTaps::Target targetAt(Vec3 position) const override;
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
    GE_BaseUnit* findEntityByScreenPosition(Vec3 screen, LayerMask layers) const;

    bool isHQ(GE_BaseUnit& unit) const;  // or the gun on it

    void sortEnemies();
    void lookWhereBuildingsStand();
    void orderSelectionTo(Vec3 ground);
    void tapUnit(GE_BaseUnit* unit, const GE_BaseUnit* downUnit);
    void readPointer();
    void readHeroKeys();
    void readAbilityKeys();

    std::map<int, std::shared_ptr<std::vector<GE_PathWayPoint>>> _mapPaths;
    float _enemySortTimer = 0.0f;

    UnitList _selectedUnits;
    Ref<GE_BaseUnit> _selectedEnemy, _hoveredUnit;
    std::map<int, Ref<GE_BaseUnit>> _downUnits;  // where each finger came down
    Ref<GE_BaseActiveAbility> _preppedHeroAbility;
};
