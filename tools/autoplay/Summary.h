// What became of many battles, at a glance: a row a mission, a column a player, in a form that documents can take over.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Match.h"

std::string nameOf(const MatchOrder& mission);    // as its file is called: "rockpool_normal"
std::string playerOf(const MatchOrder& mission);  // "careful", or "careful-towers" without any

class Summary {
public:
    void add(const MatchOrder& order, const MatchResult& result);
    std::string table() const;

private:
    struct Tally {
        int battles = 0, won = 0, tries = 0, waves = 0;
        float hqHealth = 0.0f, seconds = 0.0f;

        void operator+=(const Tally& more);
        std::string text(bool isEndless) const;
    };
    struct Row {
        MatchOrder mission;
        std::map<std::string, Tally> tallies;  // by player
    };
    std::vector<Row> rows;
    std::vector<std::string> players;
};
