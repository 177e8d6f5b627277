// The one weapon that a unit carries: rate of fire, magazine, damage, and what a shot looks and sounds like.
//
// Its owner drives it: fire() in each frame in which it may attack, idle() in all others. Between the two calls it
// reads `discharging` to choose its pose. Kinds override single steps of a shot.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/units/HitFlash.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/render/Light.h"
#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_BaseUnit;
struct RVSoundObj;

// The light of a shot. It exists only where the player's quality setting wants lights of such importance.
struct WeaponLightSettings {
    bool useLight = true;
    float lightIntensity = 2.0f, lightRange = 100.0f;
    bool overrideColor = false;
    Color lightOverrideColor;
    float lightSustain = 0.0f;  // seconds over which it fades; 0: off at once
    bool lightOnEnemy = false;  // a second one shines on the target

    // while it shines
    Ref<Light> light, enemyLight;
    float currentLightSustain = 0.0f;
    Ref<GE_BaseUnit> target;

    void fields(Fields& f);
};

class GE_BaseWeapon : public RVBaseObject {
public:
    enum class eWeaponType { instant, launcher };  // damage is dealt at once, or by projectiles
    enum class ENUM_FXType { custom, autoGeo, fxPooledEnergyLine, lightning };

    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    // owner
    GE_BaseUnit* WeaponOwner() const { return owner.get(); }
    void setWeaponOwner(GE_BaseUnit* unit);  // a scientist turns some weapons into energy weapons
    void SetLightImportance(int importance);

    // a frame of attacking, or of anything else
    virtual void fire(GE_BaseUnit* target);
    void idle();
    virtual void reload();
    void manualDischarge(GE_BaseUnit* target);  // one shot, whatever timing and magazine say
    virtual void dischargeRound(GE_BaseUnit* target);
    virtual bool canFire(GE_BaseUnit* /*target*/) const { return !isEmptyHands; }
    bool discharging = false;         // a shot left it in this frame
    bool isInFiringSequence = false;  // it was fired, not idle, in this frame

    // timing
    virtual void setWeaponReloading() { _reloading = true; }
    void resetAndReload();
    void timeBoost(float share);         // so much faster in this frame
    virtual void updateInternalVales();  // after its owner changed rates and magazine
    void setWpnRange(float range);

    // bonuses that its owner hands it before each shot
    virtual bool takesDamageBonus() const { return true; }  // false: its rounds do the same whatever it is handed
    void setDMGBonusMultiplierBase(float bonus) { _dmgBonusMultiplier = 1.0f + bonus; }
    void addDMGBonusMultiplierByAggressionTarget(const GE_BaseUnit* target, float distanceSquared);
    void addBonusDMG(float damage) { _dmgBonusAdditional = damage; }
    void resetDMGAugments();
    float getCurrentDMGBonusMultiplier() const;  // as the menus show it: with what grows with its owner's health

    // figures for screens and shops
    float dps() const;
    int calculateCoinCost() const;
    int calculateGemCost() const;
    virtual float criticalChance() const { return criticlChance + criticlChanceBonus; }
    float AOERadius() const;
    virtual std::string getWeaponIcon() const { return "weapon_icon_" + weaponIconName; }
    float getLastBoostedTimePForDPSCalc() const { return lastTimeBoost; }
    void resetLastBoostedTimePForDPSCalc() { lastTimeBoost = 0.0f; }

    // where shots leave, and what they do to the fallen
    Vec3 barrelExitPosition() const { return _barrelExitPosition; }
    virtual SceneObject* aimFrom() const { return barrelExit.get(); }
    SceneObject* recoilObj() const;
    float recoilP() const { return recoilPhase; }
    float yAxisRadian() const;
    Vec3 getGibForceBias(const GE_BaseUnit& victim) const;

    // looks
    virtual void findAndLinkHitStateMaterials() { hitFlash.link(object()); }
    void showDamage() { hitFlash.start(); }
    virtual void showFlash(GE_BaseUnit* target);
    void hideFlash();

    // ---- what its kind says: templates give these
    std::string weaponName = "unnamed_weapon", weaponIconName, weaponDescription = "it kills things.";
    ENUM_weaponClass weaponClass{};
    int qualityTier = 0;
    bool isMortar = false, isPistol = false, isSniper = false;  // how a hero holds it
    bool isEmptyHands = false;                                  // no weapon at all
    bool isHoming = false;
    bool exclusiveWeapon = false;
    bool energyIfOwnedByScientist = false;

