/*
 * Collects speeds, forces and torques for a body and hands its life and moves on to BodyWorld,
 * which does the simulating. Setters only store values and mark the push.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/BodyWorld.h"
#include "engine/physics/Bullet.h"
#include "engine/scene/Fields.h"

RigidBody::RigidBody() : simulated(std::make_unique<Simulated>()) {}
RigidBody::~RigidBody() = default;

void RigidBody::setVelocity(Vec3 perSecond) {
    speed = perSecond;
    wasPushed = true;
}

void RigidBody::setAngularVelocity(Vec3 degreesPerSecond) {
    spin = degreesPerSecond * radiansPerDegree;
    wasPushed = true;
}

void RigidBody::addForce(Vec3 force) {
    // Forces add up until they are used, while setVelocity replaces what was there.
    pendingForce += force;
    wasPushed = true;
}

void RigidBody::addTorque(Vec3 torque) {
    pendingTorque += torque;
    wasPushed = true;
}

void RigidBody::onCreate() {
    BodyWorld::instance().prepare();
    // Boxes that were here before the body haven't changed themselves, so BodyWorld must be told
    // to look at them again.
    for (BoxCollider* collider : object().getAllBelow<BoxCollider>()) BodyWorld::instance().note(*collider);
}

void RigidBody::onEnable() { BodyWorld::instance().add(*this); }

void RigidBody::onDisable() {
    BodyWorld::instance().remove(*this);
    // Forces not yet used are dropped along with the speed.
    speed = spin = pendingForce = pendingTorque = Vec3();
}

void RigidBody::onDestroy() { BodyWorld::instance().dissolve(*this); }

void RigidBody::onMoved() { BodyWorld::instance().note(*this); }

void RigidBody::fields(Fields& f) {
    Component::fields(f);
    f("mass", mass);
    f("drag", drag);
    f("angularDrag", angularDrag);
    f("usesGravity", usesGravity);
    f("friction", friction);
    f("bounce", bounce);
    f("maxSpin", maxSpin);
}
