// Hovers over a hero or a tower, and shoots at whoever is near or hurts its ally, until its time is up.
#pragma once

#include "battle/core/units/GE_BaseSupportVehicle.h"

class GE_DefenderMine : public GE_BaseSupportVehicle {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    bool isValidAggressionTarget() const override { return false; }
    void activateDefense(GE_BaseUnit* attacker) override;
    void findAndLinkHitStateMaterials(const std::shared_ptr<Material>&) override {}

private:
    void hover();

    Ref<GE_BaseUnit> attacker;        // of its ally; it shoots at him until he is dead or out of reach
    Ref<SceneObject> innerTransform;  // the core, which spins
    float _hoverOffsetTimer = 0.0f;   // seconds
    Vec3 _hoverOffset;                // around its ally
};
