// Sprite sheets: every drawing of a folder in sprites/ in one texture, with a list of names and places.
#include <fmt/format.h>
#include <regex>
#include <set>

#include "Atlas.h"
#include "Bake.h"
#include "Drawing.h"
#include "XmlOutput.h"
#include "XmlSource.h"

namespace bake {
namespace {

constexpr int largestSide = 2048;  // pixels of a normal texture; a double one may be twice as large

// Battles show thousands of effects, lights and smoke in turn. They are drawn together only if one texture holds them.
constexpr std::string_view effectSheet = "gp_fx";
enum class Effect { None, Light, Cover };

// What sprites/<folder>/sheet.xml may say: <sheet onlyNormalSize="yes" trim="yes"/>, or <sheet effects="light"/> and
// <sheet effects="cover"/> for folders that go into the effect sheet, trimmed and in normal size.
struct SheetSettings {
    bool isDouble = true;    // there is an @2x texture for sharp screens too
    bool isTrimmed = false;  // for effects with much empty space; the game measures a trimmed sprite without it
    Effect effect = Effect::None;
};

SheetSettings readSettings(const Path& file) {
    if (!std::filesystem::exists(file)) return {};
    const XmlSource source(file, "sheet");
    SheetSettings settings{.isDouble = !source.root().yes("onlyNormalSize"), .isTrimmed = source.root().yes("trim")};
    if (const std::string kind = source.root().text("effects", ""); !kind.empty()) {
        if (kind != "light" && kind != "cover") source.root().fail("effects=\"light\" or effects=\"cover\"");
        settings = {.isDouble = false, .isTrimmed = true, .effect = kind == "light" ? Effect::Light : Effect::Cover};
    }
    source.expectNothingElse();
    return settings;
}

// The game joins the frames blast_f0001, blast_f0002 ... by name, and takes everything else that starts with "blast_"
// for a frame too.
void checkNames(const std::vector<Path>& drawings) {
    std::set<std::string> names;
    for (const Path& file : drawings)
        if (!names.insert(file.stem().string()).second) throw SourceError(file, 0, "this sheet has the name twice");

    const std::regex framePattern("(.+)_f([0-9]{4})");
    for (const Path& file : drawings) {
        const std::string name = file.stem().string();
        const std::string start = name.substr(0, name.find('_'));
        std::smatch frame;
        const bool isFrame = std::regex_match(name, frame, framePattern);
        if (names.contains(start + "_f0001") && !(isFrame && frame[1] == start))
            throw SourceError(file, 0, fmt::format("the game would take it for a frame of \"{}\"; rename one", start));
        if (!isFrame || frame[2] == "0001") continue;
        if (frame[1] != start)
            throw SourceError(file, 0, "the game finds no frames of an animation with \"_\" in its name");
        const std::string before = fmt::format("{}_f{:04}", start, std::stoi(frame[2]) - 1);
        if (!names.contains(before)) throw SourceError(file, 0, fmt::format("expected a frame {} before it", before));
    }
}

// The part of a drawing that goes into the texture, in layout units.
struct Cut {
    int x = 0, y = 0, width = 0, height = 0;
};

// The game centres a sprite by halving whole numbers, so an odd size would shift it by half a pixel.
void makeEven(int& start, int& size, int whole) {
    if (size % 2 == 0) return;
    if (start > 0 && start + size == whole) --start;
    ++size;
}

// Found in the double picture, so that both textures show the sprite at the same place.
Cut trimmed(const Drawing& drawing) {
    const Picture picture = drawing.picture(2);
    int left = picture.width(), right = 0, top = picture.height(), bottom = 0;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (picture.at(x, y).alpha == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    }
    if (left >= right) return {0, 0, 2, 2};

    // One clear unit stays around the shape, for its soft edge.
    Cut cut{std::max(0, left / 2 - 1), std::max(0, top / 2 - 1)};
    cut.width = std::min(drawing.width(), (right + 1) / 2 + 1) - cut.x;
    cut.height = std::min(drawing.height(), (bottom + 1) / 2 + 1) - cut.y;
    makeEven(cut.x, cut.width, drawing.width());
    makeEven(cut.y, cut.height, drawing.height());
    return cut;
}

class Sheet {
public:
    Sheet(std::string textureName, int pixelsPerUnit)
        : textureName(std::move(textureName)), pixelsPerUnit(pixelsPerUnit) {}

