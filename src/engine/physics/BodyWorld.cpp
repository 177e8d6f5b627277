/*
 * Runs the rigid bodies in fixed steps of Bullet and writes their poses back to the scene. Changes
 * in the scene only set flags on colliders and bodies; bringUpToDate() carries them into the
 * simulation before the first step of a frame and after each one. A collider is either a part of
 * an awake body's shape or an obstacle of its own. A body in use is either in `moving`, and so in
 * Bullet's world, or lies in RestingBodies until something wakes it. After each step new touches
 * are reported first and still bodies laid to rest second, and at the end of the frame objects are
 * placed between the last two poses.
 */
#include "engine/physics/BodyWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/BoxSweep.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RestingBodies.h"
#include "engine/scene/Scene.h"

namespace {

constexpr float mostStepsPerFrame = 6.0f;  // a frame of fast-forward holds 5; a slower device slows the game down
constexpr float restlessSpeed = 4.0f;      // units per second; what is slower for half a second lies still
constexpr float restlessSpin = 0.5f;       // radians per second
constexpr float leastBounceSpeed = 30.0f;  // below it a body stays on the ground, or it would tremble for seconds
constexpr int solverRounds = 4;            // debris lies on the ground, not in towers

int bitsOf(LayerMask layers) { return static_cast<int>(layers.bits()); }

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

// How long a unit of the object is in the world, along its own three axes.
Vec3 scaleOf(const SceneObject& object) {
    const Mat3& basis = object.world().basis;
    return {glm::length(basis[0]), glm::length(basis[1]), glm::length(basis[2])};
}

bool isFinite(Vec3 vector) { return std::isfinite(vector.x + vector.y + vector.z); }

// A box as the simulation knows it: without the slant that a turned child of a stretched parent has.
struct UprightBox {
    BodyPose pose;
    Vec3 half;

    // The columns of the basis are half edges, so their lengths are the half sizes. The x edge
    // keeps its direction, z stands upright on x and y, and y is worked out from both, which
    // leaves a pure rotation even where the edges were slanted.
    explicit UprightBox(const Affine& cube) {
        const Mat3& edges = cube.basis;
        half = {glm::length(edges[0]), glm::length(edges[1]), glm::length(edges[2])};
        const Vec3 x = edges[0] / half.x;
        const Vec3 z = normalizedOrZero(glm::cross(x, edges[1]));
        pose = {cube.origin, glm::normalize(glm::quat_cast(Mat3(x, glm::cross(z, x), z)))};
    }
};

// The user pointer holds a RigidBody for Bullet's rigid bodies and a BoxCollider for obstacles, so
// the kind of object must be asked before the cast.
RigidBody* bodyOf(const btCollisionObject& object) {
    return btRigidBody::upcast(&object) ? static_cast<RigidBody*>(object.getUserPointer()) : nullptr;
}

// For a body the collider hangs on the box shape, not on the object. The part number counts only
// in a compound; a body of one box has that box as its shape.
BoxCollider* colliderOf(const btCollisionObject& object, int part) {
    if (!bodyOf(object)) return static_cast<BoxCollider*>(object.getUserPointer());
    const btCollisionShape* shape = object.getCollisionShape();
    if (shape->isCompound()) shape = static_cast<const btCompoundShape*>(shape)->getChildShape(part);
    return static_cast<BoxCollider*>(shape->getUserPointer());
}

}  // namespace

struct BodyWorld::Simulation {
    // Bullet's own step works out each body's way three times, for fast bullets that debris has none of.
    struct World : btDiscreteDynamicsWorld {
        using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;

        // Bullet's gravity and forces are left out here: push() has already put them into the
        // velocities. Contacts must be found before the islands and the solver, and the solved
        // velocities move the bodies afterwards.
        void step(float seconds) {
            performDiscreteCollisionDetection();
            calculateSimulationIslands();
            getSolverInfo().m_timeStep = seconds;
            solveConstraints(getSolverInfo());
            integrateTransforms(seconds);
            updateActivationState(seconds);
        }
    };

