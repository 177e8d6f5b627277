// Adverts, reviews, notifications, analytics and crash reports: what the game says to them, and when, whether anybody
// listens or not. Our platforms have none of these services, so nothing comes of it.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

// What the services know the game by: content/data/services.xml. They hand these out themselves.
struct StoreKeys {
    std::string analytics, crashReports;

    static StoreKeys read();
};

struct TRV_Ads {
    static void InitializeBase() {}
    static void InitializeAdNetworkA(std::string_view /*androidID*/, std::string_view /*androidSignature*/,
                                     std::string_view /*iosID*/, std::string_view /*iosSignature*/) {}
    static void InitializeAdNetworkB(std::string_view /*androidToken*/, std::string_view /*androidSecret*/,
                                     std::string_view /*iosToken*/, std::string_view /*iosSecret*/) {}
    static void CacheInterstitial(std::string_view /*location*/) {}  // "pause_menu", "level_up"
    static void ShowInterstitial(std::string_view /*location*/, float /*secondsBetween*/) {}
    static void OnShowInterstitialAdNetworkBFailed(int /*request*/) {}
    static bool IsTimeElapsed(float /*seconds*/) { return false; }  // since the last advert
};

struct TRV_Etc {
    static void Initialize(std::string_view /*storeID*/) {}  // of the game, for reviews
    static void AskForReview(std::string_view /*title*/, std::string_view /*message*/) {}

    // Two buttons; the answer is the text of the one that was chosen.
    using AlertAnswer = std::function<void(std::string_view button)>;
    static void ShowAlert(std::string_view /*title*/, std::string_view /*message*/, std::string_view /*yes*/,
                          const AlertAnswer&, std::string_view /*no*/) {}
    static void RemoveAlertCallback(const AlertAnswer&) {}

    struct Notification {
        int delaySeconds = 0;
        std::string_view title, body, ticker, returnData;
    };
    static constexpr int noNotification = -1;
    static int ShowLocalNotification(const Notification&) { return noNotification; }  // its number
    static void CancelNotification(int /*number*/) {}
    static void CancelAllNotifications() {}
};

// Events are named after the place and what happened there: "UI - Settings", "Game - Start".
struct Analytics {
    static void Init(std::string_view /*serviceKey*/) {}
    using Parameters = std::initializer_list<std::pair<std::string_view, std::string_view>>;
    static void LogEvent(std::string_view /*name*/, Parameters = {}, bool /*isTimed*/ = false) {}
    static void EndTimedEvent(std::string_view /*name*/) {}
};

struct TRV_BugTracking {
    static void Initialize(std::string_view /*applicationID*/, std::string_view /*version*/) {}
    static void SetCustomData(std::string_view /*message*/) {}  // goes along with a crash report
};
