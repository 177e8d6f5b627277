// Stops now and then, takes aim, and spits out its eyes.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"

class GE_FlyingSkull : public GE_BaseEnemy {
public:
    void onStep() override;
    void fields(Fields& f) override;

private:
    void recoverSpeed();
    void aim();
    void spit();

    Ref<SceneObject> eye_l, eye_r;
    Ref<SceneObject> offset;  // the head turns ahead of the body
    const Template* projectilePrefab = nullptr;
    bool isAiming = false;
    float sinceLastEyes = 0.0f, aimingFor = 0.0f, sinceAim = 0.0f;  // seconds
};
