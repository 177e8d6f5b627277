/*
 * Reads XML strictly and keeps track of what was asked for. An XmlSource parses the file into a
 * Document, which it shares with every XmlElement made from it. Creating an element or reading an
 * attribute marks it as used, and expectNothingElse finally walks the tree and fails at whatever
 * has no mark. It must therefore be called after all reading is done. Errors carry a line number,
 * worked out from the kept text and the parser's offsets.
 */
#include "XmlSource.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <sstream>

namespace bake {

pugi::xml_document parseXml(const Path& file, const std::string& text) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    // Gets words of its own, because a forgotten closing tag is reported at the place where the
    // wrong one stands.
    if (result.status == pugi::status_end_element_mismatch)
        throw SourceError(file, lineAt(text, result.offset), "another element is still open here");
    if (!result) throw SourceError(file, lineAt(text, result.offset), result.description());
    return document;
}

// Held by shared pointers, so elements stay valid after their XmlSource is gone.
struct XmlElement::Document {
    Path file;
    // Kept after parsing only to turn offsets into line numbers.
    std::string text;
    pugi::xml_document xml;
    std::unordered_set<const void*> used;  // elements and attributes that were asked for

    [[noreturn]] void fail(pugi::xml_node at, const std::string& expected) const {
        throw SourceError(file, lineAt(text, at.offset_debug()), expected);
    }
};

XmlElement::XmlElement(std::shared_ptr<Document> document, pugi::xml_node node)
    : document(std::move(document)), node(node) {
    // The parameter of the same name has been moved from, hence this->.
    this->document->used.insert(node.internal_object());
}

// Marks every child element as used, so the caller has to reject names it doesn't know;
// expectNothingElse no longer will.
std::vector<XmlElement> XmlElement::children() const {
    std::vector<XmlElement> found;
    for (const pugi::xml_node child : node.children())
        if (child.type() == pugi::node_element) found.push_back(XmlElement(document, child));
    return found;
}

// Children of other names stay unmarked and are found by expectNothingElse.
std::vector<XmlElement> XmlElement::children(const char* name) const {
    std::vector<XmlElement> found;
    for (const pugi::xml_node child : node.children(name)) found.push_back(XmlElement(document, child));
    return found;
}

std::string XmlElement::text(const char* name) const {
    const pugi::xml_attribute attribute = node.attribute(name);
    // True only if the attribute is missing. One written as from="" passes and gives an empty
    // string.
    if (attribute.empty()) fail(fmt::format("expected the attribute \"{}\" on <{}>", name, node.name()));
    document->used.insert(attribute.internal_object());
    return attribute.value();
}

std::string XmlElement::text(const char* name, std::string_view otherwise) const {
    return has(name) ? text(name) : std::string(otherwise);
}

double XmlElement::number(const char* name) const {
    const std::string value = text(name);
    double number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // The number must fill the whole value, so "12px" and "12 " fail. from_chars also accepts
    // "inf" and "nan", which the last test turns away.
    if (error != std::errc() || end != value.data() + value.size() || !std::isfinite(number))
        fail(fmt::format("expected a number in {}=\"{}\"", name, value));
    return number;
}

double XmlElement::number(const char* name, double otherwise) const { return has(name) ? number(name) : otherwise; }

int XmlElement::whole(const char* name) const {
    // Fits into an int of 32 bits, so the cast below cannot overflow.
    constexpr double largest = 1e9;
    const double value = number(name);
    // Judges the value and not its spelling: "3.0" and "1e3" pass, "2.5" doesn't.
    if (value != std::trunc(value) || std::abs(value) > largest)
        fail(fmt::format("expected a whole number in {}=\"{}\"", name, value));
    return static_cast<int>(value);
}

int XmlElement::whole(const char* name, int otherwise) const { return has(name) ? whole(name) : otherwise; }

bool XmlElement::yes(const char* name, bool otherwise) const {
    if (!has(name)) return otherwise;
    const std::string value = text(name);
    if (value != "yes" && value != "no") fail(fmt::format("expected \"yes\" or \"no\" in {}=\"{}\"", name, value));
    return value == "yes";
}

std::vector<std::string> XmlElement::words(const char* name) const {
    std::istringstream stream(text(name, ""));
    std::vector<std::string> found;
    for (std::string word; stream >> word;) found.push_back(word);
    return found;
}

std::vector<int> XmlElement::wholes(const char* name) const {
    std::vector<int> found;
    for (const std::string& word : words(name)) {
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        // Stricter than whole(): "3.0" fails here, since parsing stops at the point. Numbers too
        // large for an int fail as well.
        if (error != std::errc() || end != word.data() + word.size())
            fail(fmt::format("expected whole numbers in {}, not \"{}\"", name, word));
        found.push_back(value);
    }
    return found;
}

std::vector<XmlElement::Line> XmlElement::lines() const {
    std::vector<Line> found;
    for (const pugi::xml_node child : node.children()) {
        // Takes only text directly inside this element, not that of its children.
        if (child.type() != pugi::node_pcdata) continue;
        std::istringstream stream(child.value());
        int number = lineAt(document->text, child.offset_debug());
        for (std::string line; std::getline(stream, line); ++number) {
            const size_t first = line.find_first_not_of(" \t"), last = line.find_last_not_of(" \t");
            if (first != std::string::npos) found.push_back({line.substr(first, last - first + 1), number});
        }
    }
    return found;
}

std::string XmlElement::source() const {
    std::ostringstream stream;
    // Comments are gone already, because the parser drops them by default.
    node.print(stream, "", pugi::format_raw);
    return stream.str();
}

void XmlElement::fail(const std::string& expected) const { document->fail(node, expected); }

void XmlElement::fail(const Line& line, const std::string& expected) const {
    throw SourceError(document->file, line.number, expected);
}

XmlSource::XmlSource(const Path& file, const char* rootName) : document(std::make_shared<XmlElement::Document>()) {
    // File and text are set first, since fail needs both to name the place.
    document->file = file;
    document->text = readFile(file);
    document->xml = parseXml(file, document->text);
    if (document->xml.document_element().name() != std::string_view(rootName))
        document->fail(document->xml.document_element(),
                       fmt::format("expected <{}> as the outermost element", rootName));
}

XmlElement XmlSource::root() const { return XmlElement(document, document->xml.document_element()); }

// Checks elements and attributes but not text, and stops at the first one without a mark.
void XmlSource::expectNothingElse() const {
    struct Walker : pugi::xml_tree_walker {
        const XmlElement::Document& document;
        explicit Walker(const XmlElement::Document& document) : document(document) {}
        bool for_each(pugi::xml_node& node) override {
            // Returning true continues the walk; text nodes are passed over.
            if (node.type() != pugi::node_element) return true;
            if (!document.used.contains(node.internal_object()))
                document.fail(
                    node, fmt::format("nothing called <{}> is expected in <{}>", node.name(), node.parent().name()));
            for (const pugi::xml_attribute attribute : node.attributes())
                if (!document.used.contains(attribute.internal_object()))
                    document.fail(node, fmt::format("<{}> has no attribute \"{}\"", node.name(), attribute.name()));
            return true;
        }
    } walker(*document);
    document->xml.traverse(walker);
}

std::string listed(const std::vector<std::string>& names) {
    std::string text;
    for (size_t index = 0; index < names.size(); ++index) {
        // Two names give "a or b", three give "a, b or c", a single one stands alone, and an empty
        // list gives an empty string.
        if (index > 0) text += index + 1 == names.size() ? " or " : ", ";
        text += names[index];
    }
    return text;
}

}  // namespace bake
