#include "frontend/start/UI_Screen_MainMenu.h"

#include <algorithm>

#include "driver/CVPlusHelper.h"
#include "driver/GE_Main.h"
#include "engine/platform/Device.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/start/UIO_DisplaySettings.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/Product.h"
#include "platform/PlayerService.h"
#include "platform/StoreServices.h"
#include "platform/TRV_ScoresAndAchievements.h"

void UI_Screen_MainMenu::openScreen() {
    BruntkeepAssets::LoadTitleTextures();
    if (PlayerService::instance) PlayerService::instance->OnPlacement(PlayerService::PLACEMENT_MAIN_MENU_ID);
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_MainMenu::closeScreen() {
    BruntkeepAssets::UnloadTitleTextures();
    CVPlusHelper::SetButtonsActive(false, false);
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_MainMenu::onStep() {
    const std::string error = TRV_ScoresAndAchievements::PollForLoginStatusError();
    if (!error.empty()) createConfirmationPopup({.header = "PLAY SERVICES", .message = error});
}

void UI_Screen_MainMenu::createScreenArrangement() {
    UI_MenuSystem::instance()->DestructBG(true);
    createButtons();
    createScene();
    createVersionLabel();
    CVPlusHelper::SetButtonsActive(true, true);
}

void UI_Screen_MainMenu::createButtons() {
    constexpr float inFront = -100.0f;
    const SfxItem& sound = BruntkeepAssets::sfx().sfx_uiPositive;
    btnStart = createLabeledRectangularBtn(
        "START GAME", {.color = Palette::gcol_btnOrange, .font = Palette::font_heading, .width = 1.4f, .height = 1.4f});
    btnStart->object().setLocalPosition({0.0f, bottomBorder() + btnStart->h2() + _paddingVertical, inFront});
    onClick(*btnStart, [this] { startGame(); }, {.sound = sound, .reach = 1.5f});

    RVBaseObject* options = createFadingSprite(*this, "gBtnOptions");
    options->object().setLocalPosition({leftBorder() + options->w2() + _paddingSide, btnStart->ly(), inFront});
    onClick(*options, [this] { CreateOptionsPopup(); }, {.sound = sound, .reach = 1.25f, .growth = 1.15f});

    RVBaseObject* credits = createFadingSprite(*this, "gBtnCredits");
    credits->object().setLocalPosition({rightBorder() - credits->w2() - _paddingSide, btnStart->ly(), inFront});
    const auto openCredits = [] { UI_MenuSystem::instance()->openUIScreen("credits"); };
    onClick(*credits, openCredits, {.sound = sound, .reach = 1.25f, .growth = 1.15f});

    const float beside = options->w() + _paddingSide;
    CVPlusHelper::PutBeside(CVPlusHelper::ProfileAnchor(), options->object(), {beside, 0.0f, 0.0f});
    CVPlusHelper::PutBeside(CVPlusHelper::InboxAnchor(), credits->object(), {-beside, 0.0f, 0.0f});

    for (RVBaseObject* button : {btnStart.get(), options, credits}) {
        button->object().add<UI_Transition_Item>().SetFadeMove();
        UI_Transition_Item::TemplateButton(button->object(), button == btnStart.get(), 0.6f);
    }
}

// Hero and horde face each other over the ground, with the logo between them, or above them in an upright window.
void UI_Screen_MainMenu::createScene() {
    const bool isUpright = realHeight() > realWidth();
    const float groundTop = btnStart->borderTop() + 100.0f;
    const float sky = realTopBorder() - groundTop;

    RVBaseObject* background = createSpriteNamed("gBG");
    UI_MenuSystem::fillScreen(*background);
    if (isUpright) {
        constexpr float horizon = 0.66f;  // of the picture's height, from its top
        background->object().setLocalScale(sky / (horizon * background->baseH()));
        background->setY(realTopBorder() - background->h2());
    }

    auto* ground = createCustomObject<UIO_SlicedPanel>("Ground Stretch");
    ground->initObject("gGroundStretch", "", 1.1f * realWidth(), 1.1f * (groundTop - realBottomBorder()),
                       Palette::white);
    ground->setY(groundTop - ground->h2());

    // Each overlaps its neighbours a little, so that no gap shines through.
    RVBaseObject* horde = createSpriteNamed("gHorde");
    RVBaseObject* hero = createSpriteNamed("gHero");
    const float scale = isUpright ? std::min(0.8f * realWidth() / (horde->w() + hero->w()), 0.5f * sky / horde->h())
                                  : (sky + 2.0f) / hero->h();  // the horde's head ends above the screen
    horde->object().setLocalScale(scale);
    horde->setX(realRightBorder() + 2.0f - horde->w2());
    horde->setY(groundTop - 1.0f + horde->h2());

    hero->object().setLocalScale(scale);
    hero->setX(realLeftBorder() - 3.0f + hero->w2());
    hero->setY(horde->borderBottom() - 1.0f + hero->h2());
    hero->setZ(horde->z());

    const float gap = horde->borderLeft() - hero->borderRight();
    auto* strip = createCustomObject<UIO_StretchedPanel>("Mid Stretch");
    strip->initObject("gGroundTile", "", gap / scale, Palette::white);
    strip->object().setLocalScale({-scale, scale, 1.0f});
    strip->object().setPosition(
        {hero->borderRight() + gap * 0.5f, hero->borderBottom() - 6.25f * scale + strip->h2(), horde->z()});

    RVBaseObject* logo = createSpriteNamed("gLogo");  // straight above the button
    const float foot = isUpright ? horde->borderTop() : strip->borderTop();
    const float roomWidth = isUpright ? realWidth() : gap, roomHeight = realTopBorder() - foot;
    logo->object().setLocalScale(0.85f * std::min(roomWidth / logo->w(), roomHeight / logo->h()));
    logo->setY(foot + roomHeight * 0.5f);
    setObjectInteraction(*logo, [this](RVUIInteraction&) { _vnum->setVisible(true); },
                         {.reach = 1.1f, .trigger = interactionPhase::up});
}

void UI_Screen_MainMenu::createVersionLabel() {
    _vnum = createCustomObject<RVSpriteString>("vnum");
    _vnum->object().setLocalPosition(
        {realLeftBorder() + innerPaddingSide(), realTopBorder() - _paddingVertical, -5.0f});
    _vnum->setString(fmt::format("v{}", Product::game_version_string), Palette::font_heading, Palette::gcol_btnBlue);
    _vnum->setVisible(false);
}

void UI_Screen_MainMenu::confirmDevMenu(bool wanted) {
    if (wanted) GE_Main::instance()->makeDebugConsole();
}

void UI_Screen_MainMenu::startGame() {
    UI_MenuSystem::instance()->openUIScreen("saveSlot");
    RVLocalStorage::setGlobalFloat("gameStartedFirstTime", 1.0f);
}

void UI_Screen_MainMenu::QuitGame() { goBackHandler(); }

void UI_Screen_MainMenu::manageTeam() { UI_MenuSystem::instance()->openUIScreen("manageTeam"); }

void UI_Screen_MainMenu::followLink(const std::string& address) {
    Analytics::LogEvent("UI - Social Media", {{"social media", address}});
    Device::openLink(address);
}

void UI_Screen_MainMenu::openDisplaySettings() {
    if (_displaySettings) return _displaySettings->destruct();
    _displaySettings = createCustomObject<UIO_DisplaySettings>("Display settings popup");
    _displaySettings->createDisplaySettingsPopup();
}

void UI_Screen_MainMenu::goBackHandler() {
    if (_displaySettings) return _displaySettings->Close(false);
    if (isConfirmationOpen()) return cancelConfirmation();
    if (isOpenOptionsMenu()) {
        CloseOptions();
        return openScreen();
    }
    createConfirmationPopup({.header = "QUIT GAME",
                             .message = "Really quit playing Bruntkeep?",
                             .yesText = "QUIT",
                             .yes = Device::quit,
                             .noText = "CANCEL",
                             .focusNo = true});
}
