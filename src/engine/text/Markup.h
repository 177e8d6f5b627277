// Mark-up as a plain text and the looks of its parts.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/text/TextLayout.h"

struct TextStyle {
    bool isBold = false, isItalic = false, isUnderlined = false, isStruck = false, isMarked = false;
    bool isRaised = false, isLowered = false, keepsTogether = false;
    enum class Letters { AsWritten, Lower, Upper, SmallCapitals } letters = Letters::AsWritten;
    float size = 1.0f;      // times that of the text...
    float sizeInUnits = 0;  // ...unless this is above 0
    float letterGap = 0.0f;
    std::optional<Color> color;
    float alpha = 1.0f;
    std::optional<TextAlign> align;
    int link = -1;  // index into the links

    bool operator==(const TextStyle&) const = default;
};

struct StyledText {
    struct Part {
        size_t start, end;  // in bytes
        TextStyle style;
    };
    std::string text;
    std::vector<Part> parts;  // all of the text, without gaps
    std::vector<std::string> links;
};

StyledText readMarkup(std::string_view markup);

// Wrapping takes the square of a word's length: those that are longer than any line may break somewhere.
void breakEndlessWords(StyledText& text);
void endAfterLines(StyledText& text, int lines);

// Cut between paragraphs, and in the middle of endless ones. Sizes are in units; that of the letters is the usual one.
std::vector<StyledText> cutIntoPages(const StyledText& text, float letterSize, float width);

// Valid UTF-8 of at most some bytes, without what no reader could see.
std::string cleanText(std::string_view text, size_t mostBytes);
