// Asks how hard a new game is to be. Who goes back has not begun one.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_Difficulty : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;
};
