/*
 * Reads XML descriptions of sprite sheets, loads the texture each one names and keeps the results
 * in one registry that the static functions share. Loading goes from the description to texture
 * and material, then to one sprite per SubTexture, then to the frames of animated sprites; the
 * sheet and its path are recorded last. Each sprite carries the name of its texture, by which
 * unloading finds it and drawn objects look up its material. The registry holds shared pointers,
 * so dropping an entry ends the lookup by name, but not the use by whoever still holds the object.
 */
#include "framework/sprites/RVAtlasLoader.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/Resources.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/SheetXml.h"

namespace {

using Sprite = std::shared_ptr<RVSpriteData>;

struct Sheet {
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;
};

struct Registry {
    std::map<std::string, Sheet, std::less<>> sheets;  // by texture name
    std::map<std::string, Sprite, std::less<>> sprites;
    // Lets a repeated load return before a file is read, and tells unloadSheet which texture the
    // path stood for at loading time.
    std::map<std::string, std::string> textureNames;  // by the path a sheet was loaded from
    std::set<std::string> missingSprites;
};

Registry& registry() {
    static Registry current;
    return current;
}

constexpr std::string_view defaultShader = "spriteAtlasTransparent";

struct Description {
    std::string file;
    XmlElement root;
    std::string imagePath, textureName;
};

std::optional<Description> readDescription(std::string_view basePath, std::string_view xmlPath, bool enable2X) {
    // All three must hold, and a height of exactly 750 is not enough. The suffix becomes part of
    // the file name, and loadSheet later tells from that ending whether its sprites are 2X.
    const bool isDouble = enable2X && Device::height() > 750 && RVDeviceData::isHD();
    const std::string name = std::string(xmlPath) + (isDouble ? "@2x" : "");
    const std::string file = std::string(basePath) + name;
    std::optional<XmlElement> root = Resources::xml(file);
    if (!root) {
        logError("failed to find asset: {}", name);
        return std::nullopt;
    }
    // Copied into a string of its own, because the element tree it is read from is moved away in
    // the next statement.
    const std::string imagePath(firstElement(*root, "TextureAtlas").attribute("imagePath", ""));
    return Description{file, std::move(*root), imagePath, textureNameOf(imagePath)};
}

std::vector<Sprite> readSprites(const Description& description, bool is2X) {
    std::vector<Sprite> sprites;
    for (const XmlElement* element : description.root.all("SubTexture")) {
        const auto number = [&](std::string_view key) { return wholeNumber(*element, key, description.file); };
        const auto optional = [&](std::string_view key) { return wholeNumber(*element, key, description.file, 0); };
        const std::string_view name = element->attribute("name", "");
        Sprite& sprite = sprites.emplace_back(std::make_shared<RVSpriteData>());
        sprite->is2X = is2X;
        // Folders are cut off: "units/blast_f0001" becomes "blast_f0001". Without a slash rfind
        // gives npos, and npos + 1 wraps to 0, which keeps the whole name. The four frame values
        // may be absent from the description and then count as 0.
        sprite->initData(name.substr(name.rfind('/') + 1), number("width"), number("height"), number("x"), number("y"),
                         optional("frameWidth"), optional("frameHeight"), optional("frameX"), optional("frameY"));
    }
    return sprites;
}

// The frames after the first: blast_f0002 and so on, for "blast".
std::vector<Sprite> otherFrames(std::string_view baseName, const std::vector<Sprite>& sprites, const Sprite& base) {
    std::vector<Sprite> frames;
    for (const Sprite& sprite : sprites) {
        const std::string_view name = sprite->spriteName;
        const size_t cut = name.find('_');
        // Only the part before the first underscore is compared, so a base name must not contain
        // one itself if its frames are to be found. Frames keep the order of the description; they
        // are not sorted by number.
        if (sprite != base && cut != std::string_view::npos && name.substr(0, cut) == baseName)
            frames.push_back(sprite);
    }
    return frames;
}

// Makes a sprite ready to draw. One marked f0001 loses the mark and gathers the other frames of
// its name: "blast_f0001" with blast_f0002 and blast_f0003 beside it becomes "blast" with
// totalFrames 3, the two others added as frames 2 and 3. Any other sprite gets a single frame.
void buildFrames(const Sprite& sprite, const std::vector<Sprite>& all, int textureWidth, int textureHeight) {
    std::vector<Sprite> frames;
    if (sprite->spriteName.find("f0001", 1) != std::string::npos) {
        // When the mark has no underscore before it, find gives npos, and the minimum leaves the
        // name at its full length.
        sprite->spriteName.resize(std::min(sprite->spriteName.find("_f0001"), sprite->spriteName.size()));
        frames = otherFrames(sprite->spriteName, all, sprite);
    }
    sprite->totalFrames = static_cast<int>(frames.size()) + 1;
    sprite->prepArraysWithNumFrames(sprite->totalFrames);
    sprite->createBaseRenderDataFromSourceSize(textureWidth, textureHeight);
    int frameNumber = 1;
    for (const Sprite& frame : frames)
        sprite->addRenderDataFromSourceWidth(textureWidth, textureHeight, ++frameNumber, *frame);
}

// Returns a copy, which for a missing key is an empty value: a null sprite, or a Sheet whose
// texture and material are both null.
template <class Value>
Value valueOf(const std::map<std::string, Value, std::less<>>& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? Value() : found->second;
}

}  // namespace

