/*
 * Turns numbers into text for the player, with separators, as a percentage or rounded.
 */
#include "framework/tools/Figures.h"

#include <cmath>
#include <fmt/format.h>

std::string moneyText(int amount) {
    std::string text = std::to_string(amount);
    // Goes from right to left: 1234567 gets a comma at 4, then at 1. The limit of 1 for negative
    // amounts keeps -123 from reading "-,123".
    for (int place = static_cast<int>(text.size()) - 3; place > (amount < 0 ? 1 : 0); place -= 3)
        text.insert(static_cast<size_t>(place), 1, ',');
    return text;
}

std::string wholeText(float value) { return fmt::format("{}", std::nearbyint(value) + 0.0f); }  // never "-0"

std::string percentText(float share) { return wholeText(share * 100.0f) + "%"; }

std::string exactText(float value) {
    constexpr float sixDigits = 100000.0f;
    if (std::abs(value) >= sixDigits) return wholeText(value);
    return fmt::format("{:.6g}", value);  // a tenth of a float may be 9.999999%
}
