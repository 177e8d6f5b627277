// The registry of loaded fonts: letters by font name and character code.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/render/Material.h"
#include "framework/RVSpriteData.h"

// One letter of a font. Its sheet is always double resolution, its measures are in the sheet's pixels.
class RVBitmapFontCharacter : public RVSpriteData {
public:
    float xOffset = 0.0f;  // not used by the layout
    float yOffset = 0.0f;
    float xAdvance = 0.0f;
    float lineHeight = 1.0f;
    int keyCode = 0;  // the character's code point
};

struct RVFontSheet {
    std::unordered_map<int, std::shared_ptr<const RVBitmapFontCharacter>> FontDictionary;  // by code point
    float LineHeight = -1.0f;  // in pixels; -1 when the font does not state it
};

class RVBitmapFontLoader {
public:
    static void reset();  // finds the font shader and drops every loaded font

    static void loadSheet(std::string_view basePath, std::string_view fontName);

    // Nothing, with a message, when the font or the letter is unknown.
    static std::shared_ptr<const RVBitmapFontCharacter> getSpriteForKeycode(int keyCode, std::string_view font);
    static float GetLineHeight(std::string_view font);  // -1, with a message, for an unknown font
    static std::shared_ptr<Material> getAtlasMaterialNamed(std::string_view textureName);
    static std::shared_ptr<Texture> getAtlasTextureNamed(std::string_view textureName);
};
