// A place to build on, and the tower on it. It remembers the level of each kind it has ever been, so that turning into
// another kind and back loses nothing. Towers never die: at no health they are knocked out until somebody repairs them.
//
// Orders come from the battle's screen: it asks for the price, pays, and lets the map drop the installation from the
// sky; the tower itself changes when it lands.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "battle/core/units/GE_BaseUnit.h"

class GE_BaseSupportVehicle;
class GE_BaseTurret;
class GE_DelayedDeployment;

class GE_BaseTower : public GE_BaseUnit {
public:
    using towerArchType = GE_GameConst::towerArchType;
    using towerTargettingType = GE_GameConst::towerTargettingType;

    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    GE_BaseTower* asTower() override { return this; }
    std::string UnitName() const override;  // its weapon's, once it has one
    bool displayUnitInfo() const override { return !previewMode; }

    // what stands here
    bool hasInstallation() const { return getCurrentLevel() > 0; }
    bool hasSpecialization() const;  // it is or was one of the kinds into which others turn
    bool atMaxLevel() const;
    int getCurrentLevel() const { return getCurrentLevelByType(towerIDName); }
    int getCurrentLevelByType(std::string_view kind) const;   // 0: never built here
    std::string getTransormationIDByPathNum(int path) const;  // the kind on path 0, 1 or 2; empty, with a warning
    towerArchType towerType = towerArchType::installPoint;
    std::string towerIDName;  // empty for a bare place
    std::string buildName, buildDescription;
    bool previewMode = false;                     // only shown, until endPreview or until it is deselected
    bool isHQTower = false;                       // on the HQ: it can't be hurt
    Ref<GE_DelayedDeployment> pendingDeployment;  // none once it has landed

    // building
    struct Installation {
        bool preview = false;
        int level = 0;  // 0 or less: the one it has
    };
    float installTurret(towerArchType type, const Installation& how);  // returns the build price
    float installTurretByName(std::string_view kind, const Installation& how);
    void upgrade(std::string_view kind, int level) { installTurretByName(kind, {.level = level}); }
    void transformTowerType(int path);
    void setTowerIdentity(std::string_view kind);  // at level 1 at least
    void setUpgradeNum();                          // it will be a level higher
    void sell();                                   // empties the place; the player was paid before
    void endPreview();

    // prices, rounded down
    float getBuildCostForTowerName(std::string_view kind) const;
    float getBuildCost() const { return getBuildCostForTowerName(towerIDName); }
    float getUpgradeCost(int path) const;  // path -1: the next level; 0 to 2: what it can turn into
    float getSellValue() const;
    float getRepairCost() const;
    float GetTowerHealth() const;
    float GetTowerDmg() const;

    // battle
    bool isDisabled() const { return _towerDisabled; }  // knocked out
    void repair(float share, bool instant);
    void chainRepair(float chainLevel, float share);  // from tower to tower
    void setDefenderMine(GE_BaseSupportVehicle& mine);
    void switchTargettingType(towerTargettingType type) { targetType = type; }
    towerTargettingType targetType = towerTargettingType::enemies;
    bool selfTargetCheck = false;  // it may be among its own targets
    Vec3 repairOffset;             // where a repair beam ends
    bool isInRepairChain = false;  // of this frame

    void heal(float share) override;
    void killUnit(GE_BaseUnit* killedBy) override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    bool isValidAggressionTarget() const override;
    void updateTotalTargets() override;
    void updateNearTargets() override;
    void findAggressionTarget() override;
    bool canAttack() override;
    void attackTarget(GE_BaseUnit* target) override;
    void setAttackDisplay(bool rewind) override;

    void installDefaultWeapon() override {}
    void findAndLinkHitStateMaterials(const std::shared_ptr<Material>&) override {}  // the turret flashes
    void createShadow() override;
    void createHealthBar() override;
    void updateHealthBar() override;
    Vec3 GetAffectorIconHeight() const override;

    // ---- of its template
    Ref<SceneObject> markerObj;  // seen while the place is empty
    Ref<SceneObject> baseObj;    // seen while something stands on it
    Ref<SceneObject> turretloc;

private:
    // steps of building
    void takeOver(towerArchType type, const Installation& how);
    void applyKind(towerArchType type);
    void readStrengths();
    void mountTurret(const Template& prefab, const Installation& how);
    void armTurret();
    void showEmptyPlace(bool empty);
    void initPreviewMode();

    // steps of a frame
    void lookAgain();
    void stepDisabled();
    void crackle();
    void growMarker();
    void droopBarrel();

    GE_BaseTurret* turret() const;
    void fillHealthBar(float share);

    std::map<std::string, int, std::less<>> _towerLevels;
    bool _distributeRoundsThoughMultipleTargets = false;  // each shot at somebody else
    bool _towerDisabled = false;
    float _disabledTimer = 0.0f, _disableRepairBuffer = 0.0f;  // seconds
    float droop = 0.0f, droopSpeed = 0.0f;                     // of the barrel, 0 to 1
    float sparkFrames = 0.0f;
    Vec3 sparkFrom, sparkTo;
    Ref<GE_BaseSupportVehicle> _defenderMine;
    Vec3 _unbuiltHitBoxScale{1.0f}, _unbuiltHitBoxPosition;
    bool markerHasGrown = false;
    float recheckTimer = 0.0f;  // seconds
};
