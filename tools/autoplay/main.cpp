// Real battles, played by players made of code:
//
//     autoplay MISSION...|campaign|endless|all [--player idle|beginner|learner|careful] [--seeds N] [--tries N]
//              [--without PART,...|each] [--listen FOLDER]
//
// One line a battle: mission, player, seed, won (or lost, or crashed), tries, stars, HQ health in percent, wave
// reached, seconds of game time, processor milliseconds a frame. At the end comes a table: battles won, and what the HQ
// had left on average. It fails if anything was logged as an error.
//
// Who may try more than once comes back after a defeat, with the skills and gear that it has paid for.
//
// Without parts of the game (towers, upgrades, variety, orders, abilities, skills, gear) a player shows what they are
// worth; "each" plays with everything, and then without each of them. --listen writes down what each battle sounds
// like.
#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <fmt/format.h>
#include <ranges>
#include <stdexcept>
#include <string>
#include <vector>

#include "Summary.h"
#include "Tournament.h"

namespace {

constexpr std::string_view usage =
    "autoplay MISSION...|campaign|endless|all [--player idle|beginner|learner|careful] [--seeds N] [--tries N] "
    "[--without PART,...|each] [--listen FOLDER]";

struct Arguments {
    std::vector<std::string> missions;  // named as their files: "rockpool_normal"
    PlayerKind player = PlayerKind::Careful;
    int seeds = 1, tries = 1;
    std::filesystem::path recordings;       // a folder; none: they play in silence
    std::vector<Omissions> without = {{}};  // all battles for each of them
};

std::vector<Omissions> readOmissions(std::string_view names) {
    if (names == "each") {
        std::vector<Omissions> each = {{}};
        for (const GamePart& part : gameParts) each.emplace_back().*part.isLeftOut = true;
        return each;
    }
    Omissions without;
    for (const auto word : std::views::split(names, ',')) {
        const std::string_view name(word.begin(), word.end());
        const auto part = std::ranges::find(gameParts, name, &GamePart::name);
        if (part == gameParts.end()) throw std::runtime_error(fmt::format("no such part of the game: '{}'", name));
        without.*part->isLeftOut = true;
    }
    return {without};
}

Arguments readArguments(int count, char** words) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const std::string_view value = i + 1 < count ? words[i + 1] : "";
        if (word == "--player") {
            const auto name = std::ranges::find(playerNames, value);
            if (name == playerNames.end()) throw std::runtime_error(fmt::format("no such player: '{}'", value));
            arguments.player = static_cast<PlayerKind>(name - playerNames.begin());
            ++i;
        } else if (word == "--seeds" || word == "--tries") {
            int& number = word == "--seeds" ? arguments.seeds : arguments.tries;
            const auto read = std::from_chars(value.data(), value.data() + value.size(), number);
            if (read.ec != std::errc() || number < 1)
                throw std::runtime_error(fmt::format("not a number of {}: '{}'", word.substr(2), value));
            ++i;
        } else if (word == "--listen") {
            arguments.recordings = value;
            ++i;
        } else if (word == "--without") {
            arguments.without = readOmissions(value);
            ++i;
        } else if (word.starts_with("--")) {
            throw std::runtime_error(fmt::format("unknown option '{}'", word));
        } else {
            arguments.missions.emplace_back(word);
        }
    }
    if (arguments.missions.empty()) throw std::runtime_error(std::string(usage));
    return arguments;
}

std::vector<MatchOrder> chooseBattles(const Arguments& arguments) {
    const std::vector<MatchOrder> playable = playableMissions();
    std::vector<MatchOrder> battles;
    const auto add = [&](MatchOrder order) {
        order.player = arguments.player;
        order.mostTries = arguments.tries;
        for (const Omissions& without : arguments.without) {
            order.without = without;
            for (int seed = 1; seed <= arguments.seeds; ++seed) {
                order.seed = static_cast<uint64_t>(seed);
                if (!arguments.recordings.empty())
                    order.recording =
                        arguments.recordings / fmt::format("{}-{}-{}.wav", nameOf(order), playerOf(order), seed);
                battles.push_back(order);
            }
        }
    };
    for (const std::string& mission : arguments.missions) {
        if (mission == "campaign" || mission == "endless" || mission == "all") {
            for (const MatchOrder& order : playable)
                if (mission == "all" || order.isEndless == (mission == "endless")) add(order);
            continue;
        }
        const auto found = std::ranges::find(playable, mission, nameOf);
        if (found == playable.end()) throw std::runtime_error(fmt::format("no such mission: '{}'", mission));
        add(*found);
    }
    return battles;
}

void report(const MatchOrder& order, const MatchResult& result) {
    fmt::print("{} {} {} {} {} {} {:.0f} {} {:.0f} {:.3f}\n", nameOf(order), playerOf(order), order.seed,
               result.hasCrashed ? "crashed"
               : result.won      ? "won"
                                 : "lost",
               result.tries, result.stars, 100.0f * result.hqHealth, result.wave, result.gameSeconds,
               result.frameMilliseconds);
    fflush(stdout);
    fmt::print(stderr, "{}", result.errors);
}

}  // namespace

int main(int count, char** words) {
    if (std::any_of(words, words + count, [](std::string_view word) { return word == "--help"; })) {
        fmt::print("{}\n", usage);
        return 0;
    }
    try {
        bool isClean = true;
        Summary summary;
        playAll(chooseBattles(readArguments(count, words)), [&](const MatchOrder& order, const MatchResult& result) {
            report(order, result);
            summary.add(order, result);
            isClean &= result.errors.empty();
        });
        fmt::print("\n{}", summary.table());
        return isClean ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
