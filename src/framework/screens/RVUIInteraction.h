// What a screen knows of one control that can be touched, and what it tells the control's handler.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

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
    int touchID = -1;    // finger of the press
    int64_t madeIn = 0;  // which frame
    bool isSwitch = false, isCostly = false;
    std::string stringVal;
    int intVal = 0;
    Ref<RVBaseObject> parentObj;
    Ref<BoxCollider> area;
    float margin = 0.0f;        // by which the area reaches beyond the control
    Vec3 screenPosition{1.0f};  // of the latest event, in pixels
    SfxItem soundEffect;        // none while its name is empty
    std::unique_ptr<RVUIInteractionHoverEffect> hoverEffect;
};

// How a control takes touches; name only what differs.
struct TouchOptions {
    SfxItem sound{};                  // of a click
    float reach = 1.0f;               // the touch area is as large as the control, times this; neighbours share the gap
    std::optional<Rect> area{};       // or this one, in world units
    BoxCollider* collider = nullptr;  // or that of a template, as it is
    interactionPhase trigger = interactionPhase::all;
    bool isSwitch = false;         // a second tap would undo the first, so it doesn't count
    bool isCostly = false;         // whoever has tapped on from something else doesn't mean it
    std::string_view stringVal{};  // for the handler
    int intVal = -1;

    // for onClick
    float growth = 1.05f;           // while it is pressed
    RVBaseObject* grows = nullptr;  // in the control's place
};

// Makes a drawn object of a screen a button: it grows under the finger, and acts when it is let go there.
//
//     onClick(*button, [this] { openCredits(); }, {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .reach = 1.2f});
//
// What wants to know more of a touch, such as a slider, uses the screen's setObjectInteraction.
void onClick(RVBaseObject& control, std::function<void()> act, const TouchOptions& options = {});

// The same for a handler that does more besides: shows the press, and tells whether it is a click.
bool wasClicked(RVUIInteraction& interaction, float growth = 1.05f, RVBaseObject* grows = nullptr);
