/*
 * Builds a hero's portrait, health ring, side frame and two places for abilities, and links card
 * and hero so that the hero can report hits, damage and death. A hit sets a colour and a timer,
 * and onStep() lets the frame fade back to its resting colour. Selecting the card only sets a
 * flag, as setColor() does nothing here; onStep() reads the flag when it mixes the frame's colour.
 */
#include "hud/widgets/UIO_HeroCard.h"

#include <algorithm>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "hud/widgets/UIO_ActiveAbilityCard.h"
#include "hud/widgets/UIO_HQHealthBar.h"

namespace {

constexpr float portraitScale = 0.8f;  // of a picture made for the HQ's badge
constexpr float abilityGap = 15.0f;
constexpr Color emptyPlace{1.0f, 1.0f, 1.0f, 0.25f};
constexpr Color hit{1.0f, 0.0f, 0.0f, 1.0f};

}  // namespace

void UIO_HeroCard::build(GE_BaseHero& hero) {
    heroUnit = &hero;
    hero.heroCard = this;
    const auto add = [this](RVBaseObject* part, Vec3 place) {
        part->object().setParent(&object());
        part->object().setLocalPosition(place);
        return part;
    };
    heroPortraitsprite = add(uiScreen()->createSpriteNamed(hero.datafile->getPortraitSprite()), {});
    heroPortraitsprite->object().setLocalScale(portraitScale);

    _healthBar = uiScreen()->createCustomObject<UIO_HQHealthBar>("hero's health");
    _healthBar->build();
    _healthBar->follow(hero);
    add(_healthBar.get(), {})->object().setLocalScale(portraitScale);

    _sideFrame = uiScreen()->createSpriteNamed("gHeroSideFrame");
    // The frame's lower edge lies 5 below the portrait's, and the rest of it reaches upwards to
    // hold the abilities.
    add(_sideFrame.get(), {0.0f, _sideFrame->h2() - heroPortraitsprite->h2() - 5.0f, 1.0f});
    uiScreen()->setObjectInteraction(*_sideFrame, {});  // a tap on an empty place is for nobody behind it
    colorSwapMeshFilters = {_sideFrame->meshRenderer()};
    setW(_sideFrame->w());
    setH(_sideFrame->h());

    for (int place = 0; place < 2; ++place) {  // an ability may lie on it
        RVBaseObject* disc = uiScreen()->createSpriteNamed("gRadialFullCircle");
        add(disc, {0.0f, abilityPlace(place, disc->h()), 0.5f});
        RVMeshUtil::setMeshColorOnGameObject(disc->object(), emptyPlace);
    }
}

float UIO_HeroCard::abilityPlace(int place, float height) const {
    // With a portrait of half height 40 and discs 70 high, the places are at 40 + 35 + 15 = 90 and
    // at 90 + 85 = 175, which leaves a gap of 15 between the discs.
    return heroPortraitsprite->h2() + height * 0.5f + abilityGap + static_cast<float>(place) * (height + abilityGap);
}

// The second place is the last: whatever comes later takes it over.
UIO_ActiveAbilityCard& UIO_HeroCard::addAbility(GE_BaseActiveAbility& ability) {
    auto& card = *uiScreen()->createCustomObject<UIO_ActiveAbilityCard>("ability");
    // The card gets its height in build(), and its place depends on that height, so this comes
    // before setLy().
    card.build(ability);
    card.object().setParent(&object());
    card.setLx(0.0f);
    card.setLy(abilityPlace(abilityCardA ? 1 : 0, card.h()));
    (abilityCardA ? abilityCardB : abilityCardA) = &card;
    return card;
}

// The portrait and whatever of the frame no ability covers.
Rect UIO_HeroCard::touchArea() const {
    // For a frame of 100 by 300 with its middle 90 above the card's, the area is 75 by 225 around
    // a point 54 above it. It reaches from 58.5 below to 166.5 above, so it is mostly the top of
    // the frame that is left out.
    const Vec2 size = 0.75f * Vec2(_sideFrame->w(), _sideFrame->h());
    return {x() - size.x * 0.5f, y() + 0.6f * _sideFrame->ly() - size.y * 0.5f, size.x, size.y};
}

float UIO_HeroCard::heightAbovePortrait() const { return _sideFrame->lBorderTop(); }

// from the hero

void UIO_HeroCard::setDead() {
    if (_healthBar) _healthBar->destruct();
    for (const Ref<UIO_ActiveAbilityCard>& card : {abilityCardA, abilityCardB})
        if (card) card->destruct();
    tintPortrait({0.35f, 0.35f, 0.35f, 1.0f});
}

void UIO_HeroCard::warningFlash() {
    tintFrame(hit);
    _healthWarningTimer = 1.0f;
}

void UIO_HeroCard::shieldFlash() {
    tintFrame(Palette::gcol_btnBlue);
    _healthWarningTimer = 1.0f;
}

void UIO_HeroCard::showDamage(const Color& color) {
    // The colour's alpha is the strength of the tint, not a transparency: 0, as hideDamage()
    // passes it, gives plain white, and 1 gives the full colour.
    tintPortrait(mix(Palette::white, {color.r, color.g, color.b, 1.0f}, color.a));
}

void UIO_HeroCard::tintPortrait(const Color& color) {
    if (color == portraitColor || !heroPortraitsprite) return;
    portraitColor = color;
    RVMeshUtil::setMeshColorOnGameObject(heroPortraitsprite->object(), color);
}

void UIO_HeroCard::onStep() {
    RVBaseObject::onStep();
    // Set again on every step, this outweighs the fading below, so the frame of a card without a
    // hero stays half red.
    if (!heroUnit) _healthWarningTimer = 0.5f;
    const bool isBright = isSelected() || isCurrentlyDown;
    const Color resting =
        isBright ? mix(Palette::gcol_btnTextLabelDarkBlue, Palette::gcol_btnBlue, 0.1f) : Palette::gcol_deepBlue;
    tintFrame(mix(resting, hit, _healthWarningTimer));
    // From 1 it takes ten units of deltaP to fade out, and it stops at 0 so that the mix never
    // goes beyond the resting colour.
    _healthWarningTimer = std::max(_healthWarningTimer - 0.1f * RVTime::deltaP, 0.0f);
}

void UIO_HeroCard::onDestroy() {
    // The hero may have been given another card since, and that link must stay.
    if (heroUnit && heroUnit->heroCard == this) heroUnit->heroCard = nullptr;
}
