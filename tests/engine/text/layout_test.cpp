/*
 * Lays out texts with TextLayout::of and checks sizes, line breaks, directions, links and carets
 * in layout units, before anything is drawn. Two tests also call draw, which turns a layout into
 * strips of pixels at a given scale. The expected values mostly come from comparing one layout
 * with another, so they don't depend on the exact widths of a font.
 */
#include <gmock/gmock.h>

#include "engine/text/TextLayout.h"

namespace {

constexpr std::string_view hebrew = "שלום עולם", arabic = "مرحبا بالعالم";

bool hasInk(const TextLayout::Strip& strip) {
    // Starts at the fourth byte, the alpha of the first pixel, and goes on by whole pixels, so
    // colour under an alpha of 0 is no ink.
    for (size_t place = 3; place < strip.image.pixels.size(); place += 4)
        if (strip.image.pixels[place] > 0) return true;
    return false;
}

TEST(TextLayout, HasItsSizeBeforeItIsDrawn) {
    const auto line = TextLayout::of("A line of some words", {.size = 20.0f});
    EXPECT_EQ(line->lineCount(), 1);
    EXPECT_GT(line->size().x, 100.0f);
    const auto wrapped = TextLayout::of("A line of some words", {.size = 20.0f, .width = 100.0f});
    EXPECT_GT(wrapped->lineCount(), 1);
    EXPECT_EQ(wrapped->size().x, 100.0f);
    EXPECT_NEAR(wrapped->size().y, line->size().y * static_cast<float>(wrapped->lineCount()), 0.1f);
    const auto cut = TextLayout::of("A line\nof some words", {.size = 20.0f, .width = 100.0f, .mostLines = 1});
    EXPECT_EQ(cut->lineCount(), 1);
    EXPECT_EQ(TextLayout::of("", {.size = 20.0f})->size().y, line->size().y);
}

TEST(TextLayout, BreaksWhereAReaderWould) {
    // Leaves room for the hyphen of e-mail and 5 units more, so a break before the word is a
    // choice and not a lack of space.
    const float width = TextLayout::of("All it takes is an e-", {.size = 20.0f})->size().x + 5.0f;
    const auto lines = [&](std::string_view text) {
        const auto layout = TextLayout::of(text, {.size = 20.0f, .width = width, .isPlain = true});
        // A point at the far end of a wrapped line gives the place before its last character, as
        // the one after it belongs to the next line. So the space is missing from the first result
        // and the hyphen from the second.
        return text.substr(0, layout->placeAt({width, 5.0f}));
    };
    EXPECT_EQ(lines("All it takes is an e-mail"), "All it takes is an");
    EXPECT_EQ(lines("All it takes is a no-go"), "All it takes is a no");  // and the hyphen
}

TEST(TextLayout, RaisedLettersAreSmallToTheirEnd) {
    const auto widthOf = [](std::string_view text) { return TextLayout::of(text, {.size = 20.0f})->size().x; };
    const float small = widthOf("<sup>words</sup>");
    EXPECT_LT(small, 0.8f * widthOf("words"));
    // The line with the single letter is narrower, so the width is that of the second line, which
    // shows that the tag still holds after a line break.
    EXPECT_NEAR(widthOf("<sup>a\nwords</sup>"), small, 0.5f);
    EXPECT_NEAR(widthOf("<sup>wo<color=red>rds</color></sup>"), small, 0.5f);
}

TEST(TextLayout, StartsWhereItsScriptDoes) {
    for (const std::string_view text : {hebrew, arabic}) {
        const auto layout = TextLayout::of(text, {.width = 400.0f, .isPlain = true});
        EXPECT_TRUE(layout->isRightToLeft());
        EXPECT_GT(layout->areasOf(0, text.size()).at(0).x, 200.0f);
        EXPECT_GT(layout->caretAt(0).x, layout->caretAt(text.size()).x);
    }
    const auto latin = TextLayout::of("Hello", {.width = 400.0f, .isPlain = true});
    EXPECT_EQ(latin->caretAt(0).x, 0.0f);
    // The option wins over the script: Latin letters start in the right half as well.
    EXPECT_GT(TextLayout::of("Hello", {.width = 400.0f, .isRightToLeft = true})->areasOf(0, 5).at(0).x, 200.0f);
}

TEST(TextLayout, TellsWhereItsLinksAre) {
    const auto text = TextLayout::of("see <link=a>this <b>long</b> link</link> or <link=b>that</link>",
                                     {.size = 20.0f, .width = 90.0f});
    ASSERT_EQ(text->links().size(), 2u);
    const TextLink& first = text->links()[0];
    EXPECT_EQ(first.address, "a");
    ASSERT_GE(first.areas.size(), 2u);  // it wraps
    EXPECT_GT(first.areas.back().y, first.areas.front().y);
    for (const Rect& area : first.areas) {
        EXPECT_GE(area.x, 0.0f);
        EXPECT_LE(area.x + area.width, 90.5f);
    }
}

TEST(TextLayout, FindsThePlaceUnderAFinger) {
    const std::string text = "one two\nthree";
    const auto layout = TextLayout::of(text, {.size = 20.0f, .isPlain = true});
    for (size_t place = 0; place <= text.size(); ++place) {
        const Rect caret = layout->caretAt(place);
        // Half a unit to the right of a caret is still nearest to it. Places 7 and 8, before and
        // after the line break, are told apart by their height.
        EXPECT_EQ(layout->placeAt({caret.x + 0.5f, caret.y + caret.height * 0.5f}), place);
    }
    EXPECT_EQ(layout->placeAt({-50.0f, -50.0f}), 0u);
    EXPECT_EQ(layout->placeAt({500.0f, 500.0f}), text.size());
}

TEST(TextLayout, IsDrawnInStripsOfAnySize) {
    std::string page;
    for (int line = 0; line < 100; ++line) page += "line\n";
    const auto text = TextLayout::of(page, {.size = 20.0f});
    for (const float scale : {0.5f, 1.0f, 2.75f}) {
        const std::vector<TextLayout::Strip> strips = text->draw(scale);
        float end = strips.front().area.y;
        for (const TextLayout::Strip& strip : strips) {
            EXPECT_TRUE(hasInk(strip));
            EXPECT_LE(strip.image.height, 1024);
            // Strips have to join without a gap or an overlap: each one starts where the last one
            // ended, and the first one sets the start.
            EXPECT_NEAR(strip.area.y, end, 0.01f);
            EXPECT_NEAR(strip.area.height * scale, static_cast<float>(strip.image.height), 0.01f);
            end = strip.area.y + strip.area.height;
        }
        EXPECT_GE(end, text->size().y);
    }
}

TEST(TextLayout, SurvivesWhatPeopleMakeToDoHarm) {
    std::string lines, brackets, tags, marks = "x";
    for (int count = 0; count < 10'000; ++count)
        lines += "x\n", brackets += "<b", tags += "<b><size=400%>x</b>", marks += "\u0301";
    // The marks make one letter of 10,001 characters, and the last text is bytes that can't occur
    // in UTF-8.
    for (const std::string& text : {lines, brackets, tags, marks, std::string(30'000, '\xff')}) {
        const auto layout = TextLayout::of(text, {.width = 300.0f});
        EXPECT_LE(layout->lineCount(), 600);
        layout->draw(0.25f);
    }
}

}  // namespace
