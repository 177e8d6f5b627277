// What follows a decided match: a moment of joy or grief, then the panels with the reward and the experience.
#pragma once

class UI_Screen_Gameplay;

class EndOfMatch {
public:
    explicit EndOfMatch(UI_Screen_Gameplay& screen) : screen(screen) {}

    void onOpen();
    void onStep();  // each frame, in pauses as well
    void onClose();

    void setEndMatch(bool won, int rating);
    bool goOn();  // the back key presses CONTINUE; false without a panel

private:
    UI_Screen_Gameplay& screen;
};
