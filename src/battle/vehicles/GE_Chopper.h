// The helicopter that a hero calls, and the drone that a tower keeps in the air: they chase the most advanced enemies
// around, or circle whoever called them, and fly away when their time is up or he is gone.
#pragma once

#include "battle/core/units/GE_BaseSupportVehicle.h"

class GE_Chopper : public GE_BaseSupportVehicle {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    bool isValidAggressionTarget() const override { return false; }
    void findAndLinkHitStateMaterials(const std::shared_ptr<Material>&) override {}

protected:
    bool useSupportTimer = true;  // if not, it stays as long as its tower

private:
    void lookAround();
    void chase();
    void leave();
    void fireVolley();

    bool isActivelySupporting = true;
    float patrolRadius = 1000.0f;    // how far it looks for enemies
    UnitList _chaseTargets;          // the most advanced first
    float _hoverOffsetTimer = 0.0f;  // seconds
    Vec3 _hoverOffset;               // around whom it follows
    Vec3 _hoverVel;                  // of the point that it steers to, a frame
    float elevate = 0.0f;            // its height

    bool hasSecondaryRockets = false;
    const Template* missilePrefab = nullptr;
    Ref<SceneObject> secondaryRocketExit;
    float _rocketVolleyTimer = 0.0f;  // seconds
};

class GE_Velocadrone : public GE_Chopper {
public:
    void init() override;

protected:
    void applyOngoingEffects() override;  // what makes its tower stronger is for the drone
};
