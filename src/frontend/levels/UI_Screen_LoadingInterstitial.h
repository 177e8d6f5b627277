// Stands between the menus and a mission, for long enough to read the brief.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

// Its custom input says what comes next: "game_normal" for the driver's current mission, or the key of a screen.
class UI_Screen_LoadingInterstitial : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void createScreenArrangement() override;
    void onStep() override;

private:
    void goOn();

    float _pendingTimer = 0.0f;  // seconds waited
    bool isWaiting = false;
};
