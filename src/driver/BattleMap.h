// What the game's driver asks of the battle. The battle's own map answers; this one has no battle, and does nothing.
#pragma once

#include "framework/screens/RVCoreSystem.h"

class BattleMap : public RVCoreSystem {
public:
    virtual void checkMissionParameters() {}  // each frame of a running mission: is it won or lost?
    virtual void openPauseMenu() {}           // as if the player had paused
    virtual void showLights(bool) {}

    // What is painted on the ground is lost with the graphics driver, so it is kept aside while the game is away.
    virtual void StoreGroundTexturesInBmp() {}
    virtual void setGroundRestoreNeeded() {}
};
