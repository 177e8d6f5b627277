/*
 * Reads the shader files among the resources and hands out their shaders by name. The first call
 * to named or all reads them into one map, which later calls share until forgetAll drops it. Each
 * file goes through a ShaderFile, which builds its shaders from top to bottom, so that one can
 * start as a copy of another above it. Mistakes found on the way are logged, and reading goes on
 * with a default or without the faulty element.
 */
#include "engine/render/Shader.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"

namespace {

constexpr std::string_view folder = "shaders";

class ShaderFile {
public:
    // Order counts: a <common> goes only before the code of shaders below it, and several add up.
    // Within the body, path means the parameter, which has been moved from; read and complain use
    // the member.
    ShaderFile(std::string path, const XmlElement& root) : path(std::move(path)) {
        for (const XmlElement& child : root.children) {
            if (child.name == "common")
                common += child.text + "\n";
            else if (child.name == "shader")
                shaders.push_back(read(child));
            else
                complain(child, "expected <shader> or <common>, found <" + child.name + ">");
        }
    }

    std::vector<std::shared_ptr<Shader>> shaders;

private:
    std::shared_ptr<Shader> read(const XmlElement& element) const {
        auto shader = std::make_shared<Shader>();
        Fields given(element, path, Scene::root(), Scene::root());
        std::string model;
        given("like", model);
        if (!model.empty()) {
            const auto isModel = [&](const std::shared_ptr<Shader>& other) { return other->name == model; };
            const auto known = std::ranges::find_if(shaders, isModel);
            // An unknown model is reported, and the shader starts from the defaults instead.
            if (known == shaders.end())
                complain(element, "there is no shader '" + model + "' above");
            else
                *shader = **known;
        }
        // Read after the copy, so that what this element gives replaces what came from the model.
        shader->fields(given);
        given.takeChildren();
        given.reportUnknown("a shader");
        for (const XmlElement& child : element.children) readChild(child, *shader);
        // True only if neither the element nor its model brought code. The lists are then set anew
        // to fit the standard code, replacing textures and values declared without any.
        if (shader->code.empty()) {
            shader->textures = {"_MainTex"};
            shader->values = {{"_Color", Vec4(1.0f), false}};
            shader->code = "void main() { pixel = texture(_MainTex, uv) * tint * _Color; }";
        }
        return shader;
    }

    void readChild(const XmlElement& child, Shader& shader) const {
        const std::string name(child.attribute("name", ""));
        if (child.name == "code") {
            // Replaces code copied from a model, whereas textures and values are added behind the
            // model's.
            shader.code = common + child.text;
        } else if (child.name == "texture") {
            shader.textures.push_back(name);
        } else if (child.name == "number") {
            // The number fills all four components: "2" becomes (2, 2, 2, 2). Text that is no
            // number becomes 0 without a message.
            shader.values.push_back({name, Vec4(parseFloat(child.attribute("value", "0")).value_or(0.0f)), true});
        } else if (child.name == "color") {
            Color color;
            const FieldText given{child.attribute("value", "1 1 1 1"), Scene::root(), Scene::root()};
            // Without a value the colour is white. An unreadable one is reported, but the entry is
            // still added, so that the code finds its name.
            if (const Expected expected = readField(given, color); !expected.empty())
                complain(child, "expected " + std::string(expected));
            shader.values.push_back({name, {color.r, color.g, color.b, color.a}, false});
        } else {
            complain(child, "expected <texture>, <color>, <number> or <code>, found <" + child.name + ">");
        }
    }

    void complain(const XmlElement& element, std::string_view text) const {
        logError("{}:{}: {}", path, element.line, text);
    }

    std::string path;
    std::string common;  // stands before the code of every shader
};

using Shaders = std::map<std::string, std::shared_ptr<Shader>, std::less<>>;

Shaders readAll() {
    Shaders all;
    for (const std::string& path : Resources::list(folder)) {
        const std::optional<XmlElement> root = Resources::xml(path);
        if (!root) continue;
        // The loop's reference to the member keeps the temporary ShaderFile alive to the end; a
        // function returning a reference to the list would not do so before C++23.
        for (std::shared_ptr<Shader>& shader : ShaderFile(path, *root).shaders) {
            if (all.contains(shader->name)) logError("{}: there are two shaders '{}'", path, shader->name);
            // try_emplace leaves an existing entry alone, so the first of two shaders with the
            // same name wins.
            all.try_emplace(shader->name, std::move(shader));
        }
    }
    if (all.empty()) logError("there are no shaders in '{}'", (Resources::folder() / folder).string());
    return all;
}

// Empty means not read yet, which differs from a map without shaders: a folder without any is
// searched and reported once, not at each call.
std::optional<Shaders> known;

const Shaders& loaded() {
    if (!known) known = readAll();
    return *known;
}

}  // namespace

// The names stand in the order of the enumerators: "alpha" is at 1, as is Blend::Alpha. Both must
// change together.
auto enumNames(Blend) { return std::array<std::string_view, 4>{"none", "alpha", "add", "multiplied"}; }
auto enumNames(Cull) { return std::array<std::string_view, 3>{"none", "back", "front"}; }

void Shader::fields(Fields& f) {
    f("name", name);
    f("blend", blend);
    f("cull", cull);
    f("testsDepth", testsDepth);
    f("writesDepth", writesDepth);
    f("writesColor", writesColor);
    f("usesNormals", usesNormals);
    f("isHollow", isHollow);
    f("hasOutline", hasOutline);
    f("queue", queue);
}

std::shared_ptr<const Shader> Shader::named(std::string_view name) {
    const auto found = loaded().find(name);
    return found == loaded().end() ? nullptr : found->second;
}

std::vector<std::shared_ptr<const Shader>> Shader::all() {
    std::vector<std::shared_ptr<const Shader>> shaders;
    for (const auto& [name, shader] : loaded()) shaders.push_back(shader);
    return shaders;
}

// Kept outside the map, so that it is there even if no file could be read. forgetAll does not
// touch it and all does not list it.
std::shared_ptr<const Shader> Shader::standIn() {
    static const std::shared_ptr<const Shader> shader = [] {
        auto made = std::make_shared<Shader>();
        made->name = "missing shader";
        made->textures = {"_MainTex"};
        made->code = "void main() { pixel = texture(_MainTex, uv); }";
        return made;
    }();
    return shader;
}

// Shaders still held elsewhere live on, but are other objects than those the next reading makes
// under the same names.
void Shader::forgetAll() { known.reset(); }
