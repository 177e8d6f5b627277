// A component beside a control of a screen, which hears what the player does with it.
#pragma once

class ControlListener {
public:
    virtual void onClicked() {}
    virtual void onChanged() {}  // a toggle, to either value

protected:
    ~ControlListener() = default;
};
