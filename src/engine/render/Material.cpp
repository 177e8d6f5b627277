/*
 * Holds materials by name and the values that their shaders read. Descriptions come from XML at
 * the first question; a named material is made from its description when asked for and shared
 * while it lives. Setters store values by parameter name and raise counters, and ready() compares
 * these to decide whether to lay the values out anew in the shader's order. LookChanges::count
 * rises with them, for lists outside that only refer to materials.
 */
#include "engine/render/Material.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/log/Log.h"
#include "engine/render/LookChanges.h"
#include "engine/render/Shader.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"

namespace {

// The pointer is weak, so the registry keeps no material alive. Once the last user lets go, the
// next request makes it again from the element.
struct Described {
    XmlElement element;
    std::string file;
    std::weak_ptr<Material> made;
};

struct Registry {
    // Empty means not read yet, which differs from a map without entries: that one isn't read
    // again.
    std::optional<std::map<std::string, Described, std::less<>>> described;
    std::map<std::string, float, std::less<>> globals;
    // Starts at 1 so that the sum in ready() can't equal the 0 of a material that was never
    // prepared.
    uint64_t changes = 1;  // counted for all materials, so that a new global value reaches each of them
};

Registry& registry() {
    static Registry all;
    return all;
}

// Of two materials with one name the first stays, for try_emplace() doesn't overwrite. The file's
// path is kept for later complaints.
std::map<std::string, Described, std::less<>> readAll() {
    std::map<std::string, Described, std::less<>> all;
    for (const std::string& path : Resources::list("materials")) {
        const std::optional<XmlElement> root = Resources::xml(path);
        if (!root) continue;
        for (const XmlElement& element : root->children) {
            const std::string name(element.attribute("name", ""));
            if (element.name != "material")
                logError("{}:{}: expected <material>, not <{}>", path, element.line, element.name);
            else if (!all.try_emplace(name, Described{element, path, {}}).second)
                logError("{}:{}: there are two materials '{}'", path, element.line, name);
        }
    }
    return all;
}

// The pointer holds until forgetAll(), since entries of a map don't move.
Described* describedAs(std::string_view name) {
    auto& all = registry().described;
    if (!all) all = readAll();
    const auto found = all->find(name);
    return found == all->end() ? nullptr : &found->second;
}

// XML names have no spaces; "Emissive Color" is written as Emissive_Color.
bool isSameName(std::string_view inFile, std::string_view parameter) {
    // Works one way only: an underscore in the file may stand for a space in the parameter, while
    // "_Color" matches itself letter by letter.
    return std::ranges::equal(inFile, parameter, [](char a, char b) { return a == b || (a == '_' && b == ' '); });
}

// Keeps references into the description, so it must not outlive it.
class MaterialReader {
public:
    explicit MaterialReader(const Described& described) : element(described.element), file(described.file) {}

    std::shared_ptr<Material> read() const {
        // The shader has to be set first, for it decides below which attributes are textures and
        // which are values.
        auto material = Material::create(std::string(element.attribute("name", "")), element.attribute("shader", ""));
        for (const auto& [name, text] : element.attributes) {
            if (name == "name" || name == "shader") continue;
            // Text that isn't a number sets the queue that the shader gives at this moment.
            if (name == "queue")
                material->setQueue(parseInt(text).value_or(material->queue()));
            else
                readParameter(name, text, *material);
        }
        return material;
    }

private:
    void readParameter(std::string_view name, const std::string& text, Material& material) const {
        const std::shared_ptr<const Shader> shader = Shader::named(material.shaderName());
        if (!shader) return;
        // Textures are tried before values, so a name found in both lists is a texture.
        for (const std::string& texture : shader->textures) {
            if (!isSameName(name, texture)) continue;
            std::shared_ptr<Texture> picture = Texture::load(text);
            if (!picture) complain("there is no picture '" + text + "'");
            return material.setTexture(texture, picture ? std::move(picture) : Texture::standIn());
        }
        for (const Shader::Value& value : shader->values) {
            if (!isSameName(name, value.name)) continue;
            // A lone number fills all four components: "0.5" for a colour gives 0.5 for red,
            // green, blue and alpha.
            if (const std::optional<float> number = parseFloat(text)) return material.setNumber(value.name, *number);
            Color color;
            if (const Expected expected = readField({text, Scene::root(), Scene::root()}, color); !expected.empty())
                complain(std::string(name) + " is \"" + text + "\"; expected " + std::string(expected));
            return material.setColor(value.name, color);
        }
        complain("the shader '" + shader->name + "' has no " + std::string(name));
    }

