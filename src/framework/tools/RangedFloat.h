// A range of numbers, from which one can be drawn.
#pragma once

#include <algorithm>

#include "engine/math/Random.h"

struct RangedFloat {
    float m_min = 0.0f, m_max = 0.0f;

    RangedFloat() = default;
    RangedFloat(float a, float b) : m_min(std::min(a, b)), m_max(std::max(a, b)) {}

    float GetRandomValue() const { return Random::between(m_min, m_max); }
};
