// An XML document as plain values: read once, then walked like any other tree.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct XmlElement {
    std::string name;
    std::string text;  // the text directly inside, without white space at its ends
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<XmlElement> children;  // elements only, in document order
    int line = 0;

    std::optional<std::string_view> attribute(std::string_view key) const;
    std::string_view attribute(std::string_view key, std::string_view otherwise) const;
    const XmlElement* child(std::string_view childName) const;  // the first of that name

    // Every element of a name, at any depth, in document order; this element included.
    std::vector<const XmlElement*> all(std::string_view elementName) const;
};

// The root element, or nothing after logging "FILE:LINE: what is wrong".
std::optional<XmlElement> parseXml(std::string_view text, std::string_view fileName);

// Numbers as content writes them, with "." whatever the device's language; none unless the whole text is one.
std::optional<float> parseFloat(std::string_view text);
std::optional<int> parseInt(std::string_view text);

// For lists in one text: takes what stands before the first `end` off the front, or all of it, without spaces around.
std::string_view takeUpTo(char end, std::string_view& text);
