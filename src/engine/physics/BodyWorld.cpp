#include "engine/physics/BodyWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Bullet.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"

namespace {

constexpr float mostStepsPerFrame = 6.0f;  // a frame of fast-forward holds 5; a slower device slows the game down
constexpr float restlessSpeed = 4.0f;      // units per second; what is slower for half a second lies still
constexpr float restlessSpin = 0.5f;       // radians per second
constexpr float leastBounceSpeed = 30.0f;  // below it a body stays on the ground, or it would tremble for seconds
constexpr int solverRounds = 4;            // debris lies on the ground, not in towers

btVector3 toBullet(Vec3 vector) { return {vector.x, vector.y, vector.z}; }
Vec3 fromBullet(const btVector3& vector) { return {vector.x(), vector.y(), vector.z()}; }
btTransform toBullet(const BodyPose& pose) {
    const Quat& turn = pose.rotation;
    return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), toBullet(pose.position));
}
BodyPose fromBullet(const btTransform& transform) {
    const btQuaternion turn = transform.getRotation();
    return {fromBullet(transform.getOrigin()), Quat(turn.w(), turn.x(), turn.y(), turn.z())};
}
BodyPose poseOf(const SceneObject& object) { return {object.position(), object.rotation()}; }

bool isFinite(Vec3 vector) { return std::isfinite(vector.x + vector.y + vector.z); }

// A box as the simulation knows it: without the slant that a turned child of a stretched parent has.
struct UprightBox {
    BodyPose pose;
    Vec3 half;

    explicit UprightBox(const Affine& cube) {
        const Mat3& edges = cube.basis;
        half = {glm::length(edges[0]), glm::length(edges[1]), glm::length(edges[2])};
        const Vec3 x = edges[0] / half.x;
        const Vec3 z = normalizedOrZero(glm::cross(x, edges[1]));
        pose = {cube.origin, glm::normalize(glm::quat_cast(Mat3(x, glm::cross(z, x), z)))};
    }
};

RigidBody* bodyOf(const btCollisionObject& object) {
    return btRigidBody::upcast(&object) ? static_cast<RigidBody*>(object.getUserPointer()) : nullptr;
}

BoxCollider* colliderOf(const btCollisionObject& object, int part) {
    if (!bodyOf(object)) return static_cast<BoxCollider*>(object.getUserPointer());
    const btCollisionShape* shape = object.getCollisionShape();
    if (shape->isCompound()) shape = static_cast<const btCompoundShape*>(shape)->getChildShape(part);
    return static_cast<BoxCollider*>(shape->getUserPointer());
}

}  // namespace

struct BodyWorld::Simulation {
    struct PairFilter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* one, btBroadphaseProxy* other) const override {
            const auto& first = *static_cast<const btCollisionObject*>(one->m_clientObject);
            const auto& second = *static_cast<const btCollisionObject*>(other->m_clientObject);
            const RigidBody *body = bodyOf(first), *otherBody = bodyOf(second);
            if (!body && !otherBody) return false;
            if ((body && !body->simulated->touches) || (otherBody && !otherBody->simulated->touches)) return false;
            return instance().mayTouch(layerOf(first), layerOf(second));
        }

        static Layer layerOf(const btCollisionObject& object) {
            if (const RigidBody* body = bodyOf(object)) return body->object().layer();
            return static_cast<const BoxCollider*>(object.getUserPointer())->object().layer();
        }
    };

    static btDefaultCollisionConstructionInfo enoughForABattle() {
        btDefaultCollisionConstructionInfo sizes;
        sizes.m_defaultMaxPersistentManifoldPoolSize = sizes.m_defaultMaxCollisionAlgorithmPoolSize = 2048;
        return sizes;
    }

    btDefaultCollisionConfiguration configuration{enoughForABattle()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    PairFilter filter;

    Simulation() {
        broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
        world.setGravity({0, 0, 0});  // each body is pushed by itself
        world.setForceUpdateAllAabbs(false);
        broadphase.m_deferedcollide = true;  // one search for new pairs a step, not one for each body
        gDeactivationTime = 0.5f;
        world.getSolverInfo().m_numIterations = solverRounds;
        world.getSolverInfo().m_restitutionVelocityThreshold = leastBounceSpeed;
    }
};

