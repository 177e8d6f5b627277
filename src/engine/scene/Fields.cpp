/*
 * Turns the texts of a template into typed values and logs what does not fit. Each readField
 * returns an empty Expected when it has set the value, or else words for what the text should have
 * been, which complain puts into its message. The readers of several numbers share readNumbers.
 * reportUnknown looks from the other side, for names and texts in the template that no field of
 * the class asks for.
 */
#include "engine/scene/Fields.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <fmt/ranges.h>

#include "engine/log/Log.h"

namespace {

// As many numbers as fit, separated by spaces; none unless the text holds between `least` and all of them.
template <size_t most>
bool readNumbers(std::string_view text, std::array<float, most>& numbers, size_t least = most) {
    size_t count = 0;
    while (!text.empty()) {
        const std::string_view word = takeUpTo(' ', text);
        // Two spaces in a row give an empty word, so "1  2" still reads as two numbers.
        if (word.empty()) continue;
        const std::optional<float> number = parseFloat(word);
        // The check for a full array comes before the write, so one number too many makes the text
        // invalid instead of running past the end. By then the array is partly filled; callers use
        // it only on success.
        if (!number || count == most) return false;
        numbers[count++] = *number;
    }
    return count >= least;
}

}  // namespace

Expected readField(const FieldText& given, bool& value) {
    // Bad text leaves the value as it was, so a default set by the class survives; the number
    // readers below do the same.
    if (given.text != "true" && given.text != "false") return "true or false";
    value = given.text == "true";
    return {};
}

Expected readField(const FieldText& given, int& value) {
    const std::optional<int> number = parseInt(given.text);
    if (!number) return "a whole number";
    value = *number;
    return {};
}

Expected readField(const FieldText& given, float& value) {
    const std::optional<float> number = parseFloat(given.text);
    if (!number) return "a number";
    value = *number;
    return {};
}

Expected readField(const FieldText& given, std::string& value) {
    value = given.text;
    return {};
}

Expected readField(const FieldText& given, Vec2& value) {
    std::array<float, 2> numbers{};
    if (!readNumbers(given.text, numbers)) return "two numbers";
    value = {numbers[0], numbers[1]};
    return {};
}

Expected readField(const FieldText& given, Vec3& value) {
    std::array<float, 3> numbers{};
    if (!readNumbers(given.text, numbers)) return "three numbers";
    value = {numbers[0], numbers[1], numbers[2]};
    return {};
}

Expected readField(const FieldText& given, Quat& value) {
    Vec3 degrees;
    if (!readField(given, degrees).empty()) return "three angles in degrees";
    value = fromEuler(degrees);
    return {};
}

Expected readField(const FieldText& given, Color& value) {
    constexpr Expected expected = "three or four numbers from 0 to 1, or #rrggbb";
    // The last channel starts at 1 and three numbers are enough, so "1 0 0" gives an opaque red.
    std::array<float, 4> channels{0.0f, 0.0f, 0.0f, 1.0f};
    if (given.text.starts_with('#')) {
        const std::string_view digits = given.text.substr(1);
        uint32_t code = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        // All three tests are needed: from_chars stops quietly at the first character that is no
        // hex digit, and it would take "ff8" as a complete number.
        if (error != std::errc() || end != digits.data() + digits.size() || digits.size() != 6) return expected;
        // Red sits in the highest byte, so the shifts are 16, 8 and 0: #ff8000 gives 255, 128 and
        // 0, which become 1, about 0.5 and 0.
        for (int channel = 0; channel < 3; ++channel)
            channels[static_cast<size_t>(channel)] = static_cast<float>(code >> (16 - 8 * channel) & 0xff) / 255.0f;
    } else if (!readNumbers(given.text, channels, 3)) {
        return expected;
    }
    value = {channels[0], channels[1], channels[2], channels[3]};
    return {};
}

Expected readField(const FieldText& given, Rect& value) {
    std::array<float, 4> numbers{};
    if (!readNumbers(given.text, numbers)) return "x, y, width and height";
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return {};
}

Expected readField(const FieldText& given, Layer& value) {
    if (given.text.empty()) return "the name of a layer";
    value = Layer(given.text);
    return {};
}

Expected readField(const FieldText& given, LayerMask& value) {
    std::string_view text = given.text;
    // Emptied first, so the text replaces the former layers instead of adding to them; an empty
    // text means no layer and is no error.
    value = {};
    while (!text.empty())
        if (const std::string_view name = takeUpTo(' ', text); !name.empty()) value.add(Layer(name));
    return {};
}

Expected readField(const FieldText& given, Ref<SceneObject>& value) {
    // The nearest match wins: the object itself, then what it finds from its own place, then the
    // root of the copy, then a search from that root. A name used twice in a template thus means
    // the one close to the object.
    if (given.text == "." || given.text == given.object.name())
        value = given.object;
    else if (SceneObject* nearby = given.object.find(given.text))
        value = nearby;
    else if (given.text == given.copyRoot.name())
        value = given.copyRoot;
    else
        value = given.copyRoot.find(given.text);
    // Unlike the other readers, a failure here does not keep the former value: the last search has
    // already overwritten it with none.
    return value ? Expected() : "the name or path of an object in this template";
}

void Fields::complain(std::string_view name, const Source& source, std::string_view text, Expected expected) {
    logError("{}:{}: {} of {} is \"{}\"; expected {}", source.file, source.element->line, name, source.element->name,
             text, expected);
}

void Fields::reportUnknown(std::string_view className) const {
    // The list of known names must be complete by now, as whatever is not in it gets reported.
    for (const auto& [element, file] : given) {
        const auto check = [&](std::string_view name, int line) {
            if (std::ranges::find(known, name) == known.end())
                logError("{}:{}: {} has no field '{}'; it has {}", file, line, className, name, fmt::join(known, ", "));
        };
        // A field can be written as an attribute or as a child element, so both are checked; an
        // attribute is reported with the line of its element, a child with its own.
        for (const auto& [name, text] : element->attributes) check(name, element->line);
        for (const XmlElement& child : element->children) check(child.name, child.line);
        if (!element->text.empty())
            logError("{}:{}: {} reads no text, but has \"{}\"", file, element->line, className, element->text);
    }
}
