// What colliders and bodies keep of Bullet's. For the sources of this folder only.
#pragma once

#include <btBulletDynamicsCommon.h>
#include <optional>
#include <vector>

#include "engine/physics/BodyWorld.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"

struct BoxCollider::Obstacle {
    std::optional<btBoxShape> shape;
    btCollisionObject object;
    bool isInWorld = false;
    Layer layer;
};

struct RigidBody::Simulated {
    std::vector<btBoxShape> boxes;
    std::optional<btCompoundShape> severalBoxes;
    btRigidBody body{1.0f, nullptr, nullptr};
    bool isMoving = false, isResting = false;  // in the simulation, or among the resting bodies
    size_t movingIndex = 0, restingIndex = 0;
    std::vector<uint64_t> touchesAtRest;  // pairs that were told already
    bool touches = false;                 // it has a shape
    bool hadGravity = true;
    float massInUse = 0.0f;
    Layer layer;

    BodyPose objectToMiddle;  // Bullet knows a body by the middle of its shape
    BodyPose before, now;     // of the object: one step ago, and after the last step
    BodyPose placed;          // where the object was put last; if it is elsewhere, somebody moved it
};
