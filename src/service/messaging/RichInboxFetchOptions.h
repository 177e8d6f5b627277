// What the messaging service needs to know of the player and his device, and whom it tells what happened.
#pragma once

#include <ctime>
#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "service/messaging/PostBlocks.h"

struct RichInboxPost;

// An advert was shown, pressed, or could not be loaded.
struct CrossPromoReport {
    std::string campaignId, gamePromoted, promoPlacement, sub_placement;
    int sessionCounter = 0;
};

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

    // what conditions ask
    CustomValues GetCustomValue;
    std::function<int()> GetPlayedDay = [] { return missing("GetPlayedDay"), 0; };
    std::function<int()> GetPlayedGames = [] { return missing("GetPlayedGames"), 0; };
    std::function<std::string()> GetVendorId = [] { return missing("GetVendorId"), ""; };
    std::function<std::set<std::string>()> GetInstalledGames = [] { return std::set<std::string>(); };  // by id

    // around pages that lie over the game
    std::function<void()> CallbackBeforeWebView = [] { missing("PauseGameBeforeWebView"); };
    std::function<void()> CallbackAfterWebView = [] { missing("ResumeGameAfterWebView"); };
    std::function<std::string(const std::string& link)> ProcessURL;  // adds to an advert's link who follows it
    std::function<void(const CrossPromoReport&)> SendCrossPromoPresentAnalytic = [](const CrossPromoReport&) {
        missing("CrossPromoPresent");
    };
    std::function<void(const CrossPromoReport&)> SendCrossPromoClickAnalytic = [](const CrossPromoReport&) {
        missing("CrossPromoClick");
    };
    std::function<void(const std::string& error, const CrossPromoReport&)> SendCrossPromoErrorAnalytic =
        [](const std::string&, const CrossPromoReport&) { missing("CrossPromoError"); };

private:
    static void missing(std::string_view what) { logWarning("[QVX+]: {} not implemented", what); }
};
