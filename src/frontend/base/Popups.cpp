// Questions, messages and options, which every screen can show.
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/RVTools.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/widgets/PanelParts.h"
#include "frontend/widgets/UIO_OptionsPopup.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "platform/StoreServices.h"
#include "platform/TRV_ScoresAndAchievements.h"

UIO_SlicedPanel& UI_Screen_BaseBruntkeepMenuScreen::createMessageFrame(std::string_view header,
                                                                       std::string_view message) {
    cancelConfirmation();
    _confirmationBox = createCustomObject<UIO_SlicedPanel>("confirmationBox");
    UIO_SlicedPanel& box = *_confirmationBox;
    buildPopup(box, header, {450.0f, 250.0f}, -600.0f);
    box.centerTextHorizontally();
    addDivider(box, box.h() / -6.0f);

    auto* text = createCustomObject<RVSpriteString>("message");
    text->alignment = stringAlignment::center;
    text->vertAlignment = stringVerticalAlignment::center;
    text->lineWidth = 0.9f * box.w();
    text->object().setParent(&box.object());
    text->object().setLocalPosition({0.0f, 14.0f, -10.0f});
    text->setString(message, Palette::font_subHeading, Palette::gcol_btnBlue);
    return box;
}

RVBaseObject& UI_Screen_BaseBruntkeepMenuScreen::addAnswer(std::string_view text, float place, const Color& color,
                                                           bool isYes, float height) {
    UIO_SlicedPanel& box = *_confirmationBox;
    const bool isHalf = place != 0.0f;
    RVBaseObject& button =
        *createFittedLabeledRectangularBtn(RVTools::ToUpper(text), box, isHalf, Palette::font_heading, "", color,
                                           Palette::gcol_btnTextLabelDarkBlue, innerPaddingSide() * 2.0f, height);
    button.object().setLocalPosition(
        {place * (innerPaddingSide() * 0.5f + button.w2()), button.h2() - box.h2() + 10.0f, -50.0f});
    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    onClick(button, [this, isYes] { closeConfirmation(isYes); },
            {.sound = isYes ? sounds.sfx_uiPositive : sounds.sfx_uiNegative, .reach = 1.1f});
    return button;
}

void UI_Screen_BaseBruntkeepMenuScreen::createConfirmationPopup(const Confirmation& asked) {
    UIO_SlicedPanel& box = createMessageFrame(asked.header, asked.message);
    _confirmationCallbackYes = asked.yes;
    _confirmationCallbackNo = asked.no;

    const bool hasNo = !asked.noText.empty();
    const Color &first = Palette::gcol_btnOrange, &second = Palette::gcol_btnBlue;
    RVBaseObject& yes = addAnswer(asked.yesText, hasNo ? -1.0f : 0.0f, asked.focusNo ? second : first, true);
    UI_Transition_Item::TemplateButton(yes.object(), true, 0.3f);
    if (hasNo) {
        RVBaseObject& no = addAnswer(asked.noText, 1.0f, asked.focusNo ? first : second, false);
        UI_Transition_Item::TemplateButton(no.object(), true, 0.4f);
    }
    showPopup(box);
}

void UI_Screen_BaseBruntkeepMenuScreen::createSingleButtonPopup(std::string_view header, std::string_view message,
                                                                std::string_view buttonText,
                                                                std::function<void()> callback) {
    UIO_SlicedPanel& box = createMessageFrame(header, message);
    _confirmationCallbackYes = std::move(callback);
    addAnswer(buttonText, 0.0f, Palette::gcol_btnOrange, true, 1.1f);
    showPopup(box, false);
}

void UI_Screen_BaseBruntkeepMenuScreen::closeConfirmation(bool isYes) {
    const std::function<void()> answer = isYes ? _confirmationCallbackYes : _confirmationCallbackNo;
    cancelConfirmation();  // first, for the answer may ask the next question
    if (answer) answer();
}

void UI_Screen_BaseBruntkeepMenuScreen::cancelConfirmation() {
    if (_confirmationBox) _confirmationBox->destruct();
    _confirmationCallbackYes = _confirmationCallbackNo = nullptr;
}

void UI_Screen_BaseBruntkeepMenuScreen::CreateOptionsPopup(bool movesIn) {
    if (_optionsBox) _optionsBox->destruct();
    Analytics::LogEvent("UI - Settings");
    _optionsBox = createCustomObject<UIO_OptionsPopup>("optionsBox");
    _optionsBox->build([this] { CloseOptions(); });
    showPopup(*_optionsBox, movesIn);
}

void UI_Screen_BaseBruntkeepMenuScreen::CloseOptions() {
    if (!_optionsBox) return;
    GE_Settings::SaveData();
    RVSoundManager::instance()->ChangeMusicVolume();
    _optionsBox->destruct();
}

bool UI_Screen_BaseBruntkeepMenuScreen::isOpenOptionsMenu() const { return bool(_optionsBox); }

void UI_Screen_BaseBruntkeepMenuScreen::OpenLeaderboard() {
    TRV_ScoresAndAchievements::ShowLeaderboards();
    CloseOptions();
}

void UI_Screen_BaseBruntkeepMenuScreen::OpenGameCenter() {
    TRV_ScoresAndAchievements::ShowAchievements();
    CloseOptions();
}

void UI_Screen_BaseBruntkeepMenuScreen::setInputModeLeft() { chooseInputMode(ENUM_INPUTMODE::leftClick); }
void UI_Screen_BaseBruntkeepMenuScreen::setInputModeRTS() { chooseInputMode(ENUM_INPUTMODE::RTS); }

void UI_Screen_BaseBruntkeepMenuScreen::chooseInputMode(ENUM_INPUTMODE mode) {
    GE_GameData::setInputMode(mode);
    const auto show = [](const Ref<RVBaseObject>& button, bool isChosen) {
        if (!button) return;
        RVMeshUtil::setMeshColorOnGameObject(button->object(),
                                             isChosen ? Palette::gcol_btnBlue : Palette::gcol_deepBlue);
    };
    show(_btnLeft, mode == ENUM_INPUTMODE::leftClick);
    show(_btnRTS, mode == ENUM_INPUTMODE::RTS);
}
