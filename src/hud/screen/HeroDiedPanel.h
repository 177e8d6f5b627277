// A hero has fallen: time stands still until the player has taken leave of him.
#pragma once

#include "frontend/widgets/UIO_BaseDeadCell.h"

class UI_Screen_Gameplay;

class HeroDiedPanel {
public:
    explicit HeroDiedPanel(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onStep();  // in pauses as well

    void OpenHeroDiedPanel(const HeroRecord& hero);
    void closeHeroDiedPopup();
    bool isOpen() const { return bool(panel); }

private:
    UI_Screen_Gameplay& screen;
    Ref<UIO_BaseDeadCell> panel;
    bool stopsTime = false;
};
