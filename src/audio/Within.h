// Reads a number that has limits: readWithin(f, "throttle", throttle, 0, 100).
#pragma once

#include <fmt/format.h>
#include <string>

#include "engine/scene/Fields.h"
#include "engine/scene/RangedFloat.h"

// Puts limits on a field without changing how its number is parsed. readWithin() wraps the
// caller's variable by reference, and Fields then reaches the readField() below, which parses into
// a copy and writes it back once it holds. A range holds when both its ends do.
template <class Number>
struct Within {
    Number& value;
    float least, most;
    std::string expected;

    bool holds(float number) const { return number >= least && number <= most; }
    bool holds(int number) const { return holds(static_cast<float>(number)); }
    bool holds(const RangedFloat& range) const { return holds(range.m_min) && holds(range.m_max); }
};

template <class Number>
Expected readField(const FieldText& given, Within<Number>& limited) {
    Number read = limited.value;
    if (const Expected expected = readField(given, read); !expected.empty()) return expected;
    // With limits 0 and 100, a given 120 answers "0 to 100" and leaves the value as it was.
    if (!limited.holds(read)) return limited.expected = fmt::format("{} to {}", limited.least, limited.most);
    limited.value = read;
    return {};
}

template <class Number>
void readWithin(Fields& f, std::string_view name, Number& value, float least, float most) {
    Within<Number> limited{value, least, most, {}};
    f(name, limited);
}
