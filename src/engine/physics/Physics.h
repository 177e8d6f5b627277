// Rays against colliders, and falling bodies. Whatever moved since the last question is brought up to date first.
#pragma once

#include <optional>

#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Layer.h"
#include "engine/scene/SceneObject.h"

struct RayHit {
    Vec3 point;
    Vec3 normal;
    float distance;
    Ref<BoxCollider> collider;

    SceneObject& object() const { return collider->object(); }
};

namespace Physics {

constexpr float stepSeconds = 0.02f;

// The nearest collider that is switched on, on an awake object of one of the layers. A ray does not see a box that it
// starts in: a hero who was pushed into a wall can still find the way out.
std::optional<RayHit> castRay(const Ray& ray, LayerMask layers, float maxDistance = 1e6f);

void setGravity(Vec3 perSecondSquared);

// Bodies on the one side pass through bodies and colliders on the other, both ways. All others touch. Debris should
// know nothing but the ground: then it lies still while units walk through it, and costs nothing.
void letPass(LayerMask some, LayerMask others);

// phase of the frame: whole steps of game time, each followed by its contact reports; and a reset for tests
void step();
void reset();

}  // namespace Physics
