// A unit of behaviour under a root system: each screen is one, and so are the battle's managers.
#pragma once

#include <string_view>

#include "framework/screens/RVCoreSystem.h"
#include "framework/sprites/RVBaseObject.h"

class RVSubSystem : public Component {
public:
    virtual void init(RVCoreSystem* parentSystem);
    virtual void reset() {}  // before and after each battle

    // Factories: those of the root system, whose objects then belong to this subsystem. Nothing, with a message, when
    // the object cannot be made.
    RVBaseObject* createSpriteNamed(std::string_view name);
    RVBaseObject* createObjectFromPrefab(const Template& prefab);
    RVBaseObject* createDynamicMesh(std::string_view name, std::shared_ptr<Material> material, int mode,
                                    std::string_view className);
    template <class Kind>
    Kind* createCustomSprite(std::string_view name);
    template <class Kind>
    Kind* createCustomObject(std::string_view name);
    template <class Kind>
    Kind* createTypedObjectFromPrefab(const Template& prefab);
    void adoptObject(RVBaseObject* object);

    // Touches, in screen pixels. True: this event was used, and nothing behind need look at it.
    virtual SecondTaps::Target targetAt(Vec3) const { return {}; }  // whom a finger that comes down there means
    virtual bool handleDown(int finger, Vec3 position);
    virtual bool handleMoved(Vec3 movement, Vec3 position);
    virtual bool handleUp(int finger, Vec3 position);
    virtual void handleCancel(int) {}  // the device took the finger away: no click
    virtual bool handleHover(int finger, Vec3 position);
    virtual bool handleHold(int finger, Vec3 position);
    virtual bool handlePinchClose(float magnitude, float ratio, Vec3 centroid);
    virtual bool handlePinchOpen(float magnitude, float ratio, Vec3 centroid);
    virtual bool handleMouseWheel(float steps, Vec3 pointer);

    RVCoreSystem* parentSystem() const;

protected:
    // Where a new object goes: under the subsystem; screens give it its depth as well.
    virtual void place(RVBaseObject& object);
    // The same for objects with a type from a template, which screens leave where they are.
    virtual void placeTyped(RVBaseObject& object);

    Ref<RVCoreSystem> _parentSystem;

private:
    template <class Kind>
    Kind* placed(Kind* object) {
        if (object) place(*object);
        return object;
    }
};

template <class Kind>
Kind* RVSubSystem::createCustomSprite(std::string_view name) {
    return placed(_parentSystem->createCustomSprite<Kind>(name));
}

template <class Kind>
Kind* RVSubSystem::createCustomObject(std::string_view name) {
    return placed(_parentSystem->createCustomObject<Kind>(name));
}

template <class Kind>
Kind* RVSubSystem::createTypedObjectFromPrefab(const Template& prefab) {
    Kind* object = _parentSystem->createTypedObjectFromPrefab<Kind>(prefab);
    if (object) placeTyped(*object);
    return object;
}
