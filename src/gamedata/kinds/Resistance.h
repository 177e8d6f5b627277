// How players read what a unit's armour keeps off.
#pragma once

#include <algorithm>
#include <cmath>

// In percent, from the share of such damage that hurts the unit. Nobody is shown to be invulnerable.
inline int resistancePercent(float damageMultiplier) {
    constexpr float most = 99.0f;
    return static_cast<int>(std::min(std::nearbyint((1.0f - damageMultiplier) * 100.0f), most));
}
