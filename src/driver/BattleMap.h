// What the game's driver asks of the battle. The battle's own map answers; this one has no battle, and does nothing.
#pragma once

#include <string_view>

#include "framework/screens/RVCoreSystem.h"

class BattleMap : public RVCoreSystem {
public:
    // from the menus into a battle, and back
    virtual bool loadMapAndMission(std::string_view /*map*/, std::string_view /*missionPath*/) { return false; }
    virtual void setTutorialMode(bool) {}
    virtual void hideSpawnPlacements() {}  // the script drops the heroes later
    virtual void spawnRevuriza(bool /*recommendedTeam*/) {}
    virtual void beginMission() {}
    virtual int suspendMission() { return 0; }  // it is decided; returns the number of its wave
    virtual void clearMap() {}
    virtual void closeGame() {}  // and nobody is mourned any longer

    virtual void openPauseMenu() {}  // as if the player had paused
    virtual void EnableFF(bool) {}   // fast-forward
    virtual void showLights(bool) {}

    // What is painted on the ground is lost with the graphics driver, so it is kept aside while the game is away.
    virtual void StoreGroundTexturesInBmp() {}
    virtual void setGroundRestoreNeeded() {}
};