BodyWorld& BodyWorld::instance() {
    static BodyWorld world;
    return world;
}

BodyWorld::BodyWorld() {
    Scene::root();  // made first, so that it ends after us: the simulation lets go of colliders that still exist
    reset();
}
BodyWorld::~BodyWorld() = default;

void BodyWorld::reset() {
    takeAllOut();
    simulation.reset();
    passing.clear();
    gravity = {0.0f, -390.0f, 0.0f};  // a unit of this world is about an inch
    pendingSeconds = 0.0f;
    touches.clear();
}

// the scene's news

void BodyWorld::add(BoxCollider& collider) {
    collider.worldIndex = colliders.size();
    collider.serial = ++serials;
    collider.isStale = true;
    colliders.push_back(&collider);
}

void BodyWorld::findBodyOf(BoxCollider& collider) {
    RigidBody* const above = collider.object().getAbove<RigidBody>();
    if (above == collider.body) return;
    detach(collider);
    collider.body = above;
    if (above) above->parts.push_back(&collider);
}

void BodyWorld::detach(BoxCollider& collider) {
    if (!collider.body) return;
    std::erase(collider.body->parts, &collider);
    collider.body->shapeIsStale = true;
    collider.body = nullptr;
}

void BodyWorld::remove(BoxCollider& collider) {
    takeOut(collider);
    detach(collider);
    colliders[collider.worldIndex] = colliders.back();
    colliders[collider.worldIndex]->worldIndex = collider.worldIndex;
    colliders.pop_back();
}

void BodyWorld::note(BoxCollider& collider) {
    if (!(isPlacing && collider.body)) collider.isStale = true;
}

void BodyWorld::add(RigidBody& body) {
    body.worldIndex = bodies.size();
    body.serial = ++serials;
    body.wasMoved = body.wasPushed = body.shapeIsStale = true;
    body.simulated->before = body.simulated->now;
    bodies.push_back(&body);
    for (BoxCollider* part : body.parts) part->isStale = true;
}

void BodyWorld::remove(RigidBody& body) {
    takeOut(body);
    for (BoxCollider* part : body.parts) part->isStale = true;
    bodies[body.worldIndex] = bodies.back();
    bodies[body.worldIndex]->worldIndex = body.worldIndex;
    bodies.pop_back();
}

void BodyWorld::note(RigidBody& body) {
    if (!isPlacing) body.wasMoved = true;
}

void BodyWorld::dissolve(RigidBody& body) {
    for (BoxCollider* part : std::exchange(body.parts, {})) {
        part->body = nullptr;
        part->isStale = true;
    }
}

void BodyWorld::letPass(LayerMask some, LayerMask others) {
    passing.emplace_back(some, others);
    takeAllOut();  // what touches already asks again
}

bool BodyWorld::mayTouch(Layer one, Layer other) const {
    return std::ranges::none_of(passing, [&](const auto& rule) {
        return (rule.first.has(one) && rule.second.has(other)) || (rule.first.has(other) && rule.second.has(one));
    });
}

bool BodyWorld::touchesNothing(Layer layer) const {
    return std::ranges::any_of(passing, [&](const auto& rule) {
        return (rule.first.has(layer) && rule.second == LayerMask::all()) ||
               (rule.second.has(layer) && rule.first == LayerMask::all());
    });
}

// bringing the simulation up to date

void BodyWorld::prepare() {
    if (!simulation) simulation = std::make_unique<Simulation>();
}

