// Times and texts, as screens about other players show them. They are for hosts: this game has no such screens.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <ratio>
#include <string>
#include <string_view>

class UtilManager {
public:
    using DateTime = std::chrono::sys_time<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>;

    static std::string ConvertDateTimeToString(DateTime time);  // "2027-01-01T10:20:30.1234567Z"
    // Also without a fraction, and with another offset than Z. None, with an error, for what is no such time.
    static std::optional<DateTime> ConvertStringToDateTime(std::string_view text);
    static std::string GetTimePassed(std::optional<DateTime> pastTime);  // "3 hours ago"; empty for none

    // Counts characters. A text that isn't longer than the length comes whole, wherever the part would begin.
    static std::string SafeSubstring(std::string_view text, int length, int startIndex = 0);
};
