/*
 * Parses XML text with pugixml and copies it into a tree of XmlElement values that own their
 * strings, so nothing refers to the pugixml document once parseXml() returns. Converter walks the
 * nodes depth first and turns their offsets into line numbers with a counter that only moves
 * forward. The lookups then search the finished tree, and the number and list helpers take apart
 * the strings found in it.
 */
#include "engine/resources/Xml.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <pugixml.hpp>

#include "engine/log/Log.h"

namespace {

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view space = " \t\r\n";
    const size_t first = text.find_first_not_of(space);
    // Text of white space alone ends here, as substr() throws for a start beyond the end.
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(space) - first + 1);
}

// Turns the reader's nodes into ours, counting lines on the way: nodes come in document order.
class Converter {
public:
    Converter(std::string_view text, std::string_view fileName) : source(text), fileName(fileName) {}

    // Nothing, with a message, if elements are nested so deep that walking them would overflow the stack.
    std::optional<XmlElement> convert(const pugi::xml_node& node, int depth = 0) {
        constexpr int deepest = 500;
        // The root has depth 0, so 501 levels pass and the next one fails. That failure is handed
        // up through every level, and the whole document is given up, not just the deep branch.
        if (depth > deepest) {
            logError("{}:{}: elements are nested too deep", fileName, lineOf(node.offset_debug()));
            return std::nullopt;
        }
        XmlElement element;
        element.name = node.name();
        // Has to be asked before the children are walked: lineOf() never goes back, and afterwards
        // would give the line of the last descendant.
        element.line = lineOf(node.offset_debug());
        // The first value of a repeated attribute stays; a repetition is logged but does not fail
        // the document.
        for (const pugi::xml_attribute& attribute : node.attributes())
            if (element.attribute(attribute.name()))
                logError("{}:{}: {} is given twice", fileName, element.line, attribute.name());
            else
                element.attributes.emplace_back(attribute.name(), attribute.value());
        for (const pugi::xml_node& child : node.children()) {
            if (child.type() == pugi::node_element) {
                std::optional<XmlElement> inner = convert(child, depth + 1);
                if (!inner) return std::nullopt;
                element.children.push_back(std::move(*inner));
            } else if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata) {
                element.text += child.value();
            }
        }
        // Pieces of text around child elements are joined first and trimmed last: " a <b/> c "
        // becomes "a  c", with the inner spaces kept.
        element.text = trimmed(element.text);
        return element;
    }

    int lineOf(std::ptrdiff_t offset) {
        const std::ptrdiff_t end = std::clamp<std::ptrdiff_t>(offset, counted, std::ssize(source));
        line += static_cast<int>(std::count(source.begin() + counted, source.begin() + end, '\n'));
        counted = end;
        return line;
    }

private:
    std::string_view source, fileName;
    std::ptrdiff_t counted = 0;
    int line = 1;
};

template <class Number>
std::optional<Number> parseNumber(std::string_view text) {
    text = trimmed(text);
    // from_chars() takes a leading minus but no plus, so "+5" needs this to be read as 5.
    if (text.starts_with('+')) text.remove_prefix(1);
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Both halves are needed: "7px" is read as 7 without an error but stops before the end, while
    // a number too large for the type reaches the end with an error.
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    return isNumber && std::isfinite(value) ? std::optional(value) : std::nullopt;  // "nan" and "inf" are none here
}

}  // namespace

// The view points into this element's own string, so it is good only as long as the element lives
// unchanged.
std::optional<std::string_view> XmlElement::attribute(std::string_view key) const {
    for (const auto& [attributeName, value] : attributes)
        if (attributeName == key) return value;
    return std::nullopt;
}

std::string_view XmlElement::attribute(std::string_view key, std::string_view otherwise) const {
    return attribute(key).value_or(otherwise);
}

// Looks at direct children only. The pointer leads into the children vector and must not be used
// after that vector changes.
const XmlElement* XmlElement::child(std::string_view childName) const {
    const auto found = std::ranges::find(children, childName, &XmlElement::name);
    return found == children.end() ? nullptr : &*found;
}

std::vector<const XmlElement*> XmlElement::all(std::string_view elementName) const {
    std::vector<const XmlElement*> found;
    // A lambda cannot call itself by name, so it is handed to itself. Adding an element before its
    // children is what gives document order.
    const auto collect = [&](const auto& self, const XmlElement& element) -> void {
        if (element.name == elementName) found.push_back(&element);
        for (const XmlElement& inner : element.children) self(self, inner);
    };
    collect(collect, *this);
    return found;
}

std::optional<XmlElement> parseXml(std::string_view text, std::string_view fileName) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    // Made before the result is checked, because a parse error needs a line number too.
    Converter converter(text, fileName);
    if (!result) {
        logError("{}:{}: {}", fileName, converter.lineOf(result.offset), result.description());
        return std::nullopt;
    }
    if (!document.document_element()) {
        logError("{}: expected an element", fileName);
        return std::nullopt;
    }
    return converter.convert(document.document_element());
}

std::optional<float> parseFloat(std::string_view text) { return parseNumber<float>(text); }
std::optional<int> parseInt(std::string_view text) { return parseNumber<int>(text); }

// With ',' the text "a, b" gives "a" and leaves " b"; the next call gives "b" and leaves nothing.
// Empty text gives an empty part again, so a loop has to stop when the text is empty.
std::string_view takeUpTo(char end, std::string_view& text) {
    const size_t length = std::min(text.find(end), text.size());
    const std::string_view part = text.substr(0, length);
    text.remove_prefix(std::min(length + 1, text.size()));
    return trimmed(part);
}
