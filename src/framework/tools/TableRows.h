// The tables in data/: rows of a few kinds, each with attributes of its own.
#pragma once

#include <string_view>
#include <vector>

#include "engine/resources/Xml.h"

struct RowKind {
    std::string_view name;
    std::vector<std::string_view> attributes;  // those that may be missing end in "?"
    std::vector<RowKind> rows;                 // inside it
};

// Reports what the table says without effect, and what it lacks, each with its line.
void checkRows(const XmlElement& table, std::string_view file, const std::vector<RowKind>& kinds);
