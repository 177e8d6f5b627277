#include "frontend/start/UI_Screen_Difficulty.h"

#include <algorithm>

#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/HeroTeam.h"
#include "gamedata/player/SaveSlots.h"

namespace {

constexpr std::string_view sheetFolder = "spritesheets/", skillIcons = "ui_skillIcons";

struct Option {
    Difficulty value;
    std::string_view frameName, icon, title, description;
};

constexpr Option options[] = {
    {Difficulty::Easy, "frameEasy", "gSkillIconAntiAir", "EASY", "When you just want to smell gibs in the morning"},
    {Difficulty::Normal, "frameNormal", "gSkillIconBackstab", "NORMAL", "All in a day's work"},
    {Difficulty::Hardcore, "frameHard", "gSkillIconDeadshot", "HARDCORE", "Truly REVURIZA's finest"},
};

void choose(Difficulty difficulty) {
    RVLocalStorage::SetDifficulty(difficulty);
    UI_MenuSystem::instance()->openUIScreen("storyIntro");
}

}  // namespace

void UI_Screen_Difficulty::openScreen() {
    UI_MenuSystem::instance()->ResetUICameras();
    RVAtlasLoader::loadSheet(sheetFolder, skillIcons, BruntkeepAssets::CONST_2X_ENABLED,
                             "Custom/RVBasic_VColor_TexAlphaMask");
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_Difficulty::closeScreen() {
    RVAtlasLoader::unloadSheet(sheetFolder, skillIcons, BruntkeepAssets::CONST_2X_ENABLED);
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_Difficulty::createScreenArrangement() {
    createBaseElementsWithScreenTitle("SELECT DIFFICULTY", false, false);
    _btnBack->setVisible(false);
    _screenTitle->setX(leftBorder() + 2.0f * _paddingSide);

    // Square, but on narrow screens.
    constexpr float frameHeight = 350.0f;
    const float frameWidth = std::min(frameHeight, (width() - 4.0f * _paddingSide) / 3.0f);
    float x = -(frameWidth + _paddingSide);
    UI_Transition_Item::Elements frames;
    for (const Option& option : options) {
        auto& frame = *createCustomObject<UIO_SlicedPanel>(option.frameName);
        frame.initObject("gFrame", "", frameWidth, frameHeight, Palette::gcol_btnBlue);
        frame.setLx(std::exchange(x, x + frameWidth + _paddingSide));

        RVBaseObject* icon = createSpriteNamed(option.icon);
        icon->object().setParent(&frame.object());
        icon->object().setLocalScale(1.6f);
        icon->object().setLocalPosition({0.0f, frame.h2() - 1.5f * icon->h2(), -10.0f});
        RVMeshUtil::setMeshColorOnGameObject(icon->object(), Palette::gcol_btnBlue);

        TextLook look{.font = Palette::font_heading,
                      .alignment = stringAlignment::center,
                      .vertAlignment = stringVerticalAlignment::center,
                      .lineWidth = 0.8f * frame.w()};
        addText(frame, option.title, {}, look);
        look.font = Palette::font_body;
        addText(frame, option.description, {0.0f, -0.3f * frame.h()}, look);
        onClick(frame, [value = option.value] { choose(value); }, {.sound = BruntkeepAssets::sfx().sfx_uiPositive});
        frames.push_back(&frame.object());
    }
    UI_Transition_Item::TemplatePanel(frames);
}

void UI_Screen_Difficulty::goBackHandler() {
    const int slot = RVLocalStorage::getCurrentSaveSlot();
    // A game that has heroes is not a new one, and stays.
    if (slot != RVLocalStorage::noSlot && HeroTeam::getHeroTeam().empty()) SaveSlots::deleteSlot(slot);
    UI_MenuSystem::instance()->openUIScreen("saveSlot");
}
