// Large buttons for developers: everything unlocked, a full team, money, or nothing at all. No other screen leads here.
#pragma once

#include "framework/tools/Palette.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_DevMenu : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void createScreenArrangement() override;
    void goBackHandler() override;
    void onStep() override;

private:
    RVBaseObject& addButton(std::string_view label, float row, std::function<void()> act, float side = 0.0f,
                            const Color& color = Palette::gcol_btnBlue);
    void createKeepDataButtons(float row);

    Ref<RVBaseObject> _whitesquare;  // flashes whenever something was done
    bool _squaredelay = false;       // since this frame
};
