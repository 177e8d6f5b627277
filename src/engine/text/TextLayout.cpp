#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"

namespace {

constexpr int mostLinesEver = 600;

float units(int length) { return static_cast<float>(length) / PANGO_SCALE; }

void add(PangoAttrList* list, PangoAttribute* attribute, const StyledText::Part& part) {
    attribute->start_index = static_cast<guint>(part.start);
    attribute->end_index = static_cast<guint>(part.end);
    pango_attr_list_insert(list, attribute);
}

guint16 channel(float value) { return static_cast<guint16>(std::lround(std::clamp(value, 0.0f, 1.0f) * 65535.0f)); }

PangoTextTransform transformOf(TextStyle::Letters letters) {
    if (letters == TextStyle::Letters::Lower) return PANGO_TEXT_TRANSFORM_LOWERCASE;
    return letters == TextStyle::Letters::Upper ? PANGO_TEXT_TRANSFORM_UPPERCASE : PANGO_TEXT_TRANSFORM_NONE;
}

void addStyle(PangoAttrList* list, const TypeDesk& desk, const RichTextLook& look, const StyledText::Part& part) {
    const TextStyle& style = part.style;
    PangoFontDescription* font = desk.describe(look, style);
    if (style.isRaised || style.isLowered) {
        // Pango has attributes for this, but loses them at the end of a line and doubles them where the style changes.
        constexpr double smaller = 0.65, up = 0.45, down = -0.13;
        const double size = pango_font_description_get_size(font);
        pango_font_description_set_absolute_size(font, size * smaller);
        add(list, pango_attr_rise_new(static_cast<int>(size * (style.isRaised ? up : down))), part);
    }
    add(list, pango_attr_font_desc_new(font), part);
    pango_font_description_free(font);

    const Color color = style.color.value_or(style.link >= 0 ? look.linkColor : look.color);
    const float alpha = (style.color ? 1.0f : color.a) * style.alpha;
    add(list, pango_attr_foreground_new(channel(color.r), channel(color.g), channel(color.b)), part);
    if (alpha < 1.0f) add(list, pango_attr_foreground_alpha_new(std::max(channel(alpha), guint16{1})), part);
    if (style.isUnderlined || style.link >= 0) add(list, pango_attr_underline_new(PANGO_UNDERLINE_SINGLE), part);
    if (style.isStruck) add(list, pango_attr_strikethrough_new(TRUE), part);
    if (style.isMarked) {
        add(list, pango_attr_background_new(channel(1.0f), channel(0.8f), 0), part);
        add(list, pango_attr_background_alpha_new(channel(0.35f)), part);
    }
    if (style.letters == TextStyle::Letters::SmallCapitals)
        add(list, pango_attr_variant_new(PANGO_VARIANT_SMALL_CAPS), part);
    else if (style.letters != TextStyle::Letters::AsWritten)
        add(list, pango_attr_text_transform_new(transformOf(style.letters)), part);
    if (style.letterGap != 0.0f)
        add(list, pango_attr_letter_spacing_new(static_cast<int>(style.letterGap * PANGO_SCALE)), part);
    if (style.keepsTogether) add(list, pango_attr_allow_breaks_new(FALSE), part);
}

// "e-mail" and "T-shirt" stay whole.
void keepShortPrefixes(PangoAttrList* list, const std::string& text) {
    for (size_t hyphen = text.find('-', 1); hyphen != std::string::npos; hyphen = text.find('-', hyphen + 1)) {
        const bool isWordStart = hyphen == 1 || !g_ascii_isalnum(text[hyphen - 2]);
        if (isWordStart && g_ascii_isalpha(text[hyphen - 1]))
            add(list, pango_attr_allow_breaks_new(FALSE), {hyphen - 1, hyphen + 2, {}});
    }
}

struct Line {
    PangoLayoutLine* line;
    float left;         // in the text...
    float leftOfPango;  // ...and in Pango's own layout
    float top, height, baseline, width;
};

// A text as it lies on a desk: to be measured, drawn and asked for places.
class Composed {
public:
    Composed(const StyledText& text, const RichTextLook& look) : content(text) {
        letterSize = desk.sizeOf(look);
        layout = pango_layout_new(desk.context());
        pango_layout_set_auto_dir(layout, !look.isRightToLeft);
        pango_context_set_base_dir(desk.context(), look.isRightToLeft ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_WEAK_LTR);
        PangoFontDescription* font = desk.describe(look, {});
        pango_layout_set_font_description(layout, font);
        pango_font_description_free(font);

        PangoAttrList* styles = pango_attr_list_new();
        for (const StyledText::Part& part : content.parts) addStyle(styles, desk, look, part);
        keepShortPrefixes(styles, content.text);
        pango_layout_set_attributes(layout, styles);
        pango_attr_list_unref(styles);

        if (look.width > 0.0f) pango_layout_set_width(layout, static_cast<int>(look.width * PANGO_SCALE));
        pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
        if (look.mostLines > 0) {
            pango_layout_set_height(layout, -look.mostLines);
            pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
        }
        pango_layout_set_text(layout, content.text.data(), static_cast<int>(content.text.size()));
        takeLines(look);
    }
    ~Composed() { g_object_unref(layout); }
    Composed(const Composed&) = delete;
    Composed& operator=(const Composed&) = delete;