void BodyWorld::bringUpToDate() {
    prepare();
    for (BoxCollider* collider : colliders) {
        if (!collider->isAlive())
            takeOut(*collider);
        else if (std::exchange(collider->isStale, false))
            updateObstacle(*collider);
    }
    for (RigidBody* body : bodies) {
        if (!body->isAlive()) {
            takeOut(*body);
            continue;
        }
        if (std::exchange(body->wasMoved, false)) followObject(*body);
        if (std::exchange(body->shapeIsStale, false)) shape(*body);
    }
}

void BodyWorld::updateObstacle(BoxCollider& collider) {
    findBodyOf(collider);
    if (collider.body) collider.body->shapeIsStale = true;
    const bool isPart = collider.body && collider.body->isAwake();
    const bool isObstacle = !isPart && !touchesNothing(collider.object().layer());
    const std::optional<Affine> cube = isObstacle ? collider.cubeToWorld() : std::nullopt;
    if (!cube) return takeOut(collider);

    if (!collider.obstacle) {
        collider.obstacle = std::make_unique<BoxCollider::Obstacle>();
        collider.obstacle->object.setUserPointer(&collider);
        collider.obstacle->object.setRestitution(1.0f);  // how far a body bounces is its own affair
        collider.obstacle->object.setFriction(1.0f);
    }
    BoxCollider::Obstacle& obstacle = *collider.obstacle;
    if (obstacle.layer != collider.object().layer()) takeOut(collider);
    if (obstacle.isInWorld) wakeBodiesNear(obstacle.object);

    const UprightBox box(*cube);
    obstacle.object.setWorldTransform(toBullet(box.pose));
    obstacle.shape.emplace(toBullet(box.half));
    obstacle.object.setCollisionShape(&*obstacle.shape);
    if (obstacle.isInWorld) {
        simulation->world.updateSingleAabb(&obstacle.object);
    } else {
        obstacle.isInWorld = true;
        obstacle.layer = collider.object().layer();
        simulation->world.addCollisionObject(&obstacle.object);
        obstacle.object.setActivationState(ISLAND_SLEEPING);
    }
    wakeBodiesNear(obstacle.object);
}

void BodyWorld::takeOut(BoxCollider& collider) {
    if (!collider.obstacle || !collider.obstacle->isInWorld) return;
    wakeBodiesNear(collider.obstacle->object);
    simulation->world.removeCollisionObject(&collider.obstacle->object);
    collider.obstacle->isInWorld = false;
}

void BodyWorld::takeOut(RigidBody& body) {
    if (!body.simulated->isInWorld) return;
    wakeBodiesNear(body.simulated->body);
    simulation->world.removeRigidBody(&body.simulated->body);
    body.simulated->isInWorld = false;
}

void BodyWorld::takeAllOut() {
    for (BoxCollider* collider : colliders) {
        takeOut(*collider);
        collider->isStale = true;
    }
    for (RigidBody* body : bodies) {
        takeOut(*body);
        body->shapeIsStale = true;
    }
}

// What lies asleep on a wall must fall when the wall goes.
void BodyWorld::wakeBodiesNear(const btCollisionObject& object) {
    struct Waker : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            static_cast<btCollisionObject*>(proxy->m_clientObject)->activate();  // leaves obstacles as they are
            return true;
        }
    } waker;
    const btBroadphaseProxy& proxy = *object.getBroadphaseHandle();
    simulation->broadphase.aabbTest(proxy.m_aabbMin, proxy.m_aabbMax, waker);
}

// The body follows its object where somebody else has put it. What he left alone goes on undisturbed: an object that is
// turned each frame would else lose a bit of its way each time.
void BodyWorld::followObject(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    const BodyPose object = poseOf(body.object());
    if (object.position != simulated.placed.position && isFinite(object.position))
        simulated.before.position = simulated.now.position = object.position;
    if (object.rotation != simulated.placed.rotation && std::isfinite(glm::dot(object.rotation, object.rotation)))
        simulated.before.rotation = simulated.now.rotation = object.rotation;
    simulated.body.setCenterOfMassTransform(toBullet(simulated.now * simulated.objectToMiddle));
    simulated.body.activate(true);
    if (simulated.layer != body.object().layer()) body.shapeIsStale = true;
}

