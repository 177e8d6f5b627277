/*
 * At each step, moves the trigger's object to the point nearest to the listener on the line
 * between the two closest waypoints. Without listener, trigger or waypoints it stays where it is.
 */
#include "audio/SoundEmitterPath.h"

#include <algorithm>

#include "engine/audio/AudioListener.h"

Vec3 SoundEmitterPath::ClosestPointOnLine(Vec3 a, Vec3 b, Vec3 point) {
    const float length = glm::distance(a, b);
    if (length <= 0.00001f) return a;
    const Vec3 direction = (b - a) / length;
    // The clamp keeps the point between a and b: on a line of length 10, a projection of 12 gives
    // b.
    return a + direction * std::clamp(glm::dot(point - a, direction), 0.0f, length);
}

void SoundEmitterPath::onCreate() { trigger = object().getBelow<SoundCueTrigger>(Search::InactiveToo); }

void SoundEmitterPath::onStep() {
    const AudioListener* listener = AudioListener::current();
    if (!listener || !trigger || waypoints.empty()) return;
    const Vec3 ears = listener->object().position();
    std::ranges::stable_sort(waypoints, {}, [&](Vec3 waypoint) { return glm::distance(waypoint, ears); });
    // A lone waypoint stands for both ends, and the zero length gives it back unchanged.
    trigger->object().setPosition(ClosestPointOnLine(waypoints[0], waypoints[waypoints.size() > 1 ? 1 : 0], ears));
}

void SoundEmitterPath::fields(Fields& f) { f("waypoints", waypoints); }
