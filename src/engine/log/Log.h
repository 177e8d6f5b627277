// Messages for developers: to the console, and to whoever captures them.
#pragma once

#include <fmt/core.h>
#include <string>
#include <string_view>
#include <vector>

enum class LogLevel { Information, Warning, Error };

void writeLog(LogLevel level, std::string_view message);

template <class... Values>
void logInfo(fmt::format_string<Values...> text, Values&&... values) {
    writeLog(LogLevel::Information, fmt::format(text, std::forward<Values>(values)...));
}
template <class... Values>
void logWarning(fmt::format_string<Values...> text, Values&&... values) {
    writeLog(LogLevel::Warning, fmt::format(text, std::forward<Values>(values)...));
}
template <class... Values>
void logError(fmt::format_string<Values...> text, Values&&... values) {
    writeLog(LogLevel::Error, fmt::format(text, std::forward<Values>(values)...));
}

// While it lives, messages come here and not to the console.
class LogCapture {
public:
    struct Message {
        LogLevel level;
        std::string text;
    };

    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<Message>& messages() const { return captured; }
    std::vector<std::string> texts(LogLevel level) const;
    bool has(std::string_view text) const;  // a message that contains the text
    void clear() { captured.clear(); }

private:
    friend void writeLog(LogLevel, std::string_view);

    std::vector<Message> captured;
    LogCapture* outer;
};
