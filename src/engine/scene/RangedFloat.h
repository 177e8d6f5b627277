// A range of numbers, from which one can be drawn. Templates say "3", or the lowest and the highest: "3 5".
#pragma once

#include <algorithm>
#include <string_view>

#include "engine/math/Random.h"

struct FieldText;

struct RangedFloat {
    float m_min = 0.0f, m_max = 0.0f;

    RangedFloat() = default;
    RangedFloat(float a, float b) : m_min(std::min(a, b)), m_max(std::max(a, b)) {}

    float GetRandomValue() const { return Random::between(m_min, m_max); }
};
std::string_view readField(const FieldText& given, RangedFloat& value);
