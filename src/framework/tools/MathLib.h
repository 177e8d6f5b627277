// Angles, distances and random picks in the plane. Angles are radians.
#pragma once

#include <span>

#include "engine/math/Math.h"

struct MathLib {
    // Rounded once and for all: movement was tuned with these values, so they stay.
    static constexpr float R360 = 6.282f, R315 = 5.497f, R270 = 4.712f, R225 = 3.927f, R180 = 3.141f, R135 = 2.356f,
                           R90 = 1.57f, R45 = 0.782f, R22 = 0.392f, R11 = 0.196f, sqr2 = 1.414214f;

    // chance
    static bool maybe();
    static float rsplit();  // -0.5 to 0.5
    static int randomIntFromArray(
        std::span<const int> values);  // a place in it, not the value there; -1 if it is empty

    // angles
    static float getRadians(float sourceX, float sourceY, float targetX, float targetY);
    static float getXZVec3DiffRadians(Vec3 source, Vec3 target);
    static float getXYVec3DiffRadians(Vec3 source, Vec3 target);
    static float vectorRadians(float x, float y);
    static float getShortestAngleDiff(float a1, float a2);  // a1 - a2, the short way round
    static Vec2 radiansToVector(float radians, float length);
    static Vec3 radiansToXZVector3(float radians, float length);
    static constexpr float degreesToRadians(float degrees) { return degrees * 0.017453292f; }
    static constexpr float radiansToDegrees(float radians) { return radians * 57.295776f; }

    // distances
    static float getDistance(float sourceX, float sourceY, float targetX, float targetY);
    static float getDistance_nosquare(float sourceX, float sourceY, float targetX, float targetY);  // squared
    static float getMagnitude(int x, int y);
    static bool circleWithinCircle(float x1, float y1, float radius1, float x2, float y2,
                                   float radius2);  // they overlap
    static float dotprodVec(Vec2 a, Vec2 b) { return glm::dot(a, b); }
    static float dotprod(float ax, float ay, float bx, float by) { return ax * bx + ay * by; }

    static Vec3 CalculateBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
};
