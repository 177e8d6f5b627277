#include "framework/screens/RVSubSystem.h"

void RVSubSystem::init(RVCoreSystem* parentSystem) { _parentSystem = parentSystem; }
RVCoreSystem* RVSubSystem::parentSystem() const { return _parentSystem.get(); }

RVBaseObject* RVSubSystem::createSpriteNamed(std::string_view name) {
    return placed(_parentSystem->createSpriteNamed(name));
}

RVBaseObject* RVSubSystem::createObjectFromPrefab(const Template& prefab) {
    return placed(_parentSystem->createObjectFromPrefab(prefab));
}

RVBaseObject* RVSubSystem::createDynamicMesh(std::string_view name, std::shared_ptr<Material> material, int mode,
                                             std::string_view className) {
    RVBaseObject* object = _parentSystem->createDynamicMesh(name, std::move(material), mode, className);
    adoptObject(object);
    return object;
}

void RVSubSystem::adoptObject(RVBaseObject* adopted) {
    if (!adopted) {
        logError("### ERROR: attempted to adopt null object");
        return;
    }
    adopted->object().setParent(&object());
    adopted->setSubSystem(this);
}

void RVSubSystem::place(RVBaseObject& made) { adoptObject(&made); }
void RVSubSystem::placeTyped(RVBaseObject& made) { adoptObject(&made); }

bool RVSubSystem::handleDown(int, Vec3) { return false; }
bool RVSubSystem::handleMoved(Vec3, Vec3) { return false; }
bool RVSubSystem::handleUp(int, Vec3) { return false; }
bool RVSubSystem::handleHover(int, Vec3) { return false; }
bool RVSubSystem::handleHold(int, Vec3) { return false; }
bool RVSubSystem::handlePinchClose(float, float, Vec3) { return false; }
bool RVSubSystem::handlePinchOpen(float, float, Vec3) { return false; }
bool RVSubSystem::handleMouseWheel(float, Vec3) { return false; }
