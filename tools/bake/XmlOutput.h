// XML files that the baker writes for the game: attributes come in the order in which they are set, numbers in the same
// form on every machine.
#pragma once

#include <fmt/format.h>
#include <pugixml.hpp>
#include <sstream>
#include <string>

namespace bake {

class XmlOutput {
public:
    explicit XmlOutput(const char* rootName) : node(document.append_child(rootName)) {}

    class Row {
    public:
        explicit Row(pugi::xml_node node) : node(node) {}
        Row add(const char* name) { return Row(node.append_child(name)); }
        Row& set(const std::string& name, const auto& value) {
            node.append_attribute(name.c_str()) = fmt::format("{}", value).c_str();
            return *this;
        }

    private:
        pugi::xml_node node;
    };

    Row root() { return Row(node); }
    std::string text() const {
        std::ostringstream stream;
        document.save(stream, "  ");
        return std::move(stream).str();
    }

private:
    pugi::xml_document document;
    pugi::xml_node node;
};

}  // namespace bake
