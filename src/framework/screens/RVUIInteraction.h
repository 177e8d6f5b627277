// What a screen knows of one control that can be touched, and what it tells the control's handler.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/sounds/SfxItem.h"
#include "framework/sprites/RVBaseObject.h"

enum class interactionPhase { none, down, up, upOutside, move, hover, all };
enum class HoverPhase { None, Enter, Over, Exit };

// Colours a control while the pointer is on it or presses it. The screen tells it of presses; what else shall count is
// up to the control's handler.
class RVUIInteractionHoverEffect {
public:
    RVUIInteractionHoverEffect(MeshRenderer& recolorObject, Color defaultColor);
    void SetHoverEffect(interactionPhase interaction, HoverPhase hover);

private:
    Ref<MeshRenderer> _recolorObject;
    Color _defaultColor, _hoverColor, _pressColor;
    bool _clicked = false;
};

struct RVUIInteraction {
    using Handler = std::function<void(RVUIInteraction&)>;

    interactionPhase currentPhase = interactionPhase::none;  // of the event being told, or the last press state
    interactionPhase triggerPhase = interactionPhase::none;  // which events call the handler
    HoverPhase hoverPhase = HoverPhase::None;
    bool canClick = true;  // set by every press; cleared when the pointer leaves, and by handlers after a drag
    Handler methodCall;
    int touchID = -1;  // finger of the press
    std::string stringVal;
    int intVal = 0;
    Ref<RVBaseObject> parentObj;
    Vec3 screenPosition{1.0f};  // of the latest event, in pixels
    Vec3 pressPosition;         // where the finger came down
    SfxItem soundEffect;        // none while its name is empty
    std::unique_ptr<RVUIInteractionHoverEffect> hoverEffect;

    // A release without a control, for code that acts in the player's place.
    static RVUIInteraction madeUp(interactionPhase phase, int value = 0);
};
