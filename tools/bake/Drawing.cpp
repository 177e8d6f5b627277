/*
 * Loads an SVG drawing, refuses what would render differently elsewhere or not at all, and turns
 * the rest into pixels at a whole-number scale. The constructor parses the text with pugixml, lets
 * Checker walk the tree and takes the size from the root element. picture() hands the same text to
 * librsvg, draws through cairo and converts the result to straight alpha. Only the path, text and
 * size are kept in between, so each call of picture() renders afresh.
 */
#include "Drawing.h"

#include <algorithm>
#include <cairo.h>
#include <charconv>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <memory>
#include <pugixml.hpp>
#include <regex>
#include <set>

#include "XmlSource.h"

namespace bake {
namespace {

// One deleter for the C objects of librsvg, GLib and cairo; the pointer's type picks the overload.
// unique_ptr doesn't call it for null, so a GError that was never set needs no special case.
struct Release {
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
    void operator()(GError* error) const { g_error_free(error); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
};
template <typename T>
using Owned = std::unique_ptr<T, Release>;

// The renderer skips what it does not know without a word, so a slip of the pen would only be seen in the game.
class Checker {
public:
    Checker(const Path& file, const std::string& text) : file(file), text(text) {}

    // Two passes, because a reference may stand above the element that it names: checking while
    // collecting would refuse a <use> placed before its target.
    void check(const pugi::xml_node& root) {
        collectNames(root);
        checkElement(root);
    }

    // Accepts "64" and "64px". "64.5", "100%" and "2em" leave a rest that is no known unit, while
    // a missing attribute reads as empty and fails in from_chars, as does a number too large for
    // an int.
    int size(const pugi::xml_node& root, const char* name) const {
        const std::string_view value = root.attribute(name).value();
        int number = 0;
        const auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), number);
        const std::string_view unit(rest, value.data() + value.size());
        if (error != std::errc() || (unit != "" && unit != "px") || number <= 0)
            fail(root, fmt::format("expected a whole number of pixels as {}, found \"{}\"", name, value));
        return number;
    }

    [[noreturn]] void fail(const pugi::xml_node& node, const std::string& expected) const {
        // The offset counts from the start of the parsed text, so the line is right only if text
        // is what the document was parsed from.
        throw SourceError(file, lineAt(text, node.offset_debug()), expected);
    }

private:
    void collectNames(const pugi::xml_node& node) {
        if (const pugi::xml_attribute id = node.attribute("id")) names.insert(id.value());
        for (const pugi::xml_node& child : node.children()) collectNames(child);
    }

    void checkElement(const pugi::xml_node& node) const {
        const std::string_view name = node.name();
        if (name == "text") fail(node, "convert text to outlines: fonts differ from machine to machine");
        if (name == "image" || name == "foreignObject")
            fail(node, fmt::format("expected shapes only, found <{}>", name));
        for (const pugi::xml_attribute& attribute : node.attributes()) checkReferences(node, attribute);
        for (const pugi::xml_node& child : node.children()) checkElement(child);
    }

    void checkReferences(const pugi::xml_node& node, const pugi::xml_attribute& attribute) const {
        const std::string_view value = attribute.value();
        // Matches both "href" and the older "xlink:href".
        if (std::string_view(attribute.name()).ends_with("href")) checkReference(node, value);
        // One attribute can hold several references: "fill:url(#a);filter:url('#b')" gives #a,
        // then #b without its quotes. Moving start past "url(" keeps the loop from finding the
        // same one again.
        for (size_t start = 0; (start = value.find("url(", start)) != value.npos;) {
            start += 4;
            std::string_view target = value.substr(start, value.find(')', start) - start);
            if (target.starts_with('\'') || target.starts_with('"')) target = target.substr(1, target.size() - 2);
            checkReference(node, target);
        }
    }

