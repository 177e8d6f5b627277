// An enemy: it walks its path to the HQ, fights whom it meets, circles the HQ and attacks it.
//
// A hero who hurts it may draw it away from the HQ. Without a path or an HQ it goes feral and wanders about.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "gamedata/missions/MissionBattle.h"

struct EnemyKind;

// A corner of an enemy path.
struct GE_PathWayPoint {
    int pathID = 0;
    int nodeID = 0;  // its place in the path
    Vec3 nodePosition;
};
using EnemyPath = std::shared_ptr<const std::vector<GE_PathWayPoint>>;

class GE_BaseEnemy : public GE_BaseUnit {
public:
    enum class objectiveMode { runPath, destroyHQ, goFeral };

    void init() override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;
    GE_BaseEnemy* asEnemy() override { return this; }
    bool fightsAgainstPlayer() const override { return true; }
    bool isDead() const override { return _isDead || _isDying; }
    virtual bool isBoss() const { return false; }  // the others follow it

    // its way
    void followPath(int id, EnemyPath path);  // from the first waypoint on
    void jumptoWP(size_t index);
    void joinOnItsWay(const GE_BaseEnemy& other, Vec3 place);      // towards the same corner, in the same temper
    const GE_PathWayPoint* getFutureWaypoint(size_t ahead) const;  // none beyond the last one
    float pathProgress() const { return _pathProgress; }           // 0 to 1
    int pathID() const { return _pathID; }
    virtual void setHQMode();
    virtual void movementProgressionInterupt();  // stops to fight
    virtual void doFeralBehaviour();
    void goFeral() { _objectiveMode = objectiveMode::goFeral; }
    objectiveMode objective() const { return _objectiveMode; }
    bool isThreateningHQ() const { return _objectiveMode == objectiveMode::destroyHQ; }
    bool isThreateningHero() const { return _aggressionTarget && _aggressionTarget->asHero(); }

    // its temper, from the wave that sends it
    void setMood(const EnemyMood& mood);

    // battle
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void killUnit(GE_BaseUnit* killedBy) override;
    void setWeapon(GE_BaseWeapon& weapon, SceneObject* mount) override;
    bool isValidAggressionTarget() const override;
    void updateTotalTargets() override;
    void updateNearTargets() override;  // lets go of its target as well
    void findAggressionTarget() override;
    virtual void updateGibListFromPrefab() {}

    // ---- what its kind says
    int killMoney = 0;
    float baseXPModifier = 1.0f;
    std::vector<const Template*> transformationUnits;  // come out of it when it dies: what its row brings
    ENUM_gibType gibType{};
    int shrapNum = 10;
    int numLineEntrails = 3, numSmokeEntrails = 1, numSmokeyPuffEmitters = 0;  // pieces of it that trail something
    float baseExplosiveMultiplier = 0.25f;
    float splatterScale = 1.0f;
    bool useDissolveEffectOnDeath = false;
    float _dyingEffectSpeed = 3.0f;  // a second
    float _maxHQCircleDist = 230.0f;

protected:
    void StartDying();
    void payReward();
    virtual void drawNewOffset();                  // at each corner of its path
    virtual float secondsARound() const;           // of its weapon
    virtual Vec3 placeOfChild(float angle) const;  // that comes out of it

    objectiveMode _objectiveMode = objectiveMode::runPath;
    int _pathID = -1;
    EnemyPath waypoints;
    size_t waypointIndex = 0;
    Vec3 _wpOffset;  // everybody walks a little beside the path
    float _wpDistThresh = 50.0f;
    float _pathProgress = 0.0f;
    float _interuptVal = 1.0f, _advancementInterupt = 0.0f;  // seconds of halt; seconds of it left
    float towerAggression = 0.0f, heroAggression = 0.0f;     // seconds in which it will still stop for such a fight
    EnemyMood moodAtSpawn;
    float _distractionTimer = 0.0f;  // seconds for which it forgets the HQ
    bool _playDyingEffect = true, _isDying = false;

private:
    void takeStrengths(const EnemyKind& kind);
    void balanceWeapon(float damagePerSecond);
    void createTouchArea();

    // steps of a frame
    void dissolve();
    void runPath();
    void stopForFights();
    void walkToWaypoint();
    void circleHQ();
    float farthestFromHQ(const GE_BaseUnit& hq) const;
    bool isSceneryBefore(Vec3 place) const;
    Vec3 stepAroundHQ(const GE_BaseUnit& hq, Vec3 step);
    void standApart();
    void pinWarning();

    // steps of its death
    void split();
    void throwGibs(const GE_BaseUnit* killedBy);

    float girth = 0.0f;  // half as wide as it is: so near others may stand
    float sinceElbowing = 0.0f;
    float hqMoveTimer = 0.0f;
    float radiansAroundHQ = 0.0f, directionAroundHQ = 1.0f;
    float stepsBackFromHQ = 0.0f;  // so much further from it than alone
    Ref<RVBaseObject> hqWarning;
    Ref<GE_BaseUnit> lastSourceUnit, killedBy;
    bool hasPaid = false;
    float dissolved = 0.0f;  // 0 to 1
    std::vector<Ref<MeshRenderer>> dissolvingPictures;
};
