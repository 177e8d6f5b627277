// Small parts of the HUD: what has a name of its own, and no more to do than any drawn thing.
#pragma once

#include <string>

#include "framework/sprites/RVBaseObject.h"

class UIO_SelectionRing : public RVBaseObject {};          // under the buttons of a tower's menu
class UIO_CashWaveDisplay : public RVBaseObject {};        // the frame of the counters
class UIO_ScreenHUDEffectorIcon : public RVBaseObject {};  // tells what works on a unit

// Something that the panel at the lower edge says.
struct UID_HUDMSG {
    bool willAutoExpire = true;
    float lifespan = 160.0f;  // seconds left
    std::string msg;
};
