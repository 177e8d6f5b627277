// A coin that lies about. The first hero who touches it has it.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class GE_CashLoot : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void collect();

private:
    float _lootTimer = 20.0f;  // seconds until it shrinks away
};
