// Holds the encyclopedia, which is reached from the level select.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_Encyclopedia : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;
};
