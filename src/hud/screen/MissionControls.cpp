#include "hud/screen/MissionControls.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTime.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "hud/screen/UI_Screen_Gameplay.h"
#include "hud/widgets/FFOverlay.h"
#include "platform/StoreServices.h"

namespace {

void report(std::string_view event) { Analytics::LogEvent(event, {{"mission name", GE_Main::instance()->currentMap}}); }

}  // namespace

void MissionControls::onOpen() {
    screen.createObjectFromPrefab(Template::named("templates/ui/overlays"));
    createFastForwardBadge();
    EnableFF(false);
    TRV_Ads::CacheInterstitial("pause_menu");
}

void MissionControls::onStep() {
    if (screen.cashWaveFrame()) stepNextWaveButton();
}

void MissionControls::onClose() { EnableFF(false); }

// the next wave

void MissionControls::stepNextWaveButton() {
    const GE_SubSys_MissionManager& mission = *GE_SubSys_MissionManager::instance();
    if (!mission.missionIsRunning()) return;
    const bool hasHQLanded = fastForwardBadge->object().isActive();
    if (mission.currentWaveDelay() <= 0.0f || !hasHQLanded) {
        if (!nextWaveButton) return;
        screen.expectTapOn(*nextWaveButton);
        nextWaveButton->destruct();
        return;
    }
    if (!nextWaveButton) createNextWaveButton();
    secondsToBlink -= RVTime::deltaTime;
    if (secondsToBlink <= 0.0f) blink();
}

// Once a second, with the countdown.
void MissionControls::blink() {
    secondsToBlink = 1.0f;
    isBright = !isBright;
    constexpr Color blue = Palette::gcol_btnBlue, bright{blue.r + 0.4f, blue.g + 0.4f, blue.b + 0.4f, 1.0f};
    RVMeshUtil::setMeshColorOnGameObject(nextWaveButton->object(), isBright ? bright : blue);
    countdown->setString(wholeText(GE_SubSys_MissionManager::instance()->currentWaveDelay()), Palette::font_subHeading,
                         Palette::gcol_btnTextLabelDarkBlue);
}

void MissionControls::createNextWaveButton() {
    nextWaveButton = createFadingSprite(screen, "gBringIt");
    RVBaseObject& button = *nextWaveButton;
    placeNextWaveButton();
    onClick(button, [] { GE_SubSys_MissionManager::instance()->hurryWave(); });

    countdown = screen.createCustomObject<RVSpriteString>("time display");
    countdown->alignment = stringAlignment::center;
    countdown->vertAlignment = stringVerticalAlignment::center;
    countdown->object().setParent(&button.object());
    countdown->object().setLocalPosition({35.0f - button.w2(), 3.0f, -5.0f});  // in the clock's middle
    secondsToBlink = 0.0f;
    isBright = false;
    UI_Transition_Item::TemplateButton(button.object(), true, 0.0f);
    UI_Transition_Item::Trigger(button.object(), eTriggerType::intro);
}

void MissionControls::placeNextWaveButton() {
    if (!nextWaveButton) return;
    const RVBaseObject& frame = *screen.cashWaveFrame();
    constexpr float gap = 20.0f;
    const float x = std::min(0.0f, frame.borderLeft() - gap - nextWaveButton->w2());
    nextWaveButton->object().setPosition({x, frame.y(), frame.z()});
}

void MissionControls::waveSkip() {
    resumeGame();
    GE_SubSys_UnitManager::instance()->killEnemies();
    GE_SubSys_MissionManager::instance()->waveSkip();
}

// fast-forward

void MissionControls::createFastForwardBadge() {
    fastForwardBadge = screen.createSpriteNamed("gHQLogoOuter");
    RVBaseObject& badge = *fastForwardBadge;
    placeFastForward();
    RVMeshUtil::setMeshColorOnGameObject(badge.object(), Palette::gcol_deepBlue);
    const auto add = [&](std::string_view sprite, float depth) {
        RVBaseObject* part = screen.createSpriteNamed(sprite);
        part->object().setParent(&badge.object());
        part->object().setLocalPosition({0.0f, 0.0f, depth});
        return part;
    };
    add("gFastForwardIcon", -1.0f);
    fastForwardRing = add("gHQLogoHealth", -2.0f);
    screen.setObjectInteraction(badge, [this](RVUIInteraction& touch) { holdFastForward(touch); }, {.reach = 1.25f});
    badge.object().setActive(false);
}

void MissionControls::placeFastForward() {
    constexpr float above = 140.0f;
    if (fastForwardBadge)
        fastForwardBadge->object().setPosition(screen.hqBadge()->object().position() + Vec3(0.0f, above, 0.0f));
}

