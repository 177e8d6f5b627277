/*
 * Switches one root's screens, builds and ends its drawn objects, and sorts each frame's input.
 * Apart from font letters, the factories make the object and its picture first and leave the rest
 * to finishObject. handleUserInput lets routePinch mark zooming fingers, sends each touch through
 * routeTouch and ends with the mouse in routePointer. Down, up, hover and moved then go through
 * route, so the current screen hears them before the subsystems. init empties the lists of screens
 * and subsystems, so it has to run before any are added.
 */
#include "framework/screens/RVCoreSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Device.h"
#include "engine/routines/Later.h"
#include "engine/scene/Classes.h"
#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/sprites/RVFontCharacterSprite.h"
#include "framework/tools/Fingers.h"
#include "framework/tools/Utf8.h"

namespace {

// Hands an event to the screen and then to every subsystem, whoever uses it. True when one did.
template <class Handler, class... Values>
bool route(const Ref<RVUIScreenBase>& screen, const std::vector<std::pair<std::string, Ref<RVSubSystem>>>& subSystems,
           Handler handler, Values... values) {
    // The handlers are named on RVSubSystem, so this call relies on the screen being one too.
    bool used = screen && (screen.get()->*handler)(values...);
    // The right side of |= runs even when used is already true; with || the first taker would keep
    // the event from the rest.
    for (const auto& [key, subSystem] : subSystems)
        if (subSystem) used |= (subSystem.get()->*handler)(values...);
    return used;
}

void switchCamera(Camera* camera, bool on) {
    if (camera) camera->object().setActive(on);
}

// Climbs from the part itself to the top, so a plain part inside a pooled object counts as pooled
// too.
bool belongsToPool(const SceneObject& part) {
    for (const SceneObject* object = &part; object; object = object->parent())
        if (const RVBaseObject* drawn = object->get<RVBaseObject>(); drawn && drawn->isMemberOfObjectPool())
            return true;
    return false;
}

// Parts that a template puts on a layer of their own stay there.
void moveWithParts(SceneObject& object, Layer from, Layer to) {
    // Compares with the layer the topmost object had at the start. The search goes on below a part
    // that keeps its own layer.
    if (object.layer() == from) object.setLayer(to);
    for (SceneObject* part : object.children()) moveWithParts(*part, from, to);
}

}  // namespace

void RVCoreSystem::init() {
    _uiScreens.clear();
    _subSystems.clear();
}

RVUIScreenBase* RVCoreSystem::getCurrentScreen() const { return _currentScreen.get(); }

// Leaves the screen inactive until openUIScreen wakes it. emplace doesn't replace, so under a key
// used twice the first screen stays the one that opens.
void RVCoreSystem::registerScreen(RVUIScreenBase& screen, std::string_view key) {
    screen.init(this);
    screen.object().setParent(&object());
    screen.object().setPosition(object().position());
    screen.screenKey = key;
    _uiScreens.emplace(key, screen);
    screen.object().setActive(false);
}

// The old screen is closed before the key is looked up, so an unknown key leaves no screen open
// and both the old screen's camera and the root's switched off.
void RVCoreSystem::openUIScreen(std::string_view key, std::string_view customInputVal) {
    if (_currentScreen) {
        switchCamera(_currentScreen->screenCamera(), false);
        _currentScreen->closeScreen();
        _currentScreen->object().setActive(false);
    }
    switchCamera(currentCam(), false);
    const auto found = _uiScreens.find(key);
    if (found == _uiScreens.end()) {
        logError("_uiScreens doesn't contain key: {}", key);
        _currentScreen = nullptr;
        return;
    }
    RVUIScreenBase& screen = *found->second;
    _currentScreen = screen;
    screen.object().setActive(true);
    // Handed over before openScreen, which can then build on it. An empty value isn't passed on at
    // all.
    if (!customInputVal.empty()) screen.setCustomInputVal(customInputVal);
    screen.openScreen();
    UI_Transition_Item::Trigger(screen.object(), eTriggerType::intro);
    trackUIScreen(key);
    switchCamera(screen.screenCamera(), true);
}