    void complain(std::string_view text) const {
        logError("{}:{}: material '{}': {}", file, element.line, element.attribute("name", ""), text);
    }

    const XmlElement& element;
    const std::string& file;
};

uint16_t materialsMade = 0;

}  // namespace

// The shader must not be null: shaderName(), queue() and ready() follow it without asking.
Material::Material(std::string name, std::shared_ptr<const Shader> shader)
    : ownName(std::move(name)), shader(std::move(shader)), group(++materialsMade) {}

std::shared_ptr<Material> Material::named(std::string_view name) {
    Described* described = describedAs(name);
    if (!described) {
        logError("there is no material '{}'", name);
        return standIn()->clone(std::string(name));
    }
    // Gives the shared material if somebody still holds it; otherwise it is read anew and
    // remembered.
    std::shared_ptr<Material> material = described->made.lock();
    if (!material) described->made = material = MaterialReader(*described).read();
    Resources::keep(material);  // its pictures stay with it
    return material;
}

std::shared_ptr<Material> Material::standIn() {
    static const std::shared_ptr<Material> material = [] {
        auto made = std::make_shared<Material>("missing", Shader::standIn());
        made->setTexture("_MainTex", Texture::standIn());
        return made;
    }();
    return material;
}

bool Material::exists(std::string_view name) { return describedAs(name) != nullptr; }

std::shared_ptr<Material> Material::create(std::string name, std::string_view shaderName) {
    auto material = std::make_shared<Material>(std::move(name), Shader::standIn());
    material->setShader(shaderName);
    return material;
}

bool Material::shaderExists(std::string_view shaderName) { return Shader::named(shaderName) != nullptr; }

// Counts as a change even when the value is the same, and makes each material lay out its values
// again at its next ready().
void Material::setGlobal(std::string_view parameter, float value) {
    registry().globals.insert_or_assign(std::string(parameter), value);
    ++registry().changes;
    ++LookChanges::count;
}

// Forgets the weak pointers too, so the next request for a name makes a new material beside one
// still in use.
void Material::forgetAll() { registry().described.reset(); }

// Values are copied, textures are shared. The prepared list comes along and stays valid, because
// shader, values and count are the same. Group and look must be new, or the copy would pass for
// the original.
std::shared_ptr<Material> Material::clone(std::string name) const {
    auto copy = std::make_shared<Material>(*this);
    copy->ownName = std::move(name);
    copy->group = ++materialsMade;
    copy->lookChanged();
    ++LookChanges::count;
    return copy;
}

const std::string& Material::shaderName() const { return shader->name; }

void Material::setShader(std::string_view shaderName) {
    shader = Shader::named(shaderName);
    if (!shader) {
        logError("material '{}' asks for the unknown shader '{}'", ownName, shaderName);
        shader = Shader::standIn();
        setTexture("_MainTex", Texture::standIn());
    }
    ++changes;
    lookChanged();
    ++LookChanges::count;
}

// The prepared values don't contain the queue, so only the look changes. A negative number gives
// the choice back to the shader.
void Material::setQueue(int queue) {
    ownQueue = queue;
    lookChanged();
    ++LookChanges::count;
}
int Material::queue() const { return ownQueue >= 0 ? ownQueue : shader->queue; }

// The pointer leads into the vector and holds only until a value is added.
const Vec4* Material::find(std::string_view parameter) const {
    const auto found = std::ranges::find(values, parameter, &Value::parameter);
    return found == values.end() ? nullptr : &found->value;
}

