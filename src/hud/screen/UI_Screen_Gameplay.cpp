#include "hud/screen/UI_Screen_Gameplay.h"

#include <algorithm>
#include <fmt/format.h>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/map/GE_GameMap.h"
#include "driver/CVPlusHelper.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/UIO_TipBox.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr float badgesWidth = 125.0f;  // from the right edge

// None for several.
GE_BaseUnit* onlySelectedUnit() {
    const UnitList& selected = GE_SubSys_UnitManager::instance()->getSelectedUnits();
    return selected.size() == 1 ? selected.front().get() : nullptr;
}

}  // namespace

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
    bossBanner.onClose();
    missionControls.onClose();
    endOfMatch.onClose();
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
    if (!GE_Main::instance()->missionInProgress())
        BruntkeepAssets::UnloadMissionTextures();  // a restart goes on with them
}

void UI_Screen_Gameplay::destructObjects() {
    towerMenus.closeMenu();
    UI_Screen_BaseBruntkeepMenuScreen::destructObjects();
    selectedUnit = nullptr;
    if (GE_SubSys_UnitManager* units = GE_SubSys_UnitManager::instance()) units->deselectUnits();
}

// layout

void UI_Screen_Gameplay::createScreenArrangement() {
    CVPlusHelper::SetButtonsActive(false, false);
    UI_MenuSystem::instance()->DestructBG(false);
    ResetZStack(-150.0f);
    edgeParts.clear();
    sizeBefore = {width(), height()};
    createTopBar();
    createUnitDisplay();
    badge.onOpen();
    messages.onOpen();
    heroCards.onOpen();
    missionControls.onOpen();
    endOfMatch.onOpen();
    grantTechLevel();
    const bool leftBefore = GE_Main::instance()->isPaused() && !_tipBox;  // while the mission was built
    if (leftBefore) missionControls.openPauseMenu();
}

void UI_Screen_Gameplay::createTopBar() {
    RVBaseObject* pause = createSpriteNamed("gTRPause");
    pause->object().setLocalPosition(
        {rightBorder() - pause->w2() - _paddingSide, topBorder() - pause->h2() - _paddingVertical, -500.0f});
    onClick(*pause, [this] { missionControls.pauseGame(); },
            {.sound = BruntkeepAssets::sfx().sfx_pause, .reach = 1.5f});

    _cashWaveBG = createCustomSprite<UIO_CashWaveDisplay>("gTFFrameMain");
    _cashWaveBG->object().setLocalPosition({pause->lBorderLeft() - _cashWaveBG->w2(), pause->ly(), -500.0f});
    keepAtEdge(*pause, {1.0f, 1.0f});
    keepAtEdge(*_cashWaveBG, {1.0f, 1.0f});
    setObjectInteraction(*_cashWaveBG, {});  // taps on a panel are for nobody behind it
    const auto inFrame = [this](RVBaseObject* part, float left) {
        part->object().setParent(&_cashWaveBG->object());
        part->object().setLocalPosition({left, 0.0f, -1.0f});
    };
    const auto counterBeside = [&](std::string_view name, const RVBaseObject& icon) {
        auto* counter = createCustomObject<RVSpriteString>(name);
        counter->vertAlignment = stringVerticalAlignment::center;
        inFrame(counter, icon.lBorderRight() + 4.0f);
        return counter;
    };
    RVBaseObject* skull = createSpriteNamed("gTFFrameSkull");
    inFrame(skull, 8.0f + skull->w2() - _cashWaveBG->w2());
    _waveDisplay = counterBeside("wave display", *skull);
    RVBaseObject* dollar = createSpriteNamed("gTFFrameDollar");
    inFrame(dollar, 48.0f);
    _moneyDisplayObj = counterBeside("cashDisplay", *dollar);

    updateWaveNum(0, GE_SubSys_MissionManager::instance()->totalWaves());
    shownMoney = -1;
    showMoney();
}

void UI_Screen_Gameplay::createUnitDisplay() {
    unitDisplay = createCustomObject<UIO_UnitDisplayPanel>("unit display");
    unitDisplay->createSubObjects();
    placeUnitDisplay();
    setObjectInteraction(*unitDisplay->panelBG, {});
    unitDisplay->object().setActive(false);
}

// Between the heroes' cards and the right edge; on nearly square screens it is smaller.
void UI_Screen_Gameplay::placeUnitDisplay() {
    if (!unitDisplay) return;
    const RVBaseObject& panel = *unitDisplay->panelBG;
    const bool isUpright = height() > width();  // then the heroes' cards end far above it
    const float left = leftBorder() + (isUpright ? 0.0f : 118.0f);
    const float size = std::min((rightBorder() - left) / panel.w(), 1.0f);
    unitDisplay->object().setLocalScale(size);
    unitDisplay->object().setLocalPosition(
        {std::max(left + size * panel.w2(), 0.0f), bottomBorder() + panel.h2() + 10.0f, -150.0f});
}

// the frame

void UI_Screen_Gameplay::onStep() {
    if (!ScreenOpen()) return;
    followEdges();
    bossBanner.onStep();
    badge.onStep();
    heroDied.onStep();
    towerMenus.onStep();
    missionControls.onStep();
    endOfMatch.onStep();
    if (GE_Main::instance()->isPaused()) return;
    messages.onStep();
    heroCards.onStep();
    describeUnit();
    showMoney();
    followSelection();
}