// A class name that gives no RVSubSystem ends in null, and the holder is destroyed so that no
// empty object stays behind. The subsystem joins the list only after its init, so it isn't found
// there while init runs. Keys aren't checked for duplicates: two subsystems under one key both get
// events.
RVSubSystem* RVCoreSystem::addSubSystem(std::string_view className, std::string_view key) {
    SceneObject& holder = SceneObject::create(std::string(className));
    RVSubSystem* subSystem = dynamic_cast<RVSubSystem*>(holder.add(className));
    if (!subSystem) {
        logError("RVCoreSystem > addSubSystem > failed - could not cast requested type as RVSubSystem ({})", className);
        holder.destroy();
        return nullptr;
    }
    subSystem->init(this);
    holder.setParent(&object());
    _subSystems.emplace_back(key.empty() ? className : key, subSystem);
    return subSystem;
}

// init comes last because it may rely on the root, the layer and the place in the tree. Picture
// data must be set before this call for the same reason.
void RVCoreSystem::finishObject(RVBaseObject& made) {
    made.setParentSystem(this);
    moveWithParts(made.object(), made.object().layer(), object().layer());
    made.object().setParent(&object());
    made.init();
}

RVBaseObject* RVCoreSystem::createSpriteNamed(std::string_view name) {
    RVBaseObject& made = SceneObject::create("gameSprite_" + std::string(name)).add<RVBaseObject>();
    made.createSpriteData(RVAtlasLoader::getSpriteNamed(name));
    finishObject(made);
    return &made;
}

RVBaseObject* RVCoreSystem::createObjectFromPrefab(const Template& prefab) {
    SceneObject& copy = prefab.copy();
    RVBaseObject* made = copy.get<RVBaseObject>();
    if (!made) {
        logError(
            "RVCoreSystem > createObjectFromPrefab > creation failed - could not cast requested type as RVBaseObject "
            "({})",
            prefab.path());
        copy.destroy();
        return nullptr;
    }
    made->takeSizeFromPicture();
    finishObject(*made);
    return made;
}

RVBaseObject* RVCoreSystem::createDynamicMesh(std::string_view name, std::shared_ptr<Material> material, int mode,
                                              std::string_view className) {
    SceneObject& holder = SceneObject::create("dynamicMesh_" + std::string(name));
    // Without a class name a plain RVBaseObject carries the mesh.
    RVBaseObject* made =
        className.empty() ? &holder.add<RVBaseObject>() : dynamic_cast<RVBaseObject*>(holder.add(className));
    if (!made) {
        logError(
            "RVCoreSystem > createCustomSprite > creation failed - could not cast requested type as RVBaseObject ({})",
            className);
        holder.destroy();
        return nullptr;
    }
    made->createDynamicMesh(std::move(material), mode);
    finishObject(*made);
    return made;
}

RVFontCharacterSprite* RVCoreSystem::createFontCharacterFromKeycode(int keyCode, std::string_view font,
                                                                    SceneObject* parent) {
    auto glyph = RVBitmapFontLoader::getSpriteForKeycode(keyCode, font);
    // Checked before the holder is created, so a missing glyph leaves nothing to clean up.
    if (!glyph) return nullptr;
    // Made in its place: texts have thousands of letters, and moving each there would take longer than all the rest.
    SceneObject& holder = SceneObject::create("fontCharacter", parent ? parent : &object());
    auto& letter = holder.add<RVFontCharacterSprite>();
    letter.createSpriteData(std::move(glyph));
    // The letter already has its parent, so finishObject is left out; the link to the root must
    // still come before init.
    letter.setParentSystem(this);
    letter.init();
    return &letter;
}

RVBaseObject* RVCoreSystem::createRTTSprite(std::shared_ptr<Texture> target, std::string_view shader) {
    const int width = target->width(), height = target->height();
    const auto sprite = std::make_shared<RVSpriteData>();
    // One frame as large as the target, so the sprite shows the whole texture at its own size.
    sprite->prepArraysWithNumFrames(1);
    sprite->initData("rtt", width, height, 0, 0, 0, 0, 0, 0);
    sprite->createBaseRenderDataFromSourceSize(width, height);

    // The name has to be read here, since the next statement moves the target away.
    RVBaseObject& made = SceneObject::create("gameSprite_" + target->name()).add<RVBaseObject>();
    made.initFromRTInstance(sprite, std::move(target), shader);
    finishObject(made);
    return &made;
}

