// A trail that follows a thing through the air: lines, smoke, puffs, or all of them.
#pragma once

#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"

struct GE_FX_ExplosionEntrail {
    Ref<SceneObject> attachedObj;
    Vec3 currentPosition;  // where its last piece ended

    bool useFiniteLifespan = true;
    float lifespan = 10.0f;  // seconds left
    float segmentDrawThreshhold = 5.0f;
    float entrailFadeBy = 0.9f;
    Color trailColor{0.0f, 0.0f, 0.0f, 0.0f};
    bool useLineTrail = false, useSmokeEntrail = false, useSmokeyPuffs = false;
    float smokePuffTimer = 0.0f;
};
