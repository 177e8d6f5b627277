/*
 * Shows one ability as a dark disc with an overlay that fills as it recharges, and an icon that
 * gives way to a cancel sign while the ability is armed. build() has to come first: it sets the
 * ability and makes the sprites that every step uses, and a card without an ability destructs
 * itself on its first step. A step updates the cooldown before the icon, because the icon's tint
 * and blink depend on the state and the timer that the cooldown part sets.
 */
#include "hud/widgets/UIO_ActiveAbilityCard.h"

#include <cmath>

#include "battle/core/heroes/GE_BaseHero.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"

namespace {

constexpr float iconScale = 0.75f;
constexpr Color dimmed{0.5f, 0.5f, 0.5f, 1.0f};

}  // namespace

void UIO_ActiveAbilityCard::build(GE_BaseActiveAbility& shown) {
    ability = &shown;
    const auto add = [this](RVBaseObject* part, float depth) {
        part->object().setParent(&object());
        part->object().setLocalPosition({0.0f, 0.0f, depth});
        return part;
    };
    RVBaseObject* disc = add(uiScreen()->createSpriteNamed("gRadialFullCircle"), 0.0f);
    RVMeshUtil::setMeshColorOnGameObject(disc->object(), Palette::gcol_transparency75);
    _frameOverlay = uiScreen()->createCustomSprite<UIO_FilledSprite>("gRadialFullCircle");
    add(_frameOverlay.get(), -10.0f);
    // Selection recolours the overlay alone; the disc below keeps its own colour.
    colorSwapMeshFilters = {_frameOverlay->meshRenderer()};
    selectedColor = Palette::gcol_btnOrange;
    setW(disc->w());
    setH(disc->h());

    const auto addIcon = [&](std::string_view sprite) {
        RVBaseObject* icon = add(uiScreen()->createSpriteNamed(sprite), -20.0f);
        icon->object().setLocalScale(iconScale);
        return icon;
    };
    effectIcon = addIcon(shown.getSkillIcon());
    cancelIcon = addIcon("gAbilityIconCancel");
    cancelIcon->setVisible(false);
}

// Wider than it is drawn, as thumbs are, but no higher than the way to the next card.
BoxCollider* UIO_ActiveAbilityCard::addCustomBoxCollider() {
    BoxCollider& box = object().add<BoxCollider>();
    box.setSize({95.0f, 78.0f, 1.0f});
    return &box;
}

void UIO_ActiveAbilityCard::onStep() {
    RVBaseObject::onStep();
    // The return matters as much as the destruct, since the calls below use the ability unchecked.
    if (!ability || !ability->heroUnit || ability->heroUnit->isDead()) {
        destruct();
        return;
    }
    showCooldown();
    showIcon();
}

void UIO_ActiveAbilityCard::showCooldown() {
    constexpr float visibleStep = 0.004f;  // about a pixel on the rim
    const float share = std::min(timerP(), 1.0f);
    // Small changes are left undrawn to spare the mesh, but the last one must not be: from 0.998
    // to 1 is a step of only 0.002, and without the second condition the ring would stay open.
    if (std::abs(share - shownShare) >= visibleStep || (share == 1.0f && shownShare != 1.0f)) {
        shownShare = share;
        _frameOverlay->Fill(FillType::Radial360, share, true);
    }
    // The old state is swapped for the new one, so sound and pulse come only on the step from
    // cooling down to ready. An ability that is ready from the start stays silent.
    const bool wasCoolingDown = std::exchange(_coolingDown, !ability->isReady());
    if (!wasCoolingDown || _coolingDown) return;
    RVSoundManager::instance()->playSoundByName("abilityReadyC", true, 0.27f);
    effectIcon->object().setLocalScale(1.25f);
    _scalePulseTimer = 2.0f;
}

void UIO_ActiveAbilityCard::showIcon() {
    const bool isArmed = ability->activeEffectIsPrepped;
    isArmed || isPreviewed ? setSelected() : setDeselected();
    effectIcon->setVisible(!isArmed);
    cancelIcon->setVisible(isArmed);

    // Ready again, it blinks four times in two seconds, for an eighth of a second each.
    const bool isBlink = _scalePulseTimer > 0.0f && static_cast<int>(_scalePulseTimer * 8.0f) % 4 == 3;
    _scalePulseTimer -= RVTime::deltaTime;
    float scale = effectIcon->object().localScale().x;
    // The scale is read back from the icon itself, so the 1.25 set by showCooldown() shrinks
    // towards 0.75 from step to step. A blink overrides it with 0.9, from which it shrinks again.
    scale = isBlink ? 0.9f : scale + (iconScale - scale) * RVTime::delta25;
    effectIcon->object().setLocalScale(scale);
    tintIcon(_coolingDown ? dimmed : isBlink ? Palette::gcol_btnOrange : Palette::white);
}

void UIO_ActiveAbilityCard::tintIcon(const Color& color) {
    if (color == iconColor) return;
    iconColor = color;
    RVMeshUtil::setMeshColorOnGameObject(effectIcon->object(), color);
}
