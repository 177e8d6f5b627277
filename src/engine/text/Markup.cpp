#include "engine/text/Markup.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <glib.h>
#include <memory>
#include <pango/pango.h>
#include <utility>

#include "engine/resources/LowerCase.h"

namespace {

constexpr std::string_view breakingSpace = "\u200B";  // of no width

constexpr size_t mostOpenTags = 32;  // deeper ones change nothing: nobody writes them but to do harm

struct Tag {
    std::string name, value;
    bool closes = false;
    size_t length = 0;  // in the mark-up
};

constexpr std::array known = {
    "b",     "i",      "u",    "s",     "sup",   "sub",    "mark",   "lowercase",   "uppercase", "smallcaps", "nobr",
    "br",    "page",   "size", "color", "alpha", "align",  "cspace", "link",        "noparse",   "font",      "indent",
    "width", "margin", "pos",  "space", "style", "sprite", "mspace", "line-height", "voffset"};

// None if what stands here is no tag but text.
std::optional<Tag> tagAt(std::string_view markup) {
    constexpr size_t longest = 2048;
    markup = markup.substr(0, longest);
    Tag tag;
    size_t place = 1;
    tag.closes = place < markup.size() && markup[place] == '/';
    if (tag.closes) ++place;
    const size_t nameEnd = markup.find_first_of("= />", place);
    if (nameEnd == std::string_view::npos || nameEnd - place > 12) return std::nullopt;
    tag.name = lowerCase(markup.substr(place, nameEnd - place));
    if (std::ranges::find(known, tag.name) == known.end()) return std::nullopt;

    place = nameEnd;
    if (markup[place] == '=') {
        ++place;
        const char quote = place < markup.size() ? markup[place] : '\0';
        if (quote == '"' || quote == '\'') {
            const size_t end = markup.find(quote, place + 1);
            if (end == std::string_view::npos) return std::nullopt;
            tag.value = markup.substr(place + 1, end - place - 1);
            place = end + 1;
        }
    }
    const size_t end = markup.find('>', place);
    if (end == std::string_view::npos) return std::nullopt;
    if (tag.value.empty() && markup[nameEnd] == '=') tag.value = markup.substr(place, end - place);
    tag.length = end + 1;
    return tag;
}

std::optional<float> number(std::string_view text) {
    float value = 0.0f;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || !(std::abs(value) < 1e4f)) return std::nullopt;
    return value;
}

std::optional<Color> colorNamed(const std::string& name) {
    PangoColor color{};
    guint16 alpha = 0;
    if (!pango_color_parse_with_alpha(&color, &alpha, name.c_str())) return std::nullopt;
    constexpr float full = 65535.0f;
    return Color{static_cast<float>(color.red) / full, static_cast<float>(color.green) / full,
                 static_cast<float>(color.blue) / full, static_cast<float>(alpha) / full};
}

void applySize(std::string_view value, TextStyle& style) {
    constexpr float smallest = 0.5f, largest = 4.0f, fewestUnits = 8.0f, mostUnits = 120.0f;
    const bool isShare = value.ends_with('%'), isEm = value.ends_with("em");
    const std::optional<float> size = number(value.substr(0, value.size() - (isShare ? 1 : isEm ? 2 : 0)));
    if (!size) return;
    if (isShare || isEm) {
        style.size = std::clamp(isShare ? *size / 100.0f : *size, smallest, largest);
        style.sizeInUnits = 0.0f;
    } else {
        style.sizeInUnits = std::clamp(*size, fewestUnits, mostUnits);
    }
}

void apply(const Tag& tag, int link, TextStyle& style) {
    const std::string_view name = tag.name;
    if (name == "b") style.isBold = true;
    if (name == "i") style.isItalic = true;
    if (name == "u") style.isUnderlined = true;
    if (name == "s") style.isStruck = true;
    if (name == "mark") style.isMarked = true;
    if (name == "nobr") style.keepsTogether = true;
    if (name == "sup" || name == "sub") style.isRaised = name == "sup", style.isLowered = name == "sub";
    if (name == "lowercase") style.letters = TextStyle::Letters::Lower;
    if (name == "uppercase") style.letters = TextStyle::Letters::Upper;
    if (name == "smallcaps") style.letters = TextStyle::Letters::SmallCapitals;
    if (name == "size") applySize(tag.value, style);
    if (name == "cspace") style.letterGap = std::clamp(number(tag.value).value_or(style.letterGap), -5.0f, 50.0f);
    if (name == "link") style.link = link;
    if (name == "color")
        if (const std::optional<Color> color = colorNamed(tag.value)) style.color = color, style.alpha = color->a;
    if (name == "alpha" && tag.value.size() == 3 && tag.value[0] == '#')
        if (const std::optional<Color> color = colorNamed("#000000" + tag.value.substr(1))) style.alpha = color->a;
    if (name == "align") {
        const std::string where = lowerCase(tag.value);
        if (where == "left") style.align = TextAlign::Left;
        if (where == "center") style.align = TextAlign::Center;
        if (where == "right") style.align = TextAlign::Right;
    }
}

class Reader {
public:
    explicit Reader(std::string_view markup) {
        while (!markup.empty()) {
            const size_t mark = std::min(markup.find('<'), markup.size());
            add(markup.substr(0, mark));
            markup.remove_prefix(mark);
            if (markup.empty()) break;
            const std::optional<Tag> tag = tagAt(markup);
            const bool counts = tag && (!isVerbatim || (tag->closes && tag->name == "noparse"));
            if (counts)
                take(*tag);
            else
                add(markup.substr(0, 1));
            markup.remove_prefix(counts ? tag->length : 1);
        }
    }

