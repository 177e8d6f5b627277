#include "engine/text/Fonts.h"

#include <array>
#include <filesystem>
#include <fontconfig/fontconfig.h>
#include <map>
#include <pango/pangofc-fontmap.h>
#include <vector>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"

namespace {

template <auto release>
struct Release {
    template <class Thing>
    void operator()(Thing* thing) const {
        release(thing);
    }
};
using Description = std::unique_ptr<PangoFontDescription, Release<pango_font_description_free>>;

// Where phones keep theirs, without telling anybody.
constexpr const char* foldersOfPhones[] = {"/system/fonts"};

struct FontFamily {  // of the content: fonts/<name>.xml
    float size = 20.0f;
    std::array<Description, 4> faces;  // regular, bold, italic, both; the first one is always there
};

struct FontShelf {
    std::filesystem::path folder = Resources::folder() / "fonts";
    std::unique_ptr<FcConfig, Release<FcConfigDestroy>> config{FcInitLoadConfigAndFonts()};
    std::map<std::string, FontFamily, std::less<>> families;

    FontShelf() {
        for (const char* place : foldersOfPhones)
            if (std::filesystem::exists(place)) addFolder(place);
        for (const std::string& path : Resources::list("fonts"))
            if (const std::optional<XmlElement> description = Resources::xml(path); description)
                addFamily(std::filesystem::path(path).filename().string(), *description);
    }

    const FontFamily* family(const std::string& name) const {
        const auto found = families.find(name);
        return found == families.end() ? nullptr : &found->second;
    }

private:
    void addFolder(const char* place) { FcConfigAppFontAddDir(config.get(), reinterpret_cast<const FcChar8*>(place)); }

    void addFamily(const std::string& name, const XmlElement& description) {
        FontFamily family;
        family.size = parseFloat(description.attribute("size", "")).value_or(family.size);
        constexpr std::array faces = {"regular", "bold", "italic", "boldItalic"};
        for (size_t index = 0; index < faces.size(); ++index)
            if (const std::optional<std::string_view> file = description.attribute(faces[index]))
                family.faces[index] = addFile(folder / *file);
        if (family.faces[0]) families.emplace(name, std::move(family));
    }

    Description addFile(const std::filesystem::path& file) {
        const auto path = reinterpret_cast<const FcChar8*>(file.c_str());
        int count = 0;
        const std::unique_ptr<FcPattern, Release<FcPatternDestroy>> pattern(FcFreeTypeQuery(path, 0, nullptr, &count));
        if (!pattern || !FcConfigAppFontAddFile(config.get(), path)) {
            logError("{} is no font", file.string());
            return nullptr;
        }
        return Description(pango_fc_font_description_from_pattern(pattern.get(), FALSE));
    }
};

}  // namespace

struct TypeDesk::Tools {
    FontShelf shelf;
    std::unique_ptr<PangoFontMap, Release<g_object_unref>> fonts{
        pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT)};
    std::unique_ptr<PangoContext, Release<g_object_unref>> context;

    Tools() {
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(fonts.get()), shelf.config.get());
        context.reset(pango_font_map_create_context(fonts.get()));

        // Letters stand where they should, not on the pixels of one screen size: then lines break alike on all.
        pango_context_set_round_glyph_positions(context.get(), FALSE);
        const std::unique_ptr<cairo_font_options_t, Release<cairo_font_options_destroy>> options(
            cairo_font_options_create());
        cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options.get(), CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(context.get(), options.get());
    }
};

const TypeDesk::Tools& TypeDesk::currentTools() {
    static std::unique_ptr<const Tools> tools;
    if (!tools || tools->shelf.folder != Resources::folder() / "fonts") tools = std::make_unique<const Tools>();
    return *tools;
}

static Turns& turnsAtDesk() {
    static Turns turns(1);
    return turns;
}

TypeDesk::TypeDesk() : turn(turnsAtDesk()), tools(currentTools()) {}

PangoContext* TypeDesk::context() const { return tools.context.get(); }

float TypeDesk::sizeOf(const RichTextLook& look) const {
    if (look.size > 0.0f) return look.size;
    const FontFamily* family = tools.shelf.family(look.font);
    return family ? family->size : FontFamily().size;
}

PangoFontDescription* TypeDesk::describe(const RichTextLook& look, const TextStyle& style) const {
    const FontFamily* family = tools.shelf.family(look.font);
    const size_t face = (style.isBold ? 1 : 0) + (style.isItalic ? 2 : 0);
    const bool hasFace = family && family->faces[face];
    PangoFontDescription* description = family ? pango_font_description_copy(family->faces[hasFace ? face : 0].get())
                                               : pango_font_description_from_string("sans-serif");
    if (!hasFace) {  // made from the regular one, as well as that goes
        if (style.isBold) pango_font_description_set_weight(description, PANGO_WEIGHT_BOLD);
        if (style.isItalic) pango_font_description_set_style(description, PANGO_STYLE_ITALIC);
    }
    const float size = style.sizeInUnits > 0.0f ? style.sizeInUnits : sizeOf(look) * style.size;
    pango_font_description_set_absolute_size(description, static_cast<double>(size) * PANGO_SCALE);
    return description;
}
