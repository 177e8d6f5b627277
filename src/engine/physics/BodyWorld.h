// The bodies and what they bump into: every awake collider and body, and the simulation that moves them.
//
// The scene leads. Whatever changed in it since the last step is brought up to date first, and only while a body is
// awake; a menu full of colliders costs nothing here, and a body that lies still next to nothing.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Ref.h"

class BoxCollider;
class btCollisionObject;
class RigidBody;
class SceneObject;

// A place and a turn, without a scale.
struct BodyPose {
    Vec3 position;
    Quat rotation;

    BodyPose inverse() const {
        const Quat back = glm::conjugate(rotation);
        return {back * -position, back};
    }
};
inline BodyPose operator*(const BodyPose& outer, const BodyPose& inner) {
    return {outer.rotation * inner.position + outer.position, outer.rotation * inner.rotation};
}

class BodyWorld {
public:
    static BodyWorld& instance();

    void add(BoxCollider& collider);
    void remove(BoxCollider& collider);
    void note(BoxCollider& collider);  // its place, size or layer changed

    void prepare();  // takes some milliseconds once: time for it is when bodies are made, not when they first fly
    void add(RigidBody& body);
    void remove(RigidBody& body);
    void note(RigidBody& body);      // it moved
    void dissolve(RigidBody& body);  // its colliders are on their own again

    void setGravity(Vec3 perSecondSquared) { gravity = perSecondSquared; }
    void letPass(LayerMask some, LayerMask others);
    void advance(float seconds);
    void reset();

    BodyWorld();
    ~BodyWorld();

private:
    struct Simulation;
    struct Touch {
        uint64_t pair;
        RigidBody* body;
        BoxCollider* other;
    };
    struct Begun {
        uint64_t pair;
        Ref<RigidBody> body;
        Ref<SceneObject> other;
    };

    LayerMask touchedBy(Layer layer) const;

    void bringUpToDate();
    void findBodyOf(BoxCollider& collider);
    void detach(BoxCollider& collider);  // from its body
    static bool hasSameShape(const BoxCollider& collider);
    void updateObstacle(BoxCollider& collider);
    void takeOut(BoxCollider& collider);
    void takeOut(RigidBody& body);
    void takeAllOut();  // until the next step
    void followObject(RigidBody& body);
    void shape(RigidBody& body);
    void weigh(RigidBody& body);
    void enterWorld(RigidBody& body);
    void leaveWorld(RigidBody& body);
    void rest(RigidBody& body);
    void leaveRest(RigidBody& body);
    void wake(RigidBody& body);
    void wakeBodiesNear(const btCollisionObject& object, Layer layer);
    void wakeBodiesInTheWay();

    void stepOnce();
    void restWhatLiesStill();
    void push(RigidBody& body);  // by forces, gravity and drag
    void reportContacts();
    void listTouch(const btCollisionObject* object, const btCollisionObject* other, int otherPart);
    void place(RigidBody& body, float share);  // between the last two steps

    std::vector<BoxCollider*> colliders;
    std::vector<RigidBody*> bodies;
    std::vector<RigidBody*> moving;  // in the simulation; the others lie still
    LayerMask layersOfBodies;        // that any has been on
    std::vector<std::pair<LayerMask, LayerMask>> passing;
    Vec3 gravity;
    float pendingSeconds = 0.0f;
    bool isPlacing = false;
    uint32_t serials = 0;
    std::vector<Touch> touches;                      // of the last step, sorted by pair
    std::vector<uint64_t> oldTouches, wokenTouches;  // told before: in the last step, or before a body's rest
    std::vector<Begun> begun;
    std::vector<BodyPose> boxPlaces;  // kept for their memory
    std::unique_ptr<Simulation> simulation;
};
