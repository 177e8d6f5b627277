// The screen over the battle: shows money, waves, the HQ and the heroes, and turns taps into orders.
//
// It opens when a mission begins. Whoever has something to show in the battle finds it as BattleHud::instance(). Each
// of its parts has a file of its own; the screen gives them their turn in the frame.
#pragma once

#include "battle/field/BattleHud.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "hud/screen/BossBanner.h"
#include "hud/screen/EndOfMatch.h"
#include "hud/screen/HQBadge.h"
#include "hud/screen/HeroCards.h"
#include "hud/screen/HeroDiedPanel.h"
#include "hud/screen/HudMessages.h"
#include "hud/screen/MissionControls.h"
#include "hud/screen/TowerMenus.h"
#include "hud/widgets/UIO_UnitDisplayPanel.h"

class GE_BaseUnit;
class UIO_TipBox;

class UI_Screen_Gameplay : public UI_Screen_BaseBruntkeepMenuScreen, public BattleHud {
public:
    static UI_Screen_Gameplay* instance() { return _instance.get(); }

    // life
    ~UI_Screen_Gameplay() override { BattleHud::close(*this); }
    void init(RVCoreSystem* parentSystem) override;
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void destructObjects() override;
    void goBackHandler() override;
    void reviveHero(std::string_view heroName) override;
    bool handleHover(int finger, Vec3 position) override;
    void onStep() override;
    void onDestroy() override { BattleHud::close(*this); }

    // what stays all mission long; none once the match is decided
    RVBaseObject* cashWaveFrame() const { return _cashWaveBG.get(); }  // in the upper right corner
    RVBaseObject* hqBadge() const { return badge.object(); }           // in the lower right corner

    // What lies at a left or lower edge (-1), a right or upper one (1), stays there when the screen changes its size.
    void keepAtEdge(RVBaseObject& part, Vec2 edge) { edgeParts.push_back({part, edge}); }

    // Room for what comes and goes: between the counters and the messages, and left of the badges if it hangs that low.
    static constexpr float topBar = 88.0f, messageHeight = 95.0f;  // from the screen's edges
    float rightOfRoom(float lowerEdge) const;
    float badgesBottom() const;  // above the lower edge: a narrow screen has no room for them beside the panels there

    void resetSelectionUI();  // menus and marks of the selected unit go

    // from the battle
    RVUIScreenBase* screen() override { return this; }
    void updateHUDItemLocationOnMapItem(Vec3 place, RVBaseObject& item, const Pin& pin) override;  // MapPins.cpp
    void updateWaveNum(int current, int total) override;
    void setCustomHUDMSG(std::string_view text, float seconds) override { messages.setCustomHUDMSG(text, seconds); }
    bool hasCustomHUDMSG() const override { return messages.hasCustomHUDMSG(); }
    void clearMSGTimers() override { messages.clearMSGTimers(); }
    void showTechTip(int techLevel, bool isNew) override;
    void techUnlocked(std::string_view title, std::string_view name, std::string_view description,
                      std::string_view icon);
    void setBossDefeated(std::string_view name) override;
    void activateHQHealthBar() override;
    void flashHQDamage() override { badge.flashHQDamage(); }
    void addHeroCard(GE_BaseHero& hero) override { heroCards.addHeroCard(hero); }
    void addHeroAbilityCards(GE_BaseHero& hero) override { heroCards.addHeroAbilityCards(hero); }
    void HeroAbilityHotkey(int hero, bool abilityA) override { heroCards.HeroAbilityHotkey(hero, abilityA); }
    void OpenHeroDiedPanel(const HeroRecord& hero) override { heroDied.OpenHeroDiedPanel(hero); }
    const RVBaseObject* firstAbilityCard(const GE_BaseHero& hero) const override {
        return heroCards.firstAbilityCard(hero);
    }
    void pauseGame() override { missionControls.pauseGame(); }
    void resumeGame() { missionControls.resumeGame(); }
    void EnableFF(bool on) override { missionControls.EnableFF(on); }
    void waveSkip() { missionControls.waveSkip(); }

    // the end
    void setEndMatch(bool won, int rating) override { endOfMatch.setEndMatch(won, rating); }
    void fadeBossBanner() { bossBanner.fadeOut(); }
    Color uiColor() const { return endOfMatch.uiColor(); }
    Color uiBgColor() const { return endOfMatch.uiBgColor(); }

private:
    void playTune() const override {}  // the battle chooses it
    void createTopBar();
    void createUnitDisplay();
    void placeUnitDisplay();
    void grantTechLevel();
    void followEdges();
    void describeUnit();
    void showMoney();
    void followSelection();

    inline static Ref<UI_Screen_Gameplay> _instance;

    HeroCards heroCards{*this};
    HeroDiedPanel heroDied{*this};
    HudMessages messages{*this};
    HQBadge badge{*this};
    BossBanner bossBanner{*this};
    TowerMenus towerMenus{*this};
    MissionControls missionControls{*this};
    EndOfMatch endOfMatch{*this};

    struct EdgePart {
        Ref<RVBaseObject> part;
        Vec2 edge;
    };
    std::vector<EdgePart> edgeParts;
    Vec2 sizeBefore{};

    Ref<RVBaseObject> _cashWaveBG;
    Ref<RVSpriteString> _waveDisplay, _moneyDisplayObj;
    int shownMoney = -1;  // rewritten only when it changes
    Ref<UIO_UnitDisplayPanel> unitDisplay;
    Ref<UIO_TipBox> _tipBox;
    Ref<GE_BaseUnit> selectedUnit;  // whose menu is open; none for several
};