    static btDefaultCollisionConstructionInfo enoughForABattle() {
        btDefaultCollisionConstructionInfo sizes;
        sizes.m_defaultMaxPersistentManifoldPoolSize = sizes.m_defaultMaxCollisionAlgorithmPoolSize = 2048;
        return sizes;
    }

    // The world keeps pointers to the members before it, so they must be declared first: they are
    // then made before it and destroyed after it.
    btDefaultCollisionConfiguration configuration{enoughForABattle()};
    btCollisionDispatcher dispatcher{&configuration};
    BoxSweep sweep;
    btSequentialImpulseConstraintSolver solver;
    World world{&dispatcher, &sweep, &solver, &configuration};
    RestingBodies resting;

    Simulation() {
        // Bullet now renews the bounds of active objects only, so updateObstacle() must renew
        // those of a moved obstacle itself.
        world.setForceUpdateAllAabbs(false);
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
    // This needs the old simulation, as objects are removed from its world. It also adds to
    // wokenTouches, which is therefore emptied later.
    takeAllOut();
    simulation.reset();
    passing.clear();
    layersOfBodies = {};
    wokenTouches.clear();
    gravity = {0.0f, -390.0f, 0.0f};  // a unit of this world is about an inch
    pendingSeconds = 0.0f;
    touches.clear();
}

// the scene's news

void BodyWorld::add(BoxCollider& collider) {
    // The index lets remove() fill the gap with the last collider instead of searching. The serial
    // goes into the keys of touches and stays the same when the index changes.
    collider.worldIndex = colliders.size();
    collider.serial = ++serials;
    collider.isStale = true;
    colliders.push_back(&collider);
}

// The nearest body above owns the collider. When that changes, both the old and the new owner need
// another shape.
void BodyWorld::findBodyOf(BoxCollider& collider) {
    RigidBody* const above = collider.object().getAbove<RigidBody>();
    if (above == collider.body) return;
    detach(collider);
    collider.body = above;
    if (!above) return;
    above->parts.push_back(&collider);
    above->shapeIsStale = true;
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

// While place() moves an object, its body's boxes are already right in the simulation. Obstacles
// without a body that are carried along must still be updated.
void BodyWorld::note(BoxCollider& collider) {
    if (!(isPlacing && collider.body)) collider.isStale = true;
}

void BodyWorld::add(RigidBody& body) {
    body.worldIndex = bodies.size();
    body.serial = ++serials;
    body.wasMoved = body.wasPushed = body.shapeIsStale = true;
    body.simulated->before = body.simulated->now;
    bodies.push_back(&body);
    // The parts may stand as obstacles of their own; the next update takes them out, now that an
    // awake body carries them.
    for (BoxCollider* part : body.parts) part->isStale = true;
}

void BodyWorld::remove(RigidBody& body) {
    takeOut(body);
    // Without an awake body the parts are obstacles again, so they must be looked at anew.
    for (BoxCollider* part : body.parts) part->isStale = true;
    bodies[body.worldIndex] = bodies.back();
    bodies[body.worldIndex]->worldIndex = body.worldIndex;
    bodies.pop_back();
}

void BodyWorld::note(RigidBody& body) {
    // Else each placing would look like somebody else's move, and the body would be thrown back to
    // the pose just shown.
    if (!isPlacing) body.wasMoved = true;
}

void BodyWorld::dissolve(RigidBody& body) {
    // The list is emptied and the parts forget the body, so none keeps a pointer to it; the next
    // update looks for another one above them.
    for (BoxCollider* part : std::exchange(body.parts, {})) {
        part->body = nullptr;
        part->isStale = true;
    }
}

void BodyWorld::letPass(LayerMask some, LayerMask others) {
    passing.emplace_back(some, others);
    takeAllOut();  // what touches already asks again
}

// It works both ways: after letPass(A, B), layers in A do not touch B, and those in B do not touch
// A. A layer in both groups loses both.
LayerMask BodyWorld::touchedBy(Layer layer) const {
    LayerMask touched = LayerMask::all();
    for (const auto& [some, others] : passing) {
        if (some.has(layer)) touched.remove(others);
        if (others.has(layer)) touched.remove(some);
    }
    return touched;
}

// bringing the simulation up to date

void BodyWorld::prepare() {
    if (!simulation) simulation = std::make_unique<Simulation>();
}

void BodyWorld::bringUpToDate() {
    prepare();
    // Colliders go first: they may join or leave a body or make its shape stale, and the loop over
    // the bodies then acts on it.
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
        // The pose is taken over before the shape, which is put at that pose; a change of layer
        // found here can also ask for a new shape.
        if (std::exchange(body->wasMoved, false)) followObject(*body);
        if (std::exchange(body->shapeIsStale, false)) shape(*body);
        // push() sees only moving bodies, so a push or a switch of gravity would have no effect on
        // one that rests.
        if (body->simulated->isResting && (body->wasPushed || body->usesGravity != body->simulated->hadGravity))
            wake(*body);
    }
}

// The body's own box moves with it; only one that has grown, or that hangs on a child, needs another shape.
bool BodyWorld::hasSameShape(const BoxCollider& collider) {
    if (&collider.object() != &collider.body->object()) return false;
    // A small tolerance, as scales worked out from turned matrices differ by rounding: at a scale
    // of 2 along x, up to 0.0002 counts as the same.
    const Vec3 change = glm::abs(scaleOf(collider.object()) - collider.scaleInBody);
    return std::max({change.x, change.y, change.z}) <= 1e-4f * collider.scaleInBody.x;
}

void BodyWorld::updateObstacle(BoxCollider& collider) {
    findBodyOf(collider);
    const bool isPart = collider.body && collider.body->isAwake();
    // The usual case for a body in motion: its box went along with it, and nothing is to be done.
    if (isPart && hasSameShape(collider)) return;
    if (collider.body) collider.body->shapeIsStale = true;
    const bool isObstacle = !isPart && touchedBy(collider.object().layer()) != LayerMask();
    const std::optional<Affine> cube = isObstacle ? collider.cubeToWorld() : std::nullopt;
    // Parts of an awake body, layers that touch nothing and colliders without a cube have no place
    // in the world as obstacles.
    if (!cube) return takeOut(collider);

    if (!collider.obstacle) {
        collider.obstacle = std::make_unique<BoxCollider::Obstacle>();
        collider.obstacle->object.setUserPointer(&collider);
        collider.obstacle->object.setRestitution(1.0f);  // how far a body bounces is its own affair
        collider.obstacle->object.setFriction(1.0f);
    }
    BoxCollider::Obstacle& obstacle = *collider.obstacle;
    // Bullet takes the layer bits only when an object is added, so another layer means leaving and
    // being added again below.
    if (obstacle.layer != collider.object().layer()) takeOut(collider);
    // Bodies near the old place are woken while the object still has its old shape and pose; those
    // near the new place follow at the end.
    if (obstacle.isInWorld) wakeBodiesNear(obstacle.object, obstacle.layer);

    const UprightBox box(*cube);
    obstacle.object.setWorldTransform(toBullet(box.pose));
    obstacle.shape.emplace(toBullet(box.half));
    obstacle.object.setCollisionShape(&*obstacle.shape);
    if (obstacle.isInWorld) {
        simulation->world.updateSingleAabb(&obstacle.object);
    } else {
        obstacle.isInWorld = true;
        obstacle.layer = collider.object().layer();
        simulation->world.addCollisionObject(&obstacle.object, bitsOf(obstacle.layer),
                                             bitsOf(touchedBy(obstacle.layer)));
        // Asleep, it is skipped when Bullet renews bounds at each step.
        obstacle.object.setActivationState(ISLAND_SLEEPING);
    }
    wakeBodiesNear(obstacle.object, obstacle.layer);
}

void BodyWorld::takeOut(BoxCollider& collider) {
    if (!collider.obstacle || !collider.obstacle->isInWorld) return;
    wakeBodiesNear(collider.obstacle->object, collider.obstacle->layer);
    simulation->world.removeCollisionObject(&collider.obstacle->object);
    collider.obstacle->isInWorld = false;
}

void BodyWorld::takeOut(RigidBody& body) {
    // It leaves before its neighbours are woken, or it would find itself among them and come back
    // in.
    if (body.simulated->isMoving)
        leaveWorld(body);
    else if (body.simulated->isResting)
        leaveRest(body);
    else
        return;
    wakeBodiesNear(body.simulated->body, body.simulated->layer);
}

void BodyWorld::takeAllOut() {
    for (BoxCollider* collider : colliders) {
        takeOut(*collider);
        collider->isStale = true;
    }
    // Colliders went before, and bodies they woke are in `moving` by now, so they are taken out
    // here too. A body already out is in neither list and cannot be woken by a later one.
    for (RigidBody* body : bodies) {
        takeOut(*body);
        body->shapeIsStale = true;
    }
}

void BodyWorld::enterWorld(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    simulated.isMoving = true;
    // Layers are only added until reset(), so the quick test in wakeBodiesNear() may look in vain
    // but misses no body.
    layersOfBodies.add(simulated.layer);
    simulated.movingIndex = moving.size();
    moving.push_back(&body);
    // A body without boxes gets an empty mask: it falls and flies, but touches nothing.
    const LayerMask touched = simulated.touches ? touchedBy(simulated.layer) : LayerMask();
    simulation->world.addRigidBody(&simulated.body, bitsOf(simulated.layer), bitsOf(touched));
    simulated.body.activate(true);
}

void BodyWorld::leaveWorld(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    simulated.isMoving = false;
    simulation->world.removeRigidBody(&simulated.body);
    // The last body fills the gap and learns its new index, so removal is quick but changes the
    // order of `moving`.
    moving[simulated.movingIndex] = moving.back();
    moving[simulated.movingIndex]->simulated->movingIndex = simulated.movingIndex;
    moving.pop_back();
}

void BodyWorld::rest(RigidBody& body) {
    // The object gets its final pose now, since advance() places only moving bodies and would
    // leave this one between two steps.
    place(body, 1.0f);
    leaveWorld(body);
    body.simulated->isResting = true;
    simulation->resting.add(body);
    body.speed = body.spin = Vec3();
    // Touches are sorted with the body's serial in the upper 32 bits, so all of this body stand
    // together from here on. This relies on reportContacts() having run after the step.
    const uint64_t first = uint64_t{body.serial} << 32;
    for (auto touch = std::ranges::lower_bound(touches, first, {}, &Touch::pair);
         touch != touches.end() && touch->body == &body; ++touch)
        body.simulated->touchesAtRest.push_back(touch->pair);
}

void BodyWorld::leaveRest(RigidBody& body) {
    body.simulated->isResting = false;
    simulation->resting.remove(body);
    std::vector<uint64_t>& told = body.simulated->touchesAtRest;
    // Touches from before the rest count as old in the next report, so waking does not call the
    // handler again for the same ground.
    wokenTouches.insert(wokenTouches.end(), told.begin(), told.end());
    told.clear();
}

void BodyWorld::wake(RigidBody& body) {
    leaveRest(body);
    enterWorld(body);
}

// What lies still on a wall must fall when the wall goes.
void BodyWorld::wakeBodiesNear(const btCollisionObject& object, Layer layer) {
    const LayerMask touched = touchedBy(layer);
    // Most colliders are on layers no body can touch, or no body has come yet; this spares them
    // the search.
    if (!touched.overlaps(layersOfBodies)) return;
    btVector3 low, high;
    object.getCollisionShape()->getAabb(object.getWorldTransform(), low, high);
    for (RigidBody* body : moving) {  // one that was about to rest
        if (!touched.has(body->simulated->layer)) continue;
        const btBroadphaseProxy& place = *body->simulated->body.getBroadphaseHandle();
        // Activating sets its time of stillness back to zero, so it stays in motion long enough to
        // notice the change.
        if (TestAabbAgainstAabb2(low, high, place.m_aabbMin, place.m_aabbMax)) body->simulated->body.activate();
    }
    for (RigidBody* body : simulation->resting.near(low, high, touched)) wake(*body);
}

// A body that flies at one that lies still must find it in the simulation. Who wakes looks around, too; who lies nearly
// still does not, or two neighbours would keep each other awake for ever.
void BodyWorld::wakeBodiesInTheWay() {
    // Those woken here go to the end of the list and get their turn in the same loop, so a whole
    // heap can wake in one step.
    for (size_t index = 0; index < moving.size(); ++index) {  // it grows meanwhile
        const RigidBody::Simulated& simulated = *moving[index]->simulated;
        const LayerMask touched = touchedBy(simulated.layer);
        if (simulated.body.getDeactivationTime() > 0.0f || !touched.overlaps(layersOfBodies)) continue;
        btVector3 low, high;
        simulated.body.getAabb(low, high);
        for (RigidBody* body : simulation->resting.near(low, high, touched)) wake(*body);
    }
}

// The body follows its object where somebody else has put it. What he left alone goes on undisturbed: an object that is
// turned each frame would else lose a bit of its way each time.
void BodyWorld::followObject(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    const BodyPose object = poseOf(body.object());
    // Compared with what place() last wrote, not with the simulated pose, since objects are shown
    // between two steps. Equal means nobody else has moved it.
    const bool isElsewhere = object.position != simulated.placed.position && isFinite(object.position);
    const bool isTurned =
        object.rotation != simulated.placed.rotation && std::isfinite(glm::dot(object.rotation, object.rotation));
    // Both poses are set, or the object would glide from its old place to the new one.
    if (isElsewhere) simulated.before.position = simulated.now.position = object.position;
    if (isTurned) simulated.before.rotation = simulated.now.rotation = object.rotation;
    if (isElsewhere || isTurned) {
        if (simulated.isResting) wake(body);
        // Bullet's origin is the middle of the mass, not that of the object, so the pose is
        // carried over by objectToMiddle.
        simulated.body.setCenterOfMassTransform(toBullet(simulated.now * simulated.objectToMiddle));
        simulated.body.activate(true);
    }
    const Layer layer = body.object().layer();
    if (touchedBy(simulated.layer) != touchedBy(layer)) body.shapeIsStale = true;
    simulated.layer = layer;
}

void BodyWorld::shape(RigidBody& body) {
    // Bullet holds pointers to the boxes and the shape, so the body must be out before they are
    // replaced.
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
        part->scaleInBody = scaleOf(part->object());
        const UprightBox box(*cube);
        simulated.boxes.emplace_back(toBullet(box.half)).setUserPointer(part);
        boxPlaces.push_back(worldToObject * box.pose);
        const float boxVolume = box.half.x * box.half.y * box.half.z;
        // The middle is weighted by volume: a box of 1 at x = 0 and one of 3 at x = 4 give x = 3.
        // Half sizes make each volume an eighth, which cancels in the division.
        middle += boxPlaces.back().position * boxVolume;
        volume += boxVolume;
    }

