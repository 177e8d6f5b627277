// The panel at the lower edge: says something for a while, or what an ability does that is about to be used.
#pragma once

#include <string>
#include <string_view>

#include "framework/screens/RVSpriteString.h"
#include "hud/widgets/HudParts.h"

class UI_Screen_Gameplay;

class HudMessages {
public:
    explicit HudMessages(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onOpen();
    void onStep();  // while the game isn't paused

    // While another one is shown, it waits until that has faded; only one waits. What stands there already stays
    // longer. What an ability does gives way at once, and returns.
    void setCustomHUDMSG(std::string_view text, float seconds);
    bool hasCustomHUDMSG() const { return !current.msg.empty(); }
    void clearMSGTimers() {
        current.lifespan = 0.0f;
        waiting = {};
    }
    bool isVisible() const { return opacity > 0.0f; }

private:
    bool hasRoom() const;  // for the next message
    bool showText();
    void write(const std::string& text);
    void fade(bool in);

    UI_Screen_Gameplay& screen;
    Ref<RVBaseObject> panel;
    Ref<RVSpriteString> label;
    UID_HUDMSG current, waiting;
    std::string writtenText;  // on the panel
    float opacity = 0.0f;
};