    eWeaponType weaponType{};
    float physicalDamage = 0.0f, energyDamage = 0.0f, fireDamage = 0.0f;  // a round
    float roundsPerSec = 1.0f, magSize = 1.0f, reloadTime = 1.0f;
    float range = 100.0f, sqrRange = 10000.0f;
    float criticlChance = 0.001f;
    float airUnitBonus = 0.0f, pointBlankBonus = 0.0f;
    float AOEBonus = 1.0f;
    const Template* projectilePrefab = nullptr;
    int projectileNum = 1;                 // a round
    bool deferredManualDischarge = false;  // its owner calls manualDischarge when his animation is ready
    struct GrowingWeaponStats {
        bool statsGrow = false;
        float damageMultiplyerPer1000Health = 0.1f;

        void fields(Fields& f);
    } growingStats;

    ENUM_FXType fxType{};
    Color trailColorA, trailColorB;
    float trailSpread = 10.0f, trailThickness = 1.0f, trailLinger = 1.0f, trailFadeBy = 0.5f;
    float lineFXWidthVariance = 0.0f, energyLineWidthMultiplier = 1.0f;
    int lightningSeg = 10;
    float lightningVariance = 10.0f;
    bool hasVisibleMuzzleFlash = false;
    std::vector<Ref<SceneObject>> muzzleFlashes;  // one a barrel
    Ref<SceneObject> wpnRotationYObject, wpnRotationXObject;
    std::vector<Ref<SceneObject>> recoilObjects;  // one a barrel
    float recoilAmount = 0.0f, recoilRecover = 0.2f;
    float recoilTurnStiffness = 0.0f;  // seconds in which its owner can hardly aim after a shot
    float recoilTurnStiffnessCurrent = 0.0f;
    struct BulletCasings {
        ENUM_bulletCasingType casingType{};
        int bulletCasingNumber = 0;
        float bulletCasingChance = 1.0f;
        bool bulletCasingEjectBackwards = false;

        void fields(Fields& f);
    } bulletCasings;
    WeaponLightSettings lightSettings;
    std::string dischargeSoundName;
    bool soundIsLoop = false;
    float soundVol = 0.5f;

    float explosiveGibs = 0.0f;  // whom it kills, bursts into so many burning pieces
    float directionalGibForce = 0.0f, explosiveGibForce = 0.0f;

    int coinCostOverride = -1, gemCostOverride = -1;  // -1: computed
    float costAdjustment = 1.0f, gemCostFactor = 6.0f;
    float dpsDisplayCalculationAdjust = 1.0f;

    // ---- its state
    float criticlChanceBonus = 0.0f;
    bool healsInsteadOfDamaging = false;
    Vec3 weaponLead;  // handed to its projectiles

protected:
    virtual void doWeaponFX(GE_BaseUnit* target);
    virtual void doWeaponFXBoosted(GE_BaseUnit* target) { doWeaponFX(target); }
    void drawTracer(Vec3 goal) const;
    void cycle(float seconds);  // towards the next round
    void recoil();
    void playDischarge();
    virtual const Template* usualProjectile() const { return projectilePrefab; }
    float damageFactorOfRound();  // bonuses, and the luck of a critical hit
    void dischargeInstantly(GE_BaseUnit& target, float factor);

    HitFlash hitFlash;
    Ref<SceneObject> barrelExit;
    Vec3 _barrelExitPosition;
    size_t _mfIndex = 0;  // the current barrel
    float _dmgBonusMultiplier = 1.0f, _dmgBonusAdditional = 0.0f;
    float _rateOfFire = 1.0f / 30.0f;  // seconds a round
    float _timeSig = 0.0f;             // seconds towards the next one
    float _magRemaining = 0.0f;
    bool _reloading = false;

private:
    int countRounds();  // that are due in this frame
    void nextBarrel();
    void launchProjectiles(GE_BaseUnit& target, float factor);
    void ejectCasings();
    void stopIdleLoop();
    void recoverFromRecoil();
    void fadeLight();
    Ref<Light> addLight(SceneObject& flash);
    Vec3 lightPlace(const SceneObject& flash) const;

    Ref<GE_BaseUnit> owner;
    RVSoundObj* dischargeSound = nullptr;  // the sound manager keeps them all
    bool loopIsActive = false;
    int framesUntilLoopStops = 0;
    float reloadProgress = 0.0f, passiveReloadBuffer = 0.0f;  // seconds
    float lastTimeBoost = 0.0f;
    std::vector<Vec3> recoilRestPositions;
    bool hasRecoil = false;
    float recoilPhase = 0.0f;
};

constexpr auto enumNames(GE_BaseWeapon::eWeaponType) {
    return std::to_array<std::string_view>({"instant", "launcher"});
}
constexpr auto enumNames(GE_BaseWeapon::ENUM_FXType) {
    return std::to_array<std::string_view>({"custom", "autoGeo", "fxPooledEnergyLine", "lightning"});
}
