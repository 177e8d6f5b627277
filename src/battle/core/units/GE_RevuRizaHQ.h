// The mobile headquarters: enemies march on it, and without it the battle is lost.
#pragma once

#include "battle/core/units/GE_BaseUnit.h"

class GE_RevuRizaHQ : public GE_BaseUnit {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void killUnit(GE_BaseUnit* killedBy) override;
    void installDefaultWeapon() override {}  // the tower on it defends it
    void createHealthBar() override;
    void updateHealthBar() override;

    float dmgDampen = 1.0f;  // share of the damage that gets through once it has lost a fifth of its health
    Ref<GE_BaseUnit> hqTower;
    Ref<SceneObject> baseObj, topObj;
    Ref<SceneObject> towerLoc;

private:
    bool isOnScreen = false;
    float wreckFrames = 0.0f;  // since the last explosion of the wreck
};
