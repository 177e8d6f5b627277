// Whole numbers that stop at their limits instead of turning into something else.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

constexpr int saturated(int64_t value) {
    return static_cast<int>(
        std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Without the fraction; 0 for what is no number.
inline int saturated(double value) {
    if (std::isnan(value)) return 0;
    return static_cast<int>(
        std::clamp<double>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

constexpr int saturatedSum(int a, int b) { return saturated(int64_t{a} + b); }