    const StyledText& content;
    std::vector<Line> lines;
    Vec2 size;
    float letterSize = 0.0f;
    PangoLayout* layout = nullptr;

    std::vector<Rect> areasOf(size_t start, size_t end) const {
        std::vector<Rect> areas;
        for (const Line& line : lines) {
            const int first = line.line->start_index, last = first + line.line->length;
            const int from = std::max(static_cast<int>(start), first), to = std::min(static_cast<int>(end), last);
            if (from >= to) continue;
            int* ranges = nullptr;
            int count = 0;
            pango_layout_line_get_x_ranges(line.line, from, to, &ranges, &count);
            for (int index = 0; index < count; ++index) {  // several where two directions mix
                const float left = units(ranges[2 * index]) - line.leftOfPango + line.left;
                areas.push_back({left, line.top, units(ranges[2 * index + 1] - ranges[2 * index]), line.height});
            }
            g_free(ranges);
        }
        return areas;
    }

    void draw(TextLayout::Strip& strip, float pixelsPerUnit, float overhang) const {
        Image& image = strip.image;
        cairo_surface_t* surface = cairo_image_surface_create_for_data(image.pixels.data(), CAIRO_FORMAT_ARGB32,
                                                                       image.width, image.height, image.width * 4);
        cairo_t* pen = cairo_create(surface);
        const auto scale = static_cast<double>(pixelsPerUnit);
        cairo_scale(pen, scale, scale);
        cairo_translate(pen, static_cast<double>(-strip.area.x), static_cast<double>(-strip.area.y));
        for (const Line& line : lines) {
            const float top = line.top - overhang, bottom = line.top + line.height + overhang;
            if (bottom < strip.area.y || top > strip.area.y + strip.area.height) continue;
            cairo_move_to(pen, static_cast<double>(line.left), static_cast<double>(line.baseline));
            pango_cairo_show_layout_line(pen, line.line);
        }
        cairo_destroy(pen);
        cairo_surface_destroy(surface);
    }

    const Line& lineAt(float y) const {
        const auto below = std::ranges::find_if(lines, [=](const Line& line) { return line.top > y; });
        return below == lines.begin() ? *below : *std::prev(below);
    }

    static bool isRightToLeft(const Line& line) {
        return pango_layout_line_get_resolved_direction(line.line) == PANGO_DIRECTION_RTL;
    }

private:
    // Lines are aligned here and not by Pango, which knows one alignment for a whole text.
    void takeLines(const RichTextLook& look) {
        PangoLayoutIter* walk = pango_layout_get_iter(layout);
        do {
            PangoRectangle place;
            pango_layout_iter_get_line_extents(walk, nullptr, &place);
            lines.push_back({.line = pango_layout_iter_get_line_readonly(walk),
                             .left = 0.0f,
                             .leftOfPango = units(place.x),
                             .top = units(place.y),
                             .height = units(place.height),
                             .baseline = units(pango_layout_iter_get_baseline(walk)),
                             .width = units(place.width)});
        } while (pango_layout_iter_next_line(walk) && lines.size() < mostLinesEver);
        pango_layout_iter_free(walk);

        const auto widest = std::ranges::max_element(lines, {}, &Line::width);
        size = {look.width > 0.0f ? look.width : widest->width, lines.back().top + lines.back().height};
        for (Line& line : lines) line.left = (size.x - line.width) * shareOnLeft(line, look);
    }

    float shareOnLeft(const Line& line, const RichTextLook& look) const {
        TextAlign align = look.align;
        const auto start = static_cast<size_t>(line.line->start_index);
        const auto part = std::ranges::find_if(content.parts, [=](const auto& each) { return each.end > start; });
        if (part != content.parts.end()) align = part->style.align.value_or(align);
        if (align == TextAlign::Start) align = isRightToLeft(line) ? TextAlign::Right : TextAlign::Left;
        return align == TextAlign::Left ? 0.0f : align == TextAlign::Center ? 0.5f : 1.0f;
    }

    TypeDesk desk;
};

StyledText read(std::string_view text, const RichTextLook& look, size_t mostBytes) {
    std::string clean = cleanText(text, mostBytes);
    if (look.isPlain) {
        const size_t length = clean.size();
        return {.text = std::move(clean), .parts = {{0, length, TextStyle()}}, .links = {}};
    }
    clean.erase(clean.find_last_not_of(" \n\t") + 1);
    StyledText styled = readMarkup(clean);
    breakEndlessWords(styled);
    return styled;
}

// Cairo has blue first. Both have colours multiplied with their alpha.
void putRedFirst(Image& image) {
    for (size_t red = 0; red < image.pixels.size(); red += 4) std::swap(image.pixels[red], image.pixels[red + 2]);
}

}  // namespace

