/*
 * Gives the service's screens their life cycle, cameras, input and common widgets. show() enters
 * the screen in the overlay, lets the derived class prepare and then builds the content; hide()
 * undoes this in turn. The storey decides both depth and camera order, so that stacked screens
 * stay apart. Buttons made by the helpers here pass through reported(), which puts the analytics
 * event before the action.
 */
#include "service/screens/HubScreen.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "framework/screens/GameHooks.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/storage/GE_Settings.h"
#include "framework/widgets/UIO_Toggle.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/LastErrorShown.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/ServiceOverlay.h"
#include "service/sounds/CVPlusAudioCues.h"

namespace {

// What a screen's cameras see: in front of its place, and a little behind it, where shades lie.
constexpr float frontDepth = 1000.0f, backDepth = 500.0f;

// Limits a single button as well as a whole row of two.
constexpr float widestButton = 420.0f;

}  // namespace

void HubScreen::init(RVCoreSystem* parentSystem) {
    RVUIScreenBase::init(parentSystem);
    camera = addCamera("RVUI");
    maskCamera = addCamera("RVUIMask");
    // Comes last, because setStorey() writes to both cameras.
    setStorey(0);
}

Camera& HubScreen::addCamera(std::string_view layer) {
    SceneObject& holder = SceneObject::create("camera", &object());
    // Standing 1000 in front with a far plane of 1500, the camera sees from its own place to 500
    // behind the screen's.
    holder.setLocalPosition({0.0f, 0.0f, -frontDepth});
    Camera& added = holder.add<Camera>();
    added.orthographic = true;
    added.farPlane = frontDepth + backDepth;
    added.clear = CameraClear::DepthOnly;
    added.layers = Layer(layer);
    return added;
}

// Puts the screen two front depths nearer for each storey. Storey 1 lies at -2000, and its cameras
// see from -3000 to -1500; storey 0 begins at -1000, so neither sees the other's objects. The
// orders are 11 and 12 on storey 0, and 21 and 22 on storey 1.
void HubScreen::setStorey(int storey) {
    constexpr int overTheMenus = 11, betweenStoreys = 10;  // the menus' camera has 10, that of their pop-ups 20
    ownStorey = storey;
    object().setLocalPosition({0.0f, 0.0f, static_cast<float>(storey) * -2.0f * frontDepth});
    camera->order = overTheMenus + betweenStoreys * storey;
    maskCamera->order = camera->order + 1;
}

void HubScreen::fitCameras() const {
    UI_MenuSystem::fitCamera(*camera);
    UI_MenuSystem::fitCamera(*maskCamera);
}

void HubScreen::show() {
    if (isOpen) return;
    // Set before whenShown(), so that a hide() from there takes effect and the check after it
    // notices.
    isOpen = true;
    object().setActive(true);
    ServiceOverlay::instance()->raise(*this);
    fitCameras();
    whenShown();
    if (!isOpen) return;  // it found nothing to show
    openScreen();
    UI_Transition_Item::Trigger(object(), eTriggerType::intro);
}

void HubScreen::hide() {
    if (!isOpen) return;
    // Cleared first, so that a further hide() from one of the calls below returns at once.
    isOpen = false;
    ServiceOverlay::instance()->drop(*this);
    closeScreen();
    object().setActive(false);
    whenHidden();
}

void HubScreen::comeForward() { ServiceOverlay::instance()->raise(*this); }
void HubScreen::dismiss() { theService().DestroyScreen(*this); }

// Finds the control that this finger held down and notes its name before the base class handles
// the release, so that whatever runs from there reads this press in pressedControl(), not the one
// before.
bool HubScreen::handleUp(int finger, Vec3 position) {
    const auto isPressed = [finger](const auto& entry) {
        return entry.second->currentPhase == interactionPhase::down && entry.second->touchID == finger;
    };
    if (const auto found = std::ranges::find_if(_interactions, isPressed); found != _interactions.end())
        if (const RVBaseObject* control = found->second->parentObj.get()) rememberPress(*control);
    return RVUIScreenBase::handleUp(finger, position);
}

void HubScreen::rememberPress(const RVBaseObject& control) {
    const std::string& name = control.object().name();  // "customObj_login"
    // Cuts after the first underscore only: "customObj_new_device" gives "new_device". Without an
    // underscore, npos + 1 wraps to 0 and the whole name is kept.
    pressed = name.substr(name.find('_') + 1);
}

std::span<const Touch> HubScreen::touches() const { return ServiceOverlay::instance()->heardBy(*this).touches; }
float HubScreen::wheel() const { return ServiceOverlay::instance()->heardBy(*this).wheel; }

