/*
 * Lets the player pick full screen, lighting quality and resolution, and puts them into effect
 * together on CONFIRM. Opening copies the present state into _fullscreen and _lightQualityLevel.
 * The rows change only these copies, and the resolution stays in its list until apply() asks for
 * it. CANCEL therefore has nothing to undo, and Close() merely destroys the popup.
 */
#include "frontend/start/UIO_DisplaySettings.h"

#include "driver/GE_Main.h"
#include "engine/platform/Device.h"
#include "engine/render/Renderer.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/storage/GE_Settings.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/start/UIO_ResolutionList.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "platform/StoreServices.h"

namespace {

Resolution shownNow() { return {.width = Device::width(), .height = Device::height()}; }

}  // namespace

void UIO_DisplaySettings::createDisplaySettingsPopup() {
    Analytics::LogEvent("UI - Display Settings");
    // Both come from the device and the renderer, not from GE_Settings, so the rows begin with
    // what is in force now.
    _fullscreen = Device::isFullScreen();
    _lightQualityLevel = Renderer::quality();

    buildPopup(*this, "DISPLAY SETTINGS", {650.0f, 700.0f}, -550.0f);
    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    PanelStack content(*this);
    content.addHeading("FULLSCREEN", 30.0f);
    content.addChoices({.labels = {"ON", "OFF"},
                        .chosen = _fullscreen ? 0 : 1,
                        .choose = [this](int index) { _fullscreen = index == 0; },
                        .sound = sounds.sfx_uiPositive,
                        .overlap = 4.0f,
                        .flash = UIO_ChoiceRow::Choices::Flash::Chosen},
                       15.0f);
    content.addHeading("QUALITY/LIGHTING SETTINGS", 15.0f);
    // The level itself is the index in the row, so the four labels stand for 0 to 3 and can't be
    // reordered alone.
    content.addChoices({.labels = {"BASIC", "LOW", "GOOD", "GREAT"},
                        .chosen = _lightQualityLevel,
                        .choose = [this](int level) { _lightQualityLevel = level; },
                        .sound = sounds.sfx_uiSubtleClick,
                        .buttonScale = {0.75f, 0.8f},
                        .flash = UIO_ChoiceRow::Choices::Flash::All},
                       20.0f);
    content.addHeading("RESOLUTION", 20.0f);
    // The list gets the room between the last heading and the divider above the buttons. That is
    // why createAnswers() returns a height: the buttons have to be placed before the list can be
    // measured.
    createResolutionList(content.bottom(), createAnswers());

    // Only the resolutions go to the mask layer: what hides their ends there must not hide anything else.
    UI_Transition_Item::TemplatePanelPopup({&object()});
    UI_Transition_Item::Trigger(object(), eTriggerType::intro);
}

// y grows upwards, so top is the larger number. With -50 and -250, the list is centred on -150 and
// 200 high.
void UIO_DisplaySettings::createResolutionList(float top, float bottom) {
    resolutions = uiScreen()->createCustomObject<UIO_ResolutionList>("Resolution Collider");
    resolutions->object().setParent(&object());
    resolutions->object().setLocalPosition({0.0f, (top + bottom) * 0.5f, -10.0f});
    resolutions->build(w(), top - bottom, Device::resolutions(), shownNow());
}

float UIO_DisplaySettings::createAnswers() {
    RVUIScreenBase& screen = *uiScreen();
    const float inset = screen.innerPaddingSide();
    float buttonTop = 0.0f;
    // One pass for each button: they share a row and mirror each other, CONFIRM at -x and CANCEL
    // at x.
    for (const bool confirms : {true, false}) {
        RVBaseObject* button = screen.createFittedLabeledRectangularBtn(
            confirms ? "CONFIRM" : "CANCEL", *this,
            {.color = confirms ? Palette::gcol_btnOrange : Palette::gcol_btnBlue,
             .height = 0.75f,
             .isHalf = true,
             .inset = 2.0f * inset});
        const float x = w2() - inset - button->w2();
        button->object().setLocalPosition(
            {confirms ? -x : x, button->h2() + screen.innerPaddingVertical() - h2(), -100.0f});
        // Both passes set this. The buttons are equally high and stand in one row, so the last
        // value serves for both.
        buttonTop = button->lBorderTop();
        onClick(*button, [this, confirms] { Close(confirms); },
                {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.1f});
        button->object().add<UI_Transition_Item>().SetFadeMove(0.2f, {64.0f, 0.0f}, 0.9f, 0.5f);
        UI_Transition_Item::TemplateButton(button->object(), confirms, 0.6f);
    }
    const float dividerY = buttonTop + screen.innerPaddingVertical();
    addDivider(*this, dividerY);
    return dividerY;
}

// apply() has to come first, because it reads the resolution from a list that hangs on this popup.
void UIO_DisplaySettings::Close(bool confirmed) {
    if (confirmed) apply();
    destruct();
}

void UIO_DisplaySettings::apply() {
    GE_Settings::LightingQuality = _lightQualityLevel;
    GE_Settings::SaveData();
    // The call isn't told the level, so the new one must already be in GE_Settings. If the
    // renderer has that level, nothing is switched.
    if (_lightQualityLevel != Renderer::quality()) GE_Main::instance()->SetHighQualityMode(GE_Main::SupportsLights);

    const Resolution wanted = resolutions->resolution();
    GE_Settings::Fullscreen = _fullscreen;
    GE_Settings::Resolution = {wanted.width, wanted.height};
    // Size and mode are compared together. Going from a window to full screen at the same 1920 by
    // 1080 still needs the call, while an unchanged choice would have the screen laid out again
    // for nothing.
    if (shownNow() == wanted && _fullscreen == Device::isFullScreen()) return;
    Device::setResolution(wanted.width, wanted.height, _fullscreen);  // the driver lays the screen out anew
}
