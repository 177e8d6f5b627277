/*
 * Hands each message to the innermost living LogCapture, or to the console if there is none, under
 * one lock. Captures form a chain: each remembers the one before it and puts it back at its end.
 * They must therefore end in the reverse order of their making, as local variables do.
 */
#include "engine/log/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <utility>

namespace {

std::mutex guard;  // background tasks log as well
LogCapture* innermostCapture = nullptr;

// Indexed by LogLevel, so the order must match the enum.
constexpr const char* prefixes[] = {"", "warning: ", "error: "};

}  // namespace

void writeLog(LogLevel level, std::string_view message) {
    const std::scoped_lock lock(guard);
    if (innermostCapture) {
        innermostCapture->captured.push_back({level, std::string(message)});
        return;
    }
    std::FILE* stream = level == LogLevel::Information ? stdout : stderr;
    // The length is passed along because a string_view need not end with a zero.
    std::fprintf(stream, "%s%.*s\n", prefixes[static_cast<int>(level)], static_cast<int>(message.size()),
                 message.data());
}

LogCapture::LogCapture() {
    const std::scoped_lock lock(guard);
    outer = std::exchange(innermostCapture, this);
}

LogCapture::~LogCapture() {
    const std::scoped_lock lock(guard);
    innermostCapture = outer;
}

std::vector<std::string> LogCapture::texts(LogLevel level) const {
    std::vector<std::string> found;
    for (const Message& message : captured)
        if (message.level == level) found.push_back(message.text);
    return found;
}

bool LogCapture::has(std::string_view text) const {
    return std::ranges::any_of(captured,
                               [&](const Message& message) { return message.text.find(text) != std::string::npos; });
}
