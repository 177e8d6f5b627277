// Rockets and missiles: they turn towards their aim, ever more sharply, and strike when they are close to it.
#pragma once

#include "battle/core/weapons/GE_BaseProjectile.h"
#include "battle/core/weapons/GE_BaseWeapon.h"

class GE_groundTargetWarningBlip;

struct Steering {
    float nearDistance;  // from here on it turns more sharply still
    float arrivalDistance;
    float acceleration;  // units a second, per 60-per-second frame
};

class HomingProjectile : public GE_BaseProjectile {
public:
    void init() override;
    void launch(const Launch& start) override;
    void fields(Fields& f) override;

    WeaponLightSettings lightSettings;  // it carries a light where the player's quality setting wants all of them

protected:
    bool flyTo(Vec3 aim, const Steering& steering);  // true when it has arrived: then it did not move
    void hitTarget(float share);                     // directly, with a share of its damage

    Vec3 _targetPosition;  // last known

private:
    float turnSpeedIncreaseBy = 0.0f;  // degrees per frame, in each frame
};

// It wanders a little, loops over what lies behind it, and always ends where its target was last.
class GE_ProjectileRocket : public HomingProjectile {
public:
    void launch(const Launch& start) override;
    void onStep() override;
    void fields(Fields& f) override;

    float wanderAmount = 0.0f;

protected:
    void impact() override;

private:
    void wander();

    Vec3 wanderGoal, currentWander;
    float sinceWanderGoal = 0.0f;  // seconds
    float aimHeight = 0.0f;        // over its target
};

// Before it goes off, parts of it leave for other enemies.
class GE_ProjectileStyxRocket : public GE_ProjectileRocket {
public:
    void fields(Fields& f) override;

    const Template* spawnedRocket = nullptr;

protected:
    void impact() override;

private:
    void sendHeadsHome();
};

// Strikes a place near its target, which a blip on the ground shows beforehand.
class GE_AirToGroundRocket : public HomingProjectile {
public:
    void launch(const Launch& start) override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;

    float wanderAmount = 50.0f;

protected:
    void impact() override;

private:
    Ref<GE_groundTargetWarningBlip> warning;
};

// Comes from very high above, while a marker on the screen shows whom it seeks.
class GE_LongRangeMissile : public HomingProjectile {
public:
    void launch(const Launch& start) override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;

    float trailWidth = 5.0f, trailLinger = 30.0f, fadeBy = 0.9f;

protected:
    void impact() override;

private:
    void createMarker();
    void stepMarker();
    void drawTrail() const;

    Ref<RVBaseObject> marker;
    Color markerColor;
    float secondsOfFlashing = 0.0f;
    bool markerIsBright = true;
};
