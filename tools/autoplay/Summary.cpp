/*
 * Adds up battle results by mission and player, and prints the sums as a Markdown table. Each
 * result goes through add(), which finds or makes the row of its mission and the column of its
 * player, and adds to the Tally where they cross. Nothing is averaged before table() asks a Tally
 * for its text, so sums can be merged further, as the stage lines at the bottom do. nameOf() and
 * playerOf() give the keys: battles that differ only in seed share a cell.
 */
#include "Summary.h"

#include <algorithm>
#include <fmt/format.h>

std::string nameOf(const MatchOrder& mission) { return mission.map + (mission.isEndless ? "_endless" : "_normal"); }

std::string playerOf(const MatchOrder& mission) {
    // The enum value serves as index, so playerNames has to keep the order of PlayerKind.
    std::string name(playerNames[static_cast<size_t>(mission.player)]);
    // Parts are appended in the order of gameParts, so the same omissions always give the same
    // name and thus the same column.
    for (const GamePart& part : gameParts)
        if (mission.without.*part.isLeftOut) name += fmt::format("-{}", part.name);
    return name;
}

void Summary::Tally::operator+=(const Tally& more) {
    battles += more.battles;
    won += more.won;
    tries += more.tries;
    waves += more.waves;
    hqHealth += more.hqHealth;
    seconds += more.seconds;
}

// An example: 3 battles, 2 of them won, with HQ health of 0.5, 0.25 and 0 and 5 tries in all, give
// "2 of 3, 25 %, 1.7 tries". The tries are left out when each battle took one. For endless
// missions the division of waves is one of whole numbers: 7 waves in 2 battles show as 3.
std::string Summary::Tally::text(bool isEndless) const {
    if (battles == 0) return "";
    const float count = static_cast<float>(battles);
    if (isEndless) return fmt::format("{} waves, {:.0f} min", waves / battles, seconds / count / 60.0f);
    const std::string text = fmt::format("{} of {}, {:.0f} %", won, battles, 100.0f * hqHealth / count);
    return tries > battles ? text + fmt::format(", {:.1f} tries", static_cast<float>(tries) / count) : text;
}

void Summary::add(const MatchOrder& order, const MatchResult& result) {
    auto row = std::ranges::find(rows, nameOf(order), [](const Row& known) { return nameOf(known.mission); });
    // The row keeps the whole order of the first battle, but only what describes the mission may
    // be read from it: player and seed are merely those of whoever came first.
    if (row == rows.end()) row = rows.insert(rows.end(), {.mission = order, .tallies = {}});
    const std::string player = playerOf(order);
    if (!std::ranges::count(players, player)) players.push_back(player);
    // A player's first battle on this mission creates a Tally of zeros here.
    row->tallies[player] += {.battles = 1,
                             .won = result.won,
                             .tries = result.tries,
                             .waves = result.wave,
                             .hqHealth = result.hqHealth,
                             .seconds = result.gameSeconds};
}

std::string Summary::table() const {
    std::string text;
    const auto addLine = [&](const std::string& title, const auto& cellOf) {
        text += fmt::format("| {:<24} |", title);
        for (const std::string& player : players) text += fmt::format(" {:<20} |", cellOf(player));
        text += "\n";
    };
    addLine("", [](const std::string& player) { return player; });
    addLine("---", [](const std::string&) { return "---"; });
    for (const Row& row : rows)
        addLine(nameOf(row.mission), [&](const std::string& player) {
            const auto tally = row.tallies.find(player);
            return tally == row.tallies.end() ? "" : tally->second.text(row.mission.isEndless);
        });

    // Whether a part of the game counts shows in how far he comes without it.
    struct Stage {
        int first, last;
    };
    for (const Stage stage : {Stage{1, 9}, Stage{10, 18}, Stage{19, 28}}) {
        const auto belongs = [&](const Row& row) {
            // levelNumber counts from 0, the stages from 1.
            const int number = row.mission.levelNumber + 1;
            return !row.mission.isEndless && number >= stage.first && number <= stage.last;
        };
        // With a single mission the line would only repeat that mission's row.
        if (std::ranges::count_if(rows, belongs) < 2) continue;
        addLine(fmt::format("missions {} to {}", stage.first, stage.last), [&](const std::string& player) {
            // Sums battles and not cells, so a mission played more often weighs more. Who played
            // none of the stage's missions gets an empty cell.
            Tally all;
            for (const Row& row : rows)
                if (const auto tally = row.tallies.find(player); belongs(row) && tally != row.tallies.end())
                    all += tally->second;
            return all.text(false);
        });
    }
    return text;
}
