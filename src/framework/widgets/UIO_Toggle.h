// A box to tick, with a text beside it that can be touched as well.
#pragma once

#include <functional>
#include <string_view>

#include "framework/sprites/RVBaseObject.h"

class ListScroll;
class UIO_RichText;

class UIO_Toggle : public RVBaseObject {
public:
    // The text wraps within the width. On a page that moves, its scroll hears of the touches.
    void build(std::string_view label, float width, ListScroll* scroll = nullptr);

    bool isOn() const { return on; }
    void setOn(bool isOn);                    // onChange is not told
    std::function<void(bool isOn)> onChange;  // by the player

private:
    bool on = false;
    Ref<RVBaseObject> box;
    Ref<UIO_RichText> text;
};
