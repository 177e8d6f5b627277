// Real battles, played by players made of code:
//
//     autoplay MISSION...|all [--player idle|beginner|careful] [--seeds N]
//
// One line a battle: mission, player, seed, won or lost, stars, HQ health in percent, wave reached, seconds of game
// time, processor milliseconds a frame. It fails if anything was logged as an error.
#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <fmt/format.h>
#include <stdexcept>
#include <string>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "Match.h"

namespace {

constexpr std::array<std::string_view, 3> playerNames = {"idle", "beginner", "careful"};

struct Arguments {
    std::vector<std::string> missions;  // named as their files: "rockpool_normal"
    PlayerKind player = PlayerKind::Careful;
    int seeds = 1;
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
        } else if (word.starts_with("--")) {
            throw std::runtime_error(fmt::format("unknown option '{}'", word));
        } else {
            arguments.missions.emplace_back(word);
        }
    }
    if (arguments.missions.empty())
        throw std::runtime_error("autoplay MISSION...|all [--player idle|beginner|careful] [--seeds N]");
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

// Each battle has a process of its own, so that none can disturb another, and prints its line into a pipe.
class Runner {
public:
    explicit Runner(std::vector<MatchOrder> battles) : battles(std::move(battles)) {}

    bool run() {
        const size_t atOnce = std::max(std::thread::hardware_concurrency(), 1u);
        size_t started = 0;
        for (size_t next = 0; next < battles.size(); ++next) {
            while (started < battles.size() && started < next + atOnce) start(battles[started++]);
            finish(next);
        }
        return !anyErrors;
    }

private:
    struct Process {
        pid_t id;
        int output;
    };

    void start(const MatchOrder& order) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const pid_t id = fork();
        if (id < 0) throw std::runtime_error("no process");
        if (id == 0) {
            close(ends[0]);
            const bool isClean = report(order, ends[1]);
            _exit(isClean ? 0 : 1);
        }
        close(ends[1]);
        processes.push_back({id, ends[0]});
    }

    static bool report(const MatchOrder& order, int output) {
        const MatchResult result = play(order);
        const std::string line = fmt::format("{} {} {} {} {} {:.0f} {} {:.0f} {:.3f}\n", nameOf(order),
                                             playerNames[static_cast<size_t>(order.player)], order.seed,
                                             result.won ? "won" : "lost", result.stars, 100.0f * result.hqHealth,
                                             result.wave, result.gameSeconds, result.frameMilliseconds);
        fmt::print(stderr, "{}", result.errors);
        return write(output, line.data(), line.size()) == std::ssize(line) && result.errors.empty();
    }

    void finish(size_t index) {
        std::array<char, 512> text;
        for (ssize_t size; (size = read(processes[index].output, text.data(), text.size())) > 0;)
            fwrite(text.data(), 1, static_cast<size_t>(size), stdout);
        fflush(stdout);
        close(processes[index].output);
        int status = 0;
        waitpid(processes[index].id, &status, 0);
        if (WIFSIGNALED(status)) fmt::print(stderr, "{} crashed\n", nameOf(battles[index]));
        if (status != 0) anyErrors = true;
    }

    std::vector<MatchOrder> battles;
    std::vector<Process> processes;  // in the order of the battles
    bool anyErrors = false;
};

}  // namespace

int main(int count, char** words) {
    try {
        return Runner(chooseBattles(readArguments(count, words))).run() ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
