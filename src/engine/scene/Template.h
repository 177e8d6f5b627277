// A tree of objects with components, read from a file, of which copies can be made.
//
//     <object name="brute" from="templates/enemies/grunt" layer="units">
//       <GE_BaseEnemy healthBase="9000"/>
//       <object name="body" position="0 40 0" scale="2 2 2"/>
//     </object>
//
// Inside <object>, elements named after component classes give components with their fields, and further <object>
// elements give children. from="..." starts with everything of another template, at the top or on any child, and the
// rest says what differs: field by field, on the inherited component of that class or the inherited child of that name.
// A child with remove="true" is left out. Beside inherited children a new one says add="true", so that a misspelt name
// is noticed.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/Xml.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

class Template {
public:
    // By path of its file ("templates/enemies/brute"). A missing or broken one is reported once, and a loud object of
    // that name stands in for it, from "templates/missing".
    static const Template& named(std::string_view path);
    static bool exists(std::string_view path);
    static void forgetAll();  // for tests that change content

    const std::string& name() const { return top.name; }
    const std::string& path() const { return ownPath; }

    // A deep copy at the parent's place, or the origin; references inside it point into the copy. All objects and
    // components exist and are filled before the first hook runs; the caller sets its own values after that.
    SceneObject& copy(SceneObject* parent = nullptr) const;

private:
    struct Said {
        XmlElement element;
        std::string file;  // for messages
    };
    struct Part {
        std::string className;
        std::vector<Said> said;  // by the file that has it first, then by its variants
    };
    struct Node {
        std::string name;
        std::optional<Layer> layer;
        bool active = true;
        Vec3 position;
        Quat rotation;
        Vec3 scale{1.0f};
        std::vector<Part> parts;
        std::vector<Node> children;
    };
    struct Filling {
        Component* component;
        const Part* part;
    };

    static Node read(const XmlElement& element, const std::string& file);
    static void apply(const XmlElement& element, const std::string& file, Node& node);
    static void applyComponent(const XmlElement& element, const std::string& file, Node& node, size_t& inheritedParts);
    static void changeChild(const XmlElement& child, const std::string& file, Node& parent);
    static void readAttributes(const XmlElement& element, const std::string& file, Node& node);
    static void build(const Node& node, SceneObject& object, std::vector<Filling>& fillings);

    std::string ownPath;
    Node top;
};

// A field that names another template.
Expected readField(const FieldText& given, const Template*& value);
