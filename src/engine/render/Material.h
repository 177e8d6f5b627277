// How a surface looks: a shader by name and the values it reads. Shared like textures and meshes.
//
// Shaders: "spriteAtlasTransparent", "Custom/RVBasic_VColor_TexAlphaMask", "Custom/simpleADD",
// "Unlit/TransparentWithDepthBuffer", "Unlit/Texture" and more; shaders/ in the content lists them all with the values
// each of them reads. Materials of the content stand in materials/, a line each; code makes others from a shader.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Texture.h"

struct FieldText;
struct Shader;

class Material {
public:
    static std::shared_ptr<Material> named(std::string_view name);  // of the content; a loud stand-in if unknown
    static std::shared_ptr<Material> standIn();                     // a loud one for what is missing or broken
    static bool exists(std::string_view name);
    static std::shared_ptr<Material> create(std::string name, std::string_view shaderName);
    static bool shaderExists(std::string_view shaderName);
    static void setGlobal(std::string_view parameter, float value);  // for all without a value of their own
    static void forgetAll();  // named ones are read anew; those in use stay as they are

    std::shared_ptr<Material> clone(std::string name) const;

    const std::string& name() const { return ownName; }
    const std::string& shaderName() const;
    void setShader(std::string_view shaderName);  // the values stay

    // "_MainTex", "_DissolveTex"; "_Color"; "Emissive Color", "_DissolvePower" ... Those that the shader doesn't read
    // are kept for one that does.
    void setTexture(std::string_view parameter, std::shared_ptr<Texture> texture);
    void setTextureOffset(std::string_view parameter, Vec2 offset);
    void setColor(std::string_view parameter, Color color);
    void setNumber(std::string_view parameter, float value);
    std::shared_ptr<Texture> texture(std::string_view parameter = "_MainTex") const;
    Color color(std::string_view parameter = "_Color") const;
    float number(std::string_view parameter) const;

    // Transparent things are drawn by queue, then far to near, then as created. Text uses 4000.
    int queue() const;  // the shader's own unless it was set
    void setQueue(int queue);

    Material(std::string name, std::shared_ptr<const Shader> shader);

private:
    friend class Drawables;
    friend class DrawList;
    friend class Painter;

    struct Value {
        std::string parameter;
        Vec4 value;
    };
    struct Picture {
        std::string parameter;
        std::shared_ptr<Texture> texture;
        Vec2 offset;
    };
    struct Ready {  // what the shader reads, in its order
        std::vector<Vec4> values;
        std::vector<std::shared_ptr<Texture>> textures;

        bool operator==(const Ready&) const = default;
    };

    const Vec4* find(std::string_view parameter) const;
    const Vec4* findOrStandard(std::string_view parameter) const;  // the shader's, where it has no own
    void set(std::string_view parameter, Vec4 value);
    Picture& pictureOf(std::string_view parameter);
    const Ready& ready() const;
    bool looksLike(const Material& other) const;

    void lookChanged() { look = ++allLooks; }

    inline static uint32_t allLooks = 0;
    uint32_t look = ++allLooks;  // another with each new shader or queue, and for every material

    std::string ownName;
    std::shared_ptr<const Shader> shader;
    int ownQueue = -1;
    uint16_t group;  // opaque things are drawn material by material
    std::vector<Value> values;
    std::vector<Picture> pictures;

    mutable Ready prepared;
    mutable uint64_t preparedFor = 0;
    uint64_t changes = 0;
};

std::string_view readField(const FieldText& given, std::shared_ptr<Material>& value);  // by name
