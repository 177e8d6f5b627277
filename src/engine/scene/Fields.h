// Fills a component or record from the texts that a template gives for its fields.
//
// A class names each field once:
//
//     void fields(Fields& f) override { GE_BaseUnit::fields(f); f("range", range); }
//
// A field keeps the value it was declared with unless the template gives one. Numbers, flags, texts, vectors ("1 2 3"),
// colours ("1 0.5 0" or "#rrggbb"), layers, enumerations, references into the template (by name or path), lists
// (parts between commas) and records with a fields() of their own (child elements) can be read; other types join in by
// declaring an overload of readField beside them.
#pragma once

#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/math/Math.h"
#include "engine/resources/Xml.h"
#include "engine/scene/Layer.h"
#include "engine/scene/SceneObject.h"

// One field's text, and where it stands.
struct FieldText {
    std::string_view text;
    SceneObject& object;    // that holds the component
    SceneObject& copyRoot;  // of the template's copy: references are looked up below it
};

// Each reads the text, or says what it expected; no answer means that all is well.
using Expected = std::string_view;
Expected readField(const FieldText& given, bool& value);
Expected readField(const FieldText& given, int& value);
Expected readField(const FieldText& given, float& value);
Expected readField(const FieldText& given, std::string& value);
Expected readField(const FieldText& given, Vec2& value);
Expected readField(const FieldText& given, Vec3& value);
Expected readField(const FieldText& given, Quat& value);  // as Euler angles
Expected readField(const FieldText& given, Color& value);
Expected readField(const FieldText& given, Rect& value);
Expected readField(const FieldText& given, Layer& value);
Expected readField(const FieldText& given, LayerMask& value);
Expected readField(const FieldText& given, Ref<SceneObject>& value);

// Names of an enumeration's values, in order, from a function beside it: auto enumNames(Ground) { return names; }
template <class Enum>
    requires std::is_enum_v<Enum>
Expected readField(const FieldText& given, Enum& value) {
    int index = 0;
    for (const std::string_view name : enumNames(Enum{})) {
        if (name == given.text) return value = static_cast<Enum>(index), Expected();
        ++index;
    }
    return "one of the names of its kind";
}

template <class Kind>
    requires std::derived_from<Kind, Component>
Expected readField(const FieldText& given, Ref<Kind>& value) {
    Ref<SceneObject> object;
    if (const Expected missing = readField(given, object); !missing.empty()) return missing;
    value = object->get<Kind>();
    return value ? Expected() : "an object that has such a component";
}

class Fields {
public:
    // What one file says of the component. A variant's comes behind that of the template it starts from.
    struct Source {
        const XmlElement* element;
        std::string_view file;
    };
    Fields(std::vector<Source> sources, SceneObject& object, SceneObject& copyRoot)
        : given(std::move(sources)), object(object), root(copyRoot) {
        known.reserve(64);  // enough for nearly every class
    }
    Fields(const XmlElement& element, std::string_view file, SceneObject& object, SceneObject& copyRoot)
        : Fields({{&element, file}}, object, copyRoot) {}

    template <class Value>
    void operator()(std::string_view name, Value& value);

    // For a component with child elements that are no records: it reads them by itself.
    const std::vector<Source>& takeChildren() {
        for (const Source& source : given)
            for (const XmlElement& child : source.element->children) known.push_back(child.name);
        return given;
    }
    SceneObject& copyRoot() const { return root; }

    // Call after all fields were named: reports what the template gives and nobody asked for.
    void reportUnknown(std::string_view className) const;

private:
    template <class Value>
    static constexpr bool isRecord = requires(Value& value, Fields& f) { value.fields(f); };
    template <class Value>
    static constexpr bool isRecordList = requires(Value& value, Fields& f) { value.emplace_back().fields(f); };

    template <class Record>
    void readRecord(std::vector<Source> sources, Record& record);
    template <class Value>
    void readText(std::string_view name, const Source& source, std::string_view text, Value& value);
    template <class Value>
    void readText(std::string_view name, const Source& source, std::string_view text, std::vector<Value>& values);
    static void complain(std::string_view name, const Source& source, std::string_view text, Expected expected);

    std::vector<Source> given;
    SceneObject& object;
    SceneObject& root;
    std::vector<std::string_view> known;
};

template <class Value>
void Fields::operator()(std::string_view name, Value& value) {
    known.push_back(name);
    if constexpr (isRecordList<Value>) {
        for (const Source& source : given | std::views::reverse) {
            if (!source.element->child(name)) continue;
            value.clear();
            for (const XmlElement& child : source.element->children)
                if (child.name == name) readRecord({{&child, source.file}}, value.emplace_back());
            return;  // a variant's list replaces all of the inherited one
        }
    } else if constexpr (isRecord<Value>) {
        std::vector<Source> records;
        for (const Source& source : given)
            if (const XmlElement* child = source.element->child(name)) records.push_back({child, source.file});
        if (!records.empty()) readRecord(std::move(records), value);
    } else {
        for (const Source& source : given | std::views::reverse)
            if (const auto text = source.element->attribute(name)) return readText(name, source, *text, value);
    }
}

template <class Record>
void Fields::readRecord(std::vector<Source> sources, Record& record) {
    const std::string_view name = sources.front().element->name;
    Fields inner(std::move(sources), object, root);
    record.fields(inner);
    inner.reportUnknown(name);
}

template <class Value>
void Fields::readText(std::string_view name, const Source& source, std::string_view text, Value& value) {
    if (const Expected expected = readField(FieldText{text, object, root}, value); !expected.empty())
        complain(name, source, text, expected);
}

template <class Value>
void Fields::readText(std::string_view name, const Source& source, std::string_view text, std::vector<Value>& values) {
    values.clear();
    while (!text.empty()) readText(name, source, takeUpTo(',', text), values.emplace_back());
}