void RVCoreSystem::destructObjects() {
    const auto all = [this] { return object().getAllBelow<RVBaseObject>(Search::InactiveToo); };
    // Pooled ones go home first, or whoever carries them would take them along.
    for (RVBaseObject* drawn : all())
        if (drawn->isMemberOfObjectPool()) drawn->destruct();
    const auto clear = [](auto& pools) {
        for (auto& [made, pool] : pools) {
            // The pool lets go of its objects before its container is destroyed; a pool may have
            // no container.
            pool.clearPool();
            if (pool.container()) pool.container()->destroy();
        }
        pools.clear();
    };
    clear(reusedSprites);
    clear(reusedObjects);
    // The tree is searched anew because the steps above changed it. isAlive passes over objects
    // that an earlier destruct in this loop has already ended, and whatever lies in a pooled
    // object is left to its pool.
    for (RVBaseObject* drawn : all())
        if (drawn->isAlive() && !belongsToPool(drawn->object())) drawn->destruct();
}

void RVCoreSystem::eRemoveTransitionBlackFade(SceneObject& fade) {
    // The fade may be gone before the second is over, so a Ref is kept and tested instead of a
    // bare reference.
    callLater(*this, 1.0f, [fade = Ref(fade)] {
        if (fade) fade->destroy();
    });
}

bool RVCoreSystem::hearsTouches() const { return gameHooks().isLoaded(); }
bool RVCoreSystem::isCovered() const { return gameHooks().isOverlayActive(); }

bool RVCoreSystem::handleUserInput() {
    if (!hearsTouches()) return false;
    _inputPositionDiff = {};
    const std::vector<Touch> own = touches();
    // Pinches come before single touches, so that routeTouch already knows which fingers zoom when
    // it decides between tap and drag.
    bool used = own.size() == 2 && routePinch(own[0], own[1]);
    for (const Touch& touch : own) used |= routeTouch(touch, own.size() == 1);
    // routePointer stands first so that hover and wheel are handled even when a touch was used.
    return routePointer() || used;
}

std::vector<Touch> RVCoreSystem::touches() const {
    std::vector<Touch> own(Input::touches().begin(), Input::touches().end());
    std::erase_if(own, [this](const Touch& touch) { return isHeldInFront(touch); });
    return own;
}

SecondTaps::Target RVCoreSystem::targetAt(Vec3 position) const {
    SecondTaps::Target target;
    if (_currentScreen) target = _currentScreen->targetAt(position);
    // The first target with an object wins: the screen's, then that of the earliest added
    // subsystem.
    for (const auto& [key, subSystem] : _subSystems)
        if (!target.object && subSystem) target = subSystem->targetAt(position);
    return target;
}

bool RVCoreSystem::routeTouch(const Touch& touch, bool isAlone) {
    const Vec3 position(touch.position, 0.0f);
    // Finger numbers come round again, so a new touch must not inherit the zooming mark of an
    // earlier one.
    if (touch.phase == TouchPhase::Began) zoomingFingers.erase(touch.finger);
    // Set before anything is handed on, because handlers ask currentInterectionIsDrag() while they
    // run.
    _currentInterectionIsDrag = isDrag(touch) || zoomingFingers.contains(touch.finger);
    if (touch.phase == TouchPhase::Began && !isCovered()) SecondTaps::begin(touch, targetAt(position));
    if (touch.phase == TouchPhase::Ended) SecondTaps::end(touch);
    // An idle finger reaches no handler. Its start still counts as used, its later phases don't.
    if (SecondTaps::isIdle(touch.finger)) return touch.phase == TouchPhase::Began;
    switch (touch.phase) {
        case TouchPhase::Began: _lastInputPosition = position; return handleDown(touch.finger, position);
        case TouchPhase::Moved: {
            if (isAlone && touch.finger == _activePanFingerID) {
                _inputPositionDiff = Vec3(touch.movement, 0.0f);
                _lastInputPosition = position;
            }
            // Measured on a screen 1024 wide and multiplied by four.
            const float scale = 1024.0f / static_cast<float>(Device::width()) * 4.0f;
            // On a device 2048 wide the scale is 1024 / 2048 * 4 = 2, so a movement of 10 arrives
            // as 20. The position is passed unscaled.
            const bool used = handleMoved(Vec3(touch.movement * scale, 0.0f), position);
            // A finger that slides off a control must let go of it; nothing in the battle lies under a panning one.
            if (_currentScreen && _currentInterectionIsDrag) _currentScreen->handleHover(touch.finger, position);
            return used;
        }
        case TouchPhase::Ended:  // of a tap, only the place counts where the finger came down, not where it rolled to
            return handleUp(touch.finger, _currentInterectionIsDrag ? position : Vec3(touch.start, 0.0f));
        case TouchPhase::Cancelled: handleCancel(touch.finger); return false;
        case TouchPhase::Stationary: return false;
    }
    return false;
}