void HubScreen::playClick(const SfxItem& sound, const RVBaseObject* control) {
    if (!GE_Settings::SoundEffects || sound.name.empty() || !CVPlusAudioCues::Instance()) return;
    // The kind of control is asked before the sound, so a toggle keeps its own cue even with the
    // negative sound.
    if (dynamic_cast<const UIO_Toggle*>(control))
        CVPlusAudioCues::PlayButtonToggle();
    else if (sound.name == gameHooks().negativeSound().name)
        CVPlusAudioCues::PlayButtonCloseBackCancelNo();
    else
        CVPlusAudioCues::PlayButtonGeneric();
}

void HubScreen::playKey(const RVBaseObject& field, bool isDone) {
    if (!GE_Settings::SoundEffects) return;
    isDone ? KeyboardSounds::pressDone(field.object()) : KeyboardSounds::pressKey(field.object());
}

// Replaces the content without whenShown() or whenHidden(), so what a screen prepared when it was
// shown stays. Pointers to the former widgets must not be used afterwards.
void HubScreen::layOutAgain() {
    fitCameras();
    closeScreen();
    openScreen();
}

UIO_Sheet& HubScreen::createSheet(std::string_view title, UIO_Sheet::Look look) {
    constexpr float margin = 20.0f, widest = 640.0f;
    // A portrait window 768 units wide leaves 728 between the margins, so the sheet takes 640.
    // Width, height limit and pop-up flag given by the caller are overwritten; the rest of the
    // look is kept.
    look.width = std::min(width() - 2.0f * margin, widest);
    look.mostHeight = height() - 2.0f * margin;
    look.isPopup = true;
    auto* sheet = createCustomObject<UIO_Sheet>("sheet");
    sheet->build(Translation::GetTranslation(title), look);
    return *sheet;
}

UIO_RichText& HubScreen::addText(UIO_Sheet& sheet, std::string_view text, TextAlign align) {
    auto* shown = createCustomObject<UIO_RichText>("text");
    shown->scroll = sheet.scroll();
    shown->setText(text, {.color = Palette::gcol_btnBlue, .width = sheet.body().width, .align = align});
    sheet.body().add(*shown);
    return *shown;
}

UIO_TextButton& HubScreen::addButton(UIO_Column& column, std::string_view label, std::string_view action_data,
                                     std::function<void()> press, const Color& color) {
    auto* button = createCustomObject<UIO_TextButton>("button");
    button->build(Translation::GetTranslation(label), {.width = std::min(column.width, widestButton), .color = color},
                  reported(action_data, std::move(press)));
    column.add(*button);
    return *button;
}

// Lays the buttons out in pairs, in the order given. Of five, the first four make two rows and the
// fifth gets the full row width; an empty list adds nothing.
void HubScreen::addButtons(UIO_Sheet& sheet, const std::vector<HubButton>& buttons) {
    const float wholeRow = std::min(sheet.body().width, widestButton);
    const auto create = [&](const HubButton& wanted, float buttonWidth) {
        auto* button = createCustomObject<UIO_TextButton>("button");
        button->build(Translation::GetTranslation(wanted.label),
                      {.width = buttonWidth, .height = 54.0f, .scroll = sheet.scroll()},
                      reported(wanted.action_data, wanted.press));
        return button;
    };
    for (size_t index = 0; index < buttons.size(); index += 2) {
        if (index + 1 == buttons.size()) {
            sheet.body().add(*create(buttons[index], wholeRow));
        } else {
            const float half = UIO_Column::halfOf(wholeRow);
            sheet.body().addRow({create(buttons[index], half), create(buttons[index + 1], half)}, {});
        }
    }
}

// Sends the event even when type or context is empty, after logging that. A type other than the
// three known ones leaves all three flags false.
void HubScreen::reportPopup(std::string_view type, std::string_view context) {
    if (type.empty() || context.empty())
        logError("the pop-up view analytics event will be invalid: it has no type or context");
    EmitEvent(ServiceEvents::popup_view{.context = std::string(context),
                                        .is_input = type == "input",
                                        .is_notice = type == "notice",
                                        .is_error = type == "error",
                                        .last_error = LastErrorShown::get()});
}

// Wraps a press so that its event is sent first; an action that closes the screen or leaves it
// thus comes after the report. An empty name returns the press as it is.
std::function<void()> HubScreen::reported(std::string_view action_data, std::function<void()> press) {
    if (action_data.empty()) return press;
    // The name is copied into a string, since the view may be gone by the time somebody presses.
    return [action = std::string(action_data), press = std::move(press)] {
        ServiceAnalytics::SendInteractionAnalyticsButton(action);
        press();
    };
}

// A square window counts as landscape; "debugMenu" upright becomes "debugMenu_portrait".
std::string HubScreen::screenName() const { return screenKey + (isPortrait() ? "_portrait" : "_landscape"); }
