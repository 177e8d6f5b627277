// The stand-in for the games service as a program; ./play starts it with a game beside it.
#include <cstdio>
#include <fmt/format.h>
#include <optional>
#include <span>
#include <stdexcept>
#include <string_view>

#include "engine/resources/Xml.h"
#include "service/StandIn.h"

namespace {

constexpr std::string_view help =
    "stand_in FOLDER [OPTION...] answers like the games service until its input ends.\n\n"
    "  --port N      of this machine; else any that is free\n"
    "  --slow N      seconds before each answer\n"
    "  --silent      takes questions and answers none\n"
    "  --refuse      hangs up\n"
    "  --fail        answers 503\n"
    "  --after N     good answers before it starts with any of these\n"
    "  --only PART   does so only to addresses with this in their path\n\n"
    "  --unknown TEXT  says this to unknown addresses that log in\n"
    "  --known TEXT    refuses known addresses that sign up, and says this\n";

// Moves the caller's words on to the number, and the loop in run() then steps past it: from
// "--port 8080 folder" this leaves "8080 folder", and the loop leaves "folder". The check comes
// before the move, while words[0] is still the option to name in the message.
float numberAfter(std::span<const char* const>& words) {
    const std::optional<float> number = parseFloat(words.size() > 1 ? words[1] : "");
    if (!number) throw std::runtime_error(fmt::format("{} needs a number after it", words[0]));
    words = words.subspan(1);
    return *number;
}

// Moves on like numberAfter(), but takes the next word as it is, even one that begins with "--".
std::string textAfter(std::span<const char* const>& words) {
    if (words.size() < 2) throw std::runtime_error(fmt::format("{} needs a text after it", words[0]));
    words = words.subspan(1);
    return words[0];
}

int run(std::span<const char* const> words) {
    std::filesystem::path folder;
    WebServer::Manners manners;
    StandIn::Refusals refusals;
    int port = 0;
    for (; !words.empty(); words = words.subspan(1)) {
        const std::string_view word = words[0];
        if (word == "--port")
            port = static_cast<int>(numberAfter(words));
        else if (word == "--slow")
            manners.secondsLate = numberAfter(words);
        else if (word == "--after")
            manners.goodAnswers = static_cast<int>(numberAfter(words));
        else if (word == "--only")
            manners.toWhom = textAfter(words);
        else if (word == "--unknown")
            refusals.unknown = textAfter(words);
        else if (word == "--known")
            refusals.known = textAfter(words);
        else if (word == "--silent")
            manners.keepsSilent = true;
        else if (word == "--refuse")
            manners.hangsUp = true;
        else if (word == "--fail")
            manners.fails = true;
        else if (folder.empty() && !word.starts_with("--"))
            folder = word;
        else
            throw std::runtime_error(std::string(help));
    }
    // Also catches a call without a folder, since an empty path is no directory.
    if (!std::filesystem::is_directory(folder)) throw std::runtime_error(std::string(help));

    // The lines go to stderr because stdout is kept for the path of the settings, which another
    // program may read.
    StandIn service(folder, port, [](const std::string& line) { fmt::print(stderr, "service: {}\n", line); });
    service.setManners(manners);
    service.setRefusals(refusals);
    // Printed after the manners and refusals are set, so whoever waits for this line meets the
    // service as the options ask. Without the flush it could stay in the buffer when stdout is a
    // pipe.
    fmt::print("{}\n", service.settings().string());  // the first line, for whoever starts a game with it
    std::fflush(stdout);
    // The service answers on its own threads meanwhile. The end of the input leaves the loop, and
    // the return then destroys the service in the normal way.
    while (std::getchar() != EOF) {
    }
    return 0;
}

}  // namespace

// Wrong options, a missing folder and a port that is not to be had all arrive here as exceptions
// and give the result 1.
int main(int count, char** words) {
    try {
        return run({words + 1, words + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
