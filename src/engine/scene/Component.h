// Behaviour attached to a scene object. Derive, override the hooks you need, and the scene calls them.
#pragma once

#include <cstdint>
#include <type_traits>

#include "engine/scene/Ref.h"

class Fields;
class SceneObject;

class Component : public Referable {
public:
    Component() = default;
    virtual ~Component() = default;

    // hooks, in the order of a component's life
    virtual void onCreate() {}   // attached and filled, on hidden objects too; destroying the own object here is fine
    virtual void onEnable() {}   // it is awake now: enabled, and all objects above are active
    virtual void onStart() {}    // once, just before the first step
    virtual void onStep() {}     // each frame while awake, from the frame after it woke
    virtual void onDisable() {}  // it is no longer awake
    virtual void onDestroy() {}  // at the end of the frame in which it was destroyed
    virtual void onMoved() {}    // its place in the world changed, told once until somebody reads it; or its layer did

    // Names the fields that templates can set: f("range", range). Call the base class's first.
    virtual void fields(Fields&) {}

    SceneObject& object() const { return *owner; }

    void setEnabled(bool enabled);
    bool isEnabled() const { return enabledFlag; }
    bool isAwake() const { return awake && isAlive(); }
    void destroy();  // this component alone

    // For pools, which hand an object out again: references to this component and to its object taken so far read as
    // none. Its own parts still know each other, as long as they hold their references in fields, not in lists.
    void renew();

    // Whether onStep is called at all: off, a component costs nothing a frame. On for classes that override onStep.
    void setStepping(bool stepping);

    // How often it has fallen asleep; tells a routine that its owner was off in between.
    uint32_t sleepCount() const { return sleeps; }

private:
    friend class Classes;
    friend class Scene;
    friend class SceneObject;
    friend class StepList;

    struct Traits {
        int order;
        bool steps, starts, hearsMoves;
        uint32_t size;
    };
    template <class Kind>
    static constexpr Traits traitsOf();

    void runCreate();
    void refreshAwake();  // calls onEnable or onDisable when that changes
    void runDestroy();
    void exchangeTickets(Ticket old, Ticket fresh);

    SceneObject* owner = nullptr;
    uint64_t stepKey = 0;  // its place in the order of steps
    uint32_t sleeps = 0;
    uint32_t size = 0;  // in bytes, derived classes included
    int8_t order = 0;
    bool enabledFlag = true, created = false, awake = false, started = false;
    bool steps = false, starts = false, hearsMoves = false;
    bool listed = false;  // the step list has an entry for it
};

// Two things a class may state besides its hooks:
//     static constexpr int stepOrder = -1;              it steps before (negative) or after others
//     using OptionalStep = void (RVBaseObject::*)();    its own onStep is needed only now and then: these objects step
//                                                       after setStepping(true), or if a derived class overrides it
template <class Kind>
constexpr Component::Traits Component::traitsOf() {
    int order = 0;
    if constexpr (requires { Kind::stepOrder; }) order = Kind::stepOrder;
    bool steps = !std::is_same_v<decltype(&Kind::onStep), void (Component::*)()>;
    if constexpr (requires { typename Kind::OptionalStep; })
        steps = steps && !std::is_same_v<decltype(&Kind::onStep), typename Kind::OptionalStep>;
    return {.order = order,
            .steps = steps,
            .starts = !std::is_same_v<decltype(&Kind::onStart), void (Component::*)()>,
            .hearsMoves = !std::is_same_v<decltype(&Kind::onMoved), void (Component::*)()>,
            .size = sizeof(Kind)};
}
