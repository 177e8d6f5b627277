// Whom a fetch of posts is for, and how long it may take.
#pragma once

#include <ctime>
#include <functional>
#include <string>

#include "engine/log/Log.h"
#include "engine/time/Time.h"

struct RichInboxPost;

struct RichInboxFetchOptions {
    float Timeout = 30.0f;  // in seconds, for whoever waits; below 0: he waits as long as it takes
    std::function<void()> OnTimeout = [] { logError("[QVX+]: Failed to retrieve messages in time"); };

    // Hears of presses on the buttons of fetched posts. handleOpenUrl: the link opens by itself as well.
    std::function<void(const RichInboxPost& post, const std::string& link)> OnButtonClick;
    bool handleOpenUrl = true;

    // whom the posts are for: empty ones let everything pass
    std::time_t UtcTimeSeconds = Time::now();
    std::string LanguageCode, CountryCode;  // "pt-br", "au", in any case
    std::string Platform;                   // "Android" or "iOS"
    std::string AppVersion;
};
