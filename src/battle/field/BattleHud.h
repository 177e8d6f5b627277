// What the battle tells the screen over it. Battles run without a screen as well: then a silent one listens.
#pragma once

#include <memory>
#include <string_view>

#include "engine/math/Math.h"

class GE_BaseHero;
class GE_HeroDataFile;
class RVBaseObject;
class RVUIScreenBase;

class BattleHud {
public:
    static BattleHud& instance();
    virtual ~BattleHud() = default;

    // To create markers on that follow something in the battle; none without a screen.
    virtual RVUIScreenBase* screen() { return nullptr; }
    struct Pin {
        Vec3 offset;  // on the screen
        bool keepInFrame = false;
        bool hideInCenter = false, hideOutOfCenter = false;
    };
    virtual void updateHUDItemLocationOnMapItem(Vec3, RVBaseObject&, const Pin&) {}

    // messages
    virtual void setCustomHUDMSG(std::string_view, float /*seconds*/) {}
    virtual bool hasCustomHUDMSG() const { return false; }
    virtual void clearMSGTimers() {}
    virtual void showInvalidPosition(Vec3) {}
    virtual void updateWaveNum(int /*current*/, int /*total*/) {}
    virtual void showTechTip(int /*techLevel*/, bool /*isNew*/) {}
    virtual void setBossDefeated(std::string_view) {}

    // the HQ
    virtual void activateHQHealthBar() {}
    virtual void flashHQDamage() {}

    // heroes and their cards
    virtual void addHeroCard(GE_BaseHero&) {}
    virtual void addHeroAbilityCards(GE_BaseHero&) {}
    virtual void HeroAbilityHotkey(int /*hero*/, bool /*abilityA*/) {}
    virtual void OpenHeroDiedPanel(const std::shared_ptr<GE_HeroDataFile>&) {}
    virtual const RVBaseObject* firstAbilityCard(const GE_BaseHero&) const { return nullptr; }

    // the player's other orders
    virtual void pauseGame() {}     // and open the menu of the pause
    virtual void EnableFF(bool) {}  // fast-forward

    // the end
    virtual void setEndMatch(bool /*won*/, int /*rating*/) {}

protected:
    static void open(BattleHud& hud);  // it hears everything from now on
    static void close(BattleHud& hud);
};

// A hero's card on that screen, as the hero himself uses it.
class HeroCardDisplay {
public:
    virtual ~HeroCardDisplay() = default;
    virtual void setDead() = 0;
    virtual void warningFlash() = 0;
    virtual void shieldFlash() = 0;
    virtual void showDamage(const Color& color) = 0;  // over the portrait
    virtual void hideDamage() = 0;
};