// Two fingers zoom, whichever of them moves. Neither taps afterwards, though one may only have rested.
bool RVCoreSystem::routePinch(const Touch& first, const Touch& second) {
    // Taking the movement off the position gives the place in the frame before. Fingers now 200
    // apart that were 180 apart, on a width of 1000, give an opening of 20 / 1000 = 0.02.
    const float before = glm::distance(first.position - first.movement, second.position - second.movement);
    const float now = glm::distance(first.position, second.position);
    if (first.phase == TouchPhase::Began || second.phase == TouchPhase::Began) distanceAtFirst = now;
    // Measured from where the pair started, not from the last frame, so a slow pinch also adds up
    // past the tap radius.
    if (std::abs(now - distanceAtFirst) > tapRadius()) zoomingFingers.insert({first.finger, second.finger});
    if (first.phase != TouchPhase::Moved && second.phase != TouchPhase::Moved) return false;

    const float magnitude = std::abs(now - before) / static_cast<float>(Device::width());
    const Vec3 centroid((first.position + second.position) * 0.5f, 0.0f);
    // Fingers that move in parallel keep their distance and so arrive as a close of magnitude 0.
    return now > before ? handlePinchOpen(magnitude, 1.0f, centroid) : handlePinchClose(magnitude, 1.0f, centroid);
}

bool RVCoreSystem::routePointer() {
    const Vec3 position(Input::pointer(), 0.0f);
    // A resting pointer sends no hover, and neither does one that moves while fingers are down.
    // Hover doesn't count as use; only the wheel can make the result true.
    if (Input::hasPointer() && Input::touches().empty() && position != _lastPointerPosition) {
        _lastPointerPosition = position;
        handleHover(0, position);
    }
    return Input::wheel() != 0.0f && handleMouseWheel(Input::wheel(), position);
}

bool RVCoreSystem::handleDown(int finger, Vec3 position) {
    if (isCovered()) return false;
    return route(_currentScreen, _subSystems, &RVSubSystem::handleDown, finger, position);
}

// Not held back by isCovered, so a finger that went down before the overlay came can still be
// released.
bool RVCoreSystem::handleUp(int finger, Vec3 position) {
    return route(_currentScreen, _subSystems, &RVSubSystem::handleUp, finger, position);
}

// Written out because route gathers answers and this handler gives none.
void RVCoreSystem::handleCancel(int finger) {
    if (_currentScreen) _currentScreen->handleCancel(finger);
    for (const auto& [key, subSystem] : _subSystems)
        if (subSystem) subSystem->handleCancel(finger);
}

bool RVCoreSystem::handleHover(int finger, Vec3 position) {
    return route(_currentScreen, _subSystems, &RVSubSystem::handleHover, finger, position);
}

// The answers are dropped: here a move never counts as used, whoever reacts to it.
bool RVCoreSystem::handleMoved(Vec3 movement, Vec3 position) {
    route(_currentScreen, _subSystems, &RVSubSystem::handleMoved, movement, position);
    return false;
}

// Pinches go unused unless a derived root overrides these two; they aren't routed to screens or
// subsystems.
bool RVCoreSystem::handlePinchClose(float, float, Vec3) { return false; }
bool RVCoreSystem::handlePinchOpen(float, float, Vec3) { return false; }

// Only the current screen hears the wheel; subsystems don't.
bool RVCoreSystem::handleMouseWheel(float steps, Vec3 pointer) {
    return _currentScreen && _currentScreen->handleMouseWheel(steps, pointer);
}
