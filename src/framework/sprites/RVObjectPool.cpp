/*
 * Objects move between a waiting and an active list, both made of references that turn empty when
 * the object dies. Taking one looks at the front of the waiting list, checks its type and then
 * moves it to the active list; giving it back hides it and puts it at the end. Dead entries are
 * swept out when an object is taken.
 */
#include "framework/sprites/RVObjectPool.h"

#include <algorithm>

namespace {

// Some are destroyed with what they were attached to.
void dropDead(std::vector<Ref<RVBaseObject>>& objects) {
    std::erase_if(objects, [](const Ref<RVBaseObject>& object) { return !object; });
}

}  // namespace

RVObjectPool::RVObjectPool() : _container(SceneObject::create("obj pool")) {}

void RVObjectPool::addObjectToPool(RVBaseObject& object) {
    object.setObjectPool(this);
    ++_numTotal;
    setObjectAvailable(object);
}

void RVObjectPool::setObjectAvailable(RVBaseObject& object) {
    object.object().setActive(false);
    if (std::ranges::find(_availableObjects, &object) != _availableObjects.end()) {
        logError("RVObjectPool setObjectAvailable > object is already available");
        return;
    }
    // Back under the container: whoever used it may die, and would take it along.
    if (_container) object.object().setParent(_container.get());
    _availableObjects.emplace_back(object);
}

RVBaseObject* RVObjectPool::firstAvailable() {
    dropDead(_availableObjects);
    if (!_availableObjects.empty()) return _availableObjects.front().get();
    logWarning("RVObjectPool getAvailableObject > ran out of objects");
    return nullptr;
}

void RVObjectPool::handOut(RVBaseObject& object) {
    // Relies on firstAvailable having just run: the front entry is then the object passed in.
    _availableObjects.erase(_availableObjects.begin());
    dropDead(_activeObjects);
    // Renewing ends the validity of earlier references, so it has to come before the active list
    // takes its own.
    object.renew();
    _activeObjects.emplace_back(object);
    object.object().setActive(true);
    object.refresh();
}

void RVObjectPool::deactivateObject(RVBaseObject* object) {
    if (!object) {
        logError("RVObjectPool deactivateObject > obj is null");
        return;
    }
    const auto active = std::ranges::find(_activeObjects, object);
    // An object that is not active, such as one given back twice, is ignored here without a
    // message.
    if (active == _activeObjects.end()) return;
    _activeObjects.erase(active);
    setObjectAvailable(*object);
}

void RVObjectPool::clearPool() {
    for (auto* list : {&_activeObjects, &_availableObjects}) {
        // The list is emptied before the walk, so nothing that destruct sets off can change what
        // is being walked. The total keeps counting these objects.
        for (const Ref<RVBaseObject>& object : std::exchange(*list, {})) {
            if (!object) continue;
            object->setObjectPool(nullptr);
            object->destruct();
        }
    }
}

int RVObjectPool::numAvailable() const {
    return static_cast<int>(std::ranges::count_if(_availableObjects, [](const auto& object) { return bool(object); }));
}
