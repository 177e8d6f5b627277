// A hero's card at the left edge: his portrait in a ring of health, and above it the places of his abilities.
#pragma once

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/field/BattleHud.h"
#include "hud/widgets/UIO_BaseSelectableHUDElement.h"

class UIO_ActiveAbilityCard;
class UIO_HQHealthBar;

class UIO_HeroCard : public UIO_BaseSelectableHUDElement, public HeroCardDisplay {
public:
    void build(GE_BaseHero& hero);                                     // its place is the portrait's middle
    UIO_ActiveAbilityCard& addAbility(GE_BaseActiveAbility& ability);  // there are places for two
    Rect touchArea() const;                                            // in the world
    float heightAbovePortrait() const;                                 // up to the card's upper edge

    Ref<GE_BaseHero> heroUnit;
    Ref<UIO_ActiveAbilityCard> abilityCardA, abilityCardB;

    // from the hero
    void setDead() override;
    void warningFlash() override;
    void shieldFlash() override;
    void showDamage(const Color& color) override;
    void hideDamage() override { showDamage({0.0f, 0.0f, 0.0f, 0.0f}); }

    void onStep() override;
    void onDestroy() override;

private:
    void setColor(const Color&) override {}  // it mixes its own every frame
    void tintFrame(const Color& color) { UIO_BaseSelectableHUDElement::setColor(color); }
    void tintPortrait(const Color& color);
    float abilityPlace(int place, float height) const;  // above the portrait's middle

    Ref<RVBaseObject> heroPortraitsprite, _sideFrame;
    Ref<UIO_HQHealthBar> _healthBar;
    Color portraitColor;
    float _healthWarningTimer = 0.0f;  // 1 as he is hit, then down to 0
};
