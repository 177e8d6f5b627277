// A line with a figure that the skill screens show, at any rank: the text shown is the number used.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct StatLine {
    std::string_view text;  // with {} for the figure
    std::function<float(int rank)> valueAt;

    std::string at(int rank) const;
};

std::vector<std::string> linesAt(int rank, std::span<const StatLine> lines);
