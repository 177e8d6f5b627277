// Everything that fights in a battle: heroes, enemies, towers, vehicles, and the HQ.
//
// A unit has health, one weapon, status effects, and one target that it turns to and shoots at. Kinds override single
// steps of what follows; GE_BaseUnit::onStep tells their order. Dead is two things: _isDead ends the unit at the end
// of its next step, while isDead() is also true for heroes who are dying and enemies that dissolve.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/status/StatusEffects.h"
#include "battle/core/units/HitFlash.h"
#include "battle/core/units/UnitList.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/GE_GameConst.h"
#include "gamedata/kinds/HeroClasses.h"

class BattleUnits;
class GE_BaseEnemy;
class GE_BaseHero;
class GE_BaseTower;
class GE_BaseUnitAffector;
class GE_BaseWeapon;
class UIO_FilledSprite;

class GE_BaseUnit : public RVBaseObject {
public:
    using dmgType = GE_GameConst::dmgType;

    // life
    void init() override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;
    virtual std::string UnitName() const { return unitName; }
    virtual void setUnitName(std::string name) { unitName = std::move(name); }
    virtual bool isDead() const { return _isDead; }
    virtual bool displayUnitInfo() const { return true; }
    virtual GE_BaseHero* asHero() { return nullptr; }  // none if it is something else
    virtual GE_BaseEnemy* asEnemy() { return nullptr; }
    virtual GE_BaseTower* asTower() { return nullptr; }
    virtual bool fightsAgainstPlayer() const { return false; }
    virtual ENUM_HeroClass heroClass() const { return ENUM_HeroClass::UNUSED; }  // of heroes alone
    virtual void triggerAfterKillingSound() {}
    bool hasLanded() const { return object().isActive(); }  // false: towers and the HQ are listed before they come
    virtual void setPosition(Vec3 position);                // and stays there
    void setUnitManager(BattleUnits* manager);

    // health
    virtual void dealDamage(float damage, dmgType type, GE_BaseUnit* source);
    virtual void killUnit(GE_BaseUnit* killedBy);
    virtual void heal(float share);    // of its full health
    void setUnitHealth(float health);  // full and current
    void setCurrentHealth(float health) { _health = health; }
    float getHealth() const { return _health; }
    float getHealthP() const { return _health / healthBase; }
    float getDamageP() const { return 1.0f - getHealthP(); }

    // status effects
    void addAffector(std::shared_ptr<GE_BaseUnitAffector> affector);
    GE_BaseUnitAffector* getAffectorNamed(std::string_view name) const { return _unitAffectors.named(name); }
    bool hasAffectors() const { return !_unitAffectors.empty(); }
    bool isMarked() const { return getAffectorNamed("mark"); }
    bool hasCrippleEffect() const { return getAffectorNamed("cripple"); }
    bool hasSlowEffect() const { return getAffectorNamed("slow"); }
    bool hasShield() const { return getAffectorNamed("basicShield"); }
    virtual void applySlow(float multiplier, float seconds);
    void ruin(float seconds, float crippleAmount);
    void cripple(float seconds, float crippleAmount);
    void hack(float seconds);
    void disrupt();  // in this frame it stumbles, can't attack, and forgets a hero or tower it was after
    bool isDisrupted() const { return framesDisrupted > 0; }
    virtual Vec3 GetAffectorIconHeight() const { return {0, 200, 0}; }

    // stealth
    void goInvisible(float seconds);  // while it is invisible already, the longer time counts
    void endInvisible();
    bool isCloaked() const { return _isInvisible; }

    // weapon
    bool hasWeapon() const { return bool(_wpn); }
    virtual GE_BaseWeapon* getWPN() const;  // reports a missing one
    GE_BaseWeapon* weapon() const { return _wpn.get(); }
    virtual void installDefaultWeapon();
    GE_BaseWeapon* setWeaponFromPrefab(const Template& prefab, SceneObject* mount);
    virtual void setWeapon(GE_BaseWeapon& weapon, SceneObject* mount);
    float dmgPhys() const;
    float dmgEnergy() const;
    float dmgFire() const;
    float unitDPS() const;       // with all its bonuses of this moment
    float attackRadius() const;  // 0 without a weapon
    Vec3 getGibForceBias(const GE_BaseUnit& victim) const;
    float getGibExplosiveBonus() const;

