// What the descriptions of sprite sheets and fonts have in common.
#pragma once

#include <string>
#include <string_view>

#include "engine/resources/Xml.h"

// A missing or bad number is reported with its place and reads as 0.
int wholeNumber(const XmlElement& element, std::string_view key, std::string_view file);
int wholeNumber(const XmlElement& element, std::string_view key, std::string_view file, int whenAbsent);

// The first element of a name, at any depth; an empty one if there is none.
const XmlElement& firstElement(const XmlElement& root, std::string_view name);

std::string textureNameOf(std::string_view imageFile);  // "ui_01.png" gives "ui_01"
