// A boss doesn't go quietly: explosions run over it while it dissolves.
#pragma once

#include "engine/math/Math.h"

class DeathThroes {
public:
    void step(Vec3 middle, Vec3 size);

private:
    float secondsToNext = 0.0f;
};
