// Text of any script, with mark-up, as a picture: for all that bitmap fonts can't show, such as what players type, and
// what somebody writes to them in their own languages.
//
//     const auto text = TextLayout::of("<b>Hello</b>, שלום", {.font = "body", .width = 400.0f});
//     text->size();       // in units of the layouts, before anything is drawn
//     text->draw(2.0f);   // at two pixels a unit; takes milliseconds, so do it in the background
//
// Letters come from the content's own fonts (fonts/) as far as these have them, and else from the device's.
//
// Mark-up: <b> <i> <u> <s> <sup> <sub> <mark> <lowercase> <uppercase> <smallcaps> <nobr>, <br>, <size=150%> or
// <size=30>, <color=#ff8000> or <color=red>, <alpha=#80>, <align=center>, <cspace=2>, <link="https://...">, <noparse>.
// Other tags of this family are dropped, and what is no tag is text: "1 < 2" says just that. Nothing is an error, so
// texts may come from anywhere.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Image.h"

struct StyledText;

enum class TextAlign { Start, Left, Center, Right };  // the start is where a line's script begins

struct RichTextLook {
    std::string font{};  // of the content; empty: the device's own
    float size = 0.0f;   // in units; 0: as the font is used everywhere
    Color color{};
    Color linkColor{};   // of links, unless the mark-up says another; they are underlined as well
    float width = 0.0f;  // lines wrap there, and are aligned within it; 0: as wide as the longest one
    TextAlign align = TextAlign::Start;
    int mostLines = 0;           // the last one ends in "..." if there is more; 0: all
    bool isRightToLeft = false;  // as a whole; else each paragraph goes by its first letter
    bool isPlain = false;        // no mark-up: every character is shown

    bool operator==(const RichTextLook&) const = default;
};

struct TextLink {
    std::string address;
    std::vector<Rect> areas;  // one for each line that it touches; from the text's upper left corner, y counting down
};

// Never changes once it is made, so any thread may ask and draw it.
class TextLayout {
public:
    // Short texts take a fraction of a millisecond, a page some of them. Texts of more than 20,000 bytes are cut.
    static std::shared_ptr<const TextLayout> of(std::string_view text, const RichTextLook& look);
    // One of any length, in pieces of about a screen's size that stand one below the other. The look needs a width.
    static std::vector<std::shared_ptr<const TextLayout>> pagesOf(std::string_view text, const RichTextLook& look);

    // Looks the device's fonts over, which takes a while: in the background, or the first text waits for it.
    static void prepare();

    Vec2 size() const { return ownSize; }
    int lineCount() const { return lines; }
    float baseline() const { return firstBaseline; }    // of the first line, from the upper edge
    bool isRightToLeft() const { return rightToLeft; }  // its first line
    const std::vector<TextLink>& links() const { return ownLinks; }
    float letterSize() const { return letters; }  // of the look, or the font's own
    const RichTextLook& look() const { return ownLook; }

    struct Strip {
        Rect area;  // as the links' ones; a little of it may lie outside the text's size
        Image image;
    };
    // From the top down, each at most 1,024 rows high. Their colours are multiplied with their alpha, as the shader
    // "Custom/Effects" wants them.
    std::vector<Strip> draw(float pixelsPerUnit) const;

    // For fields, of plain texts: places are bytes from the start, points count as the links' areas do.
    Rect caretAt(size_t place) const;
    size_t placeAt(Vec2 point) const;
    std::vector<Rect> areasOf(size_t start, size_t end) const;

private:
    TextLayout(StyledText text, const RichTextLook& look);

    std::shared_ptr<const StyledText> content;
    RichTextLook ownLook;
    Vec2 ownSize;
    int lines = 0;
    float letters = 0.0f;
    float firstBaseline = 0.0f;
    bool rightToLeft = false;
    std::vector<TextLink> ownLinks;
};
