// What moves a mission along: the button that calls the next wave, fast-forward, and the pause with its panel.
#pragma once

#include "framework/screens/RVSpriteString.h"
#include "framework/screens/RVUIInteraction.h"
#include "framework/screens/UIO_SlicedPanel.h"

class UI_Screen_Gameplay;

class MissionControls {
public:
    explicit MissionControls(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onOpen();
    void onStep();
    void onClose();

    // time
    void showFastForward();  // the HQ has landed
    void EnableFF(bool on);
    void pauseGame();  // and opens the menu; nothing unless the mission runs
    void openPauseMenu();
    void resumeGame();  // and closes it

    void placeNextWaveButton();  // left of the waves and the money
    void placeFastForward();     // above the HQ's badge
    void waveSkip();             // nobody of this wave is left

private:
    void stepNextWaveButton();
    void createNextWaveButton();
    void blink();

    void createFastForwardBadge();
    void holdFastForward(const RVUIInteraction& touch);

    void createPausePanel();
    void createOptionsButton();
    void removePausePanel();
    void quit();  // an endless mission ends with its rating

    UI_Screen_Gameplay& screen;
    Ref<RVBaseObject> nextWaveButton;
    Ref<RVSpriteString> countdown;
    float secondsToBlink = 0.0f;
    bool isBright = false;

    Ref<RVBaseObject> fastForwardBadge;  // time runs fast for as long as it is held
    Ref<RVBaseObject> fastForwardRing;   // until then
    bool isFast = false;

    Ref<UIO_SlicedPanel> pausePanel;
    Ref<RVBaseObject> optionsButton;
};