    // targets
    GE_BaseUnit* getAggressionTarget() const { return _aggressionTarget.get(); }
    void setAggressionTarget(GE_BaseUnit* target) { _aggressionTarget = target; }
    void setAggressionTargetNull() { _aggressionTarget = nullptr; }
    bool isTargeting(const GE_BaseUnit& unit) const { return _aggressionTarget == &unit; }
    const UnitList& getNearTargets() const { return _nearbyTargetUnitsArray; }
    void setTotalTargetsOverride(const UnitList& targets) { _totalTargetUnitsArray = targets; }
    void forceNearTargetsRefresh() { updateNearTargets(); }
    virtual void updateTotalTargets() {}  // whom it may ever attack
    virtual void updateNearTargets();     // those of them within reach
    virtual void sortNearbyTargetsList();
    virtual void findAggressionTarget();
    void shiftFirstUnitNearByTargetsToLast();      // the next one nearby becomes its target, if it can be attacked
    void turnToNextTarget();                       // the same, but passes over those that can't
    virtual bool isValidAggressionTarget() const;  // others may attack it
    virtual bool validateAggressionTarget(GE_BaseUnit& target);
    virtual bool doLOSRayCastOnTarget(GE_BaseUnit* target, bool now, const SceneObject* from = nullptr);

    // attack
    virtual bool canAttack();
    virtual void attackTarget(GE_BaseUnit* target);
    virtual bool doHomingWeaponSubCheck() const;

    // movement
    virtual Vec3 targetPosition() const { return _targetPosition; }
    virtual void setTargetPosition(Vec3 position) { _targetPosition = position; }
    bool isAtTargetPosition() const { return _isAtTargetPosition; }
    float moveSpeedMultiplyer() const { return _moveSpeedMultiplyer; }
    float pace() const { return moveSpeed / moveSpeedBase; }  // 1: as fast as it usually runs
    void setMoveSpeedMultiplyer(float factor);                // holds for a moment, then wears off
    virtual void doMovement();
    virtual bool walks() const { return !airBourne; }  // around buildings, not over them
    virtual void conformAimToTurn();
    const Quat& getCurrentTurnRotation() const { return _currentTurnRotation; }
    void setCurrentTurnRotation(const Quat& rotation) { _currentTurnRotation = rotation; }
    void setCurrentWeaponRotation(const Quat& rotation) { _currentWeaponRotation = rotation; }
    // Whether something stands in the way on the ground; the ray may be turned aside, by radians.
    std::optional<RayHit> rayCastAgainstMovementBlocksFromPointToPoint(Vec3 from, Vec3 to,
                                                                       float angleOffset = 0.0f) const;

    // what is seen of it
    virtual void setBaseDisplay();
    virtual void setAttackDisplay(bool /*rewind*/) {}  // rewind: a shot has just left the weapon
    virtual void setIdleDisplay() {}
    virtual void setMovementDisplay() {}
    virtual void createShadow();
    virtual void updateShadowPosition();
    virtual void createHealthBar();
    virtual void updateHealthBar();
    virtual void findAndLinkHitStateMaterials(const std::shared_ptr<Material>& inPlace = nullptr);
    void updateMaterials(bool lit) { _hitFlash.show(_baseMaterialOverride, lit); }
    void setHitboxExpansion(float factor);
    Vec3 hitPosition() const { return (hitLoc ? *hitLoc : object()).position(); }  // where it is aimed at

    // ---- what its kind says: templates give these
    std::string unitName = "unnamed";
    float healthBase = 100.0f;
    float phys_dmg_multiplyer = 1.0f, energy_dmg_multiplyer = 1.0f, fire_dmg_multiplyer = 1.0f;
    float global_dmg_multiplyer = 1.0f;
    float shieldScale = 1.0f;
    bool canDie = true;        // if not, what would kill it heals it a little
    float healSpeed = 0.004f;  // by so much of its health
    bool explodeOnDeath = false;

    bool canMove = false;
    bool canMoveAndShoot = false;
    bool canOnlyMoveForwards = true;
    bool dampenMovementByTurnDiff = true;
    bool restrictMainRotationToYAxis = true;
    bool airBourne = false;
    float moveSpeedBase = 1.0f;                 // units per 60-per-second frame
    float turnSpeed = 0.06f, aimSpeed = 0.06f;  // shares of the way per such frame
    float minimumSlowAmount = 0.01f;

    bool canHitAirUnits = true, canHitGroundUnits = true;
    bool hasIndependantlyRotatingWeapon = false;
    bool canFireAtAnyAngle = false;
    bool lineOfSightRestricted = true;
    float attackAngleTolerance = 10.0f;              // degrees
    float nearAimThreshhold = 100.0f;                // what is nearer is aimed at from the ground
    float targettableSqrRangeExtendModifier = 0.0f;  // attackers reach so much (squared) further for it

