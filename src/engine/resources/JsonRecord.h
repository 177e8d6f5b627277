// Records that come and go as JSON. A record names its fields once, for reading and for writing:
//
//     struct Placement {
//         std::string id;
//         std::vector<Condition> conditions;
//         void fields(auto& f) { f("id", id), f("conditions", conditions); }
//     };
//     const std::optional<Placement> placement = readRecord<Placement>(text);
//     const std::string text = writeRecord(*placement);
//
// What is missing or of another kind keeps its default, and what nobody asked for is passed over. Enumerations are
// written as their names, which a function beside them lists: auto enumNames(Suit).
#pragma once

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/resources/Json.h"
#include "engine/resources/LowerCase.h"

enum class JsonKeys { Exact, AnyCase };  // "baseURL" is a field's "baseUrl" as well, if there is no such key

class RecordReader {
public:
    RecordReader(const Json& given, JsonKeys keys) : given(given), keys(keys) {}

    template <class Value>
    void operator()(std::string_view name, Value& value) {
        if (const Json* written = find(name)) read(*written, value);
    }

    template <class Value>
    void read(const Json& written, Value& value) const {
        if constexpr (std::is_enum_v<Value>)
            readEnum(written, value);
        else if constexpr (std::is_same_v<Value, bool>)
            value = written.flag(value);
        else if constexpr (std::is_integral_v<Value>)
            value = written.integer(value);
        else if constexpr (std::is_floating_point_v<Value>)
            value = static_cast<Value>(written.number(value));
        else if constexpr (std::is_same_v<Value, std::string>)
            value = written.text(value);
        else
            readParts(written, value);
    }

private:
    const Json* find(std::string_view name) const {
        const Json::Map& all = given.map();  // the last one of a name counts, as everywhere
        auto found = std::find_if(all.rbegin(), all.rend(), [&](const auto& entry) { return entry.first == name; });
        if (found == all.rend() && keys == JsonKeys::AnyCase) {
            const auto isLikeName = [wanted = lowerCase(name)](const auto& entry) {
                return lowerCase(entry.first) == wanted;
            };
            found = std::find_if(all.rbegin(), all.rend(), isLikeName);
        }
        return found == all.rend() ? nullptr : &found->second;
    }

    // An unknown name is the first of all, so that a newer server's lists can be read.
    template <class Enum>
    static void readEnum(const Json& written, Enum& value) {
        if (written.isNull()) throw std::runtime_error("Cannot convert null value to an enumeration.");
        value = static_cast<Enum>(written.integer());
        int index = 0;
        for (const std::string_view name : enumNames(Enum{})) {
            if (written.isText() && name == written.text()) value = static_cast<Enum>(index);
            ++index;
        }
    }

    template <class Value>
    void readParts(const Json& written, std::optional<Value>& value) const {
        if constexpr (std::is_integral_v<Value>) {
            const Value number = written.integer(0);
            if (number == written.integer(1)) value = number;  // else it is none
        } else if (!written.isNull()) {
            read(written, value.emplace());
        }
    }
    template <class Value>
    void readParts(const Json& written, std::vector<Value>& values) const {
        values.clear();
        for (const Json& element : written.list()) read(element, values.emplace_back());
    }
    template <class Record>
    void readParts(const Json& written, Record& record) const {
        RecordReader inner(written, keys);
        record.fields(inner);
    }

    const Json& given;
    JsonKeys keys;
};

class RecordWriter {
public:
    template <class Value>
    void operator()(std::string_view name, Value& value) {
        written.emplace_back(name, toJson(value));
    }

    template <class Value>
    static Json toJson(Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            const auto names = enumNames(Value{});
            const auto index = static_cast<size_t>(value);
            return index < names.size() ? Json(names[index]) : Json(index);
        } else if constexpr (std::is_constructible_v<Json, const Value&>) {
            return Json(std::as_const(value));
        } else {
            return partsOf(value);
        }
    }

private:
    template <class Value>
    static Json partsOf(std::optional<Value>& value) {
        return value ? toJson(*value) : Json();
    }
    template <class Value>
    static Json partsOf(std::vector<Value>& values) {
        Json::List list;
        for (Value& value : values) list.push_back(toJson(value));
        return list;
    }
    template <class Record>
    static Json partsOf(Record& record) {
        RecordWriter inner;
        record.fields(inner);
        return std::move(inner.written);
    }

    Json::Map written;
};

// A record, or a list of them. None for an empty text and for one that says null; throws what else is wrong.
template <class Record>
std::optional<Record> readRecord(std::string_view text, JsonKeys keys = JsonKeys::Exact) {
    if (text.find_first_not_of(" \t\r\n") == text.npos) return std::nullopt;
    const std::optional<Json> given = Json::parse(text);
    if (!given) throw std::runtime_error("this is no JSON");
    if (given->isNull()) return std::nullopt;
    if (!given->isMap() && !given->isList()) throw std::runtime_error("a record was expected");
    Record record{};
    RecordReader(*given, keys).read(*given, record);
    return record;
}

// In one line, with every field in the record's order.
template <class Record>
std::string writeRecord(Record record) {
    return RecordWriter::toJson(record).write();
}