    simulated.touches = !simulated.boxes.empty();
    if (!simulated.touches) {
        // Bullet needs a shape to work out the inertia, so a body without boxes gets one that
        // touches nothing.
        simulated.boxes.emplace_back(btVector3(1, 1, 1));
        boxPlaces.emplace_back();
    }
    if (simulated.boxes.size() == 1) {
        // A single box needs no compound: its own centre and rotation serve as the body's frame.
        simulated.objectToMiddle = boxPlaces.front();
        simulated.body.setCollisionShape(&simulated.boxes.front());
    } else {
        // With several boxes the axes stay those of the object, and each box is placed relative to
        // the common middle. `false` leaves out the compound's tree for searching its children.
        simulated.objectToMiddle = {middle / volume, Quat()};
        btCompoundShape& together = simulated.severalBoxes.emplace(false);
        for (size_t index = 0; index < simulated.boxes.size(); ++index)
            together.addChildShape(toBullet(simulated.objectToMiddle.inverse() * boxPlaces[index]),
                                   &simulated.boxes[index]);
        simulated.body.setCollisionShape(&together);
    }
    weigh(body);

    // The simulated pose is used, not the object's, which may be shown between two steps; a new
    // shape then causes no jump.
    simulated.body.setCenterOfMassTransform(toBullet(simulated.now * simulated.objectToMiddle));
    simulated.body.setUserPointer(&body);
    simulated.body.setSleepingThresholds(restlessSpeed, restlessSpin);
    simulated.body.setFlags(BT_DISABLE_WORLD_GRAVITY);  // and no gyroscopic forces, which nobody would see in debris
    simulated.layer = body.object().layer();
    enterWorld(body);
}

