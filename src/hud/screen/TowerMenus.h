// The menu around the selected tower: what can be built there, and what can be done with what stands there.
#pragma once

class GE_BaseTower;
class UI_Screen_Gameplay;

class TowerMenus {
public:
    explicit TowerMenus(UI_Screen_Gameplay& screen) : screen(screen) {}

    void onOpen();
    void onStep();  // each frame, in pauses as well
    void onClose();

    void setTowerSelection(GE_BaseTower& tower);  // it has become the only selected unit
    void closeMenu();                             // the selection has changed
    bool isOpen() const { return false; }

private:
    UI_Screen_Gameplay& screen;
};
