/*
 * Passes the calls on to the two singletons: rays go to RayBoxes, everything about bodies to
 * BodyWorld. A step hands over the frame's game time.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/BodyWorld.h"
#include "engine/physics/RayBoxes.h"
#include "engine/time/Time.h"

namespace Physics {

std::optional<RayHit> castRay(const Ray& ray, LayerMask layers, float maxDistance) {
    const std::optional<RayBoxes::Hit> hit = RayBoxes::instance().nearest(ray, layers, maxDistance);
    if (!hit) return std::nullopt;
    // The distance counts lengths of ray.direction, so it is a length in the world only if that is
    // a unit vector.
    return RayHit{ray.origin + ray.direction * hit->distance, hit->normal, hit->distance, hit->collider};
}

void setGravity(Vec3 perSecondSquared) { BodyWorld::instance().setGravity(perSecondSquared); }
void letPass(LayerMask some, LayerMask others) { BodyWorld::instance().letPass(some, others); }
void step() { BodyWorld::instance().advance(Time::delta()); }
void reset() { BodyWorld::instance().reset(); }

}  // namespace Physics
