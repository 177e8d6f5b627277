// The weapon of a tower. Kinds of it stand in combat/weapons.
#pragma once

#include "battle/core/GE_BaseWeapon.h"

class GE_BaseTurret : public GE_BaseWeapon {
public:
    // Both are set by the tower before updateInternalVales.
    int towerLevel = 1;
    bool isPreview = false;  // only to look at: it must not start anything

    virtual bool canBeAttacked() const { return true; }  // false: something else draws the fire
};