void BodyWorld::weigh(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    // The mass as asked for is kept, not the raised one, or push() would see a difference at each
    // step. Bullet takes a mass of 0 as immovable, hence the least value.
    simulated.massInUse = body.mass;
    const float mass = std::max(body.mass, 1e-3f);
    btVector3 inertia;
    simulated.body.getCollisionShape()->calculateLocalInertia(mass, inertia);
    simulated.body.setMassProps(mass, inertia);
    // push() reads the inertia in world axes, so it must fit the new mass at once.
    simulated.body.updateInertiaTensor();
}

// steps

void BodyWorld::advance(float seconds) {
    // Time does not pile up without bodies, so the first one to come does not start with a burst
    // of steps.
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
        restWhatLiesStill();
        // Handlers may have moved, added or switched off things, and the next step must already
        // know it.
        bringUpToDate();
    }
    // With half a step left over, the object is shown halfway between the last two poses. It lags
    // by up to one step but moves smoothly at any frame rate.
    for (RigidBody* body : moving) place(*body, pendingSeconds / Physics::stepSeconds);
}

void BodyWorld::stepOnce() {
    wakeBodiesInTheWay();
    for (RigidBody* body : moving) push(*body);
    simulation->world.step(Physics::stepSeconds);
    for (RigidBody* body : moving) {
        RigidBody::Simulated& simulated = *body->simulated;
        body->speed = fromBullet(simulated.body.getLinearVelocity());
        body->spin = fromBullet(simulated.body.getAngularVelocity());
        simulated.before = simulated.now;
        // Back from the middle of the mass to the object's own origin, the reverse of what shape()
        // and followObject() do.
        simulated.now = fromBullet(simulated.body.getWorldTransform()) * simulated.objectToMiddle.inverse();
    }
}

