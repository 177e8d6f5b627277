// Who is in the battle, for all who fight in it: the lists, who is near, and whom a blast hits.
//
// The unit manager is the one there is: it fills the lists. They may change while you walk them: take a UnitSnapshot
// when what you do may kill somebody.
#pragma once

#include "battle/core/units/Buildings.h"
#include "battle/core/units/UnitList.h"
#include "engine/math/Math.h"
#include "framework/screens/RVSubSystem.h"

class GE_BaseEnemy;
class GE_BaseHero;
class GE_BaseTower;
class GE_BaseUnit;
class GE_RevuRizaHQ;

// Damage to everybody around a point, measured on the ground.
struct SplashDamage {
    float physical = 0.0f, energy = 0.0f, fire = 0.0f;
    float radius = 0.0f;
    GE_BaseUnit* source = nullptr;
    bool affectGroundUnits = true, affectAirUnits = true;
};

class BattleUnits : public RVSubSystem {
public:
    static BattleUnits* instance() { return current.get(); }

    // who there is
    const UnitList& getEnemies() const { return _enemies; }
    const UnitList& getVillains() const { return _villains; }
    const UnitList& getHeroes() const { return _heroes; }  // as they came
    const UnitList& getTowers() const { return _towers; }  // bare places as well, and those to come
    const UnitList& getSupportVehicles() const { return _supportVehicles; }
    GE_RevuRizaHQ* getHQ() const { return _hq.get(); }
    const Buildings& buildings() const { return _buildings; }  // the HQ, and towers on their places

    // nearest ones; none within the radius
    GE_BaseTower* getClosestTowerToLocationWithMaxRadius(Vec3 point, float radius,
                                                         const GE_BaseUnit* except = nullptr) const;
    GE_BaseUnit* getClosestAllyToLocationWithMaxRadius(Vec3 point, float radius,
                                                       const GE_BaseUnit* except = nullptr) const;
    GE_BaseUnit* getClosestEnemyToLocationWithMaxRadius(Vec3 point, float radius) const;

    void dealEnemySplashDamageAtLocation(Vec3 point, const SplashDamage& damage);     // half of it at the edge
    void dealRevuRizaSplashDamageAtLocation(Vec3 point, const SplashDamage& damage);  // nothing at the edge

    virtual bool validateTargetMovePosition(Vec3 point, const GE_BaseUnit* except) const = 0;  // one could stand there

    // newcomers; none, with a message, if the template makes something else
    virtual GE_BaseEnemy* spawnEnemyFromPrefab(const Template& prefab, int path) = 0;  // none as well without the path
    virtual GE_BaseHero* createScientistCloneOf(GE_BaseHero& hero, bool hasExpiry, float durationFactor) = 0;
    virtual void removeObject(const GE_BaseUnit& unit) = 0;

protected:
    inline static Ref<BattleUnits> current;

    UnitList _enemies, _villains, _heroes, _towers, _supportVehicles;
    Ref<GE_RevuRizaHQ> _hq;
    Buildings _buildings;
};
