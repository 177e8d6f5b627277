// Heals other enemies, and harms everybody else.
#pragma once

#include "battle/core/weapons/GE_BaseWeapon.h"

class GE_Syringe : public GE_BaseWeapon {
public:
    void fields(Fields& f) override;
    void dischargeRound(GE_BaseUnit* target) override;

    float healing = 0.0f;  // of a patient's full health, a round
};
