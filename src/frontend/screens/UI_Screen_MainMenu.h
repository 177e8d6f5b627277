// The title: the hero before the horde, and the way into the game.
#pragma once

#include "frontend/screens/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_MainMenu : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;  // closes what is open, or asks whether to quit

private:
    void createButtons();
    void createScene();
    void createVersionLabel();

    void startGame(RVUIInteraction& interaction);
    void creditsMenu(RVUIInteraction& interaction);
    void showVersion(RVUIInteraction& interaction);

    Ref<RVBaseObject> btnStart;
    Ref<RVSpriteString> _vnum;
};