// An equal value returns before the counters, so repeating it causes no new preparation.
void Material::set(std::string_view parameter, Vec4 value) {
    const auto found = std::ranges::find(values, parameter, &Value::parameter);
    if (found == values.end())
        values.push_back({std::string(parameter), value});
    else if (found->value == value)
        return;  // some are told the same in every frame
    else
        found->value = value;
    ++changes;
    ++LookChanges::count;
}

// Adds an entry without a texture if there is none, so an offset may be set before its picture.
// The reference holds until the next entry is added.
Material::Picture& Material::pictureOf(std::string_view parameter) {
    const auto found = std::ranges::find(pictures, parameter, &Picture::parameter);
    return found == pictures.end() ? pictures.emplace_back(Picture{std::string(parameter), nullptr, {}}) : *found;
}

void Material::setTexture(std::string_view parameter, std::shared_ptr<Texture> texture) {
    Picture& picture = pictureOf(parameter);
    if (picture.texture == texture) return;
    picture.texture = std::move(texture);
    ++changes;
    ++LookChanges::count;
}
void Material::setTextureOffset(std::string_view parameter, Vec2 offset) {
    // The new offset is stored in any case; the old one that comes back tells whether anything
    // changed.
    if (std::exchange(pictureOf(parameter).offset, offset) == offset) return;
    ++changes;
    ++LookChanges::count;
}
void Material::setColor(std::string_view parameter, Color color) {
    set(parameter, {color.r, color.g, color.b, color.a});
}
void Material::setNumber(std::string_view parameter, float value) { set(parameter, Vec4(value)); }

std::shared_ptr<Texture> Material::texture(std::string_view parameter) const {
    const auto found = std::ranges::find(pictures, parameter, &Picture::parameter);
    return found == pictures.end() ? nullptr : found->texture;
}

// Looks at the material's own value and then the shader's. Global values aren't consulted here, so
// color() and number() don't report them, while ready() does use them.
const Vec4* Material::findOrStandard(std::string_view parameter) const {
    if (const Vec4* own = find(parameter)) return own;
    const auto known = std::ranges::find(shader->values, parameter, &Shader::Value::name);
    return known == shader->values.end() ? nullptr : &known->standard;
}

Color Material::color(std::string_view parameter) const {
    const Vec4* value = findOrStandard(parameter);
    return value ? Color{value->x, value->y, value->z, value->w} : Color{};
}

float Material::number(std::string_view parameter) const {
    const Vec4* value = findOrStandard(parameter);
    return value ? value->x : 0.0f;
}

// Gives the values in the order of the shader's lists, laid out again only after a change. The
// reference is to a member that a later call may rewrite.
const Material::Ready& Material::ready() const {
    const Registry& all = registry();
    // As neither count falls, an equal sum means that both are unchanged: 3 + 5 is 8, and a step
    // of either makes 9.
    const uint64_t now = changes + all.changes;  // both only grow
    if (preparedFor == now) return prepared;
    preparedFor = now;

    prepared.values.clear();
    for (const Shader::Value& known : shader->values) {
        const Vec4* own = find(known.name);
        const auto global = all.globals.find(known.name);
        // The material's own value goes before the global one, and that before the shader's
        // standard.
        prepared.values.push_back(own ? *own : global != all.globals.end() ? Vec4(global->second) : known.standard);
    }
    prepared.textures.clear();
    for (const std::string& name : shader->textures) {
        const auto own = std::ranges::find(pictures, name, &Picture::parameter);
        // Offsets follow the plain values in the same list: with three values and two textures
        // they are at 3 and 4. A texture that isn't set still takes its place, as null, so that
        // the positions match the shader's.
        prepared.values.push_back(own == pictures.end() ? Vec4(0.0f) : Vec4(own->offset, 0.0f, 0.0f));
        prepared.textures.push_back(own == pictures.end() ? nullptr : own->texture);
    }
    return prepared;
}

bool Material::looksLike(const Material& other) const {
    // Lists of different shaders can't be compared place by place, so the shaders are compared
    // first; this also spares preparing both when they differ.
    return this == &other || (shader == other.shader && ready() == other.ready());
}

std::string_view readField(const FieldText& given, std::shared_ptr<Material>& value) {
    if (!Material::exists(given.text)) return "the name of a material";
    value = Material::named(given.text);
    return {};
}
