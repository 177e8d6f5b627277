// The lights that a view sees, and all else that shaders know about it.
#pragma once

#include <array>

#include "engine/math/Math.h"
#include "engine/render/View.h"

class Light;

// As the shaders' block "View" holds it.
struct ViewValues {
    static constexpr int mostPointLights = 8;

    Mat4 toDevice{1.0f};
    Mat4 toShadow{1.0f};  // from the world to the shadow map: its texels, and a depth from 0 to 1
    Vec4 eye;             // w: width of a pixel one unit away
    Vec4 forward;         // w: 1 for a view without perspective, which looks along it everywhere
    Vec4 sunDirection;    // towards it
    Vec4 sunTint;
    float shadowTexel = 0.0f;  // its size
    int pointLightCount = 0;
    Vec2 unused;                                    // the device wants its lists to start at a multiple of 16 bytes
    std::array<Vec4, mostPointLights> pointPlaces;  // w: 1 / range
    std::array<Vec4, mostPointLights> pointColors;

    ViewValues() = default;
    ViewValues(const View& view, int quality);
    bool operator==(const ViewValues&) const = default;
    std::span<const Vec4> lamps() const { return {pointPlaces.data(), static_cast<size_t>(pointLightCount)}; }
};

const Light* findSun();  // the directional light; none: there is daylight from the upper left
