// What a battle has only one of: it goes its own way, and when it finds nobody to fight, it turns on the HQ.
#pragma once

#include "battle/core/GE_BaseEnemy.h"

class Menace : public GE_BaseEnemy {
public:
    void init() override;
    void updateNearTargets() override;
};