void BodyWorld::restWhatLiesStill() {
    // Backwards, because rest() fills the gap with the last body, which has had its turn by then.
    for (size_t index = moving.size(); index-- > 0;)
        if (!moving[index]->simulated->body.isActive()) rest(*moving[index]);
}

void BodyWorld::push(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated;
    btRigidBody& bullet = simulated.body;
    if (body.mass != simulated.massInUse) weigh(body);
    // Only the moving are pushed, but one of them may be close to sleep, and Bullet would then
    // ignore its new speed.
    if (std::exchange(body.wasPushed, false) || body.usesGravity != simulated.hadGravity) bullet.activate(true);
    simulated.hadGravity = body.usesGravity;

    constexpr float seconds = Physics::stepSeconds;
    // Pending force and torque act for one step and are then gone; the steady force stays.
    const Vec3 force = std::exchange(body.pendingForce, Vec3()), torque = std::exchange(body.pendingTorque, Vec3());
    // Gravity is an acceleration already and is not divided by the mass, so heavy and light fall
    // alike.
    body.speed += ((force + body.steadyForce) * bullet.getInvMass() + (body.usesGravity ? gravity : Vec3())) * seconds;
    // If drag times the step is 0.1, nine tenths of the speed are kept. The floor of zero keeps a
    // strong drag from turning the body round.
    body.speed *= std::max(1.0f - body.drag * seconds, 0.0f);
    body.spin += fromBullet(bullet.getInvInertiaTensorWorld() * toBullet(torque)) * seconds;
    body.spin *= std::max(1.0f - body.angularDrag * seconds, 0.0f);
    const float maxSpin = body.maxSpin * radiansPerDegree, spin = glm::length(body.spin);
    // The whole vector is scaled, so the axis of the spin stays as it was.
    if (spin > maxSpin) body.spin *= maxSpin / spin;
    // One speed that is not a number would spread through the solver to all that the body touches.
    if (!isFinite(body.speed)) body.speed = Vec3();
    if (!isFinite(body.spin)) body.spin = Vec3();

    bullet.setLinearVelocity(toBullet(body.speed));
    bullet.setAngularVelocity(toBullet(body.spin));
    // Bullet multiplies the values of both partners, and obstacles have 1, so against them the
    // body's own bounce and friction decide.
    bullet.setRestitution(body.bounce);
    bullet.setFriction(body.friction);
}