void MissionControls::showFastForward() {
    if (fastForwardBadge) fastForwardBadge->object().setActive(true);
}

void MissionControls::holdFastForward(const RVUIInteraction& touch) {
    if (GE_Main::instance()->isPaused()) return;
    const bool isLetGo = touch.currentPhase == interactionPhase::up ||
                         touch.currentPhase == interactionPhase::upOutside || touch.hoverPhase == HoverPhase::Exit;
    if (isFast && isLetGo)
        EnableFF(false);
    else if (touch.currentPhase == interactionPhase::down)
        EnableFF(true);
}

void MissionControls::EnableFF(bool on) {
    isFast = on;
    GE_GameMap::instance()->holdingFF = on;
    GE_Main::instance()->ffTimeScaleMultiplier = on ? 4.0f : 1.0f;
    if (OverlayManager* overlays = OverlayManager::instance()) overlays->ToggleFastForward(on);
    if (fastForwardRing) fastForwardRing->object().setActive(!on);
}

// the pause

void MissionControls::pauseGame() {
    if (!GE_Main::instance()->missionRunning()) return;
    screen.resetSelectionUI();
    report("Game Paused");
    GE_Main::instance()->pauseGame();
    openPauseMenu();
}

void MissionControls::openPauseMenu() {
    createPausePanel();
    createOptionsButton();
}

void MissionControls::createPausePanel() {
    pausePanel = screen.createCustomObject<UIO_SlicedPanel>("Paused");
    UIO_SlicedPanel& panel = *pausePanel;
    panel.initObject("gFrame", "GAME PAUSED", 410.0f, 125.0f, Palette::gcol_btnBlue, 0.0f, -20.0f,
                     Palette::font_heading);
    panel.centerTextHorizontally();
    panel.object().setLocalPosition({0.0f, 0.0f, -600.0f});  // before the buttons that stay on the screen
    screen.CreatePanelUnderlay(panel, Palette::gcol_deepBlue, Palette::gcol_btnBlue);

    const auto addButton = [&](std::string_view label, const Color& color, float side, const SfxItem& sound, auto act) {
        constexpr float inset = 15.0f;
        RVBaseObject& button = *screen.createLabeledRectangularBtn(label, {.color = color});
        button.object().setParent(&panel.object());
        button.object().setLocalPosition(
            {side * (panel.w2() - button.w2() - inset), button.h2() - panel.h2() + inset, -10.0f});
        const bool endsBattle = side > 0.0f;
        onClick(button, act, {.sound = sound, .reach = 1.1f, .isCostly = endsBattle});
        UI_Transition_Item::TemplateButton(button.object(), false, side < 0.0f ? 0.6f : 0.8f);
    };
    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    addButton("RESUME", Palette::gcol_btnOrange, -1.0f, sounds.sfx_pause, [this] { resumeGame(); });
    addButton("QUIT", Palette::gcol_btnBlue, 1.0f, sounds.sfx_quit, [this] { quit(); });
    UI_Transition_Item::TemplateTextSlide(panel.objTitle()->object());
    UI_Transition_Item::Trigger(panel.object(), eTriggerType::intro);
}

void MissionControls::createOptionsButton() {
    optionsButton = screen.createSpriteNamed("gBtnOptions");
    RVBaseObject& button = *optionsButton;
    constexpr float inset = 13.0f;
    button.object().setLocalPosition({screen.leftBorder() + button.w2() + inset,
                                      screen.bottomBorder() + button.h2() + inset, pausePanel->z() - 10.0f});
    screen.keepAtEdge(button, {-1.0f, -1.0f});
    onClick(button, [this] { screen.CreateOptionsPopup(false); }, {.growth = 1.15f});

    // It keeps the panel's backwash, which dims the rest of the screen, off the button.
    auto& backing = *screen.createCustomObject<UIO_SlicedPanel>("backing");
    backing.initObject("gFrameUnderlay", "", button.w() + inset, button.h() + inset, Palette::gcol_deepBlue);
    backing.object().setParent(&button.object());
    backing.object().setLocalPosition({0.0f, 0.0f, 10.0f});
}

void MissionControls::removePausePanel() {
    if (pausePanel) pausePanel->destruct();
    if (optionsButton) optionsButton->destruct();
}

void MissionControls::resumeGame() {
    GE_Main::instance()->resumeGame();
    removePausePanel();
}

void MissionControls::quit() {
    report("Game - Quit");
    GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ();
    if (!GE_Main::instance()->endlessMode || !hq) {
        GE_Main::instance()->endLevel();
        return;
    }
    hq->killUnit(nullptr);  // the match ends as usual, and is rated
    resumeGame();
}
