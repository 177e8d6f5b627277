/*
 * Loads bitmap fonts from XML descriptions and hands out their letters as sprites, by font name
 * and key code. A font's letters go into its sheet, while texture and material go into a page
 * under the texture's name; the letter carries that name, which leads from a letter to its
 * material. Both maps live in one registry shared by the static functions. Lookups that fail are
 * logged and give null or -1. Letters also keep coloured quads of their own, so that texts in the
 * same colour can share a mesh.
 */
#include "framework/sprites/RVBitmapFontLoader.h"

#include <algorithm>
#include <map>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "framework/tools/SheetXml.h"
#include "framework/tools/Utf8.h"

namespace {

struct Page {
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;
};

struct Registry {
    // By font name, the same string that loadSheet appends to the base path to find the
    // description.
    std::map<std::string, RVFontSheet, std::less<>> fonts;
    std::map<std::string, Page, std::less<>> pages;  // by texture name
};

Registry& registry() {
    static Registry current;
    return current;
}

constexpr std::string_view fontShader = "Custom/RVBasic_VColor_TexAlphaMask";
constexpr int textQueue = 4000;  // texts lie over all sprites

Page loadPage(std::string_view basePath, const std::string& textureName, std::string_view fontName) {
    std::shared_ptr<Texture> texture = Texture::load(std::string(basePath) + textureName);
    if (!texture) {
        logError("RVBitmapFontLoader > failed to load atlas texture (filename:{}) referenced in atlas XML: {}",
                 textureName, fontName);
        // The font is still built, so its letters can be looked up and their size and advance
        // remain usable.
        texture = Texture::standIn();
    }
    texture->setFilter(TextureFilter::Bilinear);
    auto material = Material::create("atlas_" + std::string(fontName), fontShader);
    material->setTexture("_MainTex", texture);
    material->setQueue(textQueue);
    return {std::move(texture), std::move(material)};
}

}  // namespace

RVBitmapFontCharacter::RVBitmapFontCharacter() {
    isBitmapFontCharacter = true;
    is2X = true;
}

// Gives the letter's mesh in exactly this colour, shared by everyone who asks for the same one. If
// a shown letter changes colour at each step and holds one mesh at a time, two quads are enough:
// the new one is fetched while the old is still held, and the old one is free for the step after.
std::shared_ptr<Mesh> RVBitmapFontCharacter::quadIn(const Color& color) const {
    if (const auto found = std::ranges::find(quads, color, &Quad::color); found != quads.end()) return found->mesh;

    // A quad that nobody shows any more serves again, so a text that fades does not pile them up.
    auto quad = std::ranges::find_if(quads, [](const Quad& each) { return each.mesh.use_count() == 1; });
    // A use count of 1 means that only this list holds the mesh. Recolouring one with more holders
    // would change the colour of other texts on the screen.
    if (quad == quads.end()) {
        // The insertion may move the whole list, so the iterator is replaced by the one that
        // insert returns.
        quad = quads.insert(quad, {color, Mesh::create()});
        quad->mesh->setVertices(getVertices(0));
        quad->mesh->setUVs(getUVs(0));
        quad->mesh->setTriangles(quadTriangles);
    }
    quad->color = color;
    quad->mesh->setColor(color);
    return quad->mesh;
}

// Letters and materials still held elsewhere live on; they can only no longer be found by name.
void RVBitmapFontLoader::forgetAll() { registry() = {}; }

void RVBitmapFontLoader::reset() {
    forgetAll();
    if (!Material::shaderExists(fontShader))
        logError("RVBitmapFontLoader > failed to find unlit shader (Unlit/Texture)");
}