void BodyWorld::shape(RigidBody& body) {
    takeOut(body);
    RigidBody::Simulated& simulated = *body.simulated;
    simulated.boxes.clear();
    boxPlaces.clear();
    const BodyPose worldToObject = poseOf(body.object()).inverse();
    Vec3 middle;
    float volume = 0.0f;
    for (BoxCollider* part : body.parts) {
        const std::optional<Affine> cube = part->isAlive() ? part->cubeToWorld() : std::nullopt;
        if (!cube) continue;
        const UprightBox box(*cube);
        simulated.boxes.emplace_back(toBullet(box.half)).setUserPointer(part);
        boxPlaces.push_back(worldToObject * box.pose);
        const float boxVolume = box.half.x * box.half.y * box.half.z;
        middle += boxPlaces.back().position * boxVolume;
        volume += boxVolume;
    }

    simulated.touches = !simulated.boxes.empty();
    if (!simulated.touches) {
        simulated.boxes.emplace_back(btVector3(1, 1, 1));
        boxPlaces.emplace_back();
    }
    if (simulated.boxes.size() == 1) {
        simulated.objectToMiddle = boxPlaces.front();
        simulated.body.setCollisionShape(&simulated.boxes.front());
    } else {
        simulated.objectToMiddle = {middle / volume, Quat()};
        btCompoundShape& together = simulated.severalBoxes.emplace(false);
        for (size_t index = 0; index < simulated.boxes.size(); ++index)
            together.addChildShape(toBullet(simulated.objectToMiddle.inverse() * boxPlaces[index]),
                                   &simulated.boxes[index]);
        simulated.body.setCollisionShape(&together);
    }
    weigh(body);

    simulated.body.setCenterOfMassTransform(toBullet(simulated.now * simulated.objectToMiddle));
    simulated.body.setUserPointer(&body);
    simulated.body.setSleepingThresholds(restlessSpeed, restlessSpin);
    simulated.body.setFlags(BT_DISABLE_WORLD_GRAVITY);  // and no gyroscopic forces, which nobody would see in debris
    simulated.layer = body.object().layer();
    simulated.isInWorld = true;
    simulation->world.addRigidBody(&simulated.body);
    simulated.body.activate(true);
}

void BodyWorld::weigh(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    simulated.massInUse = body.mass;
    const float mass = std::max(body.mass, 1e-3f);
    btVector3 inertia;
    simulated.body.getCollisionShape()->calculateLocalInertia(mass, inertia);
    simulated.body.setMassProps(mass, inertia);
    simulated.body.updateInertiaTensor();
}

// steps

void BodyWorld::advance(float seconds) {
    if (bodies.empty()) {
        pendingSeconds = 0.0f;
        return;
    }
    pendingSeconds = std::min(pendingSeconds + seconds, mostStepsPerFrame * Physics::stepSeconds);
    bringUpToDate();
    while (pendingSeconds >= Physics::stepSeconds) {
        pendingSeconds -= Physics::stepSeconds;
        stepOnce();
        reportContacts();
        bringUpToDate();
    }
    for (RigidBody* body : bodies)
        if (body->isAlive()) place(*body, pendingSeconds / Physics::stepSeconds);
}

void BodyWorld::stepOnce() {
    for (RigidBody* body : bodies)
        if (body->isAlive()) push(*body);
    simulation->world.stepSimulation(Physics::stepSeconds, 0);
    for (RigidBody* body : bodies) {
        RigidBody::Simulated& simulated = *body->simulated;
        if (!body->isAlive()) continue;
        body->speed = fromBullet(simulated.body.getLinearVelocity());
        body->spin = fromBullet(simulated.body.getAngularVelocity());
        simulated.before = simulated.now;
        if (simulated.body.isActive())
            simulated.now = fromBullet(simulated.body.getWorldTransform()) * simulated.objectToMiddle.inverse();
    }
}

