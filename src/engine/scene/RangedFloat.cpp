/*
 * Tries the text as a pair first, then as one number for both ends; the constructor puts a
 * reversed pair in order.
 */
#include "engine/scene/RangedFloat.h"

#include "engine/scene/Fields.h"

Expected readField(const FieldText& given, RangedFloat& value) {
    Vec2 both;
    if (readField(given, both).empty()) {
        value = {both.x, both.y};
    } else if (const std::optional<float> number = parseFloat(given.text)) {
        value = {*number, *number};
    } else {
        return "a number, or the lowest and the highest";
    }
    return {};
}
