/*
 * Turns XML files into trees of nodes, keeps them by path and makes scene objects from them. While
 * a file is read, read copies the node that from names and apply lays the element's own
 * attributes, components and children over it, so the tree is complete before a copy is made.
 * Field texts aren't merged: each part keeps its elements, and copy hands them to Fields once all
 * objects stand.
 */
#include "engine/scene/Template.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <iterator>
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

// References from named, and pointers that readField has stored, are invalid after this.
void Template::forgetAll() { loaded().clear(); }

// The reference stays valid while other templates load, since each has its own allocation until
// forgetAll.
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
        if (element->name != "object")
            logError("{}:{}: a template is an <object>, not <{}>", path, element->line, element->name);
        made.top = read(*element, made.ownPath);
        if (made.top.name.empty()) made.top.name = usualName;
    } else if (path != standIn && exists(standIn)) {
        made.top = named(standIn).top;
        made.top.name = usualName;
    }
    return made;
}

// The base is copied by value, so what apply changes here leaves the other template as it was.
Template::Node Template::read(const XmlElement& element, const std::string& file) {
    Node node;
    if (const auto source = element.attribute("from")) node = named(*source).top;
    apply(element, file, node);
    return node;
}

void Template::apply(const XmlElement& element, const std::string& file, Node& node) {
    readAttributes(element, file, node);
    // Taken before the loop, so that removing the last inherited child doesn't let a later one in
    // without add.
    const bool hasInherited = !node.children.empty();
    size_t inheritedParts = node.parts.size();
    // New children wait here, so that changeChild finds just inherited ones by name, even if a new
    // one has the same name.
    std::vector<Node> added;
    for (const XmlElement& child : element.children) {
        if (child.name != "object")
            applyComponent(child, file, node, inheritedParts);
        else if (child.attribute("add", "") == "true" || (!hasInherited && !child.attribute("remove")))
            added.push_back(read(child, file));
        else
            changeChild(child, file, node);
    }
    std::ranges::move(added, std::back_inserter(node.children));
}

// The first inheritedParts entries are the inherited ones, and only they are searched. With one
// inherited part of a class, two elements of that class both add to it; with none, they give two
// components. Removing a part lowers the count, or a part added by this same element would slip
// into the searched range.
void Template::applyComponent(const XmlElement& element, const std::string& file, Node& node, size_t& inheritedParts) {
    const auto end = node.parts.begin() + static_cast<std::ptrdiff_t>(inheritedParts);
    const auto known =
        std::find_if(node.parts.begin(), end, [&](const Part& part) { return part.className == element.name; });
    if (known != end && element.attribute("remove", "") == "true") {
        node.parts.erase(known);
        --inheritedParts;
    } else if (known != end)
        known->said.push_back({element, file});
    else if (Classes::exists(element.name))
        node.parts.push_back({element.name, {{element, file}}});
    else
        logError("{}:{}: there is no component class '{}'", file, element.line, element.name);
}

void Template::changeChild(const XmlElement& child, const std::string& file, Node& parent) {
    const std::string name(child.attribute("name", ""));
    const auto known = std::ranges::find(parent.children, name, &Node::name);
    if (known == parent.children.end()) {
        std::vector<std::string_view> names;
        for (const Node& inherited : parent.children) names.push_back(inherited.name);
        logError("{}:{}: '{}' is not among the inherited children ({}); a new one says add=\"true\"", file, child.line,
                 name, fmt::join(names, ", "));
    } else if (child.attribute("remove", "") == "true") {
        parent.children.erase(known);
        // name and remove make two attributes; a third, or a child element, would have no effect.
        if (child.attributes.size() > 2 || !child.children.empty())
            logError("{}:{}: '{}' is removed, so nothing else counts here", file, child.line, name);
    } else if (child.attribute("from")) {
        *known = read(child, file);
    } else {
        apply(child, file, *known);
    }
}

// Sets just what the element states, so the rest keeps its inherited value or the default. A text
// that can't be read is logged, and the loop goes on with the next attribute.
void Template::readAttributes(const XmlElement& element, const std::string& file, Node& node) {
    if (!element.text.empty())
        logError("{}:{}: an object reads no text, but has \"{}\"", file, element.line, element.text);
    for (const auto& [name, text] : element.attributes) {
        const auto read = [&](auto& value) {
            if (const Expected expected = readField({text, Scene::root(), Scene::root()}, value); !expected.empty())
                logError("{}:{}: {} is \"{}\"; expected {}", file, element.line, name, text, expected);
        };
        // add and remove are read into this just to check their text; apply and changeChild act on
        // them.
        bool isSaid = true;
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
        else if (name == "add" || name == "remove")
            read(isSaid);
        else if (name != "from")
            logError(
                "{}:{}: an object has no '{}'; it has name, from, layer, active, position, rotation, scale, add, "
                "remove",
                file, element.line, name);
    }
}

// An object is set up before its children, because awake is derived from the one above: an active
// child of a sleeping parent gets false. Components are only created and noted here; their fields
// wait, since they may refer to objects further on in the tree.
void Template::build(const Node& node, SceneObject& object, std::vector<Filling>& fillings) {
    if (node.layer) object.setLayer(*node.layer);
    object.activeFlag = node.active;
    object.awake = object.above->awake && node.active;
    object.localPlace.origin = node.position;
    object.ownRotation = node.rotation;
    object.ownScale = node.scale;
    object.basisIsStale = true;
    for (const Part& part : node.parts)
        if (Component* component = Classes::addQuietlyTo(object, part.className))
            fillings.push_back({component, &part});
    for (const Node& child : node.children) build(child, SceneObject::createUnder(object, child.name), fillings);
}

SceneObject& Template::copy(SceneObject* parent) const {
    SceneObject& object = SceneObject::create(top.name, parent);
    std::vector<Filling> fillings;
    build(top, object, fillings);
    // said runs from the base to the last variant, and Fields gets its sources in that order. They
    // point into this template, which must not be forgotten meanwhile.
    for (const auto& [component, part] : fillings) {
        std::vector<Fields::Source> sources;
        for (const Said& said : part->said) sources.push_back({&said.element, said.file});
        Fields fields(std::move(sources), component->object(), object);
        component->fields(fields);
        fields.reportUnknown(part->className);
    }
    object.runCreateHooks();
    return object;
}

Expected readField(const FieldText& given, const Template*& value) {
    if (!Template::exists(given.text)) return "the path of a template";
    value = &Template::named(given.text);
    return {};
}
