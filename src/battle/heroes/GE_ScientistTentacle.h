// One of the three arms that the scientist grows. Nobody can hurt it; it strikes whoever comes near.
#pragma once

#include <array>

#include "battle/core/GE_BaseSupportVehicle.h"

class GE_ScientistTentacle : public GE_BaseSupportVehicle {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    bool isValidAggressionTarget() const override { return false; }
    void dealDamage(float, dmgType, GE_BaseUnit*) override {}
    bool canAttack() override;

private:
    struct Wave {
        float phase = 0.0f, speed = 0.0f;  // radians; a frame
    };
    static constexpr size_t segmentCount = 9;  // from the base to the tip
    std::array<Ref<SceneObject>, segmentCount> segments;
    std::array<Wave, segmentCount> nod, tilt;
};
