// Values of an enumeration by name and back, for every enumeration that has an enumNames beside it.
#pragma once

#include <optional>
#include <string_view>

#include "engine/resources/Xml.h"

template <class Enum>
constexpr std::string_view nameOf(Enum value) {  // empty for a value without one
    constexpr auto names = enumNames(Enum{});
    const auto index = static_cast<size_t>(value);
    return index < names.size() ? names[index] : std::string_view();
}

template <class Enum>
constexpr std::optional<Enum> valueNamed(std::string_view name) {
    int index = 0;
    for (const std::string_view candidate : enumNames(Enum{})) {
        if (candidate == name) return static_cast<Enum>(index);
        ++index;
    }
    return std::nullopt;
}

template <class Enum>
std::optional<Enum> valueWritten(std::string_view nameOrNumber) {
    const auto number = static_cast<Enum>(parseInt(nameOrNumber).value_or(-1));
    return nameOf(number).empty() ? valueNamed<Enum>(nameOrNumber) : number;
}
