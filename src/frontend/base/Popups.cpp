// Messages and options, which every screen can show.
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/widgets/UIO_OptionsPopup.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "platform/StoreServices.h"
#include "platform/TRV_ScoresAndAchievements.h"

void UI_Screen_BaseBruntkeepMenuScreen::createSingleButtonPopup(std::string_view header, std::string_view message,
                                                                std::string_view buttonText,
                                                                std::function<void()> callback) {
    questions.ask(
        {.header = header, .message = message, .yesText = buttonText, .yes = std::move(callback), .isUrgent = true});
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
