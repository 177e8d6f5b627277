// A small picture that faces the viewer, such as a particle. It stands its own size nearer than its place, so that the
// ground does not cut it.
#pragma once

#include "engine/math/Math.h"

struct Billboard {
    Vec3 position;
    float width = 1.0f, height = 1.0f;
    float angle = 0.0f;   // clockwise, in degrees
    Vec3 along;           // stretches it in this direction, over this length; its angle and height don't count then
    bool isFlat = false;  // it lies on the ground instead
    Color color;
    Rect picture{0.0f, 0.0f, 1.0f, 1.0f};  // the part of the texture, from the lower left
};
