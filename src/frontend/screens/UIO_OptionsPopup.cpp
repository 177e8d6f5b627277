/*
 * Builds the options panel and applies each choice the moment it is made. The rows for sound and
 * gore write through their callbacks, while the music volume comes from a knob on a bar. A press
 * on the knob only sets _dragPending in ChangeMusicSlider(); the movement comes in through
 * dragMusicSlider(), which ignores it unless a press came first. What closing means is left to the
 * function that build() is given.
 */
#include "frontend/screens/UIO_OptionsPopup.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "framework/GE_Settings.h"
#include "framework/RVSoundManager.h"
#include "framework/RVUIScreenBase.h"
#include "framework/UI_MenuSystem.h"
#include "framework/UI_Transition_Item.h"
#include "frontend/driver/GE_Main.h"
#include "frontend/widgets/Press.h"
#include "frontend/widgets/UIO_ChoiceRow.h"
#include "gamedata/BruntkeepAssets.h"

void UIO_OptionsPopup::build(std::function<void()> close, bool movesIn) {
    initObject("gFrameWithTitle", "OPTIONS", 450.0f, 480.0f, Palette::gcol_btnBlue, 0.0f, 0.0f, Palette::font_heading);
    object().setLocalPosition({0.0f, 0.0f, -550.0f});
    uiScreen()->CreatePanelUnderlay(*this, Palette::gcol_deepBlue, Palette::gcol_btnBlue);
    createCloseButton(std::move(close));

    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    createHeading("SOUND EFFECTS", 140.0f);
    // The index follows the labels, so 0 means on. Both chosen and choose have to turn it round in
    // the same way.
    createChoiceRow(75.0f).build({.labels = {"ON", "OFF"},
                                  .chosen = GE_Settings::SoundEffects ? 0 : 1,
                                  .choose = [](int index) { GE_Settings::SoundEffects = index == 0; },
                                  .sound = sounds.sfx_uiSkillUp,
                                  .overlap = 4.0f});
    createHeading("MUSIC", 0.0f);
    createMusicSlider(-57.0f);
    createHeading("GORE AMOUNT", -114.0f);
    // The index is cast straight to gibsSetting and back, so the labels must stand in the order of
    // that enum's values.
    createChoiceRow(-171.5f).build(
        {.labels = {"OFF", "LOW", "MED", "HIGH"},
         .chosen = static_cast<int>(GE_Main::currentGibSetting),
         .choose = [](int index) { GE_Main::instance()->SetGibsAmount(static_cast<GE_Main::gibsSetting>(index)); },
         .sound = sounds.sfx_uiSubtleClick,
         .buttonScale = {0.625f, 0.75f}});
    if (movesIn) UI_Transition_Item::TemplatePanelPopup({&object()});
}

void UIO_OptionsPopup::createCloseButton(std::function<void()> close) {
    RVBaseObject* button = uiScreen()->createSpriteNamed("gBtnClose");
    button->object().setParent(&object());
    button->object().setLocalPosition({w2() - button->w2(), h2() - button->h2(), -10.0f});
    uiScreen()->setObjectInteraction(
        *button, interactionPhase::all,
        [close = std::move(close)](RVUIInteraction& interaction) {
            // The handler hears of all phases, and leaves it to wasClicked() to tell which of them
            // completes a click.
            if (wasClicked(interaction, 1.05f)) close();
        },
        BruntkeepAssets::sfx().sfx_uiNegative, 2.0f);
    UI_Transition_Item::TemplateButton(button->object(), true, 0.2f);
}

void UIO_OptionsPopup::createHeading(std::string_view text, float y) {
    auto* heading = uiScreen()->createCustomObject<UIO_StretchedPanel>("heading");
    heading->initObject("gTitleBarThin", text, w(), Palette::gcol_btnBlue, 5.0f);
    heading->object().setParent(&object());
    heading->object().setLocalPosition({0.0f, y, -5.0f});
}

// The row comes back in its place but without buttons; the caller has to call build() on it.
UIO_ChoiceRow& UIO_OptionsPopup::createChoiceRow(float y) {
    auto* row = uiScreen()->createCustomObject<UIO_ChoiceRow>("choices");
    row->object().setParent(&object());
    row->object().setLocalPosition({0.0f, y, -10.0f});
    return *row;
}

void UIO_OptionsPopup::createMusicSlider(float y) {
    auto* bar = uiScreen()->createCustomObject<UIO_StretchedPanel>("musicSliderBack");
    constexpr float width = 316.0f;  // of the sound buttons above
    bar->initObject("gOptionsMusicSliderBar", "", width, Palette::gcol_btnBlue);
    bar->object().setParent(&object());
    bar->object().setLocalPosition({0.0f, y, -5.0f});
    // How far the knob may go to either side of the middle: half of 316, less 10, is 148. It must
    // be set before the knob is placed, and dragMusicSlider() divides by it.
    _musicSliderOffset = width * 0.5f - 10.0f;

    _btnMusicSlider = uiScreen()->createSpriteNamed("gOptionsMusicSlider");
    _btnMusicSlider->object().setParent(&object());
    // A volume from 0 to 1 is spread over -148 to 148, so 0.75 puts the knob at 74.
    _btnMusicSlider->object().setLocalPosition(
        {_musicSliderOffset * (GE_Settings::MusicVolume * 2.0f - 1.0f), y, -10.0f});
    uiScreen()->setObjectInteraction(
        *_btnMusicSlider, interactionPhase::all,
        [this](RVUIInteraction& interaction) { ChangeMusicSlider(interaction); }, {}, 2.0f);
}

// Handles just the start and the end of a drag. upOutside is an end as well, since a finger can
// slip off the small knob before it lifts; without that case the knob would go on following it.
void UIO_OptionsPopup::ChangeMusicSlider(RVUIInteraction& interaction) {
    switch (interaction.currentPhase) {
        case interactionPhase::down:
            _btnMusicSlider->ScaleBtn(1.1f, 10.0f);
            _dragPending = true;
            break;
        case interactionPhase::up:
        case interactionPhase::upOutside:
            _btnMusicSlider->ScaleToBase();
            _dragPending = false;
            break;
        default:
            break;
    }
}

void UIO_OptionsPopup::dragMusicSlider(float touchX) {
    if (!_dragPending) return;
    // From pixels counted from the left edge to menu units counted from the middle of the screen.
    // At a width of 1920 and a scale of 2, 1108 becomes 74.
    const float x = (touchX - static_cast<float>(Device::width()) * 0.5f) / UI_MenuSystem::UIScale();
    // A finger beyond the end of the bar leaves the knob at that end, which also keeps the volume
    // between 0 and 1. The volume then reverses the sum in createMusicSlider(): (74 + 148) / 296
    // is 0.75.
    _btnMusicSlider->setLx(std::clamp(x, -_musicSliderOffset, _musicSliderOffset));
    GE_Settings::MusicVolume = (_btnMusicSlider->lx() + _musicSliderOffset) / (2.0f * _musicSliderOffset);
    // The call passes no volume, so the setting has to be written before it.
    RVSoundManager::instance()->ChangeMusicVolume();
}