void BodyWorld::place(RigidBody& body, float share) {
    RigidBody::Simulated& simulated = *body.simulated;
    isPlacing = true;
    SceneObject& object = body.object();
    object.setPosition(glm::mix(simulated.before.position, simulated.now.position, share));
    object.setRotation(slerp(simulated.before.rotation, simulated.now.rotation, share));
    // Read back from the object, because a parent's transform may round the pose, and
    // followObject() compares exactly.
    simulated.placed = poseOf(object);
    isPlacing = false;
}

// contacts

void BodyWorld::reportContacts() {
    oldTouches.clear();
    for (const Touch& touch : touches) oldTouches.push_back(touch.pair);
    if (!wokenTouches.empty()) {
        oldTouches.insert(oldTouches.end(), wokenTouches.begin(), wokenTouches.end());
        // The old touches come in sorted order, so sorting is needed only when those of woken
        // bodies were added; the binary search below relies on it.
        std::ranges::sort(oldTouches);
        wokenTouches.clear();
    }
    touches.clear();
    for (int index = 0; index < simulation->dispatcher.getNumManifolds(); ++index) {
        const btPersistentManifold& manifold = *simulation->dispatcher.getManifoldByIndexInternal(index);
        if (manifold.getNumContacts() == 0) continue;
        const btManifoldPoint& point = manifold.getContactPoint(0);
        // Each contact is listed from both sides, as either partner may be a body with a handler.
        // The part number is that of the other one.
        listTouch(manifold.getBody0(), manifold.getBody1(), point.m_index1);
        listTouch(manifold.getBody1(), manifold.getBody0(), point.m_index0);
    }
    std::ranges::sort(touches, {}, &Touch::pair);

    begun.clear();
    for (const Touch& touch : touches) {
        if (std::ranges::binary_search(oldTouches, touch.pair)) continue;
        // Two objects can have several contacts on the same collider; sorted, they stand next to
        // each other and are told once.
        if (!begun.empty() && begun.back().pair == touch.pair) continue;
        place(*touch.body, 1.0f);  // its handler finds it where it touched
        begun.push_back({touch.pair, *touch.body, touch.other->object()});
    }
    // Handlers run only after the lists are complete, since they may remove bodies and colliders
    // that the loop above still reads.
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
    // Body 5 on collider 9 gives 5 * 2^32 + 9: sorted by body first, then by collider.
    touches.push_back({static_cast<uint64_t>(body->serial) << 32 | touched->serial, body, touched});
}
