// What a copy in the cloud is called: the time at which it was made, on the clock of the device that made it.
//
//     2024.3.7 9:5:12
#pragma once

#include <chrono>
#include <ctime>
#include <string>
#include <string_view>

using LocalMoment = std::chrono::local_seconds;

LocalMoment toLocal(std::time_t moment);
std::string GenerateCloudId(LocalMoment moment);
LocalMoment GetDateTimeFromId(std::string_view id);  // the start of 2013 for what is no such name

// "3 days", "1 hour": in its largest unit, without the rest.
std::string FormatTimeSpan(std::chrono::seconds span);
