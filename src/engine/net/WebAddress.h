// The parts of a web address, and what its query says.
//
//     std::optional<WebAddress> link = WebAddress::parse("https://example.org/sale?game=keep&text=a%20b#top");
//     link->query.find("text");              // "a b"
//     link->query.set("vendorId", "7&8");    // the others keep their spelling
//     link->text();                          // "https://example.org/sale?game=keep&text=a%20b&vendorId=7%268#top"
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// "a=1&b=x%20y", in order. Names and values are kept as they are spelt, and given decoded ("+" is a space).
class WebQuery {
public:
    struct Parameter {
        std::string spelling;  // of the whole "name=value"
        std::string name, value;
    };

    WebQuery() = default;
    explicit WebQuery(std::string_view text);  // with or without its "?"

    std::optional<std::string> find(std::string_view name) const;  // the first of that name
    std::string value(std::string_view name) const;                // the same, or empty
    const std::vector<Parameter>& parameters() const { return all; }

    void set(std::string_view name, std::string_view value);  // takes the place of all of that name, or goes last
    std::string text() const;                                 // without "?"

private:
    std::vector<Parameter> all;
};

struct WebAddress {
    std::string scheme, host, port, path, fragment;
    std::string login;  // "name:password", where one stands before the host
    WebQuery query;

    static std::optional<WebAddress> parse(std::string_view text);  // none unless it is a whole address; any scheme
    std::string text() const;

    // Nobody on the way can read or change what goes there: the safe part of the web, and this device for trials.
    bool isSafe() const;
};

std::string escapeForWeb(std::string_view text);  // "a b&c" is "a%20b%26c"
std::string unescapeFromWeb(std::string_view text);