void TextLayout::prepare() { of("Aä", {}); }

std::shared_ptr<const TextLayout> TextLayout::of(std::string_view text, const RichTextLook& look) {
    constexpr size_t mostBytes = 20'000, mostPlainBytes = 4'000, mostBytesInLine = 1'000;

    size_t most = look.isPlain ? mostPlainBytes : mostBytes;
    if (look.mostLines > 0) most = std::min(most, mostBytesInLine * static_cast<size_t>(look.mostLines));
    StyledText content = read(text, look, most);
    endAfterLines(content, mostLinesEver);
    if (look.mostLines > 0)
        std::ranges::replace(content.text, '\n', ' ');  // a paragraph would have as many lines again
    return std::shared_ptr<const TextLayout>(new TextLayout(std::move(content), look));
}

std::vector<std::shared_ptr<const TextLayout>> TextLayout::pagesOf(std::string_view text, const RichTextLook& look) {
    const float letterSize = TypeDesk().sizeOf(look);
    std::vector<std::shared_ptr<const TextLayout>> pages;
    for (StyledText& page : cutIntoPages(read(text, look, text.size()), letterSize, look.width))
        pages.emplace_back(new TextLayout(std::move(page), look));
    return pages;
}

TextLayout::TextLayout(StyledText text, const RichTextLook& look)
    : content(std::make_shared<const StyledText>(std::move(text))), ownLook(look) {
    const Composed composed(*content, look);
    ownSize = composed.size;
    letters = composed.letterSize;
    lines = static_cast<int>(composed.lines.size());
    firstBaseline = composed.lines.front().baseline;
    rightToLeft = composed.isRightToLeft(composed.lines.front());
    for (const std::string& address : content->links) ownLinks.push_back({address, {}});
    for (const StyledText::Part& part : content->parts) {
        if (part.style.link < 0) continue;
        std::vector<Rect>& areas = ownLinks[static_cast<size_t>(part.style.link)].areas;
        for (const Rect& area : composed.areasOf(part.start, part.end)) areas.push_back(area);
    }
}

std::vector<TextLayout::Strip> TextLayout::draw(float pixelsPerUnit) const {
    // Some letters reach beyond their lines: slanted ones, and many that aren't Latin.
    constexpr float overhang = 6.0f;
    constexpr int mostRows = 1024, widest = 4096;
    const int margin = static_cast<int>(std::ceil(overhang * pixelsPerUnit));
    const int width = std::min(static_cast<int>(std::ceil(ownSize.x * pixelsPerUnit)) + 2 * margin, widest);
    const int height = static_cast<int>(std::ceil(ownSize.y * pixelsPerUnit)) + 2 * margin;
    const auto inUnits = [=](int pixels) { return static_cast<float>(pixels) / pixelsPerUnit; };
    std::vector<Strip> strips;
    for (int top = 0; top < height; top += mostRows) {
        const int rows = std::min(mostRows, height - top);
        strips.push_back({{inUnits(-margin), inUnits(top - margin), inUnits(width), inUnits(rows)},
                          {.width = width, .height = rows, .pixels = std::vector<uint8_t>(size_t{4} * width * rows)}});
    }
    {
        const Composed composed(*content, ownLook);
        for (Strip& strip : strips) composed.draw(strip, pixelsPerUnit, overhang);
    }
    for (Strip& strip : strips) putRedFirst(strip.image);
    return strips;
}

Rect TextLayout::caretAt(size_t place) const {
    const Composed composed(*content, ownLook);
    const int index = static_cast<int>(std::min(place, content->text.size()));
    PangoRectangle caret;
    pango_layout_get_cursor_pos(composed.layout, index, &caret, nullptr);
    const Line& line = composed.lineAt(units(caret.y + caret.height / 2));
    return {line.left + units(caret.x) - line.leftOfPango, line.top, 0.0f, line.height};
}

size_t TextLayout::placeAt(Vec2 point) const {
    const Composed composed(*content, ownLook);
    const Line& line = composed.lineAt(point.y);
    int index = 0, trailing = 0;
    pango_layout_line_x_to_index(line.line, static_cast<int>((point.x - line.left) * PANGO_SCALE), &index, &trailing);
    const std::string& text = content->text;
    const char* letter = text.data() + index;
    while (trailing-- > 0 && letter < text.data() + text.size()) letter = g_utf8_next_char(letter);
    return static_cast<size_t>(letter - text.data());
}

std::vector<Rect> TextLayout::areasOf(size_t start, size_t end) const {
    return Composed(*content, ownLook).areasOf(start, end);
}