    void add(const Path& file, const SheetSettings& settings) {
        const Drawing drawing(file);
        const Cut whole{0, 0, drawing.width(), drawing.height()};
        const Cut cut = settings.isTrimmed ? trimmed(drawing) : whole;
        Picture picture = drawing.picture(pixelsPerUnit)
                              .cut(cut.x * pixelsPerUnit, cut.y * pixelsPerUnit, cut.width * pixelsPerUnit,
                                   cut.height * pixelsPerUnit);
        if (settings.effect == Effect::None)
            picture.spreadColour();
        else
            picture.multiply(settings.effect == Effect::Light);
        pictures.push_back(std::move(picture));
        sprites.push_back({file.stem().string(), cut, whole});
    }

    void write(const Path& folder, const Path& outputFolder) const {
        const int limit = largestSide * pixelsPerUnit;
        const std::optional<Atlas> atlas = packAtlas(pictures, limit);
        if (!atlas) throw SourceError(folder, 0, fmt::format("too much for a texture of {} x {} pixels", limit, limit));
        writeFile(outputFolder / (textureName + ".png"), atlas->texture.png());
        writeFile(outputFolder / (textureName + ".xml"), description(atlas->places));
    }

private:
    struct Sprite {
        std::string name;
        Cut cut, whole;
    };

    std::string description(const std::vector<Place>& places) const {
        XmlOutput list("TextureAtlas");
        list.root().set("imagePath", textureName + ".png");
        for (size_t i = 0; i < sprites.size(); ++i) {
            const auto& [name, cut, whole] = sprites[i];
            XmlOutput::Row row = list.root().add("SubTexture");
            row.set("name", name)
                .set("x", places[i].x)
                .set("y", places[i].y)
                .set("width", cut.width * pixelsPerUnit)
                .set("height", cut.height * pixelsPerUnit);
            if (cut.width == whole.width && cut.height == whole.height) continue;
            row.set("frameX", -cut.x * pixelsPerUnit)
                .set("frameY", -cut.y * pixelsPerUnit)
                .set("frameWidth", whole.width * pixelsPerUnit)
                .set("frameHeight", whole.height * pixelsPerUnit);
        }
        return list.text();
    }

    std::string textureName;
    int pixelsPerUnit;
    std::vector<Picture> pictures;
    std::vector<Sprite> sprites;
};

struct Source {  // a folder of drawings
    SheetSettings settings;
    std::vector<Path> drawings;
};

void planSheet(Plan& plan, const std::string& sheetName, const std::vector<Source>& sources, std::vector<Path> inputs) {
    std::vector<Path> drawings;
    for (const Source& source : sources)
        drawings.insert(drawings.end(), source.drawings.begin(), source.drawings.end());
    if (drawings.empty()) return;
    inputs.insert(inputs.end(), drawings.begin(), drawings.end());

    const Path outputFolder = plan.outputDir / "spritesheets";
    for (const int pixelsPerUnit : {1, 2}) {
        if (pixelsPerUnit == 2 && !sources.front().settings.isDouble) continue;
        // The game cuts a texture's name at its first dot: ui_01@2x.png is the texture ui_01@2x.
        const std::string name = sheetName + (pixelsPerUnit == 2 ? "@2x" : "");
        plan.add({.name = "sheet " + name,
                  .inputs = inputs,
                  .outputs = {outputFolder / (name + ".xml"), outputFolder / (name + ".png")},
                  .run = [=, folder = plan.sourceDir / "sprites" / sheetName] {
                      checkNames(drawings);
                      Sheet sheet(name, pixelsPerUnit);
                      for (const Source& source : sources)
                          for (const Path& drawing : source.drawings) sheet.add(drawing, source.settings);
                      sheet.write(folder, outputFolder);
                  }});
    }
}

}  // namespace

void planSprites(Plan& plan) {
    const Path root = plan.sourceDir / "sprites";
    if (!std::filesystem::is_directory(root)) return;
    std::set<Path> folders;  // in a fixed order
    for (const auto& entry : std::filesystem::directory_iterator(root))
        if (entry.is_directory()) folders.insert(entry.path());

    std::vector<Source> effects;
    std::vector<Path> effectSettings;
    for (const Path& folder : folders) {
        const Path settingsFile = folder / "sheet.xml";
        const Source source{readSettings(settingsFile), filesBelow(folder, {".svg"})};
        std::vector<Path> inputs;
        if (std::filesystem::exists(settingsFile)) inputs.push_back(settingsFile);
        if (source.settings.effect == Effect::None) {
            planSheet(plan, folder.filename().string(), {source}, inputs);
        } else {
            effects.push_back(source);
            effectSettings.insert(effectSettings.end(), inputs.begin(), inputs.end());
        }
    }
    planSheet(plan, std::string(effectSheet), effects, effectSettings);
}

}  // namespace bake