void RVAtlasLoader::forgetAll() { registry() = {}; }

void RVAtlasLoader::reset() {
    forgetAll();
    if (!Material::shaderExists(defaultShader)) logError("RVAtlasLoader > failed to find unlit shader (Unlit/Texture)");
}

void RVAtlasLoader::loadSheet(std::string_view basePath, std::string_view xmlPath, bool enable2X,
                              std::string_view customShader) {
    Registry& all = registry();
    const std::string path = std::string(basePath) + std::string(xmlPath);
    if (all.textureNames.contains(path)) return;
    const std::optional<Description> description = readDescription(basePath, xmlPath, enable2X);
    // Two descriptions may name the same texture; the one loaded first keeps it, and nothing is
    // recorded for the second path.
    if (!description || all.sheets.contains(description->textureName)) return;
    const std::string& textureName = description->textureName;

    std::string_view shader = customShader.empty() ? defaultShader : customShader;
    if (!Material::shaderExists(shader)) {
        logError("RVAtlasLoader > failed to find unlit shader {}", shader);
        shader = defaultShader;
    }
    std::shared_ptr<Texture> texture = Texture::load(std::string(basePath) + textureName);
    if (!texture) {
        logError("RVAtlasLoader > failed to load atlas texture (filename:{}) referenced in atlas XML: {}", textureName,
                 xmlPath);
        texture = Texture::standIn();  // its sprites show, loudly
    }
    texture->setFilter(TextureFilter::Bilinear);
    const auto material = Material::create("atlas_" + texture->name(), shader);
    material->setTexture("_MainTex", texture);

    const bool is2X = description->file.ends_with("@2x");
    const std::vector<Sprite> sprites = readSprites(*description, is2X);
    for (const Sprite& sprite : sprites) {
        // Must come before the sprite is registered, since it may shorten the name that serves as
        // the key. The later frames are registered too, each under its own full name.
        buildFrames(sprite, sprites, texture->width(), texture->height());
        sprite->atlasTexName = textureName;
        // The index operator makes an empty entry for a new name, so a filled one means a
        // duplicate. The later sprite wins, and the warning has to read the old texture name
        // before the entry is overwritten.
        Sprite& entry = all.sprites[sprite->spriteName];
        if (entry)
            logWarning("more than one sprite was loaded with the name: {} newAtlas: {} oldAtlas: {}",
                       sprite->spriteName, description->imagePath, entry->atlasTexName);
        entry = sprite;
    }
    all.sheets.emplace(textureName, Sheet{texture, material});
    all.textureNames.emplace(path, textureName);
}

void RVAtlasLoader::unloadSheet(std::string_view basePath, std::string_view xmlPath, bool enable2X) {
    Registry& all = registry();
    std::string textureName;
    // The screen may have changed since the sheet was loaded, so what was loaded then is what goes.
    if (const auto loaded = all.textureNames.extract(std::string(basePath) + std::string(xmlPath))) {
        textureName = loaded.mapped();
    } else {
        // A path with no record is resolved as loadSheet would do it now, from the description and
        // the present screen.
        const std::optional<Description> description = readDescription(basePath, xmlPath, enable2X);
        if (!description) return;
        textureName = description->textureName;
    }
    if (all.sheets.erase(textureName) == 0) {
        logError("atlasMaterials does not contain key: {}", textureName);
        return;
    }
    // Goes by texture name and not by the names in the description, so a sprite that a later sheet
    // has replaced under the same name stays.
    std::erase_if(all.sprites, [&](const auto& entry) { return entry.second->atlasTexName == textureName; });
}

std::shared_ptr<const RVSpriteData> RVAtlasLoader::getSpriteNamed(std::string_view name) {
    std::shared_ptr<const RVSpriteData> sprite = valueOf(registry().sprites, name);
    // An empty name means that no sprite is wanted and is not noted as missing.
    if (!sprite && !name.empty()) registry().missingSprites.emplace(name);
    return sprite;
}

// Hands out the registered sprite itself, so a change shows for everyone who holds it. Unlike
// getSpriteNamed, it does not note a name it fails to find.
std::shared_ptr<RVSpriteData> RVAtlasLoader::editSpriteNamed(std::string_view name) {
    return valueOf(registry().sprites, name);
}

bool RVAtlasLoader::checkSpriteExists(std::string_view name) { return registry().sprites.contains(name); }

std::shared_ptr<Material> RVAtlasLoader::getAtlasMaterialNamed(std::string_view textureName) {
    return valueOf(registry().sheets, textureName).material;
}

std::shared_ptr<Texture> RVAtlasLoader::getAtlasTextureNamed(std::string_view textureName) {
    return valueOf(registry().sheets, textureName).texture;
}

// The reference stays valid through a reset, which assigns to the registry in place and leaves
// this set empty.
const std::set<std::string>& RVAtlasLoader::missingSprites() { return registry().missingSprites; }