void UI_Screen_Gameplay::followEdges() {
    const Vec2 size(width(), height()), moved = (size - std::exchange(sizeBefore, size)) * 0.5f;
    if (moved == Vec2()) return;
    for (const auto& [part, edge] : edgeParts)
        if (part) part->object().setLocalPosition(part->object().localPosition() + Vec3(edge * moved, 0.0f));
    placeUnitDisplay();
    badge.place();
    missionControls.placeFastForward();
    missionControls.placeNextWaveButton();
}

float UI_Screen_Gameplay::badgesBottom() const {
    constexpr float widestPanel = 760.0f, highestPanel = 150.0f;
    return width() < widestPanel + 2.0f * badgesWidth ? highestPanel : 0.0f;
}

// It swerves on its way down: nothing leaps sideways.
float UI_Screen_Gameplay::rightOfRoom(float lowerEdge) const {
    constexpr float height = 265.0f;  // of both badges
    const float belowTheirTop = bottomBorder() + badgesBottom() + height + badgesWidth - lowerEdge;
    return rightBorder() - std::clamp(belowTheirTop, 0.0f, badgesWidth);
}

// The one selected unit, or else the enemy whom the player has tapped. Messages come first: both stand in one place.
void UI_Screen_Gameplay::describeUnit() {
    if (!unitDisplay) return;
    GE_BaseUnit* unit = onlySelectedUnit();
    if (!unit) unit = GE_SubSys_UnitManager::instance()->getSelectedEnemy();
    const bool hasFigures = !messages.isVisible() && unit && unit->hasWeapon() && unit->displayUnitInfo();
    unitDisplay->object().setActive(hasFigures);
    if (hasFigures) unitDisplay->setUnit(*unit);
}

void UI_Screen_Gameplay::showMoney() {
    const int money = GE_GameMap::instance()->buildMoney();
    if (money == shownMoney || !_moneyDisplayObj || !GE_Main::instance()->missionRunning()) return;
    shownMoney = money;
    _moneyDisplayObj->setString(moneyText(std::clamp(money, 0, 999999)), Palette::font_subHeading, Palette::white);
}

// The menu or card of the one selected unit.
void UI_Screen_Gameplay::followSelection() {
    GE_BaseUnit* unit = onlySelectedUnit();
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
    if (current > 1) RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_uiNotice);
}

void UI_Screen_Gameplay::activateHQHealthBar() {
    badge.activateHQHealthBar();
    missionControls.showFastForward();
}

void UI_Screen_Gameplay::setBossDefeated(std::string_view name) {
    if (towerMenus.isOpen()) GE_SubSys_UnitManager::instance()->deselectUnits();  // the next tap opens the menu again
    towerMenus.closeMenu();
    bossBanner.setBossDefeated(name);
}

// new towers

// A mission brings the next tower at once, unless its script does that later.
void UI_Screen_Gameplay::grantTechLevel() {
    const int before = GE_GameData::getTechLevel(), granted = GE_Main::instance()->newTechlevel;
    if (GE_SubSys_MissionManager::instance()->currentMissionHasLatentTechUnlockEvent()) return;
    GE_GameData::setTechLevel(granted, false);
    if (before < granted) showTechTip(granted, true);
}

void UI_Screen_Gameplay::showTechTip(int techLevel, bool isNew) {
    using TowerType = GE_GameConst::towerArchType;
    const TowerType tower = GE_GameData::GetTowerAtTechLevel(techLevel);
    if (tower == TowerType::NONE) return;
    logInfo("techLevel: {}", techLevel);
    techUnlocked(isNew ? "NEW TOWER" : "TOWER STATS", GE_GameData::getTowerDisplayName(tower),
                 GE_GameData::getStringValForTower(GE_GameData::getTowerInternalName(tower), "description"),
                 GE_GameData::getTowerIconName(tower));
}

// The game stands still while it is read.
void UI_Screen_Gameplay::techUnlocked(std::string_view title, std::string_view name, std::string_view description,
                                      std::string_view icon) {
    if (!ScreenOpen()) return;
    resetSelectionUI();
    GE_Main::instance()->pauseGame();
    if (_tipBox) _tipBox->destruct();
    _tipBox = createCustomObject<UIO_TipBox>("tipBox");
    _tipBox->setTip(title, RVTools::ToUpper(name), description, icon);
    _tipBox->setLz(-600.0f);  // before all that stays on the screen
    RVSoundManager::instance()->playSoundByName("installPointOpen", false, 0.75f);
}

// input

bool UI_Screen_Gameplay::handleHover(int finger, Vec3 position) {
    heroCards.slideTo(finger, position);
    return UI_Screen_BaseBruntkeepMenuScreen::handleHover(finger, position);
}

// The topmost goes first.
void UI_Screen_Gameplay::goBackHandler() {
    if (isOpenOptionsMenu()) return CloseOptions();
    if (_tipBox) return _tipBox->closeTip();
    if (heroDied.isOpen()) return heroDied.closeHeroDiedPopup();
    if (towerMenus.isOpen()) return GE_SubSys_UnitManager::instance()->deselectUnits();
    if (endOfMatch.goOn()) return;
    if (GE_Main::instance()->isPaused())
        missionControls.resumeGame();
    else
        missionControls.pauseGame();
}

// The battle goes on as it is.
void UI_Screen_Gameplay::reviveHero(std::string_view heroName) {
    if (buyRevival(heroName)) heroDied.closeHeroDiedPopup();
}
