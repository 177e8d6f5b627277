/*
 * Writes bytes as hex, Base64 or Base64Url and reads the first two back, all by way of regroup,
 * which cuts a stream of bits into groups of another width. On the way to text, bytes are
 * regrouped first and each group is then looked up in an alphabet. On the way back, digits become
 * values first and are regrouped after. A text with a foreign digit gives nothing, not a partial
 * result.
 */
#include "engine/crypto/Encoding.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr std::string_view hexDigits = "0123456789abcdef",
                           base64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/",
                           base64Url = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

// Bytes regrouped into digits of some bits each, or back. What is left over at the end fills a last group on the way to
// text, and must be nothing but zeros on the way back.
template <int from, int to>
std::optional<std::string> regroup(std::string_view values) {
    std::string result;
    uint32_t held = 0;
    int count = 0;
    for (const char value : values) {
        held = (held << from) | static_cast<uint8_t>(value);
        // For the byte 01001101 and groups of six, this writes 010011 (19, "T") and keeps 01. The
        // end fills that up to 010000 (16, "Q"), which makes "TQ".
        for (count += from; count >= to; count -= to)
            result += static_cast<char>((held >> (count - to)) & ((1U << to) - 1));
        // Drops the bits already written; the check for zeros at the end relies on it.
        held &= (1U << count) - 1;
    }
    if (from > to && count > 0) result += static_cast<char>(held << (to - count));
    // "TQ" leaves four zero bits and reads well, "TR" leaves 0001 and does not. A lone "T" leaves
    // six bits, a whole digit that adds nothing to a byte.
    if (from < to && (held != 0 || count >= from)) return std::nullopt;
    return result;
}

template <int bits>
std::string write(std::string_view bytes, std::string_view digits) {
    // Has a value here, because regroup gives none only when groups grow wider.
    std::string text = *regroup<8, bits>(bytes);
    std::ranges::transform(text, text.begin(), [&](char value) { return digits[static_cast<uint8_t>(value)]; });
    return text;
}

template <int bits>
std::optional<std::string> read(std::string_view text, std::string_view digits) {
    std::string values;
    for (const char digit : text) {
        const size_t value = digits.find(digit);
        if (value == std::string_view::npos) return std::nullopt;
        values += static_cast<char>(value);
    }
    return regroup<bits, 8>(values);
}

}  // namespace

std::string toHex(std::string_view bytes) { return write<4>(bytes, hexDigits); }

std::optional<std::string> fromHex(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'F' ? char(c - 'A' + 'a') : c; });
    return read<4>(lower, hexDigits);
}

std::string toBase64(std::string_view bytes) {
    std::string text = write<6>(bytes, base64);
    text.resize((text.size() + 3) / 4 * 4, '=');
    return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    // A third "=" stays in the text, and read then refuses it as no digit.
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding) text.remove_suffix(1);
    return read<6>(text, base64);
}

std::string toBase64Url(std::string_view bytes) { return write<6>(bytes, base64Url); }
