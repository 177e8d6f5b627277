/*
 * Parses JSON text, gives typed access to the values and writes them out again. parse lets the SAX
 * parser of nlohmann call a Builder, which keeps a stack of unfinished lists and maps and ends the
 * parsing by returning false. Access does not fail: a value of another kind, a missing key or an
 * index beyond the end gives the caller's fallback or a shared empty value, so that lookups can be
 * chained. Maps are searched as rows of entries that keep their order.
 */
#include "engine/resources/Json.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <ranges>

namespace {

// There is one empty value per kind, and it lives as long as the program, so references to it can
// be handed out.
template <class Kind>
const Kind& orEmpty(const Kind* value) {
    static const Kind none{};
    return value ? *value : none;
}

// The last one of a name counts, as everywhere.
template <class Entries>
auto* valueIn(Entries& entries, std::string_view key) {
    auto newestFirst = entries | std::views::reverse;
    const auto found = std::ranges::find_if(newestFirst, [&](const auto& entry) { return entry.first == key; });
    return found == newestFirst.end() ? nullptr : &found->second;
}

// Puts values together as the parser comes across them.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    Json result;

    bool null() override { return add(nullptr); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(int64_t value) override { return add(value); }
    bool number_unsigned(uint64_t value) override {
        // Numbers too large for int64_t become doubles and lose exactness: 9223372036854775807
        // stays whole, one more does not.
        return std::in_range<int64_t>(value) ? add(value) : add(static_cast<double>(value));
    }
    bool number_float(double value, const std::string&) override { return add(value); }
    bool string(std::string& value) override { return add(std::move(value)); }
    bool binary(binary_t&) override { return false; }

    bool start_object(size_t) override { return open(true); }
    // The name waits in the innermost part until add comes with its value.
    bool key(std::string& name) override { return unfinished.back().key = std::move(name), true; }
    // take runs before add, so the finished map goes into the part around it, or becomes the
    // result if there is none.
    bool end_object() override { return add(take().entries); }
    bool start_array(size_t) override { return open(false); }
    bool end_array() override {
        Json::List list;
        // The entries of a list were gathered with empty keys, which are dropped here.
        for (auto& [key, value] : take().entries) list.push_back(std::move(value));
        return add(std::move(list));
    }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception&) override { return false; }

private:
    struct Part {
        bool isMap;
        std::string key = {};  // of the next entry
        Json::Map entries = {};
    };

    bool open(bool isMap) {
        constexpr size_t deepest = 100;  // whoever walks through a value calls himself for each step down
        unfinished.push_back({isMap});
        // The hundredth level is still accepted; opening one more returns false and so ends the
        // parsing.
        return unfinished.size() <= deepest;
    }
    Part take() {
        Part part = std::move(unfinished.back());
        unfinished.pop_back();
        return part;
    }
    bool add(Json value) {
        constexpr int mostValues = 20'000;  // a megabyte of empty ones would take half a second and 70 MB
        if (unfinished.empty())
            result = std::move(value);
        else
            unfinished.back().entries.emplace_back(std::move(unfinished.back().key), std::move(value));
        // Lists and maps count as well as what they hold: [1,2] makes three. The value after the
        // 20,000th ends the parsing.
        return ++valueCount <= mostValues;
    }

    int valueCount = 0;
    std::vector<Part> unfinished;  // the innermost last
};

std::string quoted(const std::string& text) {
    // Bytes that are not valid UTF-8 are replaced; the default handler would throw.
    return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace

Json::Json(List list) : content(std::move(list)) {}
Json::Json(Map map) : content(std::move(map)) {}

bool Json::isNumber() const {
    return std::holds_alternative<int64_t>(content) || std::holds_alternative<double>(content);
}

bool Json::flag(bool otherwise) const {
    const bool* value = std::get_if<bool>(&content);
    return value ? *value : otherwise;
}

int64_t Json::longInteger(int64_t otherwise) const {
    if (const int64_t* value = std::get_if<int64_t>(&content)) return *value;
    constexpr double end = 9.2e18;  // no int64_t is beyond
    const double* value = std::get_if<double>(&content);
    // A double counts if it is whole: 3.0 gives 3, while 3.5 gives the fallback. The limit lies
    // below 2^63, so the cast cannot overflow, and NaN fails the comparison.
    return value && std::abs(*value) < end && std::trunc(*value) == *value ? static_cast<int64_t>(*value) : otherwise;
}

int Json::integer(int otherwise) const {
    const int64_t value = longInteger(otherwise);
    // Beyond the range of int the fallback is given, not a cut number: 3000000000 gives otherwise.
    return std::in_range<int>(value) ? static_cast<int>(value) : otherwise;
}

double Json::number(double otherwise) const {
    if (const int64_t* value = std::get_if<int64_t>(&content)) return static_cast<double>(*value);
    const double* value = std::get_if<double>(&content);
    return value ? *value : otherwise;
}

const std::string& Json::text() const { return orEmpty(std::get_if<std::string>(&content)); }
std::string Json::text(std::string_view otherwise) const { return isText() ? text() : std::string(otherwise); }
const Json::List& Json::list() const { return orEmpty(std::get_if<List>(&content)); }
const Json::Map& Json::map() const { return orEmpty(std::get_if<Map>(&content)); }

const Json& Json::at(size_t index) const { return index < list().size() ? list()[index] : orEmpty<Json>(nullptr); }

const Json& Json::operator[](std::string_view key) const { return orEmpty(valueIn(map(), key)); }

void Json::set(std::string_view key, Json value) {
    // Whatever else this value held is lost when it becomes a map.
    if (!isMap()) content = Map();
    Map& entries = std::get<Map>(content);
    // Finds the same entry as operator[] does, the last of that name, and replaces it where it
    // stands. A new name goes to the end.
    if (Json* known = valueIn(entries, key))
        *known = std::move(value);
    else
        entries.emplace_back(key, std::move(value));
}

std::string Json::write() const {
    if (const bool* value = std::get_if<bool>(&content)) return *value ? "true" : "false";
    if (const int64_t* value = std::get_if<int64_t>(&content)) return std::to_string(*value);
    // JSON has no way to write infinity or NaN, so they become null and are no numbers when read
    // again.
    if (const double* value = std::get_if<double>(&content))
        return std::isfinite(*value) ? fmt::to_string(*value) : "null";
    if (isText()) return quoted(text());
    if (isNull()) return "null";
    // list() and map() are empty for a value of the other kind, so only one of the loops runs. No
    // value is written as empty text, so written is empty only before the first, which gets no
    // comma.
    std::string written;
    for (const Json& value : list()) written += (written.empty() ? "" : ",") + value.write();
    for (const auto& [key, value] : map()) written += (written.empty() ? "" : ",") + quoted(key) + ":" + value.write();
    return isList() ? "[" + written + "]" : "{" + written + "}";
}

std::optional<Json> Json::parse(std::string_view text) {
    Builder builder;
    // Text left over after the value is a failure too, and a half-built result is discarded with
    // the builder.
    if (!nlohmann::json::sax_parse(text, &builder)) return std::nullopt;
    // Without the move the member would be copied, since it is not itself a local variable.
    return std::move(builder.result);
}
