// Towers' weapons that hurt enemies in ways of their own. Those that only differ by numbers, rounds and looks are plain
// GE_BaseTurrets.
#pragma once

#include "battle/core/towers/GE_BaseTurret.h"

// Its tracers glow while something makes it stronger.
class GE_TurretGatling : public GE_BaseTurret {
public:
    void fields(Fields& f) override;
    SceneObject* aimFrom() const override;

    Ref<SceneObject> aimFromOverride;  // in place of the barrel, which swings from side to side

protected:
    void doWeaponFXBoosted(GE_BaseUnit* target) override;
};

class GE_TurretPulseCannon : public GE_BaseTurret {
protected:
    void doWeaponFXBoosted(GE_BaseUnit* target) override;
};

// Layers of cannons turn against each other. Each fires at whom it happens to face, and none ever reloads.
class GE_TurretOmnicannon : public GE_BaseTurret {
public:
    void onStep() override;
    void fire(GE_BaseUnit* target) override;
    void fields(Fields& f) override;
    bool canFire(GE_BaseUnit* target) const override { return target && secondsFacing > 0.0f; }

    std::vector<Ref<SceneObject>> cannonLayers;

protected:
    void doWeaponFX(GE_BaseUnit* target) override;

private:
    SceneObject* layerFacing(const GE_BaseUnit& target) const;
    void turnLayers(const GE_BaseUnit* target);

    Ref<SceneObject> facingLayer;  // the last one
    float secondsFacing = 0.0f;    // of this frame, in which some layer faced the target
};

class GE_TurretDisruptorchet : public GE_BaseTurret {
protected:
    void doWeaponFX(GE_BaseUnit* target) override;
};

// Its shells burst near flyers and hurt whoever flies around.
class GE_TurretAABAttery : public GE_BaseTurret {
public:
    void updateInternalVales() override;
    bool takesDamageBonus() const override { return false; }
    void dischargeRound(GE_BaseUnit* target) override;

protected:
    void doWeaponFX(GE_BaseUnit* target) override;

private:
    Vec3 burstOffset;  // from the target
};

// Whom it strikes can hardly walk for a while, so it moves on to the next one after some rounds.
class GE_TurretShock : public GE_BaseTurret {
public:
    void onStep() override;
    void fields(Fields& f) override;
    bool takesDamageBonus() const override { return false; }
    void dischargeRound(GE_BaseUnit* target) override;
    void setWeaponReloading() override;

    Ref<SceneObject> turret;  // spins

protected:
    void doWeaponFX(GE_BaseUnit* target) override;

private:
    int roundsAtTarget = 0;
};
