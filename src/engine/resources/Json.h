// A JSON value as a plain one: nothing, a flag, a number, a text, a list or a map. Reading never fails: what is missing
// or of another kind gives the value that stands for it.
//
//     const std::optional<Json> answer = Json::parse(reply.body);
//     if (answer) greet((*answer)["user"]["name"].text("stranger"));
//     const std::string body = Json(Json::Map{{"email", email}, {"code", 7}, {"uuid", nullptr}}).write();
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class Json {
public:
    using List = std::vector<Json>;
    using Map = std::vector<std::pair<std::string, Json>>;  // in the order in which they are written

    Json() = default;  // null
    Json(std::nullptr_t) {}
    Json(std::same_as<bool> auto flag) : content(flag) {}
    template <std::integral Number>
    requires(!std::same_as<Number, bool>) Json(Number number) : content(static_cast<int64_t>(number)) {}
    Json(double number) : content(number) {}
    Json(std::string text) : content(std::move(text)) {}
    Json(std::string_view text) : content(std::string(text)) {}
    Json(const char* text) : content(std::string(text)) {}
    Json(List list);
    Json(Map map);
    template <class Value>
    requires std::constructible_from<Json, const Value&> Json(const std::optional<Value>& value)
        : Json(value ? Json(*value) : Json()) {}

    bool isNull() const { return std::holds_alternative<std::monostate>(content); }
    bool isFlag() const { return std::holds_alternative<bool>(content); }
    bool isText() const { return std::holds_alternative<std::string>(content); }
    bool isNumber() const;
    bool isList() const { return std::holds_alternative<List>(content); }
    bool isMap() const { return std::holds_alternative<Map>(content); }

    bool flag(bool otherwise = false) const;
    int integer(int otherwise = 0) const;  // also of 7.0, but not of 7.5 or of what no int can hold
    int64_t longInteger(int64_t otherwise = 0) const;
    double number(double otherwise = 0.0) const;
    const std::string& text() const;  // empty
    std::string text(std::string_view otherwise) const;
    const List& list() const;                            // empty
    const Map& map() const;                              // empty
    const Json& operator[](std::string_view key) const;  // of a map; null when there is no such key
    const Json& at(size_t index) const;                  // of a list; null beyond its end

    void set(std::string_view key, Json value);  // makes a map of what is none

    std::string write() const;
    // None unless it is JSON, and not more than anybody would write: a hundred values deep, 20,000 in all.
    static std::optional<Json> parse(std::string_view text);

    bool operator==(const Json&) const = default;

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> content;
};
