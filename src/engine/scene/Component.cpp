#include "engine/scene/Component.h"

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
    expireReferences();
    owner->expireReferences();
}

void Component::runDestroy() {
    if (awake) {
        awake = false;
        onDisable();
    }
    if (created) onDestroy();
    created = false;
}
