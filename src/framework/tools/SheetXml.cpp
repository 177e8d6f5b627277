/*
 * Reads numbers, elements and texture names for descriptions in XML, with a fallback where
 * something is absent.
 */
#include "framework/tools/SheetXml.h"

#include "engine/log/Log.h"

int wholeNumber(const XmlElement& element, std::string_view key, std::string_view file) {
    const std::string_view text = element.attribute(key, "");
    const std::optional<int> number = parseInt(text);
    if (!number) logError("{}:{}: {}=\"{}\": expected a whole number", file, element.line, key, text);
    return number.value_or(0);
}

int wholeNumber(const XmlElement& element, std::string_view key, std::string_view file, int whenAbsent) {
    // Only absence gives the default; a bad number is still reported and reads as 0.
    return element.attribute(key) ? wholeNumber(element, key, file) : whenAbsent;
}

const XmlElement& firstElement(const XmlElement& root, std::string_view name) {
    // Static, because callers get a reference that must outlive this call.
    static const XmlElement none;
    const std::vector<const XmlElement*> found = root.all(name);
    return found.empty() ? none : *found.front();
}

// Cuts at the first dot; without one, npos keeps the whole name.
std::string textureNameOf(std::string_view imageFile) { return std::string(imageFile.substr(0, imageFile.find('.'))); }
