// Touches on a screen's controls: which control is hit, and what its handler is told.
#include "framework/screens/RVUIInteraction.h"

#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"

void onClick(RVBaseObject& control, std::function<void()> act, const TouchOptions& options) {
    if (!control.uiScreen()) return logError("{} lies on no screen, so it can't be clicked", control.describe());
    const auto handler = [act = std::move(act), growth = options.growth,
                          grows = Ref(options.grows)](auto& interaction) {
        if (wasClicked(interaction, growth, grows.get())) act();
    };
    control.uiScreen()->setObjectInteraction(control, handler, options);
}

bool wasClicked(RVUIInteraction& interaction, float growth, RVBaseObject* grows) {
    constexpr float speed = 10.0f;
    if (!grows) grows = interaction.parentObj.get();
    const bool isUp = interaction.currentPhase == interactionPhase::up;
    if (grows) {
        if (interaction.currentPhase == interactionPhase::down) grows->ScaleBtn(growth, speed);
        const bool isOutside = interaction.currentPhase == interactionPhase::upOutside;
        if (isUp || isOutside || interaction.hoverPhase == HoverPhase::Exit) grows->ScaleToBase();
    }
    return isUp && interaction.canClick;
}

RVUIInteractionHoverEffect::RVUIInteractionHoverEffect(MeshRenderer& recolorObject, Color defaultColor)
    : _recolorObject(recolorObject), _defaultColor(defaultColor) {
    const auto darkened = [&](float share) {
        return Color{defaultColor.r * share, defaultColor.g * share, defaultColor.b * share, defaultColor.a};
    };
    _hoverColor = darkened(0.8f);
    _pressColor = darkened(0.5f);
}

void RVUIInteractionHoverEffect::SetHoverEffect(interactionPhase interaction, HoverPhase hover) {
    if (!_recolorObject) return;
    const auto show = [&](const Color& color) { RVMeshUtil::setMeshColor(*_recolorObject, color, true); };
    switch (interaction) {
        case interactionPhase::up:
        case interactionPhase::upOutside:
            _clicked = false;
            show(_defaultColor);
            break;
        case interactionPhase::down:
            _clicked = true;
            show(_pressColor);
            break;
        case interactionPhase::hover:
            if (_clicked) break;
            if (hover == HoverPhase::Exit) show(_defaultColor);
            if (hover == HoverPhase::Enter) show(_hoverColor);
            break;
        default: break;
    }
}

void RVUIScreenBase::setObjectInteraction(RVBaseObject& control, RVUIInteraction::Handler handler,
                                          const TouchOptions& options) {
    purgeRedundantInteractions();
    BoxCollider& collider = touchArea(control, options);
    collider.name = fmt::format("uiCollider_{}{}", control.object().name(), _interactionID++);
    const auto interaction = std::make_shared<RVUIInteraction>();
    interaction->methodCall = std::move(handler);
    interaction->stringVal = options.stringVal;
    interaction->parentObj = control;
    interaction->intVal = options.intVal;
    interaction->triggerPhase = options.trigger;
    interaction->soundEffect = options.sound;
    _interactions.insert_or_assign(collider.name, interaction);
}

BoxCollider& RVUIScreenBase::touchArea(RVBaseObject& control, const TouchOptions& options) const {
    if (options.collider) return *options.collider;
    if (BoxCollider* custom = control.addCustomBoxCollider()) return *custom;

    // The longer side grows by the factor, the shorter by the same amount.
    const Vec2 own(control.w(), control.h());
    const Vec2 grown = own + Vec2((options.reach - 1.0f) * std::max(own.x, own.y));
    const Rect area =
        options.area.value_or(Rect{control.x() - grown.x * 0.5f, control.y() - grown.y * 0.5f, grown.x, grown.y});

    const Vec3 scale = control.object().localScale();
    const auto inControl = [&](Vec2 length, float depth) {
        return Vec3(scale.x != 0.0f ? length.x / scale.x : length.x, scale.y != 0.0f ? length.y / scale.y : length.y,
                    depth);
    };
    const Vec2 size(area.width, area.height), centre = Vec2(area.x, area.y) + size * 0.5f;
    BoxCollider& box = colliderOf(control);
    box.setSize(inControl(size, 1.0f));
    box.setCenter(inControl(centre - Vec2(control.x(), control.y()), 0.0f));
    return box;
}

// Its own or, if it came with its template, one below it; but never that of another control that lies on it.
BoxCollider& RVUIScreenBase::colliderOf(RVBaseObject& control) const {
    for (BoxCollider* collider : control.object().getAllBelow<BoxCollider>(Search::InactiveToo)) {
        const auto known = _interactions.find(collider->name);
        if (known == _interactions.end() || known->second->parentObj == &control) return *collider;
    }
    return control.object().add<BoxCollider>();
}

void RVUIScreenBase::purgeRedundantInteractions() {
    std::erase_if(_interactions, [](const auto& entry) { return !entry.second->parentObj; });
}

void RVUIScreenBase::SetObjectHoverInteraction(SceneObject& control, Color defaultColor,
                                               SceneObject* altRecolorObject) {
    const BoxCollider* collider = control.getBelow<BoxCollider>();
    const auto interaction = collider ? _interactions.find(collider->name) : _interactions.end();
    if (interaction == _interactions.end()) return;
    MeshRenderer* recolored = (altRecolorObject ? *altRecolorObject : control).get<MeshRenderer>();
    if (!recolored || !recolored->mesh) {
        logError("No mesh renderer to recolour for hover effect");
        return;
    }
    if (defaultColor.a == 0.0f)
        defaultColor = recolored->mesh->hasColors() ? recolored->mesh->colors().front() : Color{};
    interaction->second->hoverEffect = std::make_unique<RVUIInteractionHoverEffect>(*recolored, defaultColor);
}

