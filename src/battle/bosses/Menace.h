// A boss, or a part of one: it keeps to no path, and when it finds nobody to fight, it turns on the HQ.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"

class Menace : public GE_BaseEnemy {
public:
    void init() override;
    void updateNearTargets() override;
};
