/*
 * Runs each battle in a forked child and collects its result through a pipe. start() forks, and
 * the child plays, writes its MatchResult as text and exits; finish() reads that text to its end,
 * reaps the child and turns the text back into a result. playAll() keeps a window of running
 * children that moves on in the order of the battles. toText() and fromText() have to agree on the
 * order of the fields.
 */
#include "Tournament.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

// Owns a child and the reading end of its pipe. finish() closes the one and reaps the other, so it
// must be called once for each.
struct Process {
    pid_t id;
    int output;
};

// What a process tells the other: the figures in a line, and then the errors.
std::string toText(const MatchResult& result) {
    // The flag is written as 1 or 0, which is what >> expects of a bool.
    return fmt::format("{:d} {} {} {} {} {} {}\n{}", result.won, result.tries, result.stars, result.hqHealth,
                       result.wave, result.gameSeconds, result.frameMilliseconds, result.errors);
}

MatchResult fromText(const std::string& text) {
    MatchResult result;
    std::istringstream words(text);
    words >> result.won >> result.tries >> result.stars >> result.hqHealth >> result.wave >> result.gameSeconds >>
        result.frameMilliseconds;
    // Skips the line break after the figures; everything behind it belongs to the errors, line
    // breaks included.
    words.ignore();
    result.errors.assign(std::istreambuf_iterator(words), {});
    return result;
}

Process start(const MatchOrder& order) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    const pid_t id = fork();
    if (id < 0) throw std::runtime_error("no process");
    if (id == 0) {
        close(ends[0]);
        const std::string text = toText(play(order));
        // _exit leaves out exit handlers and the output buffers copied from the parent, which
        // would otherwise be written twice. A text that was not written in full counts as a
        // failure.
        _exit(write(ends[1], text.data(), text.size()) == std::ssize(text) ? 0 : 1);
    }
    // The parent must give up its writing end: read() in finish() sees the end of the text only
    // when no process holds one, and children forked later would inherit it.
    close(ends[1]);
    return {id, ends[0]};
}

MatchResult finish(const Process& process) {
    std::string text;
    std::array<char, 512> part;
    // Reading comes before waitpid(): a child with more text than the pipe holds blocks until
    // someone reads, and waiting for it first would never end.
    for (ssize_t size; (size = read(process.output, part.data(), part.size())) > 0;)
        text.append(part.data(), static_cast<size_t>(size));
    close(process.output);
    int status = 0;
    waitpid(process.id, &status, 0);
    MatchResult result = fromText(text);
    if (status != 0) {
        result.hasCrashed = true;
        result.errors += "crashed\n";
    }
    return result;
}

}  // namespace

void playAll(const std::vector<MatchOrder>& battles,
             const std::function<void(const MatchOrder&, const MatchResult&)>& whenOver) {
    const size_t atOnce = std::max(std::thread::hardware_concurrency(), 1u);
    std::vector<Process> processes;  // in the order of the battles
    for (size_t next = 0; next < battles.size(); ++next) {
        // With 4 processors, battles 0 to 3 start at once, and battle 4 starts when battle 0 has
        // been collected, even if battle 2 was over sooner.
        while (processes.size() < std::min(battles.size(), next + atOnce))
            processes.push_back(start(battles[processes.size()]));
        whenOver(battles[next], finish(processes[next]));
    }
}
