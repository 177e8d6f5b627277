// Names and codes without a difference between "A" and "a", the same whatever the device's language thinks of an "I".
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

inline std::string lowerCase(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](char letter) {
        return 'A' <= letter && letter <= 'Z' ? static_cast<char>(letter + ('a' - 'A')) : letter;
    });
    return lower;
}
