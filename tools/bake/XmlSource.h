// An XML source written by people: every mistake in it names the file, the line and what was expected.
//
// Nothing in such a file is ignored. Once everything has been read, expectNothingElse() finds the attribute with the
// typing mistake and the element that nobody asked for.
#pragma once

#include <initializer_list>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "Bake.h"

namespace bake {

class XmlElement {
public:
    std::string name() const { return node.name(); }
    std::vector<XmlElement> children() const;
    std::vector<XmlElement> children(const char* name) const;

    // Attributes; one without a value to fall back on must be there.
    bool has(const char* attribute) const { return !node.attribute(attribute).empty(); }
    std::string text(const char* attribute) const;
    std::string text(const char* attribute, std::string_view otherwise) const;
    double number(const char* attribute) const;
    double number(const char* attribute, double otherwise) const;
    int whole(const char* attribute) const;
    int whole(const char* attribute, int otherwise) const;
    bool yes(const char* attribute, bool otherwise = false) const;  // "yes" or "no"
    std::vector<std::string> words(const char* attribute) const;    // split at white space; none when missing
    std::vector<int> wholes(const char* attribute) const;           // the same, of whole numbers

    // The text between its tags: lines that aren't empty, without the blanks around them.
    struct Line {
        std::string text;
        int number = 0;  // in the file
    };
    std::vector<Line> lines() const;
    std::string source() const;  // the whole element, without comments

    [[noreturn]] void fail(const std::string& expected) const;
    [[noreturn]] void fail(const Line& line, const std::string& expected) const;

private:
    friend class XmlSource;
    struct Document;

    XmlElement(std::shared_ptr<Document> document, pugi::xml_node node);

    std::shared_ptr<Document> document;
    pugi::xml_node node;
};

class XmlSource {
public:
    XmlSource(const Path& file, const char* rootName);

    XmlElement root() const;
    void expectNothingElse() const;

private:
    std::shared_ptr<XmlElement::Document> document;
};

// For files that are only checked for their form, or read in a way of their own.
pugi::xml_document parseXml(const Path& file, const std::string& text);

// "one, two or three"
std::string listed(const std::vector<std::string>& names);

}  // namespace bake
