/*
 * Turns the words after the program's name into a CommandLine by way of one table, in which each
 * option has its name, the name of its value, its help and a function that applies it. read() sets
 * the defaults, looks up each word, takes the next word too if the option wants a value, and
 * applies it; a later option overwrites an earlier one. help() is written from the same table, so
 * a new option needs just one entry. Whatever can't be understood ends in an exception from
 * refuse().
 */
#include "app/CommandLine.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include <random>
#include <stdexcept>
#include <string_view>

namespace {

// The whole text has to be the number: "60" is taken, while "60x", an empty text, a leading space
// and a value too large for the type are refused. With "60x" the 60 has already been written when
// false comes back, so the number counts only after true.
template <class Number>
bool readNumber(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

// "1920x1080" is cut at the first x. "1920x1080x2" fails, because "1080x2" isn't a number. The
// width may be set even if the height is refused.
bool readSize(std::string_view text, EngineOptions& engine) {
    const size_t cross = text.find('x');
    return cross != std::string_view::npos && readNumber(text.substr(0, cross), engine.width) &&
           readNumber(text.substr(cross + 1), engine.height) && engine.width > 0 && engine.height > 0;
}

struct Option {
    std::string_view name;
    // Also decides how the words are read: if it isn't empty, the next word belongs to this
    // option.
    std::string_view value;  // what stands after it; empty: nothing
    std::string_view help;
    bool (*apply)(CommandLine& line, std::string_view value);  // false: the value makes no sense
};

// The comma stores the value first and then gives the verdict after it. A refused value is
// therefore already in the line, which does no harm as read() throws and the line is never
// returned.
const Option options[] = {
    {"--headless", "", "no window, no graphics, no sound; everything else is real",
     [](CommandLine& line, std::string_view) { return line.engine.display = Display::Headless, true; }},
    {"--offscreen", "", "draws without a window",
     [](CommandLine& line, std::string_view) { return line.engine.display = Display::Offscreen, true; }},
    {"--frames", "N", "ends after N frames",
     [](CommandLine& line, std::string_view value) { return readNumber(value, line.frames) && line.frames > 0; }},
    {"--capture", "FILE.png", "writes the last frame as a picture",
     [](CommandLine& line, std::string_view value) { return line.capture = value, value.ends_with(".png"); }},
    {"--listen", "FILE.wav", "writes down what is heard, in place of playing it",
     [](CommandLine& line, std::string_view value) { return line.engine.recording = value, value.ends_with(".wav"); }},
    {"--touches", "FILE", "plays back touches and keys; docs/touches.md tells how to write them",
     [](CommandLine& line, std::string_view value) { return line.engine.touches = value, true; }},
    {"--link", "ADDRESS", "as if the system opened the game by this address",
     [](CommandLine& line, std::string_view value) { return line.engine.link = value, !value.empty(); }},
    {"--fixed-step", "", "every frame is exactly 1/60 s, as fast as it can",
     [](CommandLine& line, std::string_view) { return line.engine.fixedStep = true; }},
    {"--seed", "N", "the same seed plays the same game",
     [](CommandLine& line, std::string_view value) { return readNumber(value, line.engine.seed); }},
    {"--size", "WxH", "of the window or picture, in pixels",
     [](CommandLine& line, std::string_view value) { return readSize(value, line.engine); }},
    {"--dpi", "N", "dots per inch, whatever the screen says",
     [](CommandLine& line, std::string_view value) {
         return readNumber(value, line.engine.density) && line.engine.density > 0.0f;
     }},
    {"--data", "DIR", "keeps preferences and files there; without it, only games in a window keep any",
     [](CommandLine& line, std::string_view value) { return line.engine.dataFolder = value, true; }},
    {"--service", "FILE", "settings of the games service, in place of the game's own",
     [](CommandLine& line, std::string_view value) { return line.service = value, true; }},
    {"--check-content", "", "copies every template, scene and level, starts the game, and reports mistakes",
     [](CommandLine& line, std::string_view) { return line.checksContent = true; }},
    {"--help", "", "shows this list", [](CommandLine& line, std::string_view) { return line.asksForHelp = true; }},
};

[[noreturn]] void refuse(const std::string& problem) {
    throw std::runtime_error(problem + "; --help lists all options");
}

}  // namespace

CommandLine CommandLine::read(std::span<const char* const> words) {
    CommandLine line;
    // Defaults that options may replace, so they must be set before the first word is read.
    line.engine.display = Display::Window;
    line.engine.seed = std::random_device()();
    for (size_t index = 0; index < words.size(); ++index) {
        const std::string_view word = words[index];
        // Names must match exactly, and a value is a word of its own: "--frames 60" is understood,
        // "--frames=60" is an unknown option.
        const auto option = std::ranges::find(options, word, &Option::name);
        if (option == std::end(options)) refuse(fmt::format("there is no option '{}'", word));
        std::string_view value;
        if (!option->value.empty()) {
            // Moving the index here uses up the value, so the loop doesn't take it for the next
            // option. If the option was the last word, there is nothing to take.
            if (++index == words.size()) refuse(fmt::format("{} needs {} after it", word, option->value));
            value = words[index];
        }
        if (!option->apply(line, value)) refuse(fmt::format("{} needs {}, not '{}'", word, option->value, value));
    }
    // Can only be judged after all words, since the two options may come in either order.
    if (!line.capture.empty() && line.engine.display == Display::Headless)
        refuse("--headless draws nothing to capture: --offscreen does");
    return line;
}

std::string CommandLine::help() {
    std::string text = "./play [OPTION...]\n\n";
    // Name and value together fill 22 columns, so the help texts stand below each other: "--frames
    // N" has 10 characters and gets 12 spaces.
    for (const Option& option : options)
        text += fmt::format("  {:<22}{}\n", fmt::format("{} {}", option.name, option.value), option.help);
    return text;
}
