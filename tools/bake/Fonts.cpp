// Bitmap fonts: the letters of an installed font, white in one texture, with a list of places and measures. And the
// fonts themselves, for texts of any script.
#include <cmath>
#include <fmt/format.h>
#include <ft2build.h>
#include <memory>
#include <pugixml.hpp>
#include <set>

#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "Atlas.h"
#include "Bake.h"
#include "XmlOutput.h"
#include "XmlSource.h"

namespace bake {
namespace {

constexpr int pixelsPerUnit = 2;  // the game draws every letter at half its pixel size, on any screen

// What fonts/<font>.xml says, in layout units:
//   <font file="opentype/sora/Sora-Bold.otf" package="fonts-sora" size="30" lineHeight="34" spacing="0.5"/>
// bold, italic and boldItalic name more files, for texts with mark-up.
struct FontSource {
    Path description;
    Path file;            // stated below /usr/share/fonts
    std::string package;  // the Debian package that installs it; licences/<package>.txt is its licence
    double size = 0;
    double lineHeight = 0;
    double spacing = 0;                               // added between two letters
    std::string extraCharacters;                      // beside those of characters.txt, which every font has
    std::vector<std::pair<std::string, Path>> faces;  // by what they are for; the file above is "regular"
};

FontSource readSource(const Path& description) {
    const XmlSource xml(description, "font");
    const XmlElement font = xml.root();
    FontSource source{.description = description,
                      .file = Path("/usr/share/fonts") / font.text("file"),
                      .package = font.text("package"),
                      .size = font.number("size"),
                      .lineHeight = font.number("lineHeight"),
                      .spacing = font.number("spacing", 0),
                      .extraCharacters = font.text("extraCharacters", "")};
    source.faces.emplace_back("regular", source.file);
    for (const char* face : {"bold", "italic", "boldItalic"})
        if (const std::string file = font.text(face, ""); !file.empty())
            source.faces.emplace_back(face, Path("/usr/share/fonts") / file);
    if (source.size <= 0 || source.lineHeight <= 0) font.fail("expected a size and a lineHeight above 0");
    xml.expectNothingElse();
    return source;
}

struct Letter {
    int code = 0;
    int width = 0, height = 0;  // of the rectangle that the game draws
    int top = 0;                // rows from the baseline up to the rectangle's top
    Picture picture;            // the rectangle, with a clear line around it
};

struct Release {
    void operator()(FT_Library library) const { FT_Done_FreeType(library); }
    void operator()(FT_Face face) const { FT_Done_Face(face); }
};

class Face {
public:
    explicit Face(const FontSource& source) : source(source) {
        FT_Library newLibrary = nullptr;
        if (FT_Init_FreeType(&newLibrary) != 0) throw std::runtime_error("FreeType does not start");
        library.reset(newLibrary);
        FT_Face newFace = nullptr;
        if (FT_New_Face(newLibrary, source.file.c_str(), 0, &newFace) != 0)
            throw SourceError(source.description, 0, fmt::format("{} is no font", source.file.string()));
        face.reset(newFace);
        const auto size = static_cast<FT_F26Dot6>(std::lround(source.size * pixelsPerUnit * 64));
        FT_Set_Char_Size(face.get(), size, size, 72, 72);
    }

    Letter letter(int code) {
        load(code);
        FT_Outline& outline = face->glyph->outline;
        FT_BBox ink{};
        if (outline.n_points > 0) FT_Outline_Get_CBox(&outline, &ink);

        // Text is laid out by the widths of its letters' rectangles, two units apart. So a rectangle is as wide as the
        // step to the next letter less that gap, and the letter stands in it as near as it can to where the font wants
        // it.
        constexpr double gap = 2 * pixelsPerUnit;
        const double advance = static_cast<double>(face->glyph->linearHoriAdvance) / 65536;
        const double inkLeft = static_cast<double>(ink.xMin) / 64, inkRight = static_cast<double>(ink.xMax) / 64;
        const int width = std::max(static_cast<int>(std::lround(advance + source.spacing * pixelsPerUnit - gap)),
                                   static_cast<int>(std::ceil(inkRight - inkLeft)));
        const double origin = std::clamp((width - advance) / 2, -inkLeft, width - inkRight);

        // A clear row above and below keeps flat edges smooth when the text is scaled.
        const int top = static_cast<int>((ink.yMax + 63) >> 6) + 1;
        const int height = top - static_cast<int>(ink.yMin >> 6) + 1;

        FT_Outline_Translate(&outline, std::lround((origin + 1) * 64), (height + 1 - top) * 64);
        return {code, width, height, top, draw(outline, width + 2, height + 2)};
    }

