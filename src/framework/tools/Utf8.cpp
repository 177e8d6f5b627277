/*
 * Converts between UTF-8 and code points and cuts texts without splitting a character.
 * takeCodePoint does the decoding and shortens the view it is given, and firstCharacters counts by
 * calling it.
 */
#include "framework/tools/Utf8.h"

int takeCodePoint(std::string_view& text) {
    constexpr int broken = 0xfffd;
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80) return first;

    const int following = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    // Bytes below 0xc2 continue a character or begin an overlong form; those above 0xf4 lead past
    // U+10FFFF. The size test keeps the loop inside the text.
    if (first < 0xc2 || first > 0xf4 || static_cast<int>(text.size()) < following) return broken;
    // Keeps the payload of the first byte: with two bytes following, the mask is 0x0f.
    int code = first & (0x3f >> following);
    for (int index = 0; index < following; ++index) {
        const auto byte = static_cast<unsigned char>(text[static_cast<size_t>(index)]);
        // Only the first byte is gone by now, so the next call starts right behind it.
        if ((byte & 0xc0) != 0x80) return broken;
        code = code << 6 | (byte & 0x3f);
    }
    text.remove_prefix(static_cast<size_t>(following));
    return code;
}

std::string_view firstCharacters(std::string_view text, int count) {
    std::string_view rest = text;
    while (count-- > 0 && !rest.empty()) takeCodePoint(rest);
    return text.substr(0, text.size() - rest.size());
}

std::string toUtf8(int codePoint) {
    const auto code = static_cast<unsigned>(codePoint);
    if (code < 0x80) return std::string(1, static_cast<char>(code));
    std::string text;
    const int following = code >= 0x10000 ? 3 : code >= 0x800 ? 2 : 1;
    // The shifted 0xff00 gives the length mark: 0xc0, 0xe0 or 0xf0. U+20AC becomes e2 82 ac.
    text += static_cast<char>((0xff00 >> (following + 1) & 0xff) | code >> (6 * following));
    for (int index = following - 1; index >= 0; --index) text += static_cast<char>(0x80 | (code >> (6 * index) & 0x3f));
    return text;
}

std::string_view wholeCharacters(std::string_view text, size_t bytes) {
    if (text.size() <= bytes) return text;
    const auto isRest = [](char byte) { return (byte & 0xc0) == 0x80; };  // of a character that began before
    while (bytes > 0 && isRest(text[bytes])) --bytes;
    return text.substr(0, bytes);
}
