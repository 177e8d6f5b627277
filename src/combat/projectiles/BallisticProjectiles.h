// What is thrown or dropped and cannot steer: grenades, cluster bombs, shells.
#pragma once

#include "battle/core/weapons/GE_BaseProjectile.h"
#include "engine/physics/RigidBody.h"

// Something with a body of its own, which is pushed once and comes down at its aim.
class ThrownProjectile : public GE_BaseProjectile {
public:
    void init() override;
    void launch(const Launch& start) override;

    Ref<RigidBody> rb;

protected:
    void throwAt(Vec3 aim, float sidewaysSpeed);
    void explodeAfter(float seconds);
};

// Bounces until somebody comes near, or its fuse has burnt down.
class GE_Grenade : public ThrownProjectile {
public:
    void launch(const Launch& start) override;
    void launchDirect(const Launch& start, float vel);  // straight at its target
    static constexpr float speedOfPush = 20.0f;         // units a second, for each unit of vel
    void onStep() override;
    void fields(Fields& f) override;

    float launchVelocityVariance = 0.0f;  // how far beside its aim it may come down

protected:
    void impact() override;

private:
    void leaveThrower(const Launch& start);
    bool isNearVictim() const;

    float secondsOfFreeFlight = 0.0f;  // through whatever stands around its thrower
};

class GE_ClusterBombSub : public ThrownProjectile {
public:
    void launch(const Launch& start) override;
    void scatterFrom(const GE_BaseProjectile& parent, float shareOfDamage);

protected:
    void impact() override;
};

// Goes off over its target, and scatters its family.
class GE_ClusterBombMain : public GE_ClusterBombSub {
public:
    void launch(const Launch& start) override;
    void onStep() override;
    void fields(Fields& f) override;

    const Template* bomblet = nullptr;

protected:
    void impact() override;

private:
    float wayLeft = 0.0f;  // on the ground
};

// Falls from the sky, on the ground or on whoever flies in between.
class GE_MortarShell : public GE_BaseProjectile {
public:
    void init() override;
    void onStep() override;

private:
    bool hitsFlyer() const;
    void strike(bool inTheAir);

    Vec3 rvec;  // spin, degrees per 60-per-second frame
};
