// What fights for the player without being a hero or a tower: helicopters, drones, mines that guard somebody.
#pragma once

#include "battle/core/units/GE_BaseUnit.h"

class GE_BaseSupportVehicle : public GE_BaseUnit {
public:
    Ref<GE_BaseUnit> spawnerUnit;  // who called it
    float supportTimer = 0.0f;     // seconds that it stays

    void init() override;
    void updateTotalTargets() override;  // all enemies
    virtual void activateDefense(GE_BaseUnit* /*attacker*/) {}  // whom it guards was hit
};