    void checkReference(const pugi::xml_node& node, std::string_view target) const {
        // Requiring the # also turns away references to other files and embedded data.
        if (!target.starts_with('#') || !names.contains(target.substr(1)))
            fail(node, fmt::format("nothing in this file has the id of \"{}\"", target));
    }

    // References, so the path and text handed to the constructor have to outlive the checker.
    const Path& file;
    const std::string& text;
    // std::less<> lets contains() look up a string_view without making a string of it.
    std::set<std::string, std::less<>> names;
};

Owned<RsvgHandle> open(const Path& file, const std::string& text) {
    GError* problem = nullptr;
    Owned<RsvgHandle> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &problem));
    // Takes ownership before anything below can throw.
    const Owned<GError> error(problem);
    if (!handle) {
        const std::string message = error->message;  // "... (null):3:21: Namespace prefix ..."
        std::smatch place;
        if (!std::regex_search(message, place, std::regex(":([0-9]+):[0-9]+: (.*)")))
            throw SourceError(file, 0, message);
        throw SourceError(file, std::stoi(place[1]), place[2]);
    }
    return handle;
}

// Cairo stores colours already multiplied by alpha; this divides them again, rounding to nearest.
// With alpha 128 a channel of 64 becomes (64 * 255 + 64) / 128 = 128. Alpha 0 returns early, as
// there is nothing to divide by, and min() keeps a channel that exceeds its alpha from wrapping in
// eight bits.
Pixel straight(uint32_t premultiplied) {
    const uint32_t alpha = premultiplied >> 24;
    if (alpha == 0) return {};
    const auto channel = [&](int shift) {
        const uint32_t value = premultiplied >> shift & 0xff;
        return static_cast<uint8_t>(std::min(255u, (value * 255 + alpha / 2) / alpha));
    };
    return {channel(16), channel(8), channel(0), static_cast<uint8_t>(alpha)};
}

}  // namespace

Drawing::Drawing(const Path& svgFile) : file(svgFile), text(readFile(svgFile)) {
    const pugi::xml_document document = parseXml(file, text);
    const pugi::xml_node root = document.document_element();
    Checker checker(file, text);
    if (std::string_view(root.name()) != "svg")
        checker.fail(root, fmt::format("expected <svg>, found <{}>", root.name()));
    checker.check(root);
    unitsWide = checker.size(root, "width");
    unitsHigh = checker.size(root, "height");
}

Picture Drawing::picture(int pixelsPerUnit) const {
    const Owned<RsvgHandle> handle = open(file, text);
    Picture picture(unitsWide * pixelsPerUnit, unitsHigh * pixelsPerUnit);
    const Owned<cairo_surface_t> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width(), picture.height()));
    const Owned<cairo_t> context(cairo_create(surface.get()));
    cairo_scale(context.get(), pixelsPerUnit, pixelsPerUnit);
    // In layout units, since the context is already scaled: a drawing of 40 x 30 at 2 pixels a
    // unit fills 80 x 60 pixels.
    const RsvgRectangle whole{0, 0, double(unitsWide), double(unitsHigh)};
    GError* problem = nullptr;
    const bool drawn = rsvg_handle_render_document(handle.get(), context.get(), &whole, &problem);
    const Owned<GError> error(problem);
    if (!drawn) throw SourceError(file, 0, error->message);

    // Cairo asks for a flush before its pixels are read directly, or drawing may still be pending.
    cairo_surface_flush(surface.get());
    const unsigned char* bytes = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    for (int y = 0; y < picture.height(); ++y) {
        // The stride is in bytes and may exceed four times the width, so rows are found by bytes
        // and only then read as pixels. ARGB32 is a native 32-bit number, which makes the shifts
        // in straight() hold for either byte order.
        const auto* row = reinterpret_cast<const uint32_t*>(bytes + std::ptrdiff_t{y} * stride);
        for (int x = 0; x < picture.width(); ++x) picture.at(x, y) = straight(row[x]);
    }
    return picture;
}

}  // namespace bake
