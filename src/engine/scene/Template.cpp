#include "engine/scene/Template.h"

#include <algorithm>
#include <map>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Classes.h"
#include "engine/scene/Scene.h"

namespace {

std::map<std::string, std::unique_ptr<Template>, std::less<>>& loaded() {
    static std::map<std::string, std::unique_ptr<Template>, std::less<>> all;
    return all;
}

constexpr std::string_view standIn = "templates/missing";

}  // namespace

bool Template::exists(std::string_view path) { return !Resources::find(path, {".xml"}).empty(); }

void Template::forgetAll() { loaded().clear(); }

const Template& Template::named(std::string_view path) {
    const auto found = loaded().find(path);
    if (found != loaded().end()) return *found->second;

    // Entered before it is read, so that a template that inherits from itself finds an empty one and ends.
    Template& made = *loaded().emplace(path, std::make_unique<Template>()).first->second;
    made.ownPath = path;
    const std::string usualName(path.substr(path.rfind('/') + 1));
    made.top.name = usualName;
    if (!exists(path)) logError("there is no template '{}'", path);
    if (const std::optional<XmlElement> element = Resources::xml(path)) {
        made.top = read(*element, made.ownPath);
        if (made.top.name.empty()) made.top.name = usualName;
    } else if (path != standIn && exists(standIn)) {
        made.top = named(standIn).top;
        made.top.name = usualName;
    }
    return made;
}

Template::Node Template::read(const XmlElement& element, const std::string& file) {
    Node node;
    if (const auto source = element.attribute("from")) node = named(*source).top;
    apply(element, file, node);
    return node;
}

void Template::apply(const XmlElement& element, const std::string& file, Node& node) {
    for (const auto& [name, text] : element.attributes) applyAttribute(name, text, {file, element.line}, node);
    for (const XmlElement& child : element.children) {
        if (child.name == "object")
            applyChild(child, file, node);
        else
            applyComponent(child, file, node);
    }
}

void Template::applyAttribute(const std::string& name, const std::string& text, const Place& place, Node& node) {
    const auto read = [&](auto& value) {
        if (const Expected expected = readField({text, Scene::root(), Scene::root()}, value); !expected.empty())
            logError("{}:{}: {} is \"{}\"; expected {}", place.file, place.line, name, text, expected);
    };
    if (name == "name")
        node.name = text;
    else if (name == "layer")
        read(node.layer.emplace());
    else if (name == "active")
        read(node.active);
    else if (name == "position")
        read(node.position);
    else if (name == "rotation")
        read(node.rotation);
    else if (name == "scale")
        read(node.scale);
    else if (name != "from" && name != "remove")
        logError("{}:{}: an object has no '{}'; it has name, from, layer, active, position, rotation, scale, remove",
                 place.file, place.line, name);
}

void Template::applyChild(const XmlElement& child, const std::string& file, Node& node) {
    const auto known = std::ranges::find(node.children, child.attribute("name", ""), &Node::name);
    if (known == node.children.end())
        node.children.push_back(read(child, file));
    else if (child.attribute("remove", "") == "true")
        node.children.erase(known);
    else if (child.attribute("from"))
        *known = read(child, file);
    else
        apply(child, file, *known);
}

void Template::applyComponent(const XmlElement& child, const std::string& file, Node& node) {
    const auto known =
        std::ranges::find_if(node.parts, [&](const Part& part) { return part.given.name == child.name; });
    if (known == node.parts.end()) {
        if (Classes::exists(child.name))
            node.parts.push_back({child, file});
        else
            logError("{}:{}: there is no component class '{}'", file, child.line, child.name);
        return;
    }
    XmlElement& given = known->given;
    for (const auto& [name, text] : child.attributes) {
        std::erase_if(given.attributes, [&](const auto& old) { return old.first == name; });
        given.attributes.emplace_back(name, text);
    }
    for (const XmlElement& record : child.children)
        std::erase_if(given.children, [&](const XmlElement& old) { return old.name == record.name; });
    given.children.insert(given.children.end(), child.children.begin(), child.children.end());
    given.line = child.line;
    known->file = file;
}

void Template::build(const Node& node, SceneObject& object, std::vector<Filling>& fillings) {
    if (node.layer) object.setLayer(*node.layer);
    object.activeFlag = node.active;
    object.awake = object.above->awake && node.active;
    object.ownPosition = node.position;
    object.ownRotation = node.rotation;
    object.ownScale = node.scale;
    for (const Part& part : node.parts)
        if (Component* component = Classes::addQuietlyTo(object, part.given.name))
            fillings.push_back({component, &part});
    for (const Node& child : node.children) build(child, SceneObject::createUnder(object, child.name), fillings);
}

SceneObject& Template::copy(SceneObject* parent) const {
    SceneObject& object = SceneObject::create(top.name, parent);
    std::vector<Filling> fillings;
    build(top, object, fillings);
    for (const auto& [component, part] : fillings) {
        Fields fields(part->given, part->file, component->object(), object);
        component->fields(fields);
        fields.reportUnknown(part->given.name);
    }
    object.runCreateHooks();
    return object;
}

Expected readField(const FieldText& given, const Template*& value) {
    if (!Template::exists(given.text)) return "the path of a template";
    value = &Template::named(given.text);
    return {};
}
