// A dark strip across the screen with the name of a boss who has been defeated.
#pragma once

#include <string_view>

#include "framework/sprites/RVBaseObject.h"

class UI_Screen_Gameplay;

class BossBanner {
public:
    explicit BossBanner(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onStep();  // in pauses as well
    void onClose();

    void setBossDefeated(std::string_view name);  // a second boss lengthens the first one's glory
    void fadeOut() { secondsLeft = 0.0f; }

private:
    UI_Screen_Gameplay& screen;
    Ref<RVBaseObject> strip;
    float secondsLeft = 0.0f;
    float opacity = 0.0f;
};
