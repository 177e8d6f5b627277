#include "framework/screens/RVUIScreenBase.h"

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVMeshUtil.h"

namespace {

float inUnits(float pixels) { return pixels / UI_MenuSystem::UIScale(); }

Vec2 spriteSize(std::string_view name) {
    const auto sprite = RVAtlasLoader::getSpriteNamed(name);
    return sprite ? sprite->size() : Vec2(1.0f);
}

}  // namespace

void RVUIScreenBase::init(RVCoreSystem* parentSystem) {
    RVSubSystem::init(parentSystem);
    reBuildBaseObj();
    hitMask = {"RVUI", "RVUIMask"};
}

void RVUIScreenBase::reBuildBaseObj() {
    if (_uiObjects) _uiObjects->destroy();
    _uiObjects = SceneObject::create("uiObjects", &object());
}

void RVUIScreenBase::openScreen() {
    _screenOpen = true;
    object().setLocalScale(1.0f);
    _adjustedScreenScale = 1.0f;
    destructObjects();
    _zStack = -1.0f;
    startPage();
    createScreenArrangement();
    if (_layoutTransform) _layoutTransform->destroy();
    _layoutObjects.clear();
}

void RVUIScreenBase::closeScreen() {
    destructObjects();
    _screenOpen = false;
}

void RVUIScreenBase::destructObjects() {
    for (RVBaseObject* drawn : object().getAllBelow<RVBaseObject>(Search::InactiveToo))
        if (drawn->isAlive() && drawn->object().isBelow(object())) drawn->destruct();  // some went home to their pools
    reBuildBaseObj();
    _interactions.clear();
}

Camera* RVUIScreenBase::screenCamera() const { return _parentSystem->currentCam(); }

float RVUIScreenBase::width() const { return inUnits(Device::safeArea().width); }
float RVUIScreenBase::height() const { return inUnits(Device::safeArea().height); }
float RVUIScreenBase::realWidth() const { return inUnits(static_cast<float>(Device::width())); }
float RVUIScreenBase::realHeight() const { return inUnits(static_cast<float>(Device::height())); }

void RVUIScreenBase::place(RVBaseObject& made) {
    RVSubSystem::place(made);
    made.object().setLocalPosition({0.0f, 0.0f, _zStack});
    _zStack -= 0.5f;
    made.setUIScreen(this);
    made.object().setParent(_uiObjects.get());
}

void RVUIScreenBase::placeTyped(RVBaseObject& made) {
    RVSubSystem::placeTyped(made);
    made.setUIScreen(this);
}

void RVUIScreenBase::initLayoutDictionaryFromTransform(const Template& layout) {
    _layoutTransform = layout.copy();
    for (SceneObject* marker : _layoutTransform->children()) _layoutObjects.emplace(marker->name(), marker);
}

float RVUIScreenBase::getLayoutObjectWidth(std::string_view name) const {
    const auto marker = _layoutObjects.find(name);
    if (marker != _layoutObjects.end() && marker->second) return marker->second->localScale().x;
    logError("#### ERROR: getLayoutObjectWidth() > failed to find a layout object nameed: {}", name);
    return 100.0f;
}

RVBaseObject* RVUIScreenBase::transferLayoutObjectToScreenObject(std::string_view name) {
    const auto marker = _layoutObjects.find(name);
    if (marker == _layoutObjects.end() || !marker->second) {
        logError("#### ERROR: transferLayoutObjectToScreenObject() > failed to find a layout object nameed: {}", name);
        return nullptr;
    }
    RVBaseObject* made = createCustomObject<RVBaseObject>(name);
    made->object().setPosition(marker->second->position());
    marker->second->setParent(&made->object());
    return made;
}

void RVUIScreenBase::setObjTransformFromLayoutObj(SceneObject& placed, std::string_view layoutObject,
                                                  Vec3 outerAlignment) {
    const auto found = _layoutObjects.find(layoutObject);
    if (found == _layoutObjects.end()) {
        logError("setObjTransformFromLayoutObj > _layoutObjects doesn't contain key: {}", layoutObject);
        return;
    }
    SceneObject* marker = found->second.get();
    if (!marker) {
        logError("setObjTransformFromLayoutObj > inLayoutObj has been destroyed or was never assigned");
        return;
    }
    const Vec3 box = marker->localScale();
    marker->setLocalScale(1.0f);
    placed.setParent(marker);
    placed.setLocalPosition({outerAlignment.x * box.x * 0.5f, outerAlignment.y * box.y * 0.5f, 1.0f});
    placed.setParent(&object());
    marker->destroy();
}

