// How a surface looks: a shader by name and the values it reads. Shared like textures and meshes.
//
// Shaders: "spriteAtlasTransparent", "Custom/RVBasic_VColor_TexAlphaMask", "Custom/simpleADD",
// "Unlit/TransparentWithDepthBuffer", "Unlit/Texture" and more; shaders/ in the content lists them all with the values
// each of them reads. Materials of the content are found by name; code makes others from a shader.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/math/Math.h"
#include "engine/render/Texture.h"

struct Shader;  // blending, depth and program; known by name

class Material {
public:
    static std::shared_ptr<Material> named(std::string_view name);  // of the content; a loud stand-in if unknown
    static std::shared_ptr<Material> create(std::string name, std::string_view shaderName);
    static bool shaderExists(std::string_view shaderName);
    static void setGlobal(std::string_view parameter, float value);  // "_HIGH_QUALITY_MODE"

    std::shared_ptr<Material> clone(std::string name) const;

    const std::string& name() const { return ownName; }
    std::string_view shaderName() const;

    // "_MainTex", "_DissolveTex"; "_Color"; "Emissive Color", "_DissolvePower" ...
    void setTexture(std::string_view parameter, std::shared_ptr<Texture> texture);
    void setTextureOffset(std::string_view parameter, Vec2 offset);
    void setColor(std::string_view parameter, Color color);
    void setNumber(std::string_view parameter, float value);
    std::shared_ptr<Texture> texture(std::string_view parameter = "_MainTex") const;
    Color color(std::string_view parameter = "_Color") const;
    float number(std::string_view parameter) const;

    // Transparent things are drawn by queue, then far to near, then as created. Text uses 4000.
    int queue() const;
    void setQueue(int queue);

private:
    friend class Renderer;
    Material() = default;

    std::string ownName;
    const Shader* shader = nullptr;
    int ownQueue = -1;  // the shader's own
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
    std::map<std::string, Vec2, std::less<>> offsets;
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, float, std::less<>> numbers;
};
