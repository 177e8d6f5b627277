#include "frontend/base/UIO_OptionsPopup.h"

#include <algorithm>

#include "driver/GE_Main.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/GE_Settings.h"
#include "frontend/base/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UIO_OptionsPopup::build(std::function<void()> close) {
    buildPopup(*this, "OPTIONS", {450.0f, 480.0f}, -550.0f);
    addCloseButton(*this, std::move(close));

    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    addHeading(*this, "SOUND EFFECTS", 140.0f);
    addChoiceRow(*this, 75.0f,
                 {.labels = {"ON", "OFF"},
                  .chosen = GE_Settings::SoundEffects ? 0 : 1,
                  .choose = [](int index) { GE_Settings::SoundEffects = index == 0; },
                  .sound = sounds.sfx_uiSkillUp,
                  .overlap = 4.0f});
    addHeading(*this, "MUSIC", 0.0f);
    createMusicSlider(-57.0f);
    addHeading(*this, "GORE AMOUNT", -114.0f);
    addChoiceRow(
        *this, -171.5f,
        {.labels = {"OFF", "LOW", "MED", "HIGH"},
         .chosen = static_cast<int>(GE_Main::currentGibSetting),
         .choose = [](int index) { GE_Main::instance()->SetGibsAmount(static_cast<GE_Main::gibsSetting>(index)); },
         .sound = sounds.sfx_uiSubtleClick,
         .buttonScale = {0.625f, 0.75f}});
}

void UIO_OptionsPopup::createMusicSlider(float y) {
    auto* bar = uiScreen()->createCustomObject<UIO_StretchedPanel>("musicSliderBack");
    constexpr float width = 316.0f;  // of the sound buttons above
    bar->initObject("gOptionsMusicSliderBar", "", width, Palette::gcol_btnBlue);
    bar->object().setParent(&object());
    bar->object().setLocalPosition({0.0f, y, -5.0f});
    _musicSliderOffset = width * 0.5f - 10.0f;

    _btnMusicSlider = createFadingSprite(*uiScreen(), "gOptionsMusicSlider");
    _btnMusicSlider->object().setParent(&object());
    _btnMusicSlider->object().setLocalPosition(
        {_musicSliderOffset * (GE_Settings::MusicVolume * 2.0f - 1.0f), y, -10.0f});
    uiScreen()->setObjectInteraction(
        *_btnMusicSlider, [this](RVUIInteraction& interaction) { ChangeMusicSlider(interaction); }, {.reach = 2.0f});
}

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
        default: break;
    }
}

void UIO_OptionsPopup::dragMusicSlider(float touchX) {
    if (!_dragPending) return;
    const float x = (touchX - static_cast<float>(Device::width()) * 0.5f) / UI_MenuSystem::UIScale();
    _btnMusicSlider->setLx(std::clamp(x, -_musicSliderOffset, _musicSliderOffset));
    GE_Settings::MusicVolume = (_btnMusicSlider->lx() + _musicSliderOffset) / (2.0f * _musicSliderOffset);
    RVSoundManager::instance()->ChangeMusicVolume();
}
