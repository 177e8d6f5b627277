// The player's hero in a battle: his gear and skills come from his record, his orders from the player's finger.
//
// The same class serves clones, which decide for themselves and explode in the end, villains, who fight for the other
// side, and models in menus (isInUI). The hero's classes (battle/heroes) add what makes each of them special.
//
// A hero shoots, repairs and walks only while his animation is in the state for it: the animation gates the rules.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/heroes/HeroRepair.h"
#include "battle/core/heroes/HeroVoice.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "engine/animation/Animator.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_BaseActiveAbility;
class GE_BasePassiveSkill;
class GE_BaseSupportVehicle;
class GE_HeroDataFile;
class GE_MovementLocatorNode;
class HeroCardDisplay;

using HeroRecord = std::shared_ptr<GE_HeroDataFile>;

class GE_BaseHero : public GE_BaseUnit {
public:
    GE_BaseHero() {
        canMove = hasIndependantlyRotatingWeapon = true;
        turnSpeed = aimSpeed = 0.14f;
    }
    void init() override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;
    GE_BaseHero* asHero() override { return this; }
    bool fightsAgainstPlayer() const override { return isVillain; }
    bool isDead() const override;  // by his record; true without one; clones and villains by themselves
    ENUM_HeroClass heroClass() const override;

    // ---- set-up, in this order (HeroSetUp.cpp)
    void takeRecord(HeroRecord record);  // whose class, gear and health are his
    HeroRecord datafile;
    std::string weaponOnTrial;     // a menu's model holds it instead of his own
    virtual void initEquipment();  // what his record says; a missing piece is replaced by his class's own
    virtual void initSkills(bool onlyPassives);
    void initVillain();
    void finaliseDeploy();  // he has landed: shadow, and cards on the screen
    void addPassiveSkill(GE_BasePassiveSkill& skill, int rank);
    void addHeroAbility(GE_BaseActiveAbility& ability, int rank);
    void setWeapon(GE_BaseWeapon& weapon, SceneObject* mount) override;
    void setArmour(GE_BaseArmour& armour);
    GE_BaseArmour* getArmour() const { return _armour.get(); }
    void applyBonusArmourStat(ENUM_armourBonusStat stat, float value);
    void swapArmour(const std::vector<const Template*>& parts, const std::shared_ptr<Material>& material);
    void wearPieces(const SceneObject& suit,
                    const std::shared_ptr<Material>& material);  // material: none for their own
    void swapMaterialOnMeshPieceByName(const std::shared_ptr<Material>& material, std::string_view piece);
    void setUISelectedMaterials();
    void restoreNormalMaterials();
    SceneObject* getGameObjectByName(std::string_view name);

    const std::vector<Ref<GE_BaseActiveAbility>>& getActiveAbilities() const { return _activeAbilities; }
    bool hasAbilitiesInUI = false;
    HeroCardDisplay* heroCard = nullptr;  // the screen sets it, and takes it back before the card goes

    // what his skills change
    void augmentWpnDamage(float factor);
    void augmentWpnRange(float factor);
    void augmentWpnAOE(float more);
    void setPointBlankBonusOnWeapon(float more);
    void setAirDamageBonus(float bonus);
    void augmentCloneTimer(float factor) { _cloneTimer *= factor; }
    float skillRadiusModifier = 1.0f, skillDurationModifier = 1.0f, skillCooloffModifier = 1.0f;
    float xpMultiplier = 0.0f, coinMultiplier = 0.0f, buildMoneyMultiplier = 0.0f;  // more, as a share
    bool cloneOnDeath = false;
    int sabotageRank = 0;                               // of a saboteur; above 0: whom he attacks grows weaker
    bool hasHQGuideAssist = false, hasGotBack = false;  // of a rocketeer: whom he attacks from anywhere

    // ---- battle (HeroBattle.cpp)
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void killUnit(GE_BaseUnit* killedBy) override;
    bool isValidAggressionTarget() const override;
    bool canAttack() override;
    void updateTotalTargets() override;
    void sortNearbyTargetsList() override;
    void setDefenderMine(GE_BaseSupportVehicle& mine);
    bool isDying() const { return _deathSequence > 0.0f; }

    // ---- what only one class can do; for all others nothing happens
    virtual bool useJetpack(Vec3 /*location*/) { return false; }  // false as well if nobody can land there
    virtual void badPotionTransform(float /*seconds*/) {}

