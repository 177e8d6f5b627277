/*
 * Keeps the resting bodies in a flat list with their widened bounds, and each body knows its index
 * there. A question walks the whole list.
 */
#include "engine/physics/RestingBodies.h"

#include "engine/physics/Bullet.h"

void RestingBodies::add(RigidBody& body) {
    // Added on each side: bounds from 0 to 1 are kept as -0.5 to 1.5.
    constexpr float reach = 0.5f;  // what it lies on touches it, or nearly
    const btVector3 margin(reach, reach, reach);
    btVector3 low, high;
    body.simulated->body.getAabb(low, high);
    body.simulated->restingIndex = places.size();
    places.push_back({low - margin, high + margin, body.simulated->layer, &body});
}

void RestingBodies::remove(RigidBody& body) {
    Place& hole = places[body.simulated->restingIndex];
    hole = places.back();
    hole.body->simulated->restingIndex = body.simulated->restingIndex;
    places.pop_back();
}

const std::vector<RigidBody*>& RestingBodies::near(const btVector3& low, const btVector3& high, LayerMask layers) {
    // A list apart from places, so that bodies can be removed while the caller walks through the
    // answer.
    found.clear();
    for (const Place& place : places)
        if (layers.overlaps(place.layer) && TestAabbAgainstAabb2(low, high, place.low, place.high))
            found.push_back(place.body);
    return found;
}
