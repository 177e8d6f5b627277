// What a camera, or a light that throws shadows, sees at one moment.
#pragma once

#include <span>

#include "engine/math/Math.h"
#include "engine/scene/Layer.h"

struct View {
    // The lights that reach a thing are bits of a number: the lamps from the lowest on, and this one.
    static constexpr int sunsShadow = 256;

    Vec3 eye;
    Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    Mat4 toDevice{1.0f};     // from the world to the device's -1 to 1
    float pixelSize = 0.0f;  // in units, at a distance of one
    LayerMask layers = LayerMask::all();
    std::span<const Vec4> lamps;  // their places; w: 1 / range
    bool hasShadow = false;       // the sun's
    bool isFlat = false;          // without perspective
    bool isShadow = false;        // only what casts shadows, without regard to looks
    Vec2 used{1.0f};              // things outside this part of the device's -1 to 1 are left out
};
