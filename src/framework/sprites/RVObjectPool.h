// A fixed set of ready-made drawn objects: the longest-waiting one is handed out first, and the pool never grows.
#pragma once

#include <vector>

#include "engine/log/Log.h"
#include "framework/sprites/RVBaseObject.h"

class RVObjectPool : public Referable {
public:
    RVObjectPool();  // its objects belong to the scene, and stay there when it ends

    void addObjectToPool(RVBaseObject& object);

    // An object that is awake and shows its first frame, or nothing. References to it from an earlier life read as
    // none.
    template <class Kind>
    Kind* getAvailableObject();
    void deactivateObject(RVBaseObject* object);  // takes back what was handed out
    void setObjectAvailable(RVBaseObject& object);
    void clearPool();

    int numAvailable() const;
    int numTotal() const { return _numTotal; }  // ever added

    SceneObject* container() const { return _container.get(); }  // holds the waiting ones

private:
    RVBaseObject* firstAvailable();
    void handOut(RVBaseObject& object);

    Ref<SceneObject> _container;
    std::vector<Ref<RVBaseObject>> _activeObjects;
    std::vector<Ref<RVBaseObject>> _availableObjects;  // oldest return first
    int _numTotal = 0;
};

template <class Kind>
Kind* RVObjectPool::getAvailableObject() {
    RVBaseObject* object = firstAvailable();
    if (!object) return nullptr;
    Kind* wanted = dynamic_cast<Kind*>(object);
    if (!wanted) {
        logError("RVObjectPool getAvailableObject > couldn't cast {} as specified type", object->describe());
        return nullptr;
    }
    handOut(*object);
    return wanted;
}
