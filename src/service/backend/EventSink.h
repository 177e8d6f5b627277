// Where events and crash reports go.
#pragma once

#include <string_view>

#include "engine/resources/Json.h"

class EventSink {
public:
    virtual ~EventSink() = default;

    virtual void logEvent(std::string_view name, const Json::Map& parameters) = 0;  // whole numbers, numbers and texts
    virtual void setUserProperty(std::string_view name, std::string_view value) = 0;
    virtual void setUserId(std::string_view id) = 0;
};

class CrashReports {
public:
    virtual ~CrashReports() = default;

    virtual void reportUncaughtAsFatal(bool on) = 0;
    virtual void setKey(std::string_view name, std::string_view value) = 0;  // goes along with every report
    virtual void setUserId(std::string_view id) = 0;
    virtual void report(std::string_view kind, std::string_view message) = 0;  // a fault that the game survives
};
