// What this device can show. Nobody knows before it has tried, so each starts in the best class; one whose frames came
// late in a battle plays the next a class lower. A new version of the game tries again.
#pragma once

#include "driver/GE_Main.h"

class DeviceClass {
public:
    static void takeStored();
    static void set(GE_Main::performanceSetting setting);

    static void addFrame(float seconds);  // of a battle
    static void stepDownIfTooSlow();      // before the next

private:
    static bool wasTooSlow();

    inline static int frames = 0, lateFrames = 0;
};
