// The first screen: loads the game behind a growing bar, and says so if that goes wrong.
#pragma once

#include "engine/routines/Routine.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_PreGameLoading : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void createScreenArrangement() override;
    void closeScreen() override;    // from here on the pointer is the game's own
    void goBackHandler() override;  // leaves a game that cannot start
    void onStep() override;

private:
    void playTune() const override {}  // it is still to be loaded
    void showProgress(float share);
    void showFailure(std::string_view reason);

    RoutineRef GEmainLoading;
    Ref<RVBaseObject> loadingBar;
    float barW = 0.0f;
};
