/*
 * Reads markup with readMarkup and turns the result into one line of text, so that a case is just
 * a pair of strings. A part of the text comes out as its letters, followed by brackets with
 * whatever differs from the plain style. The last test feeds cleanText and the reader with broken
 * or endless input.
 */
#include "engine/text/Markup.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

// The text with what is said of its parts in brackets.
std::string described(std::string_view markup) {
    const StyledText read = readMarkup(markup);
    std::string all;
    for (const StyledText::Part& part : read.parts) {
        const TextStyle& style = part.style;
        std::string marks;
        if (style.isBold) marks += " bold";
        if (style.isItalic) marks += " italic";
        if (style.size != 1.0f) marks += fmt::format(" {}", style.size);
        if (style.sizeInUnits > 0.0f) marks += fmt::format(" {}u", style.sizeInUnits);
        if (style.color) marks += fmt::format(" {:.1f},{:.1f},{:.1f}", style.color->r, style.color->g, style.color->b);
        if (style.alpha != 1.0f) marks += fmt::format(" a{:.1f}", style.alpha);
        if (style.align == TextAlign::Center) marks += " centred";
        if (style.link >= 0) marks += " to " + read.links[static_cast<size_t>(style.link)];
        // The start and end of a part are offsets into the text without its tags, and not into the
        // markup.
        all += read.text.substr(part.start, part.end - part.start);
        if (!marks.empty()) all += "[" + marks.substr(1) + "]";
    }
    return all;
}

TEST(Markup, SaysHowPartsLook) {
    // A closing tag ends its own kind and leaves the others open, so in the crosswise case d is
    // still italic. A size in percent multiplies, 200% giving 2, while a bare 30 is in units. The
    // alpha of 80 is hexadecimal, 128 of 255, and so about 0.5.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"plain", "plain"},
        {"a<b>b<i>c</i></b>d", "ab[bold]c[bold italic]d"},
        {"<b>b<i>c</b>d</i>", "b[bold]c[bold italic]d[italic]"},  // closed crosswise
        {"<size=200%>big</size><size=30>30</size>", "big[2]30[30u]"},
        {"<color=#ff0000>r<color=blue>b</color>r</color>", "r[1.0,0.0,0.0]b[0.0,0.0,1.0]r[1.0,0.0,0.0]"},
        {"<color=nonsense>c</color><alpha=#80>a", "ca[a0.5]"},
        {"<align=\"center\">m</align>", "m[centred]"},
        {"<link=\"https://a.b/?c>d\">here</link>", "here[to https://a.b/?c>d]"},
        {"a<br>b<BR/>c", "a\nb\nc"},
        {"<sprite=3><margin=4em>x</margin><page>", "x"},             // of the family, but nothing here
        {"1 < 2 <3 <blink>x</blink>", "1 < 2 <3 <blink>x</blink>"},  // no tags
        {"<noparse><b>b</b></noparse><b", "<b>b</b><b"},
        {"</b></b>x<b>", "x"},
        {"<size=1e9%>x<size=nan>y", "xy"},
    };
    for (const auto& [markup, expected] : cases) EXPECT_EQ(described(markup), expected) << markup;
}

TEST(Markup, MakesSenseOfAnything) {
    // The length of 7 is needed because a plain literal would end at its zero byte. The zero and
    // the stray \xff each become a replacement character, \x01 vanishes, and \r\n shrinks to \n.
    EXPECT_EQ(cleanText(std::string_view("a\0b\x01\r\n\xff", 7), 100),
              "a\xEF\xBF\xBD"
              "b\n\xEF\xBF\xBD");
    // The limit is in bytes: ä takes two of them and would end at the third.
    EXPECT_EQ(cleanText("aäb", 2), "a");  // never half a letter
    std::string deep;
    for (int count = 0; count < 5000; ++count) deep += "<b>";
    EXPECT_EQ(described(deep + "x"), "x[bold]");
}

}  // namespace
