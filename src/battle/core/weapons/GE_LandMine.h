// Lies where a hero put it, until an enemy comes near. A repair gun in the right hands makes it stronger.
#pragma once

#include "battle/core/weapons/GE_BaseProjectile.h"
#include "gamedata/kinds/GE_GameConst.h"

class GE_LandMine : public GE_BaseProjectile {
public:
    void onStep() override;
    void fields(Fields& f) override;

    void supercharge(float blackhatLevel);  // each frame of it
    bool isFullyCharged() const { return superchargeLevel >= superchargeMax; }

    GE_GameConst::dmgType dmgType{};                       // of the hit on whoever sets it off
    float superchargeLevel = 0.0f, superchargeMax = 1.0f;  // more damage, as a share
    Ref<SceneObject> superChargeCylinder;                  // shows the charge

protected:
    void impact() override;
};
