#include "hud/screen/HQBadge.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "hud/screen/UI_Screen_Gameplay.h"
#include "hud/widgets/UIO_HQHealthBar.h"

namespace {

GE_RevuRizaHQ* hq() { return GE_SubSys_UnitManager::instance()->getHQ(); }

void showHQ() {
    if (hq() && !GE_Main::instance()->isPaused()) BattleField::instance()->targetCameraOnUnit(*hq(), 1.0f);
}

}  // namespace

void HQBadge::onOpen() {
    damageFlash = secondsOfWarning = 0.0f;
    badge = screen.createSpriteNamed("gHQLogoOuter");
    place();
    RVMeshUtil::setMeshColorOnGameObject(badge->object(), Palette::gcol_deepBlue);
    const auto add = [this](RVBaseObject* part, Vec3 place) {
        part->object().setParent(&badge->object());
        part->object().setLocalPosition(place);
        return part;
    };
    add(screen.createSpriteNamed("gHQLogoInner"), {0.0f, 0.0f, -1.0f});
    auto* ring = screen.createCustomObject<UIO_HQHealthBar>("HQ Health Bar");
    ring->build();
    add(ring, {});
    onClick(*badge, showHQ, {.reach = 1.25f});

    warning = screen.createSpriteNamed("gHQWarningLarge");
    constexpr float corner = 62.0f;  // up and to the left, where neither of the neighbours reaches
    add(warning.get(), {-corner, corner, -30.0f});
    onClick(*warning, showHQ, {.grows = badge.get()});
    warning->object().setActive(false);
    badge->object().setActive(false);
}

void HQBadge::place() {
    if (!badge) return;
    constexpr float margin = 20.0f;  // half of it is covered by the ring
    badge->object().setLocalPosition({screen.rightBorder() - badge->w2() - margin,
                                      screen.bottomBorder() + screen.badgesBottom() + badge->h2() + margin, -300.0f});
}

void HQBadge::activateHQHealthBar() {
    if (!badge || badge->object().isActive()) return;
    badge->object().setActive(true);
    if (hq()) badge->object().getBelow<UIO_HQHealthBar>()->follow(*hq());
}

void HQBadge::flashHQDamage() {
    constexpr float danger = 0.35f;  // share of its health
    if (damageFlash <= 0.0f) RVSoundManager::instance()->playSoundByName("metalImpact", true, 0.35f);
    damageFlash = 1.0f;
    if (badge && hq() && hq()->getHealthP() < danger) warn();
}

void HQBadge::warn() {
    secondsOfWarning = 5.0f;
    if (warning->object().isActive()) return;
    warning->object().setActive(true);
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_uiWarning);
    UI_Transition_Item* pulse = warning->object().get<UI_Transition_Item>();
    if (!pulse) {
        pulse = &warning->object().add<UI_Transition_Item>();
        pulse->SetPulse(0.0f, 1.5f, 0.1f, 0.35f, true);
    }
    pulse->Trigger(eTriggerType::intro);
}

void HQBadge::onStep() {
    if (!badge) return;
    if (damageFlash > 0.0f) {
        damageFlash = std::max(damageFlash - 0.1f * RVTime::deltaP, 0.0f);
        RVMeshUtil::setMeshColorOnGameObject(badge->object(),
                                             mix(Palette::gcol_deepBlue, Palette::gcol_healthRed, damageFlash));
    }
    if (secondsOfWarning <= 0.0f) return;
    secondsOfWarning -= RVTime::deltaTime;
    if (secondsOfWarning <= 0.0f) warning->object().setActive(false);
}
