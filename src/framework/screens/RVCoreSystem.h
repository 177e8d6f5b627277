// A root system owns one whole part of the game: its screens, subsystems, camera and drawn objects. There are two, the
// menus and the battle map. The game driver hands each frame's touches to it; it turns them into down, moved, pinch, up
// and hover, and routes each to the current screen first and then to every subsystem.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "framework/screens/SecondTaps.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBaseObject.h"
#include "framework/sprites/RVObjectPool.h"

class RVFontCharacterSprite;
class RVSubSystem;
class RVUIScreenBase;

class RVCoreSystem : public Component {
public:
    virtual void init();

    // screens: one at most is open
    template <class Screen>
    Screen* addUIScreen(std::string_view key);
    virtual void openUIScreen(std::string_view key, std::string_view customInputVal = "");
    virtual void trackUIScreen(std::string_view) {}  // hears of each screen that opens
    RVUIScreenBase* getCurrentScreen() const;

    // subsystems, by class name and, unless a key is given, under it
    RVSubSystem* addSubSystem(std::string_view className, std::string_view key = "");

    // Factories: the object lies under this root, on its layer, and init() was its last step. Nothing, with a message,
    // when it cannot be made.
    RVBaseObject* createSpriteNamed(std::string_view name);
    template <class Kind>
    Kind* createCustomSprite(std::string_view name);
    template <class Kind>
    Kind* createCustomObject(std::string_view name);
    RVBaseObject* createObjectFromPrefab(const Template& prefab);
    template <class Kind>
    Kind* createTypedObjectFromPrefab(const Template& prefab);
    RVBaseObject* createDynamicMesh(std::string_view name, std::shared_ptr<Material> material, int mode,
                                    std::string_view className);
    RVBaseObject* createRTTSprite(std::shared_ptr<Texture> target, std::string_view shader);
    RVFontCharacterSprite* createFontCharacterFromKeycode(int keyCode, std::string_view font,
                                                          SceneObject* parent = nullptr);  // none: the root

    // For what comes and goes all the time: one that has ended serves again, after refresh().
    template <class Kind>
    Kind* reuseCustomSprite(std::string_view name);  // always the same kind for a name
    template <class Kind>
    Kind* reuseObjectFromPrefab(const Template& prefab);

    void destructObjects();                              // every drawn object below, hidden ones as well
    void eRemoveTransitionBlackFade(SceneObject& fade);  // after a second of game time

    // touches
    bool handleUserInput();  // this frame's; true when one was used
    virtual bool handleDown(int finger, Vec3 position);
    virtual bool handleUp(int finger, Vec3 position);
    virtual void handleCancel(int finger);
    virtual bool handleHover(int finger, Vec3 position);
    virtual bool handleMoved(Vec3 movement, Vec3 position);
    // By how much of the screen's width two fingers have come closer or moved apart in this frame.
    virtual bool handlePinchClose(float magnitude, float ratio, Vec3 centroid);
    virtual bool handlePinchOpen(float magnitude, float ratio, Vec3 centroid);
    virtual bool handleMouseWheel(float steps, Vec3 pointer);
    // Whether the finger that is being told of, or was the last one, drags or zooms: then it doesn't tap.
    bool currentInterectionIsDrag() const { return _currentInterectionIsDrag; }

    Camera* currentCam() const { return _currentCam.get(); }

protected:
    virtual bool hearsTouches() const;  // once the game has loaded
    virtual bool isCovered() const;     // no new touches while the service's screens lie over the game
    virtual bool isHeldInFront(const Touch&) const { return false; }  // by what lies over this part of the game
    std::vector<Touch> touches() const;                               // in this frame, without those

    Ref<Camera> _currentCam;
    Ref<RVUIScreenBase> _currentScreen;
    std::map<std::string, Ref<RVUIScreenBase>, std::less<>> _uiScreens;
    std::vector<std::pair<std::string, Ref<RVSubSystem>>> _subSystems;  // in the order of adding

    int _activePanFingerID = 0;
    Vec3 _lastInputPosition;  // of the last touch that began, or the pan finger's last move
    Vec3 _inputPositionDiff;  // the pan finger's movement in this frame, in pixels

private:
    void registerScreen(RVUIScreenBase& screen, std::string_view key);
    void finishObject(RVBaseObject& object);  // links, layer, parent, init
    SecondTaps::Target targetAt(Vec3 position) const;
    bool routeTouch(const Touch& touch, bool isAlone);
    bool routePinch(const Touch& first, const Touch& second);
    bool routePointer();

    template <class Kind, class Make>
    Kind* reuse(RVObjectPool& pool, const Make& makeOne);

    std::map<std::string, RVObjectPool, std::less<>> reusedSprites;
    std::map<const Template*, RVObjectPool> reusedObjects;

    bool _currentInterectionIsDrag = false;
    std::set<int> zoomingFingers;  // until they are lifted
    float distanceAtFirst = 0.0f;  // of the latest two
    Vec3 _lastPointerPosition;
};

template <class Screen>
Screen* RVCoreSystem::addUIScreen(std::string_view key) {
    if (key.empty()) {
        logError("RVCoreSystem > addUIScreen > failed - dKey is empty");
        return nullptr;
    }
    Screen& screen = SceneObject::create("UI SCREEN " + std::string(key)).add<Screen>();
    registerScreen(screen, key);
    return &screen;
}

template <class Kind>
Kind* RVCoreSystem::createCustomSprite(std::string_view name) {
    Kind& object = SceneObject::create("customSprite_" + std::string(name)).add<Kind>();
    object.createSpriteData(RVAtlasLoader::getSpriteNamed(name));
    finishObject(object);
    return &object;
}

template <class Kind>
Kind* RVCoreSystem::createCustomObject(std::string_view name) {
    Kind& object = SceneObject::create("customObj_" + std::string(name)).add<Kind>();
    finishObject(object);
    return &object;
}

template <class Kind>
Kind* RVCoreSystem::createTypedObjectFromPrefab(const Template& prefab) {
    SceneObject& copy = prefab.copy();
    Kind* object = copy.get<Kind>();
    if (!object) {
        logError(
            "RVCoreSystem > createObjectFromPrefab > creation failed - could not get specified component on new "
            "instance ({})",
            prefab.path());
        copy.destroy();
        return nullptr;
    }
    object->takeSizeFromPicture();
    finishObject(*object);
    return object;
}

template <class Kind>
Kind* RVCoreSystem::reuseCustomSprite(std::string_view name) {
    auto known = reusedSprites.find(name);
    if (known == reusedSprites.end()) known = reusedSprites.try_emplace(std::string(name)).first;
    return reuse<Kind>(known->second, [&] { return createCustomSprite<Kind>(name); });
}

template <class Kind>
Kind* RVCoreSystem::reuseObjectFromPrefab(const Template& prefab) {
    return reuse<Kind>(reusedObjects[&prefab], [&] { return createTypedObjectFromPrefab<Kind>(prefab); });
}

template <class Kind, class Make>
Kind* RVCoreSystem::reuse(RVObjectPool& pool, const Make& makeOne) {
    if (pool.numAvailable() == 0) {
        Kind* made = makeOne();
        if (!made) return nullptr;
        pool.container()->setParent(&object());
        pool.addObjectToPool(*made);
    }
    return pool.getAvailableObject<Kind>();
}
