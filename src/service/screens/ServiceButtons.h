// The service's two buttons on the game's own menus: to the player's account, and to his letters.
#pragma once

#include <functional>

#include "service/screens/HubScreen.h"

class ServiceButtons : public HubScreen {
public:
    static constexpr std::string_view key = "serviceButtons";

    void setProfile(bool isShown, bool hasShadow);
    void setInbox(bool isShown, bool hasShadow);

    std::function<void()> openProfile, openInbox;

    void createScreenArrangement() override;
    bool handleDown(int finger, Vec3 position) override;  // not below a pop-up of the menus

private:
    struct Look {
        bool isShown = false, hasShadow = false;
    };
    void change(Look& button, Look wanted);
    RVBaseObject& addButton(std::string_view sprite, const Look& look, Vec2 corner, Vec2 shift,
                            std::function<void()> open);

    Look profile, inbox;
};
