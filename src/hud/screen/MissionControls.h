// What moves a mission along: the button that calls the next wave, fast-forward, and the pause with its panel.
#pragma once

class UI_Screen_Gameplay;

class MissionControls {
public:
    explicit MissionControls(UI_Screen_Gameplay& screen) : screen(screen) {}

    void onOpen();  // the wave's button, beside the screen's cashWaveFrame(), and fast-forward, above its hqBadge()
    void onStep();  // each frame, in pauses as well
    void onClose();

    void showFastForward();  // the HQ has landed
    void EnableFF(bool on);
    void pauseGame();   // and opens the panel
    void resumeGame();  // and closes it

private:
    UI_Screen_Gameplay& screen;
};
