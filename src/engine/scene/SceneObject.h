// A thing in the scene: a name, a place, children, and components that give it behaviour.
//
// The scene alone owns objects. destroy() ends the life of a whole subtree at once: references to it read as none, and
// look-ups, cameras and rays pass it by. Its memory goes at the end of the frame, so an object may destroy itself
// inside its own handlers.
#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Ref.h"

enum class Reparent { KeepWorldPlace, KeepLocalPlace };
enum class Search { AwakeOnly, InactiveToo };

class SceneObject final : public Referable {
public:
    // At the parent's place, or the origin; a child takes its parent's layer.
    static SceneObject& create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject();

    const std::string& name() const { return ownName; }
    void rename(std::string name) { ownName = std::move(name); }
    Layer layer() const { return ownLayer; }
    void setLayer(Layer layer);
    void setLayerOfAll(Layer layer);  // children included

    // activity: an object is awake while it and all objects above it are active
    void setActive(bool active);
    bool isActive() const { return activeFlag; }
    bool isAwake() const { return awake && isAlive(); }

    // life
    void destroy();

    // tree
    SceneObject* parent() const;  // none at the top
    void setParent(SceneObject* parent, Reparent how = Reparent::KeepWorldPlace);
    std::vector<SceneObject*> children() const;  // a snapshot of the living ones, in order
    int childCount() const;
    SceneObject* child(int index) const;             // of the living ones; none outside
    SceneObject* find(std::string_view path) const;  // "name" anywhere below, depth first; "name/name" from there
    bool isBelow(const SceneObject& other) const;    // or the same

    // components
    template <class Kind>
    Kind& add() {
        return static_cast<Kind&>(attach(std::make_unique<Kind>(), Component::traitsOf<Kind>()));
    }
    Component* add(std::string_view className);  // of a registered class; none, with a message, if there is no such
    template <class Kind>
    Kind* get() const;  // the first of that type on this object
    template <class Kind>
    std::vector<Kind*> getAll() const;
    template <class Kind>
    Kind* getBelow(Search search = Search::AwakeOnly) const;  // on this object or below, depth first
    template <class Kind>
    std::vector<Kind*> getAllBelow(Search search = Search::AwakeOnly) const;
    template <class Kind>
    Kind* getAbove() const;  // on this object or the nearest one above

    // place within the parent
    Vec3 localPosition() const { return localPlace.origin; }
    Quat localRotation() const { return ownRotation; }
    Vec3 localScale() const { return ownScale; }
    Vec3 localEuler() const { return toEuler(ownRotation); }
    void setLocalPosition(Vec3 position);
    void setLocalRotation(const Quat& rotation);
    void setLocalEuler(Vec3 degrees) { setLocalRotation(fromEuler(degrees)); }
    void setLocalScale(Vec3 scale);  // a negative one mirrors
    void setLocalScale(float scale) { setLocalScale(Vec3(scale)); }

    // place in the world
    const Affine& world() const {
        if (worldIsStale) refreshWorld();
        return worldPlace;
    }
    Vec3 position() const { return world().origin; }
    Quat rotation() const;
    Vec3 euler() const { return toEuler(rotation()); }
    Vec3 scale() const;  // exact while no turned child stands below a stretched parent
    void setPosition(Vec3 position);
    void setRotation(const Quat& rotation);
    void setEuler(Vec3 degrees) { setRotation(fromEuler(degrees)); }
    Vec3 right() const { return rotation() * Vec3(1, 0, 0); }
    Vec3 up() const { return rotation() * Vec3(0, 1, 0); }
    Vec3 forward() const { return rotation() * Vec3(0, 0, 1); }
    void lookAt(Vec3 point, Vec3 up = {0, 1, 0});

private:
    friend class Component;
    friend class Scene;
    friend class Template;
    friend class Classes;

    explicit SceneObject(std::string name) : ownName(std::move(name)) {}

    static SceneObject& createUnder(SceneObject& parent, std::string name);
    Component& attachQuietly(std::unique_ptr<Component> component, Component::Traits traits);
    Component& attach(std::unique_ptr<Component> component, Component::Traits traits);
    void runCreateHooks();
    void refreshAwake();
    void collectComponents(std::vector<Component*>& found) const;
    Quat toLocal(const Quat& worldRotation) const;  // of a child
    void markMoved();
    void refreshWorld() const;
    bool onlyShiftsNow() const { return world(), onlyShifts; }
    void tellMoved();
    void setDepth(int newDepth);
    void markDead();

    template <class Kind, class Visit>
    bool visitBelow(Search search, const Visit& visit) const;

    std::string ownName;
    SceneObject* above = nullptr;  // only the scene's root has none
    std::vector<std::unique_ptr<SceneObject>> below;
    std::vector<std::unique_ptr<Component>> components;

    mutable Affine worldPlace;
    mutable Affine localPlace;  // within the parent; its basis follows rotation and scale when it is asked for
    Quat ownRotation;
    Vec3 ownScale{1.0f};
    mutable bool worldIsStale = false;  // then it is stale for everything below as well
    mutable bool basisIsStale = false;

    // What hangs on managers and pools hangs on objects that are neither turned nor scaled, nor is anything above them.
    mutable bool isUpright = true;   // itself, as its basis was made last
    mutable bool onlyShifts = true;  // with all above it, as the world's place was made last

    Layer ownLayer;
    bool activeFlag = true, awake = false;
    bool tellsMoves = false;  // a component listens to onMoved
    bool survivesLoads = false;
    uint16_t depth = 0;
};

template <class Kind>
Kind* SceneObject::get() const {
    if (!isAlive()) return nullptr;
    for (const auto& component : components)
        if (component->isAlive())
            if (Kind* found = dynamic_cast<Kind*>(component.get())) return found;
    return nullptr;
}

template <class Kind>
std::vector<Kind*> SceneObject::getAll() const {
    std::vector<Kind*> found;
    for (const auto& component : components)
        if (component->isAlive())
            if (Kind* match = dynamic_cast<Kind*>(component.get())) found.push_back(match);
    return found;
}

template <class Kind, class Visit>
bool SceneObject::visitBelow(Search search, const Visit& visit) const {
    if (!isAlive() || (search == Search::AwakeOnly && !awake)) return false;
    for (const auto& component : components)
        if (component->isAlive())
            if (Kind* match = dynamic_cast<Kind*>(component.get()); match && visit(match)) return true;
    for (const auto& child : below)
        if (child->visitBelow<Kind>(search, visit)) return true;
    return false;
}

template <class Kind>
Kind* SceneObject::getBelow(Search search) const {
    Kind* found = nullptr;
    visitBelow<Kind>(search, [&](Kind* match) { return (found = match) != nullptr; });
    return found;
}

template <class Kind>
std::vector<Kind*> SceneObject::getAllBelow(Search search) const {
    std::vector<Kind*> found;
    visitBelow<Kind>(search, [&](Kind* match) { return found.push_back(match), false; });
    return found;
}

template <class Kind>
Kind* SceneObject::getAbove() const {
    for (const SceneObject* object = this; object; object = object->above)
        if (Kind* found = object->get<Kind>()) return found;
    return nullptr;
}
