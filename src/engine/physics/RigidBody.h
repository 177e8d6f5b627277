// Moves its object by mass and force, and tells what it touches. Its shape is the BoxColliders on its object and below,
// but for those that another body below it has.
//
// While awake it carries its object along, between two steps as well; placing or turning the object takes the body
// there with its speed. Once asleep it forgets its speed, so that a pooled object starts afresh.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class BoxCollider;

class RigidBody final : public Component {
public:
    float mass = 1.0f;
    float drag = 0.0f, angularDrag = 0.05f;  // share of the speed lost in a second
    bool usesGravity = true;
    Vec3 steadyForce;          // in every fixed step: a wind, or a weight of its own
    float friction = 0.6f;
    float bounce = 0.3f;     // share of the speed kept when it hits something
    float maxSpin = 400.0f;  // degrees per second, however hard the push: it should tumble, not flicker

    Vec3 velocity() const { return speed; }
    void setVelocity(Vec3 perSecond);
    void addForce(Vec3 force);    // over the next fixed step; an impulse is a force divided by Physics::stepSeconds
    void addTorque(Vec3 torque);  // likewise
    void setAngularVelocity(Vec3 degreesPerSecond);

    // Once when a touch begins, after the step. The other is the object that holds the collider.
    std::function<void(SceneObject& other)> onContact;

    RigidBody();
    ~RigidBody() override;
    void onCreate() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onMoved() override;
    void fields(Fields& f) override;

private:
    friend class BodyWorld;
    friend class RestingBodies;
    struct Simulated;

    Vec3 speed, spin;  // per second; the spin in radians
    Vec3 pendingForce, pendingTorque;
    bool wasPushed = false;  // since the last step, also when the push came to nothing
    bool wasMoved = true;    // by somebody else
    bool shapeIsStale = true;

    std::vector<BoxCollider*> parts;  // awake ones
    std::unique_ptr<Simulated> simulated;
    size_t worldIndex = 0;
    uint32_t serial = 0;  // new each time it wakes
};
