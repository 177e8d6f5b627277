// One of the service's two buttons on the game's menus. It is its anchor's child: it stands, moves, hides and goes with
// it, and the menu that the anchor lies on hears when it is pressed.
#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "framework/sprites/RVBaseObject.h"

class ServiceButton {
public:
    ServiceButton(std::string_view sprite, std::function<void()> act) : sprite(sprite), act(std::move(act)) {}

    // Returns the button if it is new. One that is there stays as it is; without an anchor it goes.
    RVBaseObject* setAnchor(SceneObject* anchor, bool hasShadow);

private:
    std::string_view sprite;
    std::function<void()> act;
    Ref<RVBaseObject> button;
};
