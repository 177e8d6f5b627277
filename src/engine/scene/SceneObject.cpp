/*
 * Keeps the tree of objects and what follows from an object's position in it: being awake, being
 * alive, depth and world place. Place setters change local values and mark the subtree stale;
 * refreshWorld works the world place out when somebody asks, parent first. Activity is spread
 * downwards at once, and only then do component hooks run. A destroyed subtree is marked dead and
 * handed to Scene::bury, but stays in the tree until Scene::removeDead takes it out.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Classes.h"
#include "engine/scene/Scene.h"
#include "engine/scene/StepList.h"

namespace {

uint64_t componentsMade = 0;

// Walks components whose hooks may change the tree, from a snapshot whose memory is used again.
class HookWalk {
public:
    std::vector<Component*>& list() { return stack; }

    template <class Visit>
    void run(size_t from, const Visit& visit) {
        // Goes by index and asks for the size each time, because a visit may start a walk that
        // makes the vector grow and move. That inner walk cuts the stack back to where it began,
        // so this one finds its own entries untouched.
        for (size_t index = from; index < stack.size(); ++index) visit(*stack[index]);
        stack.resize(from);
    }

private:
    std::vector<Component*> stack;  // a hook that starts a walk of its own uses the part above
};

HookWalk& hookWalk() {
    static HookWalk walk;
    return walk;
}

// A rotation as it looks within a mirrored parent: there most things turn the other way.
Quat mirrored(const Quat& rotation, Vec3 scaleAbove) {
    if (scaleAbove.x >= 0.0f && scaleAbove.y >= 0.0f && scaleAbove.z >= 0.0f) return rotation;
    const Vec3 sides(std::copysign(1.0f, scaleAbove.x), std::copysign(1.0f, scaleAbove.y),
                     std::copysign(1.0f, scaleAbove.z));
    // With a scale of (-1, 1, 1) the product of the sides is -1 and the axis becomes (x, -y, -z):
    // turns about x stay, those about y and z reverse. Doing it twice gives the first rotation
    // back, which toLocal relies on.
    const Vec3 axis = Vec3(rotation.x, rotation.y, rotation.z) * sides * (sides.x * sides.y * sides.z);
    return Quat(rotation.w, axis);
}

Vec3 scaleOf(const Affine& place, const Quat& rotation) {
    // Undoing the rotation leaves the scale on the diagonal, signs included; any skew beside the
    // diagonal is dropped.
    const Mat3 unturned = glm::mat3_cast(glm::conjugate(rotation)) * place.basis;
    return {unturned[0][0], unturned[1][1], unturned[2][2]};
}

}  // namespace

SceneObject& SceneObject::create(std::string name, SceneObject* parent) {
    return createUnder(parent ? *parent : Scene::root(), std::move(name));
}

SceneObject& SceneObject::createUnder(SceneObject& parent, std::string name) {
    SceneObject& object = *parent.below.emplace_back(new SceneObject(std::move(name)));
    object.above = &parent;
    object.ownLayer = parent.ownLayer;
    object.depth = static_cast<uint16_t>(parent.depth + 1);
    object.awake = parent.awake;
    // The flag starts out false, so without this the first world() would return a place that was
    // never worked out from the parent.
    object.worldIsStale = true;
    // Nothing may live below a dead object, so the newcomer is returned already dead.
    if (!parent.isAlive()) object.destroy();
    return object;
}

SceneObject::~SceneObject() = default;

void SceneObject::setLayer(Layer layer) {
    if (ownLayer == layer) return;
    ownLayer = layer;
    // A change of layer reaches the components through the same onMoved as a change of place.
    tellMoved();
}

void SceneObject::setLayerOfAll(Layer layer) {
    setLayer(layer);
    for (const auto& child : below) child->setLayerOfAll(layer);
}

void SceneObject::setActive(bool active) {
    if (activeFlag == active) return;
    activeFlag = active;
    refreshAwake();
}

void SceneObject::refreshAwake() {
    const bool shouldBeAwake = activeFlag && above && above->awake;
    // Below a sleeping parent setActive only stores the flag; it counts once the parent wakes.
    if (shouldBeAwake == awake) return;
    const auto spread = [](const auto& self, SceneObject& object, bool awakeAbove) -> void {
        object.awake = awakeAbove && object.activeFlag;
        for (const auto& child : object.below) self(self, *child, object.awake);
    };
    // The whole subtree gets its new state before the first hook runs, so no hook sees it half
    // changed. A child that is itself inactive stays asleep, with all below it.
    spread(spread, *this, above && above->awake);

    HookWalk& walk = hookWalk();
    const size_t from = walk.list().size();
    collectComponents(walk.list());
    walk.run(from, [](Component& component) { component.refreshAwake(); });
}

void SceneObject::collectComponents(std::vector<Component*>& found) const {
    for (const auto& component : components) found.push_back(component.get());
    for (const auto& child : below) child->collectComponents(found);
}

void SceneObject::destroy() {
    if (!isAlive()) return;
    // References must read as none before anything else happens. The early return above also keeps
    // a second call from burying the object twice.
    markDead();
    StepList::instance().noteChange();
    Scene::bury(*this);
}

void SceneObject::markDead() {
    // A dead object has had everything below it marked already, so the walk can stop here.
    if (!isAlive()) return;
    endLife();
    for (const auto& component : components)
        if (component->isAlive()) component->endLife();
    for (const auto& child : below) child->markDead();
}

SceneObject* SceneObject::parent() const { return above == &Scene::root() ? nullptr : above; }

void SceneObject::setParent(SceneObject* newParent, Reparent how) {
    SceneObject& target = newParent ? *newParent : Scene::root();
    // Refuses a target that is the object itself or lies below it, which would cut a ring loose
    // from the tree. The root is refused too, as the target hangs below it, so above can be used
    // freely from here on.
    if (!isAlive() || &target == above || target.isBelow(*this)) return;

    // Read before the move, since afterwards these would be worked out through the new parent.
    const Vec3 oldPosition = position(), oldScale = scale();
    const Quat oldRotation = rotation();

    auto& siblings = above->below;
    const auto place = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    // Ownership is taken out first; erasing the entry while it still held the object would delete
    // it.
    std::unique_ptr<SceneObject> self = std::move(*place);
    siblings.erase(place);
    target.below.push_back(std::move(self));
    above = &target;
    setDepth(target.depth + 1);

    if (how == Reparent::KeepWorldPlace) {
        const Vec3 scaleAbove = target.scale();
        // A world scale of 6 below a parent scaled by 2 becomes 3. Where the parent's scale is 0
        // no division is possible, and the old world scale is kept as the local one.
        for (int axis = 0; axis < 3; ++axis)
            ownScale[axis] = scaleAbove[axis] != 0.0f ? oldScale[axis] / scaleAbove[axis] : oldScale[axis];
        ownRotation = target.toLocal(oldRotation);
        basisIsStale = true;
        localPlace.origin = target.world().inverse().point(oldPosition);
    }
    // Reading position() above left the world place fresh, so markMoved does not stop early and
    // the listeners are told.
    markMoved();
    if (target.isAlive())
        refreshAwake();
    else
        destroy();
}

void SceneObject::setDepth(int newDepth) {
    // Depths below follow from this one, so if it is unchanged the whole subtree is right as well.
    if (depth == newDepth) return;
    depth = static_cast<uint16_t>(newDepth);
    for (const auto& component : components) {
        const uint64_t serial = component->stepKey;  // the key keeps only the serial's own bits
        component->stepKey = StepList::keyOf(component->order, depth, serial);
    }
    StepList::instance().noteChange();
    for (const auto& child : below) child->setDepth(depth + 1);
}

std::vector<SceneObject*> SceneObject::children() const {
    std::vector<SceneObject*> living;
    living.reserve(below.size());
    for (const auto& child : below)
        if (child->isAlive()) living.push_back(child.get());
    return living;
}

int SceneObject::childCount() const {
    return static_cast<int>(std::ranges::count_if(below, [](const auto& child) { return child->isAlive(); }));
}

SceneObject* SceneObject::child(int index) const {
    // Dead children do not use up an index: with one dead child before two living ones, 0 gives
    // the first living one.
    for (const auto& child : below)
        if (child->isAlive() && index-- == 0) return child.get();
    return nullptr;
}

SceneObject* SceneObject::find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : below) {
        if (!child->isAlive()) continue;
        if (child->ownName == first) {
            if (slash == std::string_view::npos) return child.get();
            if (SceneObject* found = child->find(path.substr(slash + 1))) return found;
        }
        // Also reached when the name fitted but the rest of the path did not: for "arm/hand", an
        // "arm" without a "hand" does not end the search, and another "arm" below it may still
        // fit.
        if (SceneObject* found = child->find(path)) return found;
    }
    return nullptr;
}

bool SceneObject::isBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->above)
        if (object == &other) return true;
    return false;
}

Component* SceneObject::add(std::string_view className) { return Classes::addTo(*this, className); }

// Wires the component up without running any hook. Whoever calls this directly has to see to the
// hooks afterwards, as runCreateHooks does for a whole subtree.
Component& SceneObject::attachQuietly(std::unique_ptr<Component> made, Component::Traits traits) {
    if (components.empty()) components.reserve(2);  // most objects have one that acts and one that shows
    Component& component = *components.emplace_back(std::move(made));
    component.owner = this;
    component.order = static_cast<int8_t>(traits.order);
    component.steps = traits.steps;
    component.starts = traits.starts;
    component.hearsMoves = traits.hearsMoves;
    component.size = traits.size;
    component.stepKey = StepList::keyOf(traits.order, depth, ++componentsMade);
    tellsMoves |= traits.hearsMoves;
    // A component added to a dead object is dead from the start, so references to it read as none.
    if (!isAlive()) component.endLife();
    return component;
}

Component& SceneObject::attach(std::unique_ptr<Component> made, Component::Traits traits) {
    Component& component = attachQuietly(std::move(made), traits);
    component.runCreate();
    component.refreshAwake();
    return component;
}

void SceneObject::runCreateHooks() {
    HookWalk& walk = hookWalk();
    const size_t from = walk.list().size();
    collectComponents(walk.list());
    // Every component in the snapshot gets its create hook before the first one is refreshed, so
    // waking components find the others created. What a hook attaches meanwhile is not in the
    // snapshot; attach runs its hooks.
    for (size_t index = from; index < walk.list().size(); ++index) walk.list()[index]->runCreate();
    walk.run(from, [](Component& component) { component.refreshAwake(); });
}

void SceneObject::markMoved() {
    // Stale means stale for everything below too, so there is nothing left to mark. It also means
    // that several moves without a world() in between tell the listeners only once.
    if (worldIsStale) return;
    worldIsStale = true;
    tellMoved();
    for (const auto& child : below) child->markMoved();
}

void SceneObject::tellMoved() {
    if (!tellsMoves) return;
    for (const auto& component : components)
        if (component->hearsMoves && component->created) component->onMoved();
}

// Many scripts write the same place each frame: what does not move wakes nobody.
void SceneObject::setLocalPosition(Vec3 position) {
    if (localPlace.origin == position) return;
    localPlace.origin = position;
    markMoved();
}

void SceneObject::setLocalRotation(const Quat& rotation) {
    if (ownRotation == rotation) return;
    ownRotation = rotation;
    basisIsStale = true;
    markMoved();
}

void SceneObject::setLocalScale(Vec3 scale) {
    if (ownScale == scale) return;
    ownScale = scale;
    basisIsStale = true;
    markMoved();
}

void SceneObject::refreshWorld() const {
    if (basisIsStale) {
        localPlace.basis = glm::mat3_cast(ownRotation);
        // Scales the columns of the rotation, so a point is scaled first and turned afterwards.
        for (int axis = 0; axis < 3; ++axis) localPlace.basis[axis] *= ownScale[axis];
        isUpright = ownRotation == Quat() && ownScale == Vec3(1.0f);
        basisIsStale = false;
    }
    // The root's own place is left out: for objects directly below it, local and world place are
    // the same.
    if (above && above->above) {
        const Affine& outer = above->world();
        // onlyShifts of the parent is valid only after the world() call above. If it holds, adding
        // origins is enough: a parent at (5, 0, 0) and a local (1, 2, 0) give (6, 2, 0).
        worldPlace =
            above->onlyShifts ? Affine{localPlace.basis, localPlace.origin + outer.origin} : outer * localPlace;
        onlyShifts = isUpright && above->onlyShifts;
    } else {
        worldPlace = localPlace;
        onlyShifts = isUpright;
    }
    worldIsStale = false;
}

Quat SceneObject::rotation() const {
    Quat rotation = ownRotation;
    // Ends at the first object that only shifts, as nothing from there upwards turns or mirrors.
    for (const SceneObject* object = above; object && object->above && !object->onlyShiftsNow(); object = object->above)
        rotation = object->ownRotation * mirrored(rotation, object->ownScale);
    return rotation;
}

Quat SceneObject::toLocal(const Quat& worldRotation) const {
    if (onlyShiftsNow()) return glm::normalize(worldRotation);
    const Quat own = rotation();
    // Takes this object's rotation off the front: if it is turned by 90 degrees about y, a wanted
    // 120 about y leaves 30 for the child. The mirroring that rotation() applies is then undone.
    return mirrored(glm::normalize(glm::conjugate(own) * worldRotation), scaleOf(world(), own));
}

Vec3 SceneObject::scale() const { return scaleOf(world(), rotation()); }

void SceneObject::setPosition(Vec3 position) {
    if (!above || !above->above)
        setLocalPosition(position);
    else if (above->onlyShiftsNow())
        setLocalPosition(position - above->worldPlace.origin);
    else
        setLocalPosition(above->worldPlace.inverse().point(position));
}

void SceneObject::setRotation(const Quat& rotation) {
    setLocalRotation(above && above->above ? above->toLocal(rotation) : rotation);
}

void SceneObject::lookAt(Vec3 point, Vec3 upwards) { setRotation(lookRotation(point - position(), upwards)); }