    double capitalHeight() {
        load('H');
        return static_cast<double>(face->glyph->metrics.horiBearingY) / 64;
    }

private:
    // Unhinted: the game scales text freely, so there is no pixel grid to fit it to.
    void load(int code) {
        constexpr int noBreakSpace = 0xa0;  // not every font has it
        const FT_UInt index = FT_Get_Char_Index(face.get(), static_cast<FT_ULong>(code == noBreakSpace ? ' ' : code));
        if (index == 0)
            throw SourceError(source.description, 0, fmt::format("the font has no character U+{:04X}", code));
        if (FT_Load_Glyph(face.get(), index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
            throw SourceError(source.description, 0, fmt::format("the font's character U+{:04X} is broken", code));
    }

    Picture draw(FT_Outline& outline, int width, int height) {
        std::vector<unsigned char> coverage(static_cast<size_t>(width) * height);
        FT_Bitmap bitmap{};
        bitmap.width = static_cast<unsigned>(width);
        bitmap.rows = static_cast<unsigned>(height);
        bitmap.pitch = width;
        bitmap.buffer = coverage.data();
        bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
        bitmap.num_grays = 256;
        FT_Outline_Get_Bitmap(library.get(), &outline, &bitmap);

        Picture picture(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                picture.at(x, y) = {255, 255, 255, coverage[static_cast<size_t>(y) * width + x]};
        return picture;
    }

    const FontSource& source;
    std::unique_ptr<FT_LibraryRec_, Release> library;
    std::unique_ptr<FT_FaceRec_, Release> face;
};

std::string describe(const FontSource& source, const std::string& name, int baseline,
                     const std::vector<Letter>& letters, const Atlas& atlas) {
    XmlOutput font("font");
    font.root()
        .add("common")
        .set("lineHeight", std::lround(source.lineHeight * pixelsPerUnit))
        .set("base", baseline)
        .set("scaleW", atlas.texture.width())
        .set("scaleH", atlas.texture.height());
    font.root().add("pages").add("page").set("id", 0).set("file", name + ".png");
    XmlOutput::Row list = font.root().add("chars");
    for (size_t i = 0; i < letters.size(); ++i) {
        const Letter& letter = letters[i];
        list.add("char")
            .set("id", letter.code)
            .set("x", atlas.places[i].x + 1)
            .set("y", atlas.places[i].y + 1)
            .set("width", letter.width)
            .set("height", letter.height)
            .set("xoffset", pixelsPerUnit)
            .set("yoffset", baseline - letter.top)
            .set("xadvance", letter.width + 2 * pixelsPerUnit);
    }
    return font.text();
}

void expectInstalled(const FontSource& source, const Path& file) {
    if (!std::filesystem::exists(file))
        throw SourceError(
            source.description, 0,
            fmt::format("{} is not installed; it comes with the package {}", file.string(), source.package));
}

void bakeFont(const FontSource& source, const Path& charactersFile, const Path& outputFolder) {
    expectInstalled(source, source.file);
    const Path licence = source.description.parent_path() / "licences" / (source.package + ".txt");
    if (!std::filesystem::exists(licence)) throw SourceError(licence, 0, "expected the font's licence here");

    std::set<int> codes{' ', 0xa0};
    for (const wchar_t character : pugi::as_wide(readFile(charactersFile) + source.extraCharacters))
        if (character != '\n') codes.insert(static_cast<int>(character));

    Face face(source);
    std::vector<Letter> letters;
    std::vector<Picture> pictures;
    for (const int code : codes) {
        letters.push_back(face.letter(code));
        pictures.push_back(std::move(letters.back().picture));
    }
    const std::optional<Atlas> atlas = packAtlas(pictures, 2048);
    if (!atlas) throw SourceError(source.description, 0, "too large for a texture of 2048 x 2048 pixels");

    // A label's own height is 0.6 lines and a third of a unit below the top of its text; capitals are centred on it.
    const double centre = (0.6 * source.lineHeight + 0.33) * pixelsPerUnit;
    const int baseline = static_cast<int>(std::lround(centre + face.capitalHeight() / 2));

    const std::string name = source.description.stem().string();
    writeFile(outputFolder / (name + ".png"), atlas->texture.png());
    writeFile(outputFolder / (name + ".xml"), describe(source, name, baseline, letters, *atlas));
}

Path faceName(const std::string& font, const std::pair<std::string, Path>& face) {
    return fmt::format("{}-{}{}", font, face.first, face.second.extension().string());
}

// The game reads their measures here and the letters from the files beside it.
void copyFaces(const FontSource& source, const std::string& name, const Path& outputFolder) {
    XmlOutput description("font");
    XmlOutput::Row font = description.root();
    font.set("size", source.size);
    for (const auto& face : source.faces) {
        expectInstalled(source, face.second);
        font.set(face.first, faceName(name, face).string());
        writeFile(outputFolder / faceName(name, face), readFile(face.second));
    }
    writeFile(outputFolder / (name + ".xml"), description.text());
}

void planFaces(Plan& plan, const FontSource& source, const std::string& name) {
    const Path outputFolder = plan.outputDir / "fonts";
    std::vector<Path> inputs{source.description}, outputs{outputFolder / (name + ".xml")};
    for (const auto& face : source.faces) {
        if (std::filesystem::exists(face.second)) inputs.push_back(face.second);
        outputs.push_back(outputFolder / faceName(name, face));
    }
    plan.add({.name = "faces of " + name, .inputs = inputs, .outputs = outputs, .run = [=] {
                  copyFaces(source, name, outputFolder);
              }});
}

}  // namespace

void planFonts(Plan& plan) {
    const Path folder = plan.sourceDir / "fonts";
    const Path outputFolder = plan.outputDir / "bitmapFonts";
    const Path characters = folder / "characters.txt";
    for (const Path& description : filesBelow(folder, {".xml"})) {
        const FontSource source = readSource(description);
        std::vector<Path> inputs{description, characters};
        if (std::filesystem::exists(source.file)) inputs.push_back(source.file);
        const std::string name = description.stem().string();
        plan.add({.name = "font " + name,
                  .inputs = inputs,
                  .outputs = {outputFolder / (name + ".xml"), outputFolder / (name + ".png")},
                  .run = [=] { bakeFont(source, characters, outputFolder); }});
        planFaces(plan, source, name);
    }
    for (const Path& licence : filesBelow(folder / "licences", {".txt"})) {
        const Path output = outputFolder / "licences" / licence.filename();
        plan.add({.name = "licence " + licence.stem().string(), .inputs = {licence}, .outputs = {output}, .run = [=] {
                      writeFile(output, readFile(licence));
                  }});
    }
}

}  // namespace bake
