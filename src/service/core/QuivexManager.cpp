#include "service/core/QuivexManager.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/JsonRecord.h"
#include "engine/resources/LowerCase.h"
#include "engine/scene/Fields.h"
#include "service/core/corvellPlusSystem.h"
#include "service/messaging/ReliableTimeManager.h"

namespace {

ServiceEvents::cross_promo eventFor(const CrossPromoReport& report) {
    return {.campaign_id = report.campaignId,
            .game_promoted = report.gamePromoted,
            .is_auto_displayed = true,
            .placement = report.promoPlacement,
            .scope_vendor_id = theService().GetVendorIdScope(),
            .session_counter = report.sessionCounter,
            .sub_placement = report.sub_placement};
}

PlayerAnswers playerAnswers() {
    return {.GetCustomValue = Placements::GetCustomValue,
            .GetPlayedDay = corvellPlusSystem::GetRollingPlayedDay,
            .GetPlayedGames = GamesCatalogue::GetPlayedGames,
            .GetVendorId = [] { return theService().GetVendorId(); },
            .GetInstalledGames = GamesCatalogue::gamesOnThisDevice};
}

InterstitialCallbacks interstitialCallbacks() {
    return {.CallbackBeforeWebView = [] { theService().CallbackBeforeInterstitial(); },
            .CallbackAfterWebView = [] { theService().CallbackAfterInterstitial(); },
            .ProcessURL = Links::AddCvParametersToURL,
            .SendCrossPromoPresentAnalytic =
                [](const CrossPromoReport& report) { EmitEvent(ServiceEvents::cross_promo_present{eventFor(report)}); },
            .SendCrossPromoClickAnalytic =
                [](const CrossPromoReport& report) { EmitEvent(ServiceEvents::cross_promo_click{eventFor(report)}); },
            .SendCrossPromoErrorAnalytic =
                [](const std::string& error, const CrossPromoReport& report) {
                    EmitEvent(ServiceEvents::cross_promo_error{eventFor(report), error});
                }};
}

// Screens show posts while the same ones are fetched again; what the player reads there must stay read.
Posts keepKnown(Posts posts, const Posts& known) {
    for (auto& post : posts)
        for (const auto& before : known)
            if (before->id == post->id && before->sourceUrl == post->sourceUrl) post = before;
    return posts;
}

}  // namespace

void QuivexManager::onCreate() {
    if (theOne) {
        logWarning("[QVX+] There should only be one instance of QuivexManager!");
        return destroy();
    }
    theOne = this;
    const Conditions conditions(playerAnswers());
    messaging = std::make_unique<LiveopsMessaging>(*this, conditions);
    pages = std::make_unique<Interstitials>(conditions, interstitialCallbacks());
    messaging->OnUnreadCountChanged = [this](int count) { OnUnreadCountChanged.raise(count); };
}

void QuivexManager::onStart() {
    theService().OnRemoteConfigFetch.subscribe(*this, [this] { remoteConfigFetched(); });
}

void QuivexManager::remoteConfigFetched() {
    theService().GetUserJourneyData();
    std::optional<RichInboxIndex> index = readIndex();
    if (index) messaging->SetUnreadMessageCount(*index);
    fetch(std::move(index));
}

// ---- posts

std::optional<RichInboxIndex> QuivexManager::readIndex() const {
    const std::string key = remoteConfigIndexKey.empty() ? "qvxp_index" : remoteConfigIndexKey;
    const RemoteValue value = theService().backend().remoteValues->value(key);
    if (value.source != RemoteValue::Source::Remote) {
        logInfo("[QVX+] Index value is not sourced from remote: {}", key);
        return std::nullopt;
    }
    try {
        std::optional<RichInboxIndex> index = readRecord<RichInboxIndex>(value.text, JsonKeys::AnyCase);
        if (!index) logWarning("[QVX+] No index value available in remote config, please contact support.");
        return index;
    } catch (const std::exception& error) {
        logWarning("[QVX+] Failed to parse remote config, error: {}", error.what());
        return std::nullopt;
    }
}

void QuivexManager::FetchInboxMessages() {
    if (!isFetching) fetch(readIndex());  // else the answer is for everybody
}

void QuivexManager::fetch(std::optional<RichInboxIndex> index) {
    if (std::exchange(isFetching, true)) return;
    const auto fail = [this](const std::string& reason) {
        isFetching = false;
        OnFetchFailed.raise(reason);
    };
    if (!index) return callLater(*this, 0.0f, [fail] { fail("unable to retrieve remote config index"); });

    RichInboxFetchOptions options = fetchOptions();
    options.OnTimeout = [fail] { fail("timed out"); };
    const auto onResults = [this](const Posts& posts) {
        isFetching = false;
        latest = keepKnown(posts, latest);
        OnResultsArrive.raise(latest);
    };
    messaging->FetchMessages(onResults, std::move(*index), std::move(options));
}

RichInboxFetchOptions QuivexManager::fetchOptions() const {
    RichInboxFetchOptions options{.Timeout = fetchDataTimeout,
                                  .OnButtonClick = ButtonClickURLOpen,
                                  .handleOpenUrl = false,
                                  .UtcTimeSeconds = GetReliableUtcTimeSeconds()};
    options.CountryCode = theService().GetCountryCode().value_or("");
    options.LanguageCode = GetLanguageCode();
    options.Platform = corvellPlusSystem::GetSKUName();
    options.AppVersion = Device::version();
    return options;
}

std::time_t QuivexManager::GetReliableUtcTimeSeconds() {
    const ReliableTimeManager* clock = ReliableTimeManager::Instance();
    return clock ? clock->GetTimestamp() : Time::now();
}

std::string QuivexManager::GetLanguageCode() { return inboxLanguage(Translation::GetRegionalLanguage()); }

std::string QuivexManager::inboxLanguage(std::string_view deviceLanguage) {
    std::string code = lowerCase(deviceLanguage);
    std::ranges::replace(code, '_', '-');
    if (code == "es" || code == "es-es") return "es-es";
    if (code.starts_with("es-")) return "es-419";
    if (code == "zh" || code == "zh-cn") return "zh-hans";
    if (code == "zh-tw") return "zh-hant";
    return code;
}

// ---- what the player does with them

void QuivexManager::ButtonClickURLOpen(const RichInboxPost& post, const std::string& url) {
    EmitAnalytics(InboxInteractionType::button_click, post, url);
    Links::CheckInterstitialDeepLink(url);
}

void QuivexManager::EmitAnalytics(InboxInteractionType type, const RichInboxPost& post, const std::string& buttonUrl) {
    constexpr size_t longestLink = 100;
    EmitEvent(ServiceEvents::qvx_inbox_interaction{
        .button_url = buttonUrl.substr(0, longestLink),
        .campaign_id = Links::GetURLParam(buttonUrl, "utm_campaign"),
        .game_promoted = Links::GetURLParam(buttonUrl, "gamePromoted"),
        .group_id = post.group,
        .interaction_type = type == InboxInteractionType::message_read ? "message_read" : "button_click",
        .is_first_time_read = !post.isRead,
        .post_id = post.id,
        .post_title = post.title});
}

bool QuivexManager::TryShowInterstitial(const std::string& id) {
    if (theService().isOver()) return false;
    return pages->ShowPlacement(id, [] { return RemoteConfiguration::GetRemoteConfigString("qvx_placements"); });
}

void QuivexManager::fields(Fields& f) {
    f("remoteConfigIndexKey", remoteConfigIndexKey);
    f("fetchDataTimeout", fetchDataTimeout);
}
