// The screen over the battle: shows money, waves, the HQ and the heroes, and turns taps into orders.
//
// It opens when a mission begins. Whoever has something to show in the battle finds it as BattleHud::instance().
#pragma once

#include "battle/field/BattleHud.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "hud/screen/EndOfMatch.h"
#include "hud/screen/MissionControls.h"
#include "hud/screen/TowerMenus.h"

class GE_BaseUnit;

class UI_Screen_Gameplay : public UI_Screen_BaseBruntkeepMenuScreen, public BattleHud {
public:
    static UI_Screen_Gameplay* instance() { return _instance.get(); }

    // life
    void init(RVCoreSystem* parentSystem) override;
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void destructObjects() override;
    void goBackHandler() override;
    void onStep() override;

    // what stays all mission long; none once the match is decided
    RVBaseObject* cashWaveFrame() const {
        return _cashWaveBG.get();
    }                                                             // in the upper right corner, beside the pause button
    RVBaseObject* hqBadge() const { return _hqLogoOuter.get(); }  // in the lower right corner

    void resetSelectionUI();  // menus and marks of the selected unit go

    // from the battle
    RVUIScreenBase* screen() override { return this; }
    void updateWaveNum(int current, int total) override;
    void activateHQHealthBar() override;
    void openPauseMenu() override { missionControls.pauseGame(); }
    void EnableFF(bool on) override { missionControls.EnableFF(on); }
    void setEndMatch(bool won, int rating) override { endOfMatch.setEndMatch(won, rating); }

private:
    void createTopBar();
    void createHQBadge();
    void showMoney();
    void followSelection();

    inline static Ref<UI_Screen_Gameplay> _instance;

    TowerMenus towerMenus{*this};
    MissionControls missionControls{*this};
    EndOfMatch endOfMatch{*this};

    Ref<RVBaseObject> _cashWaveBG;
    Ref<RVSpriteString> _waveDisplay, _moneyDisplayObj;
    int shownMoney = -1;  // rewritten only when it changes
    Ref<RVBaseObject> _hqLogoOuter;
    Ref<GE_BaseUnit> selectedUnit;  // whose menu or card shows it; none for several
};
