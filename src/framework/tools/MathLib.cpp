/*
 * Turns points into angles and back, measures distances and makes random picks. Angles are taken
 * from the x axis by atan2, so they lie between -pi and pi and a difference of zero in x needs no
 * special case. radiansToVector and its XZ sister use the same convention, so they lead back along
 * the direction an angle came from.
 */
#include "framework/tools/MathLib.h"

#include <cmath>

#include "engine/math/Random.h"
#include "framework/tools/RVTools.h"

bool MathLib::maybe() { return Random::uniform() > 0.5f; }
float MathLib::rsplit() { return Random::uniform() - 0.5f; }
int MathLib::randomIntFromArray(std::span<const int> values) { return RVTools::randomIndex(values.size()); }

float MathLib::getRadians(float sourceX, float sourceY, float targetX, float targetY) {
    return std::atan2(targetY - sourceY, targetX - sourceX);
}
float MathLib::getXZVec3DiffRadians(Vec3 source, Vec3 target) {
    return getRadians(source.x, source.z, target.x, target.z);
}
float MathLib::getXYVec3DiffRadians(Vec3 source, Vec3 target) {
    return getRadians(source.x, source.y, target.x, target.y);
}
float MathLib::vectorRadians(float x, float y) { return std::atan2(y, x); }
// Sine and cosine forget whole turns, so atan2 gives the difference within half a turn: 3.0 and
// -3.0 give about -0.28, not 6.
float MathLib::getShortestAngleDiff(float a1, float a2) { return std::atan2(std::sin(a1 - a2), std::cos(a1 - a2)); }
Vec2 MathLib::radiansToVector(float radians, float length) {
    return {std::cos(radians) * length, std::sin(radians) * length};
}
Vec3 MathLib::radiansToXZVector3(float radians, float length) {
    return {std::cos(radians) * length, 0.0f, std::sin(radians) * length};
}

float MathLib::getDistance_nosquare(float sourceX, float sourceY, float targetX, float targetY) {
    const float x = sourceX - targetX, y = sourceY - targetY;
    return x * x + y * y;
}
float MathLib::getDistance(float sourceX, float sourceY, float targetX, float targetY) {
    return std::sqrt(getDistance_nosquare(sourceX, sourceY, targetX, targetY));
}
float MathLib::getMagnitude(int x, int y) { return std::hypot(static_cast<float>(x), static_cast<float>(y)); }
bool MathLib::circleWithinCircle(float x1, float y1, float radius1, float x2, float y2, float radius2) {
    const float reach = radius1 + radius2;
    // Comparing squares saves the root and holds as long as the radii are not negative. Circles
    // that just touch do not count.
    return getDistance_nosquare(x1, y1, x2, y2) < reach * reach;
}

Vec3 MathLib::CalculateBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
    const float u = 1.0f - t;
    // The four weights add up to 1: at t = 0 only p0 counts, at t = 1 only p3, and at 0.5 they are
    // 1/8, 3/8, 3/8 and 1/8.
    return u * u * u * p0 + 3.0f * u * u * t * p1 + 3.0f * u * t * t * p2 + t * t * t * p3;
}
