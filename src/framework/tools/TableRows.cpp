/*
 * Compares an XML table with a description of the rows it may hold and logs each mismatch,
 * changing nothing. checkRows finds a row's kind by its name, has checkAttributes compare the
 * attributes, then calls itself for the rows inside with the kinds nested in that one. An error
 * does not end the walk.
 */
#include "framework/tools/TableRows.h"

#include <algorithm>
#include <fmt/ranges.h>

#include "engine/log/Log.h"

namespace {

// "icon?" and "icon" both give "icon", so optional and required names compare alike.
std::string_view bareName(std::string_view attribute) { return attribute.substr(0, attribute.find('?')); }

void checkAttributes(const XmlElement& row, std::string_view file, const RowKind& kind) {
    bool isMisspelt = false;
    for (const auto& [name, value] : row.attributes) {
        if (std::ranges::count(kind.attributes, name, bareName)) continue;
        std::vector<std::string_view> known;
        std::ranges::transform(kind.attributes, std::back_inserter(known), bareName);
        logError("{}:{}: <{}> has no '{}'; it has {}", file, row.line, row.name, name, fmt::join(known, ", "));
        // A misspelt attribute is often the very one that would seem to be lacking, so such a row
        // gets no second report.
        isMisspelt = true;
    }
    for (const std::string_view attribute : kind.attributes)
        if (!isMisspelt && !attribute.ends_with('?') && !row.attribute(attribute))
            logError("{}:{}: <{}> lacks its '{}'", file, row.line, row.name, attribute);
}

}  // namespace

void checkRows(const XmlElement& table, std::string_view file, const std::vector<RowKind>& kinds) {
    for (const XmlElement& row : table.children) {
        const auto kind = std::ranges::find(kinds, row.name, &RowKind::name);
        if (kind == kinds.end()) {
            std::vector<std::string_view> known;
            std::ranges::transform(kinds, std::back_inserter(known), &RowKind::name);
            logError("{}:{}: <{}> means nothing here; expected {}", file, row.line, row.name, fmt::join(known, ", "));
            // What lies inside an unknown row is not checked, as no kind describes it.
            continue;
        }
        checkAttributes(row, file, *kind);
        checkRows(row, file, kind->rows);
    }
}
