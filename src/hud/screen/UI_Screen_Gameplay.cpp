#include "hud/screen/UI_Screen_Gameplay.h"

#include <algorithm>
#include <fmt/format.h>

#include "battle/core/GE_BaseTower.h"
#include "battle/core/GE_SubSys_MissionManager.h"
#include "battle/core/GE_SubSys_UnitManager.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVMeshUtil.h"
#include "frontend/base/Figures.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UI_Screen_Gameplay::init(RVCoreSystem* parentSystem) {
    _instance = this;
    UI_Screen_BaseBruntkeepMenuScreen::init(parentSystem);
}

void UI_Screen_Gameplay::openScreen() {
    UI_MenuSystem::instance()->ResetUICameras();
    BattleHud::open(*this);
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_Gameplay::closeScreen() {
    BattleHud::close(*this);
    towerMenus.onClose();
    missionControls.onClose();
    endOfMatch.onClose();
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
    BruntkeepAssets::UnloadMissionTextures();
}

void UI_Screen_Gameplay::destructObjects() {
    UI_Screen_BaseBruntkeepMenuScreen::destructObjects();
    selectedUnit = nullptr;
    if (GE_SubSys_UnitManager* units = GE_SubSys_UnitManager::instance()) units->deselectUnits();
}

// layout

void UI_Screen_Gameplay::createScreenArrangement() {
    UI_MenuSystem::instance()->DestructBG(false);
    ResetZStack(-150.0f);
    createTopBar();
    createHQBadge();
    towerMenus.onOpen();
    missionControls.onOpen();
    endOfMatch.onOpen();
}

void UI_Screen_Gameplay::createTopBar() {
    RVBaseObject* pause = createSpriteNamed("gTRPause");
    pause->object().setLocalPosition(
        {rightBorder() - pause->w2() - _paddingSide, topBorder() - pause->h2() - _paddingVertical, -500.0f});
    onClick(*pause, [this] { missionControls.pauseGame(); },
            {.sound = BruntkeepAssets::sfx().sfx_pause, .reach = 1.5f});

    _cashWaveBG = createSpriteNamed("gTFFrameMain");
    _cashWaveBG->object().setLocalPosition({pause->lBorderLeft() - _cashWaveBG->w2(), pause->ly(), -500.0f});
    const auto inFrame = [this](RVBaseObject* part, float left) {
        part->object().setParent(&_cashWaveBG->object());
        part->object().setLocalPosition({left, 0.0f, -1.0f});
    };
    const auto counterBeside = [&](std::string_view name, const RVBaseObject& icon) {
        auto* counter = createCustomObject<RVSpriteString>(name);
        counter->vertAlignment = stringVerticalAlignment::center;
        inFrame(counter, icon.lBorderRight() + 5.0f);
        return counter;
    };
    RVBaseObject* skull = createSpriteNamed("gTFFrameSkull");
    inFrame(skull, 15.0f + skull->w2() - _cashWaveBG->w2());
    _waveDisplay = counterBeside("wave display", *skull);
    RVBaseObject* dollar = createSpriteNamed("gTFFrameDollar");
    inFrame(dollar, 35.0f);
    _moneyDisplayObj = counterBeside("cashDisplay", *dollar);

    shownMoney = -1;
    updateWaveNum(0, GE_SubSys_MissionManager::instance()->totalWaves());
}

void UI_Screen_Gameplay::createHQBadge() {
    constexpr float margin = 10.0f;
    _hqLogoOuter = createSpriteNamed("gHQLogoOuter");
    _hqLogoOuter->object().setLocalPosition(
        {rightBorder() - _hqLogoOuter->w2() - margin, bottomBorder() + _hqLogoOuter->h2() + margin, -300.0f});
    RVMeshUtil::setMeshColorOnGameObject(_hqLogoOuter->object(), Palette::gcol_deepBlue);
    RVBaseObject* inner = createSpriteNamed("gHQLogoInner");
    inner->object().setParent(&_hqLogoOuter->object());
    inner->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    _hqLogoOuter->object().setActive(false);
}

// the frame

void UI_Screen_Gameplay::onStep() {
    if (!ScreenOpen()) return;
    towerMenus.onStep();
    missionControls.onStep();
    endOfMatch.onStep();
    if (GE_Main::instance()->isPaused()) return;
    showMoney();
    followSelection();
}

void UI_Screen_Gameplay::showMoney() {
    const int money = BattleField::instance()->buildMoney();
    if (money == shownMoney || !_moneyDisplayObj || !GE_Main::instance()->missionRunning()) return;
    shownMoney = money;
    _moneyDisplayObj->setString(moneyText(std::clamp(money, 0, 999999)), Palette::font_subHeading, Palette::white);
}

// The menu or card of the one selected unit.
void UI_Screen_Gameplay::followSelection() {
    const UnitList& selected = GE_SubSys_UnitManager::instance()->getSelectedUnits();
    GE_BaseUnit* unit = selected.size() == 1 ? selected.front().get() : nullptr;
    if (selectedUnit == unit) return;
    resetSelectionUI();
    selectedUnit = unit;
    if (GE_BaseTower* tower = unit ? unit->asTower() : nullptr) towerMenus.setTowerSelection(*tower);
}

void UI_Screen_Gameplay::resetSelectionUI() {
    towerMenus.closeMenu();
    selectedUnit = nullptr;
    purgeRedundantInteractions();
}

// what the battle tells

void UI_Screen_Gameplay::updateWaveNum(int current, int total) {
    if (!_waveDisplay) return;
    const std::string last = total == 0 ? "--" : fmt::format("{:02}", total);
    _waveDisplay->setString(fmt::format("Wave {:02}/{}", std::max(current, 1), last), Palette::font_subHeading,
                            Palette::gcol_btnBlue);
}

void UI_Screen_Gameplay::activateHQHealthBar() {
    if (_hqLogoOuter) _hqLogoOuter->object().setActive(true);
    missionControls.showFastForward();
}

void UI_Screen_Gameplay::goBackHandler() {
    if (isOpenOptionsMenu()) return CloseOptions();
    if (towerMenus.isOpen()) return resetSelectionUI();
    if (endOfMatch.goOn()) return;
    if (GE_Main::instance()->isPaused())
        missionControls.resumeGame();
    else
        missionControls.pauseGame();
}
