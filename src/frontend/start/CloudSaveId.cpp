/*
 * Turns moments into names for cloud copies and back, and tells spans of time in words. A name
 * holds the local clock time without its zone. GenerateCloudId() and the pattern in
 * GetDateTimeFromId() describe the same format, so they must be changed together.
 */
#include "frontend/start/CloudSaveId.h"

#include <cstdio>
#include <fmt/format.h>

using namespace std::chrono;

LocalMoment toLocal(std::time_t moment) {
    // localtime() returns a buffer that later calls may overwrite, so its content is copied at
    // once.
    const std::tm local = *std::localtime(&moment);
    const year_month_day date{year{local.tm_year + 1900}, month(local.tm_mon + 1), day(local.tm_mday)};
    return local_days{date} + hours{local.tm_hour} + minutes{local.tm_min} + seconds{local.tm_sec};
}

std::string GenerateCloudId(LocalMoment moment) {
    const auto midnight = floor<days>(moment);
    const year_month_day date{midnight};
    const hh_mm_ss time{moment - midnight};
    // Numbers get no leading zeros, so names don't sort by time as text: 2024.10.1 would come
    // before 2024.3.7.
    return fmt::format("{}.{}.{} {}:{}:{}", int{date.year()}, unsigned{date.month()}, unsigned{date.day()},
                       time.hours().count(), time.minutes().count(), time.seconds().count());
}

LocalMoment GetDateTimeFromId(std::string_view id) {
    int y = 0, mo = 0, d = 0, h = 0, min = 0, s = 0;
    // sscanf needs a terminated string, which a view doesn't promise. It returns how many numbers
    // it has stored, so 6 means that none is missing.
    const bool isWhole =
        std::sscanf(std::string(id).c_str(), "%4d.%2d.%2d %2d:%2d:%2d", &y, &mo, &d, &h, &min, &s) == 6;
    // This is built even after a failed scan, whose unread parts are still 0, but it is returned
    // only when both checks pass.
    const year_month_day date{year{y}, month(static_cast<unsigned>(mo)), day(static_cast<unsigned>(d))};
    if (!isWhole || !date.ok()) return local_days{2013y / January / 1d};
    return local_days{date} + hours{h} + minutes{min} + seconds{s};
}

std::string FormatTimeSpan(seconds span) {
    span = abs(span);  // the clocks of two devices may disagree
    const auto inUnits = [](int64_t count, std::string_view unit) {
        return fmt::format("{} {}{}", count, unit, count == 1 ? "" : "s");
    };
    if (span >= days{1}) return inUnits(duration_cast<days>(span).count(), "day");
    if (span >= hours{1}) return inUnits(duration_cast<hours>(span).count(), "hour");
    if (span >= minutes{1}) return inUnits(duration_cast<minutes>(span).count(), "minute");
    return fmt::format("{} seconds", span.count());
}
