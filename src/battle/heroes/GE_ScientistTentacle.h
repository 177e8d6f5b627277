// One of the three arms that the scientist grows. Nobody can hurt it; it strikes whoever comes near.
#pragma once

#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/effects/SwayingArm.h"

class GE_ScientistTentacle : public GE_BaseSupportVehicle {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    bool isValidAggressionTarget() const override { return false; }
    void dealDamage(float, dmgType, GE_BaseUnit*) override {}
    bool canAttack() override;

    static constexpr float fullScale = 0.115f;  // of its object, once it has grown

private:
    SwayingArm arm;
};