    Ref<SceneObject> hitLoc;  // aimed at, and where effects appear; the unit itself if not given
    Ref<BoxCollider> hitBox;
    Ref<SceneObject> weaponParent;
    const Template* weaponPrefab = nullptr;
    Ref<SceneObject> wpnRotationYObject, wpnRotationXObject;  // turned by the aim; the weapon may bring its own
    Ref<SceneObject> customShadow;
    float selectionRingScale = 1.0f;
    float hitSelectionRadius = 500.0f;
    Vec3 hitSelectionOffset;
    std::vector<Ref<SceneObject>> selfSourcedGibs_small, selfSourcedGibs_large;
    float selfSourcedGibLifespanMultiplier = 1.0f, bigGibExplosiveMultiplier = 1.0f;

    // ---- its state, which skills, effects and screens read and write
    bool isInUI = false;  // a model in a menu: it takes part in nothing
    bool isSelected = false, showSelectionRing = false;
    float genericSortingMetric = 0.0f;  // towers and heroes prefer the highest
    Vec3 groundPosition;                // below it, since its last step

    // outgoing bonuses; the first two are built anew in each frame
    float arbitraryDynamicDMGBonusMultipier = 0.0f;
    float additionalDamage = 0.0f;
    float backstabDMGBonusMultipier = 0.0f;
    float criticalChanceBonus = 0.0f;

protected:
    virtual void applyOngoingEffects() {}  // after the status effects, before the attack
    void searchTargets();
    void turnBody();
    void aimWeapon();
    Vec3 wayToTarget() const;                                          // around what is built there
    void primeWeapon() const;                                          // with the bonuses of this moment
    void layHealthBar(std::string_view full, std::string_view empty);  // flat, of two sprites
    void showHealth();

    Ref<BattleUnits> _unitManager;
    StatusEffects _unitAffectors;
    Ref<GE_BaseWeapon> _wpn;
    bool _hasHomingWeapon = false;

    float _health = 100.0f;
    bool _isDead = false;
    bool _destructOnDeath = true;
    bool _hasDestructed = false;

    HitFlash _hitFlash;
    bool _automaticallyLinkHitStateMaterials = true;
    std::shared_ptr<Material> _baseMaterialOverride;  // stealth
    bool _isInvisible = false;
    float _invisibleTimer = 0.0f;  // seconds left

    Ref<UIO_FilledSprite> _healthBar, _healthBarUnder;
    Vec3 _healthBarOffset;
    float _healthBarScale = 1.0f;
    bool _healthBarUpdateOverride = false;  // shown at full health, too
    Ref<SceneObject> _shadow;
    Vec3 _initialHitBoxScale{1.0f};

    UnitList _totalTargetUnitsArray, _nearbyTargetUnitsArray;
    Ref<GE_BaseUnit> _aggressionTarget;
    float _aggressionTargetProximity = 0.0f;  // squared, on the ground
    bool _pickFirstAggressionTargetInSortedList = false;
    bool _attackingTarget = false;
    float _backstabBonusCurrent = 0.0f;
    float _seekTargetTimer = 0.0f, _seekTargetInterval = 1.0f;  // seconds
    float _nearTargetsUpdateTimer = 0.0f, _nearTargetsUpdateInterval = 5.0f;
    Vec3 LOSRaySourceOffset;

    Vec3 _targetPosition;
    bool _isAtTargetPosition = true;
    float _targetLocationThreshhold = 400.0f;  // squared: it has arrived
    float _movementEaseThreshhold = 0.0f;      // slows down within this distance; 0: never
    float moveSpeed = 0.0f;                    // of this moment
    float _moveSpeedMultiplyer = 1.0f;
    float _moveSpeedMultiplyerBuffer = 0.0f;
    Vec3 _currentMovementVector;
    Quat _currentTurnRotation, _currentWeaponRotation;
    float _turnDiffAngle = 0.0f, _aimDiffAngle = 0.0f;  // degrees to where it wants to look

private:
    // steps of a frame
    void shimmer();
    void turnWeaponParts();
    void stepHealthBar();
    void stepStatusEffects();
    void attackOrIdle();
    void easeSpeedBack();

    bool isInReach(const GE_BaseUnit& target) const;
    float reachBonusFor(const GE_BaseUnit& target) const;  // squared

    int framesDisrupted = 0;                         // until the end of its next step
    float sightAge = 0.0f, sightDistanceAge = 0.0f;  // seconds since the last ray, and since its length was measured
    float sightDistance = 0.0f;
    Ref<GE_BaseUnit> sightTarget;
};