void RVBitmapFontLoader::loadSheet(std::string_view basePath, std::string_view fontName) {
    // The entry is made before the description is read, so a font whose file is missing exists
    // without letters. A repeated name is logged but loaded all the same, into the same sheet:
    // letters with equal codes are replaced and the others stay.
    const auto [entry, isNew] = registry().fonts.try_emplace(std::string(fontName));
    if (!isNew) logError("duplicate font name > already loaded font called: {}", fontName);
    RVFontSheet& font = entry->second;

    const std::string file = std::string(basePath) + std::string(fontName);
    const std::optional<XmlElement> description = Resources::xml(file);
    if (!description) {
        logError("failed to find asset: {}", fontName);
        return;
    }
    // Only the first page element is read, so all letters of a font must lie on one texture.
    const std::string textureName = textureNameOf(firstElement(*description, "page").attribute("file", ""));
    const Page page = loadPage(basePath, textureName, fontName);
    // A font loaded later with the same texture name replaces the page, and earlier letters then
    // find the new material.
    registry().pages.insert_or_assign(textureName, page);

    const XmlElement& common = firstElement(*description, "common");
    // The size stated in the description comes first, and the real size of the texture serves only
    // where the attribute is absent.
    const int textureWidth = wholeNumber(common, "scaleW", file, page.texture->width());
    const int textureHeight = wholeNumber(common, "scaleH", file, page.texture->height());
    // Without the attribute the sheet keeps the line height it already has.
    if (common.attribute("lineHeight")) font.LineHeight = static_cast<float>(wholeNumber(common, "lineHeight", file));

    for (const XmlElement* element : description->all("char")) {
        const auto number = [&](std::string_view key) { return wholeNumber(*element, key, file); };
        const auto letter = std::make_shared<RVBitmapFontCharacter>();
        // Set before initData, because the sprite name is made from it: code 65 gives
        // "fontChar_A".
        letter->keyCode = number("id");
        letter->initData("fontChar_" + toUtf8(letter->keyCode), number("width"), number("height"), number("x"),
                         number("y"), 0, 0, 0, 0);
        // Kept apart from the quad, whose frame values are all 0 above; whoever sets the text has
        // to apply offsets and advance.
        letter->xOffset = static_cast<float>(number("xoffset"));
        letter->yOffset = static_cast<float>(number("yoffset"));
        letter->xAdvance = static_cast<float>(number("xadvance"));
        letter->atlasTexName = textureName;
        letter->prepArraysWithNumFrames(1);
        letter->createBaseRenderDataFromSourceSize(textureWidth, textureHeight);
        font.FontDictionary.insert_or_assign(letter->keyCode, letter);
    }
}

// Tells a missing font from a missing letter in the log, but returns null for both, so a caller
// has to check before using the result.
std::shared_ptr<const RVBitmapFontCharacter> RVBitmapFontLoader::getSpriteForKeycode(int keyCode,
                                                                                     std::string_view font) {
    const auto& fonts = registry().fonts;
    const auto sheet = fonts.find(font);
    if (sheet == fonts.end()) {
        logError("RVBitmapFontLoader > no font exists named: {}", font);
        return nullptr;
    }
    const auto letter = sheet->second.FontDictionary.find(keyCode);
    if (letter == sheet->second.FontDictionary.end()) {
        logError("RVBitmapFontLoader > no sprite exists for keycode: {}", keyCode);
        return nullptr;
    }
    return letter->second;
}

float RVBitmapFontLoader::GetLineHeight(std::string_view font) {
    const auto& fonts = registry().fonts;
    const auto sheet = fonts.find(font);
    if (sheet != fonts.end()) return sheet->second.LineHeight;
    logError("RVBitmapFontLoader > no font sheet exists for keycode: {}", font);
    // No real line height is negative, so a caller can tell the missing font by the sign.
    return -1.0f;
}

// Expects the texture name that a letter carries in atlasTexName, not the font name. A miss is
// logged here, while RVAtlasLoader returns null silently.
std::shared_ptr<Material> RVBitmapFontLoader::getAtlasMaterialNamed(std::string_view textureName) {
    const auto& pages = registry().pages;
    if (const auto page = pages.find(textureName); page != pages.end()) return page->second.material;
    logError("RVBitmapFontLoader > no material exists named: {}", textureName);
    return nullptr;
}

std::shared_ptr<Texture> RVBitmapFontLoader::getAtlasTextureNamed(std::string_view textureName) {
    const auto& pages = registry().pages;
    if (const auto page = pages.find(textureName); page != pages.end()) return page->second.texture;
    logError("RVBitmapFontLoader > no texture exists named: {}", textureName);
    return nullptr;
}
