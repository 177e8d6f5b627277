// Tells the player, in the middle of a battle, what has just been unlocked. The game stands still until it is closed.
#pragma once

#include <string_view>

#include "framework/screens/RVUIInteraction.h"

class UIO_SlicedPanel;

class UIO_TipBox : public RVBaseObject {
public:
    void setTip(std::string_view unlockType, std::string_view unlockName, std::string_view body,
                std::string_view icon = "");
    void closeTip();

private:
    UIO_SlicedPanel& createFrame(std::string_view unlockType, std::string_view unlockName);
    const RVBaseObject& createCloseButton(UIO_SlicedPanel& frame);
};
