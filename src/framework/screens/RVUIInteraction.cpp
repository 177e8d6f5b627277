// Touches on a screen's controls: which control is hit, and what its handler is told.
#include "framework/screens/RVUIInteraction.h"

#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"

RVUIInteraction RVUIInteraction::madeUp(interactionPhase phase, int value) {
    RVUIInteraction interaction;
    interaction.currentPhase = phase;
    interaction.intVal = value;
    return interaction;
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

void RVUIScreenBase::setObjectInteraction(RVBaseObject& control, interactionPhase trigger,
                                          RVUIInteraction::Handler handler, const SfxItem& sound, float expand,
                                          std::string_view stringVal, int intVal, BoxCollider* collider) {
    Rect bounds;
    if (!collider) {
        // The longer side grows by the factor, the shorter by the same amount.
        const float w = control.w(), h = control.h();
        const float growth = std::max(w, h) * expand - std::max(w, h);
        bounds.width = w + growth;
        bounds.height = h + growth;
        bounds.x = control.x() - bounds.width * 0.5f;
        bounds.y = control.y() - bounds.height * 0.5f;
    }
    setObjectInteraction(control, trigger, std::move(handler), bounds, sound, stringVal, intVal, collider);
}

void RVUIScreenBase::setObjectInteraction(RVBaseObject& control, interactionPhase trigger,
                                          RVUIInteraction::Handler handler, const Rect& given, const SfxItem& sound,
                                          std::string_view stringVal, int intVal, BoxCollider* collider) {
    purgeRedundantInteractions();
    Rect bounds = given;
    if (bounds.width == 0.0f)
        bounds = {control.x() - control.w2(), control.y() - control.h2(), control.w(), control.h()};

    BoxCollider* custom = collider ? nullptr : control.addCustomBoxCollider();
    BoxCollider& box = collider ? *collider : custom ? *custom : colliderOf(control);
    if (!custom) {
        const Vec3 scale = control.object().localScale();
        const Vec2 size(bounds.width, bounds.height), centre = Vec2(bounds.x, bounds.y) + size * 0.5f;
        const auto inControl = [&](Vec2 length, float depth) {
            return Vec3(scale.x != 0.0f ? length.x / scale.x : length.x,
                        scale.y != 0.0f ? length.y / scale.y : length.y, depth);
        };
        box.setSize(inControl(size, 1.0f));
        box.setCenter(inControl(centre - Vec2(control.x(), control.y()), 0.0f));
    }
    setObjectInteraction(control, box, trigger, std::move(handler), sound, stringVal, intVal);
}

// Its own or, if it came with its template, one below it; but never that of another control that lies on it.
BoxCollider& RVUIScreenBase::colliderOf(RVBaseObject& control) const {
    for (BoxCollider* collider : control.object().getAllBelow<BoxCollider>(Search::InactiveToo)) {
        const auto known = _interactions.find(collider->name);
        if (known == _interactions.end() || known->second->parentObj == &control) return *collider;
    }
    return control.object().add<BoxCollider>();
}

void RVUIScreenBase::setObjectInteraction(RVBaseObject& control, BoxCollider& collider, interactionPhase trigger,
                                          RVUIInteraction::Handler handler, const SfxItem& sound,
                                          std::string_view stringVal, int intVal) {
    collider.name = fmt::format("uiCollider_{}{}", control.object().name(), _interactionID++);
    const auto interaction = std::make_shared<RVUIInteraction>();
    interaction->methodCall = std::move(handler);
    interaction->stringVal = stringVal;
    interaction->parentObj = control;
    interaction->intVal = intVal;
    interaction->triggerPhase = trigger;
    interaction->soundEffect = sound;
    _interactions.insert_or_assign(collider.name, interaction);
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
    bool clicked = false;
    if (const auto interaction = hitAt(position).interaction) {
        interaction->screenPosition = position;
        if (isPressedBy(*interaction, finger) && isVisible(*interaction) && hears(*interaction, interactionPhase::up)) {
            interaction->currentPhase = interactionPhase::up;
            const SfxItem sound = interaction->soundEffect;
            call(*interaction);
            if (RVSoundManager* sounds = RVSoundManager::instance()) sounds->playSoundObj(sound);
            clicked = true;
        }
    }
    for (const auto& interaction : allInteractions()) {
        if (!isPressedBy(*interaction, finger)) continue;
        if (!isVisible(*interaction) || interaction->triggerPhase != interactionPhase::all) {
            interaction->currentPhase = interactionPhase::none;  // or a later release over it would count as a click
            continue;
        }
        constexpr float nearby = 0.075f;  // of the screen's width
        const bool isFar = glm::distance(interaction->pressPosition, position) / width() > nearby;
        interaction->currentPhase = isFar ? interactionPhase::upOutside : interactionPhase::up;
        interaction->canClick = false;  // however near: the finger is not on it
        interaction->screenPosition = position;
        call(*interaction);
    }
    return clicked;
}

void RVUIScreenBase::handleCancel(int finger) {
    for (const auto& interaction : allInteractions()) {
        if (!isPressedBy(*interaction, finger)) continue;
        if (isVisible(*interaction) && hears(*interaction, interactionPhase::hover)) tellLeaving(*interaction);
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
        if (other->currentPhase == interactionPhase::down && other->touchID != finger)
            continue;  // another one holds it
        if (other->hoverPhase == HoverPhase::Exit) {
            other->hoverPhase = HoverPhase::None;
        } else if (other->hoverPhase != HoverPhase::None) {
            other->screenPosition = position;
            tellLeaving(*other);
        }
    }
    return isHovering;
}
