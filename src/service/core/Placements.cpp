#include "service/core/Placements.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/JsonRecord.h"
#include "engine/resources/LowerCase.h"
#include "engine/resources/Resources.h"
#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/core/InboxView.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"

namespace {

// Rules and posts come from the net, and what they read can be seen in their links.
bool isSecret(std::string_view key) {
    constexpr auto parts =
        std::to_array<std::string_view>({"account", "credential", "email", "fcm", "firebase", "nakama", "password",
                                         "secret", "session", "token", "vendor"});
    const std::string lower = lowerCase(key);
    return std::ranges::any_of(parts, [&](std::string_view part) { return lower.find(part) != lower.npos; });
}

bool wantsToBeSeen(const RichInboxPost& post) {
    return !post.isRead && !post.isIn(RichInboxPost::TagFeaturePost) &&
           lowerCase(post.title).find("_popup") != std::string::npos;
}

}  // namespace

// ---- placements

bool Placements::OnPlacement(std::string_view placement) {
    lastPlacement = placement;
    commitPlayedTime();
    const bool isShown = deployJourney(placement);
    if (placement == PlayerService::PLACEMENT_MAIN_MENU_ID || placement == PlayerService::PLACEMENT_LEVEL_END_ID) {
        QuivexManager::Instance()->FetchInboxMessages();
        hasGameBegun = isCalm = true;
    }
    return isShown;
}

float Placements::playedSeconds() const {
    const double sinceCommit = isAway ? 0.0 : Time::real() - committedAt;
    return Preferences::getFloat(storedKeys.playedTime) + static_cast<float>(sinceCommit);
}

void Placements::commitPlayedTime() {
    Preferences::setFloat(storedKeys.playedTime, playedSeconds());
    committedAt = Time::real();
}

bool Placements::deployJourney(std::string_view placement) {
    if (theService().isOver()) return false;  // and he can see it another time
    const std::string seen = Preferences::getText(storedKeys.journeysSeen);
    const auto isNew = [&](const std::string& id) {
        return !id.empty() && (seen + ",").find("," + id + ",") == std::string::npos;
    };
    const std::vector<std::string> ids = CheckUserJourneyConditions(placement);
    const auto found = std::ranges::find_if(ids, isNew);
    if (found == ids.end()) return false;
    Preferences::setText(storedKeys.journeysSeen, seen + "," + *found);
    Preferences::flush();
    return DeployUserJourneyContent(*found, placement);
}

std::vector<std::string> Placements::CheckUserJourneyConditions(std::string_view placement) const {
    const JourneyFacts facts{.customValue = GetCustomValue, .playedSeconds = playedSeconds()};
    std::vector<std::string> ids;
    for (const UserJourney* journey : userJourney.matching(placement, facts)) ids.push_back(journey->id);
    return ids;
}

bool Placements::DeployUserJourneyContent(std::string_view id, std::string_view placement) {
    const auto found = std::ranges::find(userJourney.userJourneys, id, &UserJourney::id);
    if (found == userJourney.userJourneys.end()) return false;
    deploy(UserJourney(*found), placement);  // a copy: new rules may come while it is shown
    return true;
}

void Placements::deploy(const UserJourney& journey, std::string_view placement) {
    ServiceEvents::on_placement event{.placement = std::string(placement),
                                      .placement_type = journey.placementType,
                                      .played_time = playedSeconds(),
                                      .user_journey = journey.id};
    if (journey.placementType == "popup") {
        event.content = journey.content_popup.to_screen;
        ServiceHub* hub = ServiceHub::instance;
        if (hub && event.content == "screen1") hub->ToUserJourneyScreen1();
        if (hub && event.content == "stats") hub->ToUserJourneyScreenStats();
    } else if (journey.placementType == "interstitial") {
        const UserJourney_InterstitialContent& page = journey.content_interstitial;
        event.content = page.click_url;
        const auto onClick = [link = page.click_url] { Links::CheckInterstitialDeepLink(link); };
        QuivexManager::Instance()->interstitials().ShowLocalInterstitial(page.ad_url,
                                                                         {.campaignId = journey.id,
                                                                          .gamePromoted = page.game_promoted,
                                                                          .promoPlacement = journey.placementType,
                                                                          .sub_placement = std::string(placement)},
                                                                         onClick);
    }
    EmitEvent(event);
}

void Placements::GetUserJourneyData() {
    std::string rules = RemoteConfiguration::GetRemoteConfigString("user_journeys");
    if (rules.empty()) rules = Resources::text("data/conditions").value_or("");
    try {
        userJourney = readRecord<UserJourneys>(rules).value_or(UserJourneys());
        constexpr size_t longestVariant = 100;
        Preferences::setText(storedKeys.experimentVariant, userJourney.experiment_variant.substr(0, longestVariant));
    } catch (const std::exception& error) {
        logWarning("The user journeys cannot be read, those before still hold: {}", error.what());
    }
}

std::string Placements::GetCustomValue(const std::string& key) {
    if (key == "time") return fmt::format("{}", theService().playedSeconds());
    if (key == "is_early_adopter") return "0";
    if (!isSecret(key)) return Preferences::getText(key);
    logWarning("A post or a rule asked for '{}', which is nobody's business", key);
    return "";
}

void Placements::SetCustomValue(const std::string& key, const std::string& value) { Preferences::setText(key, value); }

// ---- the inbox, over the game

void Placements::startPlacements() {
    Device::onFocusChanged([service = Ref(theService())](bool hasFocus) {
        if (!service) return;
        service->commitPlayedTime();
        service->isAway = !hasFocus;
    });
    Device::onQuit([service = Ref(theService())] {
        if (service) service->commitPlayedTime();
    });
    GetUserJourneyData();
    QuivexManager::Instance()->OnResultsArrive.subscribe(theService(),
                                                         [this](const Posts& posts) { queuePopups(posts); });
}

void Placements::queuePopups(const Posts& posts) {
    if (posts.empty()) return;
    waitingPosts.clear();
    std::ranges::copy_if(posts, std::back_inserter(waitingPosts),
                         [](const auto& post) { return wantsToBeSeen(*post); });
}

void Placements::openWaitingPopup() {
    if (waitingPosts.empty() || !hasGameBegun || !isCalm || theService().IsAnyScreenActive()) return;
    if (!InboxView::instance) return;
    const std::shared_ptr<RichInboxPost> post = waitingPosts.back();
    waitingPosts.pop_back();
    if (post->isRead || post->endDatetime < QuivexManager::GetReliableUtcTimeSeconds()) return;  // meanwhile
    ShowRichInbox(post);
    EmitEvent(ServiceEvents::rib_popup_shown{.btnUrl = QuivexManager::translationOf(*post).lastLink(),
                                             .placement = LastPlacement(),
                                             .post_id = post->id,
                                             .title = post->title});
}

void Placements::ShowRichInbox(std::shared_ptr<RichInboxPost> post) {
    InboxView* inbox = InboxView::instance;
    if (!inbox || theService().isOver()) return;
    if (!inbox->isOpen()) theService().viewOpened();
    theService().reportView("push", post ? "popup" : "main", "inbox");
    inbox->open(std::move(post));
}

void Placements::HideRichInbox() {
    InboxView* inbox = InboxView::instance;
    if (!inbox || !inbox->isOpen()) return;
    inbox->close();
    theService().viewClosed();
}

void Placements::CallbackBeforeInterstitial() { theService().viewOpened(); }
void Placements::CallbackAfterInterstitial() { theService().viewClosed(); }
