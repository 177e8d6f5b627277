// The title: the hero before the horde, and the way into the game.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UIO_DisplaySettings;

class UI_Screen_MainMenu : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;  // closes what is open, or asks whether to quit
    void onStep() override;

    // for buttons that this title does without
    void openDisplaySettings();  // and closes them
    void QuitGame();
    void manageTeam();
    void followLink(const std::string& address);
    void confirmDevMenu(bool wanted);  // the developers' console

private:
    void createButtons();
    void createScene();
    void createVersionLabel();
    void startGame();

    Ref<RVBaseObject> btnStart;
    Ref<RVSpriteString> _vnum;
    Ref<UIO_DisplaySettings> _displaySettings;  // none unless they are open
};
