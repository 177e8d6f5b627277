// The HQ's badge in the lower right corner: its health, and an alarm when it is in danger. A tap shows the HQ.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class UI_Screen_Gameplay;

class HQBadge {
public:
    explicit HQBadge(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onOpen();
    void onStep();  // in pauses as well
    void place();   // in its corner

    void activateHQHealthBar();  // it has landed; until then the badge is hidden
    void flashHQDamage();
    RVBaseObject* object() const { return badge.get(); }

private:
    void warn();

    UI_Screen_Gameplay& screen;
    Ref<RVBaseObject> badge;
    Ref<RVBaseObject> warning;
    float damageFlash = 0.0f;  // 1 as it is hit, then down to 0
    float secondsOfWarning = 0.0f;
};
