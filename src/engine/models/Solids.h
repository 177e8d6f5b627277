// Simple bodies as lists of flat faces. Each stands around its own centre, upright along y, its front towards +z.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/math/Math.h"

struct Face {
    std::array<Vec3, 4> corners;  // clockwise as seen from outside
    int count = 4;                // or 3
    bool isEdge = false;          // a bevel, where paint wears off and light catches
};
using Solid = std::vector<Face>;

namespace Solids {

// The top is smaller or larger by the taper: x for the width, y for the depth.
Solid box(Vec3 size, float bevel, Vec2 taper);

// Turns a profile around the y axis; each point is a radius and a height, from the bottom up. Open ends are closed.
Solid lathe(std::span<const Vec2> profile, int sides);
Solid cylinder(float radius, float topRadius, float height, float bevel, int sides);
Solid ball(Vec3 size, int sides, float from, float to);  // the part between two heights, as shares of its size
Solid capsule(float radius, float length, int sides);    // its length with both caps

// Cuts an outline in the x-y plane out of a plate of that depth.
Solid plate(std::span<const Vec2> outline, float depth, float bevel);

// Follows a path; one radius for all points, or one for each.
Solid tube(std::span<const Vec3> path, std::span<const float> radii, int sides);

// Cuts a flat shape into triangles of its points' numbers.
std::vector<std::array<size_t, 3>> trianglesOf(std::span<const Vec2> outline);

}  // namespace Solids
