/*
 * Gets speech from a separate program, which is run once for all lines of a speaker. speak passes
 * the settings and the texts as arguments, and outputOf collects what comes back through a pipe.
 * The answer holds, for each line, a 32-bit count and then that many 16-bit samples, in the byte
 * order of this machine.
 */
#include "VoicesSpeech.h"

#include <array>
#include <cstring>
#include <fcntl.h>
#include <spawn.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

namespace bake {
namespace {

// Runs a program and collects what it writes. Nothing if it ends with an error.
std::string outputOf(std::vector<std::string> command) {
    std::array<int, 2> ends{};
    // The child keeps neither end open by accident; the copy made for its standard output below
    // doesn't inherit the flag.
    if (pipe2(ends.data(), O_CLOEXEC) != 0) throw std::runtime_error("no pipe to speak through");
    std::vector<char*> arguments;
    for (std::string& word : command) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    pid_t child = 0;
    const int error = posix_spawn(&child, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // As long as this process holds the writing end, read would never see the end of the output.
    close(ends[1]);
    if (error != 0) close(ends[0]), throw std::runtime_error("cannot run " + command[0]);

    std::string output;
    std::array<char, 65536> piece;
    // Must empty the pipe before waiting for the child, which would otherwise block on a full pipe
    // and never end.
    for (ssize_t count; (count = read(ends[0], piece.data(), piece.size())) > 0;)
        output.append(piece.data(), static_cast<size_t>(count));
    close(ends[0]);
    int result = 0;
    waitpid(child, &result, 0);
    return result == 0 ? output : "";
}

}  // namespace

std::vector<Signal> speak(const Speaker& speaker, const std::vector<std::string>& lines) {
    std::vector<std::string> command = {SPEAK_PROGRAM, speaker.name, std::to_string(speaker.speed),
                                        std::to_string(speaker.pitch), std::to_string(speaker.range)};
    command.insert(command.end(), lines.begin(), lines.end());
    const std::string output = outputOf(std::move(command));

    std::vector<Signal> signals;
    for (size_t at = 0; at < output.size();) {
        uint32_t count = 0;
        std::memcpy(&count, output.data() + at, sizeof count);
        at += sizeof count;
        Signal& signal = signals.emplace_back(count);
        for (float& sample : signal) {
            int16_t value = 0;
            // Copied, since a sample may lie at any address in the string.
            std::memcpy(&value, output.data() + at, sizeof value);
            at += sizeof value;
            // Maps to -1 up to just below 1: 16384 becomes 0.5.
            sample = static_cast<float>(value) / 32768.0f;
        }
    }
    return signals;
}

}  // namespace bake
