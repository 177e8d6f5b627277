/*
 * Puts the figure that valueAt gives for the rank into each line's text, keeping the order of the
 * lines.
 */
#include "combat/skills/StatLine.h"

#include <fmt/format.h>

#include "framework/tools/Figures.h"

std::string StatLine::at(int rank) const { return fmt::format(fmt::runtime(text), exactText(valueAt(rank))); }

std::vector<std::string> linesAt(int rank, std::span<const StatLine> lines) {
    std::vector<std::string> texts;
    for (const StatLine& line : lines) texts.push_back(line.at(rank));
    return texts;
}
