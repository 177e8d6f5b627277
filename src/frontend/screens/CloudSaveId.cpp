/*
 * Names cloud copies by local time, reads such names back and puts spans of time into words.
 * toLocal() gives the moment, GenerateCloudId() writes it as text, and GetDateTimeFromId() takes
 * that apart with readThree(), once for the date and once for the time. A name that can't be read
 * gives a fixed date and no error.
 */
#include "frontend/screens/CloudSaveId.h"

#include <fmt/format.h>

#include <optional>
#include <vector>

#include "engine/resources/Xml.h"
#include "framework/RVLocalStorage.h"

using namespace std::chrono;

namespace {

// Three whole numbers with this character between them.
std::optional<std::array<int, 3>> readThree(std::string_view text, char separator) {
    const std::vector<std::string> pieces = splitText(text, separator);
    // A missing piece and a surplus one both spoil the whole: 2024.3 is refused, and so is
    // 2024.3.7.1.
    if (pieces.size() != 3) return std::nullopt;
    std::array<int, 3> numbers{};
    for (size_t place = 0; place < pieces.size(); ++place) {
        const auto number = parseInt(pieces[place]);
        // Negative numbers end here, so the casts to unsigned in GetDateTimeFromId() can't wrap.
        if (!number || *number < 0) return std::nullopt;
        numbers[place] = *number;
    }
    return numbers;
}

}  // namespace

LocalMoment toLocal(std::time_t moment) {
    const std::tm local = *std::localtime(&moment);
    // std::tm counts years from 1900 and months from 0, so 124 and 2 mean March 2024.
    const year_month_day date{year{local.tm_year + 1900}, month(local.tm_mon + 1), day(local.tm_mday)};
    return local_days{date} + hours{local.tm_hour} + minutes{local.tm_min} + seconds{local.tm_sec};
}

std::string GenerateCloudId(LocalMoment moment) {
    // floor goes back to the earlier midnight even before 1970, so the time of day is never
    // negative.
    const auto midnight = floor<days>(moment);
    const year_month_day date{midnight};
    const hh_mm_ss time{moment - midnight};
    return fmt::format("{}.{}.{} {}:{}:{}", int{date.year()}, unsigned{date.month()}, unsigned{date.day()},
                       time.hours().count(), time.minutes().count(), time.seconds().count());
}

LocalMoment GetDateTimeFromId(std::string_view id) {
    constexpr LocalMoment unknown = local_days{2013y / January / 1d};
    const std::vector<std::string> pieces = splitText(id, ' ');
    if (pieces.size() != 2) return unknown;
    const auto date = readThree(pieces[0], '.'), time = readThree(pieces[1], ':');
    if (!date || !time) return unknown;
    const year_month_day read{year{(*date)[0]}, month(static_cast<unsigned>((*date)[1])), day(static_cast<unsigned>((*date)[2]))};
    // Refuses dates such as 2023.2.30, whose parts are all numbers but which no calendar has.
    if (!read.ok()) return unknown;
    return local_days{read} + hours{(*time)[0]} + minutes{(*time)[1]} + seconds{(*time)[2]};
}

std::string FormatTimeSpan(seconds span) {
    span = abs(span);  // the clocks of two devices may disagree
    const auto inUnits = [](int64_t count, std::string_view unit) {
        return fmt::format("{} {}{}", count, unit, count == 1 ? "" : "s");
    };
    // Units are tried from the largest down, and the cast drops the rest: 7199 seconds become 1
    // hour, 172800 become 2 days.
    if (span >= days{1}) return inUnits(duration_cast<days>(span).count(), "day");
    if (span >= hours{1}) return inUnits(duration_cast<hours>(span).count(), "hour");
    if (span >= minutes{1}) return inUnits(duration_cast<minutes>(span).count(), "minute");
    return fmt::format("{} seconds", span.count());
}