    StyledText result;

private:
    struct Open {
        std::string name;
        Tag tag;
        int link;
    };

    void add(std::string_view text) {
        if (text.empty()) return;
        const size_t start = result.text.size();
        result.text += text;
        if (!result.parts.empty() && result.parts.back().style == style)
            result.parts.back().end = result.text.size();
        else
            result.parts.push_back({start, result.text.size(), style});
    }

    void take(const Tag& tag) {
        if (tag.name == "br") return add("\n");
        if (tag.name == "noparse") isVerbatim = !tag.closes;
        if (tag.closes) {
            const auto opened = std::ranges::find(open.rbegin(), open.rend(), tag.name, &Open::name);
            if (opened == open.rend()) return;
            open.erase(std::next(opened).base());
        } else if (open.size() < mostOpenTags) {
            if (tag.name == "link") result.links.push_back(tag.value);
            open.push_back({tag.name, tag, static_cast<int>(result.links.size()) - 1});
        }
        style = {};
        for (const Open& each : open) apply(each.tag, each.link, style);
    }

    std::vector<Open> open;
    TextStyle style;  // of all that is open
    bool isVerbatim = false;
};

}  // namespace

StyledText readMarkup(std::string_view markup) { return Reader(markup).result; }

void breakEndlessWords(StyledText& text) {
    constexpr int longest = 200;  // characters
    int length = 0;
    for (size_t place = 0; place < text.text.size(); place = g_utf8_next_char(&text.text[place]) - text.text.data()) {
        length = g_ascii_isspace(text.text[place]) ? 0 : length + 1;
        if (length <= longest) continue;
        text.text.insert(place, breakingSpace);
        for (StyledText::Part& part : text.parts) {
            if (part.start >= place && part.start > 0) part.start += breakingSpace.size();
            if (part.end >= place) part.end += breakingSpace.size();
        }
        length = 0;
    }
}

void endAfterLines(StyledText& text, int lines) {
    size_t end = 0;
    while (lines-- > 0 && end != std::string::npos) end = text.text.find('\n', end + 1);
    if (end == std::string::npos) return;
    text.text.resize(end);
    std::erase_if(text.parts, [=](const StyledText::Part& part) { return part.start >= end; });
    if (!text.parts.empty()) text.parts.back().end = end;
}

namespace {

StyledText sliceOf(const StyledText& text, size_t start, size_t end) {
    StyledText slice{.text = text.text.substr(start, end - start), .parts = {}, .links = {}};
    int link = -1;  // in the whole text, of the last one taken over
    const auto first = std::ranges::upper_bound(text.parts, start, {}, &StyledText::Part::end);
    for (auto part = first; part != text.parts.end() && part->start < end; ++part) {
        TextStyle style = part->style;
        if (style.link >= 0) {
            if (std::exchange(link, style.link) != style.link)
                slice.links.push_back(text.links[static_cast<size_t>(style.link)]);
            style.link = static_cast<int>(slice.links.size()) - 1;
        }
        slice.parts.push_back({std::max(part->start, start) - start, std::min(part->end, end) - start, style});
    }
    return slice;
}

}  // namespace

std::vector<StyledText> cutIntoPages(const StyledText& text, float letterSize, float width) {
    constexpr float pageHeight = 400.0f, endlessParagraph = 2.0f * pageHeight;
    constexpr float letterWidth = 0.5f, lineHeight = 1.2f;  // for a size, by and large
    std::vector<StyledText> pages;
    size_t start = 0;
    float height = 0.0f, lineWidth = 0.0f;
    for (const StyledText::Part& part : text.parts) {
        const float size = part.style.sizeInUnits > 0.0f ? part.style.sizeInUnits : letterSize * part.style.size;
        for (size_t place = part.start; place < part.end; ++place) {
            const char letter = text.text[place];
            lineWidth += letterWidth * size;
            if (letter == '\n' || lineWidth >= width) {
                height += lineHeight * size;
                lineWidth = 0.0f;
            }
            const bool isParagraph = letter == '\n', isSpace = isParagraph || letter == ' ';
            if (height <= (isParagraph ? pageHeight : endlessParagraph)) continue;
            if (!isSpace && text.text.compare(place, breakingSpace.size(), breakingSpace) != 0) continue;
            pages.push_back(sliceOf(text, start, place));
            start = place + (isSpace ? 1 : 0);
            height = lineWidth = 0.0f;
        }
    }
    pages.push_back(sliceOf(text, start, text.text.size()));
    return pages;
}

std::string cleanText(std::string_view text, size_t mostBytes) {
    const auto isRest = [](char byte) { return (byte & 0xc0) == 0x80; };  // of a letter that began before
    if (text.size() > mostBytes) {
        while (mostBytes > 0 && isRest(text[mostBytes])) --mostBytes;
        text = text.substr(0, mostBytes);
    }
    const std::unique_ptr<char, decltype(&g_free)> valid(
        g_utf8_make_valid(text.data(), static_cast<gssize>(text.size())), g_free);
    constexpr int mostMarks = 8;  // on one letter; nobody reads more, and they cost as much as a page
    int marks = 0;
    std::string clean;
    for (const char* letter = valid.get(); *letter; letter = g_utf8_next_char(letter)) {
        const gunichar code = g_utf8_get_char(letter);
        if (code == '\r') continue;
        marks = g_unichar_ismark(code) ? marks + 1 : 0;
        const bool isControl = g_unichar_type(code) == G_UNICODE_CONTROL && code != '\n' && code != '\t';
        const bool isVisible = !isControl && marks <= mostMarks;
        if (isVisible) clean.append(letter, static_cast<size_t>(g_utf8_next_char(letter) - letter));
    }
    return clean;
}
