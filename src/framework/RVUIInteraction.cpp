// Touches on a screen's controls: which control is hit, and what its handler is told.
#include "framework/RVUIInteraction.h"

#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "framework/RVMeshUtil.h"
#include "framework/RVSoundManager.h"
#include "framework/RVUIScreenBase.h"

// Stands for a touch that never happened: only the phase and the number are set, so a handler
// given this one can't rely on a control or a position.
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

// The press colour holds until up or upOutside arrives: while _clicked is set, hovering changes
// nothing. HoverPhase::Over keeps the colour that Enter brought.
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
        // A control of 200 by 100 with expand 1.1 grows by 20 both ways, to 220 by 120 around its
        // centre. With a collider given, expand plays no part.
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
    // Each registration first clears out the entries whose controls are gone.
    purgeRedundantInteractions();
    Rect bounds = given;
    // A width of 0 asks for the control's own rectangle; x() and y() are its centre.
    if (bounds.width == 0.0f)
        bounds = {control.x() - control.w2(), control.y() - control.h2(), control.w(), control.h()};

    // The collider is the given one, else the control's custom one, else one found in or below its
    // object, else a new one. A custom collider keeps its own shape; the others are fitted to the
    // bounds.
    BoxCollider* custom = collider ? nullptr : control.addCustomBoxCollider();
    if (!collider) collider = custom;
    if (!collider) collider = control.object().getBelow<BoxCollider>(Search::InactiveToo);
    if (!collider) collider = &control.object().add<BoxCollider>();
    if (!custom) {
        const Vec3 scale = control.object().localScale();
        // The object's scale enlarges the collider again, so it is divided out: a width of 220 at
        // scale 2 is set as 110. At a scale of 0 the length is taken as it is.
        const auto divided = [](float length, float by) { return by != 0.0f ? length / by : length; };
        collider->setSize({divided(bounds.width, scale.x), divided(bounds.height, scale.y), 1.0f});
        collider->setCenter({bounds.x + bounds.width * 0.5f - control.x(), bounds.y + bounds.height * 0.5f - control.y(), 0.0f});
    }
    setObjectInteraction(control, *collider, trigger, std::move(handler), sound, stringVal, intVal);
}

void RVUIScreenBase::setObjectInteraction(RVBaseObject& control, BoxCollider& collider, interactionPhase trigger,
                                          RVUIInteraction::Handler handler, const SfxItem& sound,
                                          std::string_view stringVal, int intVal) {
    // The name is the key by which hitAt() gets from a collider to its interaction, so nothing
    // else may rename it. The running number keeps controls of the same name apart, and a collider
    // registered again gets a new name, so hits go to its latest interaction.
    collider.name = fmt::format("uiCollider_{}{}", control.object().name(), _interactionID++);
    // Shared, so that an interaction outlives its entry when its own handler registers or purges
    // controls.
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

// Call it after setObjectInteraction(), which gives the collider the name looked up here; without
// a registered interaction it does nothing.
void RVUIScreenBase::SetObjectHoverInteraction(SceneObject& control, Color defaultColor, SceneObject* altRecolorObject) {
    const BoxCollider* collider = control.getBelow<BoxCollider>();
    const auto interaction = collider ? _interactions.find(collider->name) : _interactions.end();
    if (interaction == _interactions.end()) return;
    MeshRenderer* recolored = (altRecolorObject ? *altRecolorObject : control).get<MeshRenderer>();
    if (!recolored || !recolored->mesh) {
        logError("No mesh renderer to recolour for hover effect");
        return;
    }
    // An alpha of 0 means "as the mesh is now", going by its first vertex. A wholly transparent
    // default can therefore not be asked for.
    if (defaultColor.a == 0.0f)
        defaultColor = recolored->mesh->hasColors() ? recolored->mesh->colors().front() : Color{};
    interaction->second->hoverEffect = std::make_unique<RVUIInteractionHoverEffect>(*recolored, defaultColor);
}

// Tells three cases apart: nothing hit, a collider without an interaction (any is true, the
// pointer null), and a known control. The screen needs its camera by then.
RVUIScreenBase::Hit RVUIScreenBase::hitAt(Vec3 position) const {
    const std::optional<RayHit> hit = Physics::castRay(screenCamera()->rayThrough(Vec2(position)), hitMask);
    if (!hit) return {};
    const auto known = _interactions.find(hit->collider->name);
    return {.any = true, .interaction = known == _interactions.end() ? nullptr : known->second};
}

namespace {

bool isVisible(const RVUIInteraction& interaction) { return interaction.parentObj && interaction.parentObj->visible(); }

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
    // A finger held down on the control stays "down" after a hover call, so its release can still
    // click. A phase that the handler itself has set is kept.
    if (interaction.currentPhase == interactionPhase::hover) interaction.currentPhase = press;
}

void tellLeaving(RVUIInteraction& interaction) {
    interaction.hoverPhase = HoverPhase::Exit;
    interaction.canClick = false;
    callHover(interaction);
}

}  // namespace

