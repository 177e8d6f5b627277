// The registry of loaded fonts: letters by font name and character code.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "framework/sprites/RVSpriteData.h"

// One letter of a font. Font sheets are always double resolution; the measures are pixels of the sheet.
class RVBitmapFontCharacter : public RVSpriteData {
public:
    RVBitmapFontCharacter();

    // The letter's quad, the same one for all who ask for that colour. Change it only through RVMeshUtil, which gives
    // an object a quad of its own first.
    std::shared_ptr<Mesh> quadIn(const Color& color) const;

    float xOffset = 0.0f;  // not used by the layout
    float yOffset = 0.0f;
    float xAdvance = 0.0f;
    float lineHeight = 1.0f;
    int keyCode = 0;  // the character's code point

private:
    struct Quad {
        Color color;
        std::shared_ptr<Mesh> mesh;
    };
    mutable std::vector<Quad> quads;
};

struct RVFontSheet {
    std::unordered_map<int, std::shared_ptr<const RVBitmapFontCharacter>> FontDictionary;  // by code point
    float LineHeight = -1.0f;  // in pixels; -1 when the font does not state it
};

class RVBitmapFontLoader {
public:
    static void reset();      // finds the font shader and drops every loaded font
    static void forgetAll();  // for tests, which may have no shaders

    static void loadSheet(std::string_view basePath, std::string_view fontName);

    // Nothing, with a message, when the font or the letter is unknown.
    static std::shared_ptr<const RVBitmapFontCharacter> getSpriteForKeycode(int keyCode, std::string_view font);
    static float GetLineHeight(std::string_view font);  // -1, with a message, for an unknown font
    static std::shared_ptr<Material> getAtlasMaterialNamed(std::string_view textureName);
    static std::shared_ptr<Texture> getAtlasTextureNamed(std::string_view textureName);
};
