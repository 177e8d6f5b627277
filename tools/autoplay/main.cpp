// Real battles, played by players made of code:
//
//     autoplay MISSION...|all [--player idle|beginner|careful] [--seeds N] [--listen FOLDER]
//
// One line a battle: mission, player, seed, won (or lost, or crashed), stars, HQ health in percent, wave reached,
// seconds of game time, processor milliseconds a frame. It fails if anything was logged as an error.
//
// --listen writes down what each battle sounds like.
#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <fmt/format.h>
#include <stdexcept>
#include <string>
#include <vector>

#include "Tournament.h"

namespace {

constexpr std::array<std::string_view, 3> playerNames = {"idle", "beginner", "careful"};

struct Arguments {
    std::vector<std::string> missions;  // named as their files: "rockpool_normal"
    PlayerKind player = PlayerKind::Careful;
    int seeds = 1;
    std::filesystem::path recordings;  // a folder; none: they play in silence
};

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
        } else if (word == "--seeds") {
            const auto read = std::from_chars(value.data(), value.data() + value.size(), arguments.seeds);
            if (read.ec != std::errc() || arguments.seeds < 1)
                throw std::runtime_error(fmt::format("not a number of seeds: '{}'", value));
            ++i;
        } else if (word == "--listen") {
            arguments.recordings = value;
            ++i;
        } else if (word.starts_with("--")) {
            throw std::runtime_error(fmt::format("unknown option '{}'", word));
        } else {
            arguments.missions.emplace_back(word);
        }
    }
    if (arguments.missions.empty())
        throw std::runtime_error("autoplay MISSION...|all [--player idle|beginner|careful] [--seeds N] [--listen FOLDER]");
    return arguments;
}

std::string nameOf(const MatchOrder& order) { return order.map + (order.isEndless ? "_endless" : "_normal"); }

std::vector<MatchOrder> chooseBattles(const Arguments& arguments) {
    const std::vector<MatchOrder> playable = playableMissions();
    std::vector<MatchOrder> battles;
    const auto add = [&](MatchOrder order) {
        order.player = arguments.player;
        for (int seed = 1; seed <= arguments.seeds; ++seed) {
            order.seed = static_cast<uint64_t>(seed);
            if (!arguments.recordings.empty())
                order.recording = arguments.recordings / fmt::format("{}-{}.wav", nameOf(order), seed);
            battles.push_back(order);
        }
    };
    for (const std::string& mission : arguments.missions) {
        if (mission == "all") {
            std::ranges::for_each(playable, add);
            continue;
        }
        const auto found = std::ranges::find(playable, mission, nameOf);
        if (found == playable.end()) throw std::runtime_error(fmt::format("no such mission: '{}'", mission));
        add(*found);
    }
    return battles;
}

void report(const MatchOrder& order, const MatchResult& result) {
    fmt::print("{} {} {} {} {} {:.0f} {} {:.0f} {:.3f}\n", nameOf(order),
               playerNames[static_cast<size_t>(order.player)], order.seed,
               result.hasCrashed ? "crashed"
               : result.won      ? "won"
                                 : "lost",
               result.stars, 100.0f * result.hqHealth, result.wave, result.gameSeconds, result.frameMilliseconds);
    fflush(stdout);
    fmt::print(stderr, "{}", result.errors);
}

}  // namespace

int main(int count, char** words) {
    try {
        bool isClean = true;
        playAll(chooseBattles(readArguments(count, words)), [&](const MatchOrder& order, const MatchResult& result) {
            report(order, result);
            isClean &= result.errors.empty();
        });
        return isClean ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
