#include "engine/scene/Component.h"

#include <cstddef>
#include <cstring>
#include <vector>

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/StepList.h"

void Component::setEnabled(bool enabled) {
    enabledFlag = enabled;
    refreshAwake();
}

void Component::setStepping(bool stepping) {
    if (steps == stepping) return;
    steps = stepping;
    if (steps && awake)
        StepList::instance().add(*this);
    else
        StepList::instance().noteChange();
}

void Component::runCreate() {
    if (!isAlive()) return;
    created = true;
    onCreate();
}

void Component::refreshAwake() {
    if (!isAlive()) return;
    const bool shouldBeAwake = created && enabledFlag && owner->isAwake();
    if (shouldBeAwake == awake) return;
    awake = shouldBeAwake;
    if (awake) {
        if (steps || (starts && !started)) StepList::instance().add(*this);
        onEnable();
    } else {
        ++sleeps;
        StepList::instance().noteChange();
        onDisable();
    }
}

void Component::destroy() {
    if (!isAlive()) return;
    endLife();
    StepList::instance().noteChange();
    Scene::bury(*this);
}

void Component::renew() {
    const Ticket old = ticket(), oldOfObject = owner->ticket();
    expireReferences();
    owner->expireReferences();
    static std::vector<Component*> parts;  // used again: pools hand out hundreds of objects in a second
    parts.clear();
    owner->collectComponents(parts);
    for (Component* part : parts) {
        part->exchangeTickets(old, ticket());
        part->exchangeTickets(oldOfObject, owner->ticket());
    }
}

// A class would have to list its references for us; but they are easy to find, for a ticket's bytes are like no others.
void Component::exchangeTickets(Ticket old, Ticket fresh) {
    auto* place = reinterpret_cast<std::byte*>(this + 1);  // behind the fields of this base
    const auto* end = static_cast<std::byte*>(dynamic_cast<void*>(this)) + size;
    for (; place + sizeof(Ticket) <= end; place += alignof(void*))
        if (std::memcmp(place, &old, sizeof(Ticket)) == 0) std::memcpy(place, &fresh, sizeof(Ticket));
}

void Component::runDestroy() {
    if (awake) {
        awake = false;
        onDisable();
    }
    if (created) onDestroy();
    created = false;
}
