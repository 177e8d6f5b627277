// Towers' weapons that look after the player's own, or leave the fight to somebody else.
#pragma once

#include "battle/core/towers/GE_BaseTurret.h"

class GE_BaseSupportVehicle;

// Heals heroes, the worst hurt first.
class GE_TurretHealthGun : public GE_BaseTurret {
public:
    void onStep() override;
    void updateInternalVales() override;
    bool canFire(GE_BaseUnit* target) const override;
    bool takesDamageBonus() const override { return false; }
    void dischargeRound(GE_BaseUnit* target) override;

private:
    void preferWorseHurt(GE_BaseUnit& tower);
};

// Hands out shields to whoever is hurt, one for each of its levels, and then charges again.
class GE_TurretShieldEmitter : public GE_BaseTurret {
public:
    void onStep() override;
    void fields(Fields& f) override;
    void updateInternalVales() override;
    bool canFire(GE_BaseUnit* /*target*/) const override { return false; }
    bool takesDamageBonus() const override { return false; }

    Ref<SceneObject> baseObj, ringA, ringB, ringC, ball;  // turn, and show its charge

private:
    void shield(GE_BaseUnit& unit);
    GE_BaseUnit* nearestInNeed(const GE_BaseUnit& tower) const;
    void turnRings(bool isDisabled);

    float secondsUntilCharged = 0.0f;
    int charges = 0;
    float shownCharge = 0.0f;  // 0 to 1
    float ringSpeed = 0.0f;    // degrees per 60-per-second frame
};

// Keeps a drone in the air that fights with this weapon's figures.
class GE_TurretVelocadrone : public GE_BaseTurret {
public:
    void destruct() override;
    void updateInternalVales() override;
    bool canFire(GE_BaseUnit* /*target*/) const override { return false; }
    bool canBeAttacked() const override { return false; }

    GE_BaseSupportVehicle* Drone() const { return drone.get(); }

private:
    void launchDrone();

    Ref<GE_BaseSupportVehicle> drone;
};