// True when any collider was hit, even one without an interaction or with a hidden control.
bool RVUIScreenBase::handleDown(int finger, Vec3 position) {
    const auto [any, interaction] = hitAt(position);
    if (!interaction) return any;
    // Noted before asking what the control hears: one that waits only for up must be marked as
    // pressed too, or handleUp() would not take the release as a click.
    interaction->currentPhase = interactionPhase::down;
    interaction->canClick = true;
    interaction->screenPosition = position;
    interaction->touchID = finger;
    if (!isVisible(*interaction) || !hears(*interaction, interactionPhase::down)) return true;
    // A press is an arrival too, so that the control hears of a finger that jumps off it.
    if (interaction->hoverPhase != HoverPhase::Over) interaction->hoverPhase = HoverPhase::Enter;
    call(*interaction);
    if (interaction->hoverEffect)
        interaction->hoverEffect->SetHoverEffect(interaction->currentPhase, interaction->hoverPhase);
    return true;
}

// First the control under the finger gets its click, then the controls that this finger pressed
// and left are released. Only the first part plays a sound and makes the result true.
bool RVUIScreenBase::handleUp(int finger, Vec3 position) {
    bool clicked = false;
    if (const auto interaction = hitAt(position).interaction) {
        interaction->screenPosition = position;
        if (interaction->currentPhase == interactionPhase::down && isVisible(*interaction) &&
            hears(*interaction, interactionPhase::up)) {
            interaction->currentPhase = interactionPhase::up;
            // Copied first, since the handler may change the interaction's sound.
            const SfxItem sound = interaction->soundEffect;
            call(*interaction);
            if (RVSoundManager* sounds = RVSoundManager::instance()) sounds->playSoundObj(sound);
            clicked = true;
        }
    }
    // Goes over a copy, because handlers may add or remove interactions. A control clicked above
    // is now "up" and is passed over, unless its handler set it back.
    for (const auto& [name, interaction] : std::map(_interactions)) {
        if (interaction->currentPhase != interactionPhase::down || interaction->touchID != finger) continue;
        if (!isVisible(*interaction) || interaction->triggerPhase != interactionPhase::all) {
            interaction->currentPhase = interactionPhase::none;  // or a later release over it would count as a click
            continue;
        }
        constexpr float nearby = 0.075f;  // of the screen's width
        // Measured from the position last noted for the control, so before that is overwritten. On
        // a width of 1000, 80 away is a share of 0.08 and counts as outside, while 70 still gives
        // up.
        const bool isFar = glm::distance(interaction->screenPosition, position) / width() > nearby;
        interaction->currentPhase = isFar ? interactionPhase::upOutside : interactionPhase::up;
        interaction->screenPosition = position;
        call(*interaction);
    }
    return clicked;
}

// Ends this finger's presses without a click. The leaving is told first, because callHover() puts
// the press phase back, and only then is the phase cleared.
void RVUIScreenBase::handleCancel(int finger) {
    for (const auto& [name, interaction] : std::map(_interactions)) {
        if (interaction->currentPhase != interactionPhase::down || interaction->touchID != finger) continue;
        if (isVisible(*interaction) && hears(*interaction, interactionPhase::hover)) tellLeaving(*interaction);
        interaction->currentPhase = interactionPhase::none;
    }
}

bool RVUIScreenBase::handleHover(int, Vec3 position) {
    const auto [any, interaction] = hitAt(position);
    bool isHovering = false;
    // Only empty space clears lastHover; over a collider without an interaction it stays, and the
    // loop below spares that control.
    if (!any) lastHover = nullptr;
    if (interaction) {
        interaction->screenPosition = position;
        if (hears(*interaction, interactionPhase::hover) && isVisible(*interaction)) {
            lastHover = interaction;
            interaction->hoverPhase =
                interaction->hoverPhase == HoverPhase::Enter ? HoverPhase::Over : HoverPhase::Enter;
            callHover(*interaction);
            isHovering = true;
        }
    }
    for (const auto& [name, other] : std::map(_interactions)) {
        if (other == lastHover || !hears(*other, interactionPhase::hover) || !isVisible(*other)) continue;
        // A control hears of its leaving once: the call sets Exit, and the next pass turns that
        // into None without another call.
        if (other->hoverPhase == HoverPhase::Exit) {
            other->hoverPhase = HoverPhase::None;
        } else if (other->hoverPhase != HoverPhase::None) {
            other->screenPosition = position;
            tellLeaving(*other);
        }
    }
    return isHovering;
}
