// Pins one drawn object of a screen to an object elsewhere in the scene: a selection ring to its tower, for example.
#pragma once

#include "framework/sprites/RVBaseObject.h"

struct RVUILayoutItem {
    Ref<RVBaseObject> layoutTarget;
    Vec3 tPosition;
    Vec3 tRotation{1.0f};
    Vec3 tScale{1.0f};
    Ref<SceneObject> snapTarget;
    bool snapToWorldSpace = true;
};
