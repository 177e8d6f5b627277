#include "combat/skills/StatLine.h"

#include <fmt/format.h>

std::string StatLine::at(int rank) const {
    return fmt::format(fmt::runtime(text), fmt::format("{:.7g}", valueAt(rank)));
}

std::vector<std::string> linesAt(int rank, std::span<const StatLine> lines) {
    std::vector<std::string> texts;
    for (const StatLine& line : lines) texts.push_back(line.at(rank));
    return texts;
}