// Lies behind a panel, and tells the screen when that comes.
class RVUIScreenBase::Cover : public Component {
public:
    Ref<RVUIScreenBase> screen;

    void onEnable() override {
        if (screen) screen->startPage();
    }
};

void RVUIScreenBase::CreatePanelUnderlay(RVBaseObject& parent, Color underlayColor, Color backwashColor) {
    auto* underlay = createCustomObject<UIO_SlicedPanel>("optionsBox");
    underlay->initObject("gFrameUnderlay", "", parent.w() + _paddingSide, parent.h() + _paddingVertical, underlayColor);
    underlay->object().setParent(&parent.object());
    underlay->object().setLocalPosition({0.0f, 0.0f, 25.0f});

    // Dims everything behind it, texts as well, and takes every touch that hits no control in front of it.
    auto* backwash = createCustomObject<UIO_SlicedPanel>("optionsBox");
    backwash->initObject("gWhiteOut", "", 1.1f * width(), 1.1f * height(), backwashColor);
    constexpr int afterTexts = 4500;
    if (auto* picture = backwash->object().getBelow<MeshRenderer>()) picture->ownMaterial().setQueue(afterTexts);
    backwash->object().setLocalScale(5.0f);
    backwash->object().setParent(&parent.object());
    backwash->setLz(50.0f);
    setObjectInteraction(*backwash, {});
    backwash->object().add<Cover>().screen = *this;
    startPage();
}

RVBaseObject* RVUIScreenBase::createLabeledRectangularBtn(std::string_view label, const ButtonLook& look) {
    auto* container = createCustomObject<RVBaseObject>("btnContainer");
    const Vec2 size = spriteSize(look.sprite);
    buildButton(*container, label, size * Vec2(look.width, look.height), look);
    return container;
}

RVBaseObject* RVUIScreenBase::createFittedLabeledRectangularBtn(std::string_view label, RVBaseObject& parent,
                                                                const ButtonLook& look) {
    auto* container = createCustomObject<RVBaseObject>("btnContainer");
    container->object().setParent(&parent.object());
    const float width = (look.isHalf ? parent.w2() : parent.w()) - look.inset;
    buildButton(*container, label, {width, spriteSize(look.sprite).y * look.height}, look);
    return container;
}

void RVUIScreenBase::buildButton(RVBaseObject& container, std::string_view label, Vec2 size, const ButtonLook& look) {
    auto* frame = createCustomObject<UIO_SlicedPanel>("btnFrame");  // its corners stay round, however wide it is
    frame->object().setParent(&container.object());
    frame->LPZ();
    frame->initObject(look.sprite, "", size.x, size.y, look.color);
    container.setW(size.x);
    container.setH(size.y);

    constexpr float margin = 12.0f;
    auto* text = createCustomObject<RVSpriteString>("btnLabel");
    text->object().setParent(&container.object());
    text->setString(label, look.font, look.labelColor);
    text->fitInto(size.x - 2.0f * margin);
    text->setLx(text->stringWidth() * -0.5f);
    const bool isRaised = look.sprite == ButtonLook().sprite;
    text->setLy(isRaised ? ButtonLook::labelRise : 0.0f);
}

RVBaseObject* RVUIScreenBase::createSkillCircle(int number, float scale) {
    RVBaseObject* circle = createSpriteNamed("gSkillPointsCircle");
    circle->object().setParent(&object());
    auto* text = createCustomObject<RVSpriteString>("btnLabel");
    text->object().setParent(&circle->object());
    text->LPZ();
    text->alignment = stringAlignment::center;
    text->setString(std::to_string(number), number < 100 ? Palette::font_heading : Palette::font_subHeading,
                    Palette::white);
    text->setLy(0.0f);
    circle->object().setLocalScale(scale);
    return circle;
}

void RVUIScreenBase::putIntoCorner(RVBaseObject& badge, const RVBaseObject& marked, bool top, bool right) {
    const Vec3 scale = marked.object().localScale();
    const Vec2 corner(marked.w2() - 5.0f * scale.x, marked.h2() - 5.0f * scale.y);
    badge.setLx(right ? corner.x : -corner.x);
    badge.setLy(top ? corner.y : -corner.y);
    badge.setZ(marked.z() - 25.0f);
}
