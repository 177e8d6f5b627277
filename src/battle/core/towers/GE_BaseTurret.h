// The weapon of a tower. Kinds of it stand in battle/towers.
#pragma once

#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/animation/Animator.h"

class GE_BaseTurret : public GE_BaseWeapon {
public:
    void init() override;
    void fire(GE_BaseUnit* target) override;

    // Both are set by the tower before updateInternalVales.
    int towerLevel = 1;
    bool isPreview = false;  // only to look at: it must not start anything

    virtual bool canBeAttacked() const { return true; }  // false: something else draws the fire

private:
    Ref<Animator> animator;  // most have one
};
