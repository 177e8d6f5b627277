/*
 * Keeps buildings as circles on the ground and tells a walker where to stand or head for near
 * them. Radii are widened once, when a building is added, so both queries can treat the walker as
 * a point. Both leave the circles as they are, and wayAround deals with the first obstacle only,
 * so ask again while walking.
 */
#include "battle/core/units/Buildings.h"

#include <algorithm>
#include <cmath>

namespace {

Vec3 onGround(Vec3 way) { return {way.x, 0.0f, way.z}; }

}  // namespace

void Buildings::add(Vec3 place, float radius) {
    constexpr float shoulders = 25.0f;
    all.push_back({.place = onGround(place), .radius = radius + shoulders});
}

Vec3 Buildings::beside(Vec3 point) const {
    for (const Building& building : all) {
        const Vec3 out = onGround(point) - building.place;
        const float distance = glm::length(out);
        if (distance >= building.radius) continue;
        // The very centre has no direction to divide out, so one is fixed.
        const Vec3 direction = distance > 0.0f ? out / distance : Vec3(0.0f, 0.0f, -1.0f);  // in front of it
        return building.place + direction * building.radius + Vec3(0.0f, point.y, 0.0f);
    }
    return point;
}

// Along the tangent, on the side on which the straight way would pass. A goal in the building itself, and not just at
// its wall, is no reason to go round it.
Vec3 Buildings::wayAround(Vec3 from, Vec3 goal) const {
    const Vec3 ahead = normalizedOrZero(onGround(goal - from));
    const Building* first = nullptr;
    float nearest = glm::length(onGround(goal - from));
    for (const Building& building : all) {
        const Vec3 way = building.place - onGround(from);
        const float along = glm::dot(way, ahead), squaredRadius = building.radius * building.radius;
        // Skips what lies behind, beyond the goal or clear of the line. A building 100 ahead and
        // 30 aside blocks at radius 50, as 10900 - 10000 = 900 is below 2500.
        if (along <= 0.0f || along >= nearest || glm::dot(way, way) - along * along >= squaredRadius) continue;
        const Vec3 beyond = building.place - onGround(goal);
        // This is about 0.89 of the radius, so a goal from beside(), on the circle itself, still
        // counts as outside.
        if (glm::dot(beyond, beyond) < 0.8f * squaredRadius) continue;
        first = &building;
        nearest = along;
    }
    if (!first) return goal;

    constexpr float shortestStep = 50.0f;
    const Vec3 way = first->place - onGround(from);
    // Inside the circle the sine is capped at 1: the way then leads straight sideways, by the
    // shortest step.
    const float distance = glm::length(way), sine = std::min(first->radius / distance, 1.0f);
    const float cosine = std::sqrt(1.0f - sine * sine);
    const Vec3 aside(-way.z, 0.0f, way.x);
    const Vec3 tangent = (way * cosine + aside * (glm::dot(aside, ahead) < 0.0f ? -sine : sine)) / distance;
    return from + tangent * std::max(distance * cosine, shortestStep);
}