void BodyWorld::push(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    btRigidBody& bullet = simulated.body;
    if (body.mass != simulated.massInUse) weigh(body);
    if (std::exchange(body.wasPushed, false) || body.usesGravity != simulated.hadGravity) bullet.activate(true);
    simulated.hadGravity = body.usesGravity;
    if (!bullet.isActive()) return;

    constexpr float seconds = Physics::stepSeconds;
    const Vec3 force = std::exchange(body.pendingForce, Vec3()), torque = std::exchange(body.pendingTorque, Vec3());
    body.speed += (force * bullet.getInvMass() + (body.usesGravity ? gravity : Vec3())) * seconds;
    body.speed *= std::max(1.0f - body.drag * seconds, 0.0f);
    body.spin += fromBullet(bullet.getInvInertiaTensorWorld() * toBullet(torque)) * seconds;
    body.spin *= std::max(1.0f - body.angularDrag * seconds, 0.0f);
    const float maxSpin = body.maxSpin * radiansPerDegree, spin = glm::length(body.spin);
    if (spin > maxSpin) body.spin *= maxSpin / spin;
    if (!isFinite(body.speed)) body.speed = Vec3();
    if (!isFinite(body.spin)) body.spin = Vec3();

    bullet.setLinearVelocity(toBullet(body.speed));
    bullet.setAngularVelocity(toBullet(body.spin));
    bullet.setRestitution(body.bounce);
    bullet.setFriction(body.friction);
}

void BodyWorld::place(RigidBody& body, float share) {
    RigidBody::Simulated& simulated = *body.simulated;
    if (!simulated.body.isActive()) {
        if (std::exchange(simulated.restIsShown, true)) return;
        share = 1.0f;
    } else {
        simulated.restIsShown = false;
    }
    isPlacing = true;
    SceneObject& object = body.object();
    object.setPosition(glm::mix(simulated.before.position, simulated.now.position, share));
    object.setRotation(slerp(simulated.before.rotation, simulated.now.rotation, share));
    simulated.placed = poseOf(object);
    isPlacing = false;
}

// contacts

void BodyWorld::reportContacts() {
    lastTouches.swap(touches);
    touches.clear();
    for (int index = 0; index < simulation->dispatcher.getNumManifolds(); ++index) {
        const btPersistentManifold& manifold = *simulation->dispatcher.getManifoldByIndexInternal(index);
        if (manifold.getNumContacts() == 0) continue;
        const btManifoldPoint& point = manifold.getContactPoint(0);
        listTouch(manifold.getBody0(), manifold.getBody1(), point.m_index1);
        listTouch(manifold.getBody1(), manifold.getBody0(), point.m_index0);
    }
    std::ranges::sort(touches, {}, &Touch::pair);

    begun.clear();
    for (const Touch& touch : touches) {
        if (std::ranges::binary_search(lastTouches, touch.pair, {}, &Touch::pair)) continue;
        if (!begun.empty() && begun.back().pair == touch.pair) continue;
        place(*touch.body, 1.0f);  // its handler finds it where it touched
        begun.push_back({touch.pair, *touch.body, touch.other->object()});
    }
    for (const Begun& touch : begun) {
        if (!touch.other || !touch.body || !touch.body->isAwake()) continue;      // gone since, by another handler
        const std::function<void(SceneObject&)> handler = touch.body->onContact;  // a copy: it may replace itself
        if (handler) handler(*touch.other);
    }
}

void BodyWorld::listTouch(const btCollisionObject* object, const btCollisionObject* other, int otherPart) {
    RigidBody* body = bodyOf(*object);
    if (!body || !body->onContact) return;
    BoxCollider* touched = colliderOf(*other, otherPart);
    touches.push_back({static_cast<uint64_t>(body->serial) << 32 | touched->serial, body, touched});
}
