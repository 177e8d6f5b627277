// Enemies with a shell, a gun, or both.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"
#include "engine/animation/Animator.h"

// Hops. Nothing much gets through its shell, but it has to open it to shoot at heroes.
class GE_EnemySC_GunClam : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void updateTotalTargets() override;
    void setAttackDisplay(bool rewind) override;
    void setMovementDisplay() override;
    bool canAttack() override;
    void setHQMode() override;

    bool isHyper = false;  // energy and fire hardly harm it, open or not

private:
    bool isFacingTarget() const;
    void updateResistance();
    void hop();

    Ref<SceneObject> mainBody, gcTop;
    float basePhysical = 1.0f, baseEnergy = 1.0f, baseFire = 1.0f;
    float hingeOpen = 0.0f;  // 0 to 1
    float hoppingSpeed = 1.0f;
    float height = 0.0f, rise = 0.0f;
    float secondsOnGround = 0.0f;
    float turnBoost = 1.0f;
};

class GE_KaiserCrab : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    bool _useSeperateObjects = true;
    Ref<SceneObject> clawL, clawR, legQuad, legmiddle, body;
    float phase = 0.0f;
};

// Takes its time to aim, and then some to recover.
class GE_Crabtaur : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    bool canAttack() override;
    void attackTarget(GE_BaseUnit* target) override;
    void setAttackDisplay(bool rewind) override;
    void setIdleDisplay() override;
    void setMovementDisplay() override;
    void conformAimToTurn() override;

private:
    void setFlags(bool moving, bool aiming);

    Ref<Animator> anim;
    float moveAnimSpeed = 1.0f;
    float recovery = 0.0f;  // seconds left
};

class GE_Wartoise : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;

private:
    Ref<Animator> anim;
};

// Its gun is a part of the target.
class GE_HeadTenant : public GE_Wartoise {
public:
    void init() override;
};

class GE_Shanktopus : public GE_BaseEnemy {};

// An arm that ripples: each part of it lags behind the one before.
class GE_ShanktopusArm : public Component {
public:
    void onCreate() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    std::vector<Ref<SceneObject>> tParts;  // the shoulder first
    std::vector<float> lags;
    Vec3 restDegrees;
    float phase = 0.0f;
};
