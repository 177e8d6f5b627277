// Moves its object by mass and force, and tells what it touches. The object's BoxColliders are its shape.
#pragma once

#include <functional>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class RigidBody : public Component {
public:
    float mass = 1.0f;
    float drag = 0.0f, angularDrag = 0.05f;
    bool usesGravity = true;

    Vec3 velocity() const;
    void setVelocity(Vec3 perSecond);
    void addForce(Vec3 force);    // over the next fixed step
    void addTorque(Vec3 torque);  // likewise
    void setAngularVelocity(Vec3 degreesPerSecond);

    std::function<void(SceneObject& other)> onContact;  // once when a touch begins, after the step

    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onMoved() override;
    void fields(Fields& f) override;
};