    // ---- orders and decisions (HeroMovement.cpp, HeroDecisions.cpp)
    void setTargetPosition(Vec3 position) override;  // finds a way around what stands there
    virtual void resolvePathToLocation(Vec3 location);
    void doMovement() override;
    virtual void runHeroAI();
    virtual void runVillainAI();
    void runAIDecisionsNextFrame();
    bool isClone = false, hasCloneExpiry = true;
    bool isVillain = false;
    bool doHeroAI = false, doVillainAI = false;

    // ---- looks
    void setBaseDisplay() override;
    void setAttackDisplay(bool rewind) override;
    void setIdleDisplay() override;
    void setMovementDisplay() override;
    void createShadow() override;
    void installDefaultWeapon() override {}  // his record has one
    Vec3 GetAffectorIconHeight() const override { return {0.0f, 150.0f, 0.0f}; }

    // ---- what he says, and what he mends
    HeroVoice voice{*this};
    HeroRepair repairs{*this};
    void triggerAfterKillingSound() override { voice.triggerAfterKillingSound(); }
    virtual void triggerUsePowerSound(const GE_BaseActiveAbility& /*ability*/) {}  // each class has its own
    inline static Ref<GE_BaseHero> _inspectedHero;                                 // whom the team screen shows

    // ---- of his template
    Ref<SceneObject> bottomPivot, handL, handR;
    Ref<Animator> topAnim, bottomAnim;
    Ref<RVBaseObject> uiSelectedCylinder;

protected:
    void applyOngoingEffects() override;
    void clearPath();
    void createSubNodeAtLocation(Vec3 location);
    void appendGoal(Vec3 location);
    void setFlagOnBoth(std::string_view flag, bool value);  // of the animators
    void setSpeedOfBoth(float speed);
    void explodeAsClone();

    Ref<GE_BaseArmour> _armour;
    std::vector<Ref<GE_MovementLocatorNode>> _movementNodes;  // sub nodes in walking order, then the goal
    std::vector<Ref<GE_BaseActiveAbility>> _activeAbilities;
    std::map<std::string, Ref<GE_BasePassiveSkill>, std::less<>> _passiveSkills;
    std::vector<Ref<GE_BasePassiveSkill>> _constantEffectPassiveSkills;  // that act each frame
    int idleHash = -1, moveHash = -1, shootHash = -1, repairHash = -1;   // states of the animation
    std::string shootAnimName = "shooting";
    float moveAnimSpeed = 1.0f;
    float _cloneTimer = 480.0f;   // seconds left of a clone
    float _deathSequence = 0.0f;  // seconds left of dying
    float _healSpeed = 1.0f;

private:
    // steps of a frame
    void lookForBetterTarget();
    void stepDecisions();
    void useAbilities();
    void regenerate();
    void followPath();
    void drawPath() const;
    void stepClone();
    bool isCharging() const;  // a clone in its last second
    void stepDying();
    void burst();
    void stepCardWarning();
    void forgetOldThreats();

    // set-up
    bool isStranger() const;
    std::string chooseWeapon();
    void equipWeapon();
    void equipArmour();
    void chooseAnimations();
    void warnOnCard();
    void aimRepairGun();

    // decisions
    bool runAICircitA();
    float runAILogic_retreat();
    float runAILogic_moveByDirection(Vec3 direction, float distance);
    void defendHQ();
    Vec3 chooseIdlePlace();

    float sinceLastOrder = 1.0f;                       // seconds; there was none yet
    float sinceDecision = 0.0f, sinceIdlePath = 0.0f;  // seconds
    float idlePathInterval = 3.0f;
    static constexpr float targetCheckInterval = 2.0f;  // seconds
    float sinceTargetCheck = 0.0f;
    std::vector<Ref<GE_BaseUnit>> recentThreats;  // the latest last
    float sinceThreatForgotten = 0.0f;
    Ref<GE_BaseUnit> lastAttacker, nearestThreat;
    float sinceAttacked = 0.0f;

    float secondsUnhurt = 0.0f;
    float framesAttacking = 0.0f;
    bool dyingFlash = false;
    Ref<GE_BaseSupportVehicle> defenderMine;

    bool hasWarnedAt40 = false;
    float strongWarning = 0.0f, strongWarningClock = 0.0f, weakWarning = 0.0f;  // seconds
};
