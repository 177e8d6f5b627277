// The registry of loaded sprite sheets: sprites by name across all of them, materials and textures by texture name.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/render/Material.h"
#include "framework/sprites/RVSpriteData.h"

class RVAtlasLoader {
public:
    static void reset();      // finds the default shader and drops every loaded sheet
    static void forgetAll();  // for tests, which may have no shaders

    // basePath + xmlPath names the description; with enable2X the double-resolution sheet is taken on dense screens.
    // What is shown stays in memory until the last object lets go of it.
    static void loadSheet(std::string_view basePath, std::string_view xmlPath, bool enable2X,
                          std::string_view customShader = "");
    static void unloadSheet(std::string_view basePath, std::string_view xmlPath, bool enable2X);

    // Nothing, without a word, when the name is not registered.
    static std::shared_ptr<const RVSpriteData> getSpriteNamed(std::string_view name);
    static bool checkSpriteExists(std::string_view name);
    static std::shared_ptr<Material> getAtlasMaterialNamed(std::string_view textureName);
    static std::shared_ptr<Texture> getAtlasTextureNamed(std::string_view textureName);

    // For the catalogue, which trims the edges of a few sprites after loading.
    static std::shared_ptr<RVSpriteData> editSpriteNamed(std::string_view name);

    // For tests: the names that getSpriteNamed was asked for in vain since the last reset.
    static const std::set<std::string>& missingSprites();
};