RVUIScreenBase::Hit RVUIScreenBase::hitAt(Vec3 position) const {
    const std::optional<RayHit> hit = Physics::castRay(screenCamera()->rayThrough(Vec2(position)), hitMask);
    if (!hit) return {};
    const auto known = _interactions.find(hit->collider->name);
    return {.any = true, .interaction = known == _interactions.end() ? nullptr : known->second};
}

std::vector<std::shared_ptr<RVUIInteraction>> RVUIScreenBase::allInteractions() const {
    std::vector<std::shared_ptr<RVUIInteraction>> all;
    for (const auto& [name, interaction] : _interactions) all.push_back(interaction);
    return all;
}

namespace {

bool isVisible(const RVUIInteraction& interaction) { return interaction.parentObj && interaction.parentObj->visible(); }

bool isPressedBy(const RVUIInteraction& interaction, int finger) {
    return interaction.currentPhase == interactionPhase::down && interaction.touchID == finger;
}

// A finger may tremble, and a control may drift away under it: near the place of the press it still holds it.
bool isNearPress(const RVUIInteraction& interaction, Vec3 position) {
    constexpr float nearby = 0.075f;  // of the screen's width
    return glm::distance(interaction.pressPosition, position) <= nearby * Device::safeArea().width;
}

bool hears(const RVUIInteraction& interaction, interactionPhase phase) {
    return interaction.triggerPhase == phase || interaction.triggerPhase == interactionPhase::all;
}

void call(RVUIInteraction& interaction) {
    if (!interaction.methodCall) return;
    const RVUIInteraction::Handler handler = interaction.methodCall;  // it may be replaced while it runs
    handler(interaction);
}

// Tells the handler of a hover without losing the press state.
void callHover(RVUIInteraction& interaction) {
    const interactionPhase press = std::exchange(interaction.currentPhase, interactionPhase::hover);
    call(interaction);
    if (interaction.currentPhase == interactionPhase::hover) interaction.currentPhase = press;
}

void release(RVUIInteraction& interaction, interactionPhase phase) {
    interaction.currentPhase = phase;
    if (phase == interactionPhase::upOutside) interaction.canClick = false;
    call(interaction);
}

void tellLeaving(RVUIInteraction& interaction) {
    interaction.hoverPhase = HoverPhase::Exit;
    interaction.canClick = false;
    callHover(interaction);
}

}  // namespace

bool RVUIScreenBase::handleDown(int finger, Vec3 position) {
    const auto [any, interaction] = hitAt(position);
    if (!interaction) return any;
    interaction->currentPhase = interactionPhase::down;
    interaction->canClick = true;
    interaction->screenPosition = interaction->pressPosition = position;
    interaction->touchID = finger;
    if (!isVisible(*interaction) || !hears(*interaction, interactionPhase::down)) return true;
    // A press is an arrival too, so that the control hears of a finger that jumps off it.
    if (interaction->hoverPhase != HoverPhase::Over) interaction->hoverPhase = HoverPhase::Enter;
    call(*interaction);
    if (interaction->hoverEffect)
        interaction->hoverEffect->SetHoverEffect(interaction->currentPhase, interaction->hoverPhase);
    return true;
}

bool RVUIScreenBase::handleUp(int finger, Vec3 position) {
    const auto hit = hitAt(position).interaction;
    if (hit) hit->screenPosition = position;
    bool clicked = false;
    for (const auto& interaction : allInteractions()) {
        if (!isPressedBy(*interaction, finger)) continue;
        const bool isOnIt = interaction == hit || isNearPress(*interaction, position);
        if (!isVisible(*interaction) || !hears(*interaction, isOnIt ? interactionPhase::up : interactionPhase::all)) {
            interaction->currentPhase = interactionPhase::none;  // or a later release over it would count as a click
            continue;
        }
        interaction->screenPosition = position;
        const SfxItem sound = interaction->soundEffect;
        release(*interaction, isOnIt ? interactionPhase::up : interactionPhase::upOutside);
        if (isOnIt && interaction->canClick)
            if (RVSoundManager* sounds = RVSoundManager::instance()) sounds->playSoundObj(sound);
        clicked |= isOnIt;
    }
    return clicked;
}

void RVUIScreenBase::handleCancel(int finger) {
    for (const auto& interaction : allInteractions()) {
        if (!isPressedBy(*interaction, finger)) continue;
        if (isVisible(*interaction) && hears(*interaction, interactionPhase::all))
            release(*interaction, interactionPhase::upOutside);
        else
            interaction->currentPhase = interactionPhase::none;
    }
}

bool RVUIScreenBase::handleHover(int finger, Vec3 position) {
    const auto hovered = hitAt(position).interaction;
    if (hovered) hovered->screenPosition = position;
    const bool isHovering = hovered && hears(*hovered, interactionPhase::hover) && isVisible(*hovered);
    if (isHovering) {
        hovered->hoverPhase = hovered->hoverPhase == HoverPhase::Enter ? HoverPhase::Over : HoverPhase::Enter;
        callHover(*hovered);
    }
    for (const auto& other : allInteractions()) {
        if (isHovering && other == hovered) continue;
        if (!hears(*other, interactionPhase::hover) || !isVisible(*other)) continue;
        const bool isHeld = other->currentPhase == interactionPhase::down;
        if (isHeld && (other->touchID != finger || isNearPress(*other, position))) continue;
        if (other->hoverPhase == HoverPhase::Exit) {
            other->hoverPhase = HoverPhase::None;
        } else if (other->hoverPhase != HoverPhase::None) {
            other->screenPosition = position;
            tellLeaving(*other);
        }
    }
    return isHovering;
}
