/*
 * Builds the popup from top to bottom as a stack of headings and controls, and ties each control
 * to its setting. The two rows of choices set and save within their own callbacks. The music knob
 * works in two parts: its interaction only notes which finger holds it and saves on release, while
 * onStep follows that finger and changes the volume on the way.
 */
#include "frontend/widgets/UIO_OptionsPopup.h"

#include <algorithm>

#include "driver/GE_Main.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/GE_Settings.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UIO_OptionsPopup::build(std::function<void()> close) {
    buildPopup(*this, "OPTIONS", {450.0f, 480.0f}, -700.0f);  // before the pause's buttons
    addCloseButton(*this, std::move(close));

    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    PanelStack content(*this);
    content.addHeading("SOUND EFFECTS", 40.0f);
    // The order of the labels is the meaning of the index: 0 is ON, so both the chosen index and
    // the callback turn the setting round.
    content.addChoices({.labels = {"ON", "OFF"},
                        .chosen = GE_Settings::SoundEffects ? 0 : 1,
                        .choose =
                            [](int index) {
                                GE_Settings::SoundEffects = index == 0;
                                GE_Settings::SaveData();
                            },
                        .sound = sounds.sfx_uiSkillUp,
                        .overlap = 4.0f,
                        .flash = UIO_ChoiceRow::Choices::Flash::Chosen},
                       20.0f);
    content.addHeading("MUSIC", 30.0f);
    content.add(createMusicSlider(), 30.0f);
    content.addHeading("GORE AMOUNT", 30.0f);
    // An index is cast straight to gibsSetting and back, so the labels must stay in the order of
    // that enum's values.
    content.addChoices({.labels = {"OFF", "LOW", "MED", "HIGH"},
                        .chosen = static_cast<int>(GE_Main::currentGibSetting),
                        .choose =
                            [](int index) {
                                GE_Main::instance()->SetGibsAmount(static_cast<GE_Main::gibsSetting>(index));
                                GE_Settings::SaveData();
                            },
                        .sound = sounds.sfx_uiSubtleClick,
                        .buttonScale = {0.625f, 0.75f}},
                       20.0f);
}

RVBaseObject& UIO_OptionsPopup::createMusicSlider() {
    auto& bar = *uiScreen()->createCustomObject<UIO_StretchedPanel>("musicSliderBack");
    constexpr float width = 316.0f;  // of the sound buttons above
    bar.initObject("gOptionsMusicSliderBar", "", width, Palette::gcol_btnBlue);
    // Half the bar less 10 units at each end, here 148. It must be set before the knob is placed,
    // and dragMusicSlider divides by it.
    _musicSliderOffset = width * 0.5f - 10.0f;

    _btnMusicSlider = createFadingSprite(*uiScreen(), "gOptionsMusicSlider");
    _btnMusicSlider->object().setParent(&bar.object());
    // Spreads a volume of 0 to 1 over -148 to 148: 0.5 is the middle, and 0.75 gives 148 * 0.5 =
    // 74.
    _btnMusicSlider->object().setLocalPosition(
        {_musicSliderOffset * (GE_Settings::MusicVolume * 2.0f - 1.0f), 0.0f, -5.0f});
    uiScreen()->setObjectInteraction(
        *_btnMusicSlider, [this](RVUIInteraction& interaction) { ChangeMusicSlider(interaction); }, {.reach = 2.0f});
    UI_Transition_Item::TemplateButton(_btnMusicSlider->object(), true, 0.2f);
    return bar;
}

void UIO_OptionsPopup::ChangeMusicSlider(const RVUIInteraction& interaction) {
    switch (interaction.currentPhase) {
        case interactionPhase::down:
            _btnMusicSlider->ScaleBtn(1.1f, 10.0f);
            fingerOnKnob = interaction.touchID;
            break;
        // Both ways of letting go must end the drag. The finger often leaves the knob while it
        // pulls, and without the second case the knob would still be held and the volume not
        // saved.
        case interactionPhase::up:
        case interactionPhase::upOutside:
            _btnMusicSlider->ScaleToBase();
            fingerOnKnob = nobody;
            GE_Settings::SaveData();
            break;
        default: break;
    }
}

void UIO_OptionsPopup::onStep() {
    // Only the finger that went down on the knob moves it, however far it strays from it. Other
    // touches are passed over.
    for (const Touch& touch : Input::touches())
        if (touch.finger == fingerOnKnob) dragMusicSlider(touch.position.x);
}

void UIO_OptionsPopup::dragMusicSlider(float touchX) {
    // Turns pixels from the screen's left edge into UI units from its middle, which fits the
    // knob's own coordinates as long as the bar is centred on the screen. At a width of 1600 and a
    // scale of 2, a touch at 948 gives 74.
    const float x = (touchX - static_cast<float>(Device::width()) * 0.5f) / UI_MenuSystem::UIScale();
    _btnMusicSlider->setLx(std::clamp(x, -_musicSliderOffset, _musicSliderOffset));
    // The reverse of the placing in createMusicSlider: 74 gives (74 + 148) / 296 = 0.75. The clamp
    // above keeps the result between 0 and 1. The setting is written before ChangeMusicVolume,
    // which is handed no value.
    GE_Settings::MusicVolume = (_btnMusicSlider->lx() + _musicSliderOffset) / (2.0f * _musicSliderOffset);
    RVSoundManager::instance()->ChangeMusicVolume();
}
