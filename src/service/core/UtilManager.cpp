/*
 * Turns times into text and back, and shortens texts. Times are counted in ticks since 1970, ten
 * million to the second. Reading goes in stages: date and clock first, then takeFraction eats the
 * digits after the point, and what is left must be an offset that secondsOfOffset knows.
 */
#include "service/core/UtilManager.h"

#include <cmath>
#include <cstdio>
#include <ctime>
#include <fmt/chrono.h>

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "framework/tools/Utf8.h"
#include "service/core/Translation.h"

namespace {

constexpr int64_t ticksPerSecond = 10'000'000;

// ".25" and ".2500000" are the same; more than seven digits are cut.
int64_t takeFraction(std::string_view& text) {
    if (!text.starts_with('.')) return 0;
    int64_t ticks = 0, unit = ticksPerSecond;
    // The unit shrinks tenfold before it is used: ".25" gives 2 * 1,000,000 + 5 * 100,000 =
    // 2,500,000. After seven digits it is 0, so further digits add nothing but are still removed,
    // and the offset behind them can be read.
    for (text.remove_prefix(1); !text.empty() && '0' <= text.front() && text.front() <= '9'; text.remove_prefix(1))
        ticks += (text.front() - '0') * (unit /= 10);
    return ticks;
}

// "Z", "+02:00" or nothing; none for anything else.
std::optional<int> secondsOfOffset(const std::string& text) {
    if (text.empty() || text == "Z") return 0;
    char sign = 0;
    int hours = 0, minutes = 0, length = 0;
    // %n isn't counted in the result, so 3 is a full match; the length then shows whether
    // something follows, as in "+02:00x".
    const bool isRead = std::sscanf(text.c_str(), "%c%2d:%2d%n", &sign, &hours, &minutes, &length) == 3;
    if (!isRead || static_cast<size_t>(length) != text.size() || (sign != '+' && sign != '-')) return std::nullopt;
    return (sign == '-' ? -1 : 1) * (hours * 3600 + minutes * 60);
}

}  // namespace

std::string UtilManager::ConvertDateTimeToString(DateTime time) {
    // Rounds down, not towards zero, so that the rest isn't negative before 1970: half a second
    // before it is second -1 and 5,000,000 ticks.
    const auto second = std::chrono::floor<std::chrono::seconds>(time);
    const std::time_t sinceEpoch = second.time_since_epoch().count();
    return fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:07}Z", fmt::gmtime(sinceEpoch), (time - second).count());
}

std::optional<UtilManager::DateTime> UtilManager::ConvertStringToDateTime(std::string_view text) {
    std::tm date{};
    int length = 0;
    const std::string given(text);
    const int read = std::sscanf(given.c_str(), "%4d-%2d-%2d%*1[T ]%2d:%2d:%2d%n", &date.tm_year, &date.tm_mon,
                                 &date.tm_mday, &date.tm_hour, &date.tm_min, &date.tm_sec, &length);
    std::string_view rest = std::string_view(given).substr(static_cast<size_t>(length));
    const int64_t fraction = takeFraction(rest);
    const std::optional<int> offset = secondsOfOffset(std::string(rest));
    // The length stays 0 when the scan stops early. The month is tested while it still counts from
    // 1, and second 60 passes, as leap seconds have it.
    const bool isDate = read == 6 && length > 0 && 1 <= date.tm_mon && date.tm_mon <= 12 && 1 <= date.tm_mday &&
                        date.tm_mday <= 31 && date.tm_hour < 24 && date.tm_min < 60 && date.tm_sec < 61;
    if (!isDate || !offset) {
        logError("Error parsing date: {} it is no date and time", text);
        return std::nullopt;
    }
    date.tm_year -= 1900;
    date.tm_mon -= 1;
    // The offset is taken off to reach UTC: 12:00:00+02:00 becomes 10:00:00.
    return DateTime(DateTime::duration((timegm(&date) - *offset) * ticksPerSecond + fraction));
}

std::string UtilManager::GetTimePassed(std::optional<DateTime> pastTime) {
    if (!pastTime) return "";
    constexpr double farthestHours = 99.0, farthestDays = 99.0, hoursPerDay = 24.0, daysPerMonth = 30.44;
    // Only the distance counts, so a time to come reads like one gone by. Amounts are cut, not
    // rounded: 90 minutes are 1 hour, 99 hours are 4 days and 99 days are 3 months.
    const double seconds = std::abs(static_cast<double>(Time::now()) -
                                    static_cast<double>(pastTime->time_since_epoch().count()) / ticksPerSecond);
    const double minutes = seconds / 60.0, hours = minutes / 60.0, days = hours / hoursPerDay;
    const auto say = [](std::string_view term, double amount) {
        return Translation::GetFormattedTranslation(term, {std::to_string(static_cast<int>(amount))});
    };
    if (hours <= 1.0) return say("Time/MinsAgo", minutes);
    if (hours < farthestHours) return say("Time/HoursAgo", hours);
    if (days < farthestDays) return say("Time/DaysAgo", days);
    return say("Time/MonthsAgo", days / daysPerMonth);
}

std::string UtilManager::SafeSubstring(std::string_view text, int length, int startIndex) {
    // The sizes are in bytes; a smaller prefix means that the text has more characters than the
    // length. "abcdef" with length 3 and start 2 gives "cde".
    if (firstCharacters(text, length).size() < text.size()) {
        text.remove_prefix(firstCharacters(text, startIndex).size());
        text = firstCharacters(text, length);
    }
    return std::string(text);
}
