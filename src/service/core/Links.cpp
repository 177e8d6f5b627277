/*
 * Handles links in both directions. Links that open the game are queued and worked off once
 * Firebase is ready: a sign-in link is kept for EmailLinks, and a dynamic link becomes an
 * analytics event. The store's referrer is read in the same spirit, for the campaign and for a
 * friend's invitation. On the way out, a link is either a page shown inside the game or an address
 * that is checked, given parameters and passed to the device.
 */
#include "service/core/Links.h"

#include <optional>
#include <utility>

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "engine/storage/Preferences.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/SafeLink.h"
#include "service/backend/StoredKeys.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"

namespace {

constexpr std::string_view pageScheme = "webviewcvplus://";

}  // namespace

// into the game

void Links::SetDeepLinkHandlers() {
    logInfo("Registering DeepLink handlers...");
    Device::onLink([service = Ref(theService())](const std::string& url) {
        // The handler stays registered with the device, so it tests its reference and drops the
        // link when there is no service.
        if (service) service->OnDeepLinkActivated(url);
    });
}

void Links::OnDeepLinkActivated(const std::string& url) {
    logInfo("Enqueuing DeepLink");
    lastLink = url;
    // Queued before anything is tried, so a link that arrives before Firebase is ready waits for a
    // later ProcessQueuedDeepLinks.
    waitingLinks.push_back(url);
    ProcessQueuedDeepLinks();
}

void Links::ProcessQueuedDeepLinks() {
    if (waitingLinks.empty()) return;
    if (!theService().IsFirebaseInitialized()) return logInfo("Cannot process DeepLinks right now!!");
    // The queue is emptied before the loop. Links to be tried later thus go into a fresh list,
    // which neither disturbs the loop nor makes it run for ever; with two links of which the first
    // must wait, the second is still handled now.
    for (const std::string& url : std::exchange(waitingLinks, {})) {
        const Outcome outcome = ProcessDeepLink(url);
        if (outcome == Outcome::TryLater)
            waitingLinks.push_back(url);
        else
            DeepLinkActivated.raise(outcome == Outcome::Recognised, url);
    }
}

Links::Outcome Links::ProcessDeepLink(const std::string& url) {
    if (Accounts::isSignInLink(url)) {
        theService().keepEmailLink(url);
        // Unknown means that listeners of DeepLinkActivated hear false for this link; the sign-in
        // itself starts from the kept link.
        return Outcome::Unknown;
    }
    const std::optional<WebAddress> address = WebAddress::parse(url);
    if (!address || !address->query.find("dynamicLinkId")) {
        logInfo("Unrecognized DeepLink!");
        return Outcome::Unknown;
    }
    // Has to come before the event: the link goes back into the queue and is processed again from
    // the start, so an event sent earlier would be sent twice.
    if (theService().GetVendorId().empty()) return Outcome::TryLater;
    const auto value = [&](std::string_view name) { return address->query.value(name); };
    EmitEvent(ServiceEvents::dynamic_link_reopen{.dynamic_link_id = value("dynamicLinkId"),
                                                 .game_id = value("gamePromoted"),
                                                 .utm_campaign = value("utm_campaign"),
                                                 .utm_content = value("utm_content"),
                                                 .utm_medium = value("utm_medium"),
                                                 .utm_source = value("utm_source"),
                                                 .utm_term = value("utm_term")});
    return Outcome::Recognised;
}

void Links::askForReferral() {
    // The status turns to 1 in callbackReferral, after an answer has come. A failed request leaves
    // it as it is, and the next call asks again.
    if (Preferences::getInt(storedKeys.referralStatus) != 0) return;
    theService().backend().device->installReferrer().onEnd(theService(), [this](const Task<std::string>& referrer) {
        if (referrer.hasSucceeded()) callbackReferral(referrer.value());
    });
}

void Links::callbackReferral(const std::string& url) {
    const WebQuery query(url);
    // The campaign must be stored before SetUtmCampaign runs, since that reads it from Preferences
    // and not from the query.
    Preferences::setText(storedKeys.utmCampaign, query.value(storedKeys.utmCampaign));
    Preferences::setInt(storedKeys.referralStatus, 1);
    Preferences::flush();
    SetUtmCampaign();
    SetFriendRequest(query);
}

void Links::SetUtmCampaign() {
    const std::string campaign = Preferences::getText(storedKeys.utmCampaign);
    // Until Firebase is ready the campaign just stays in Preferences, so this can be called again
    // later without the referrer.
    if (theService().IsFirebaseInitialized() && !campaign.empty())
        FirebaseAnalyticsManager::Instance().SetUserProperty(storedKeys.utmCampaign, campaign);
}

void Links::SetFriendRequest(const WebQuery& query) {
    const std::string sender = query.value("utm_content");
    // A campaign of "inviteFriend" with "u42" as utm_content adds a friend request from u42. An
    // invitation without a sender is passed over.
    if (query.value(storedKeys.utmCampaign) == "inviteFriend" && !sender.empty()) AddDeepLinkFriendRequest(sender);
}

// out of the game

void Links::ProcessCVOpenURL(const std::string& url) {
    // The link is tested as it was given, before parameters are added, and the warning leaves out
    // its text.
    if (!isSafeLink(url)) return logWarning("A link leads neither to the safe web nor to a store, and is not opened");
    Device::openLink(AddCvParametersToURL(url));
}

std::string Links::AddCvParametersToURL(const std::string& url) {
    // Other links come back unchanged, so the vendor's id is added to dynamic links alone.
    if (!IsCVDynamicLink(url)) return url;
    std::string decorated = url;
    SetURLParam(decorated, "vendorId", theService().GetVendorId());
    SetURLParam(decorated, "os", "android");
    SetURLParam(decorated, "gameSource", theService().GameName());
    return decorated;
}

void Links::SendDynamicLinkServerAnalytic(const std::string& openedUrl) {
    const std::string endpoint = CloudFunctions::GetFunctionUrl("redirectLinkOnlyAnalytic");
    const std::optional<WebAddress> opened = WebAddress::parse(openedUrl);
    // Passes on the query of the opened link and doesn't wait for the reply. Nothing is sent
    // without a back end or for an address that can't be parsed.
    if (!endpoint.empty() && opened) askWeb({.address = endpoint + "?" + opened->query.text()});
}

void Links::CopyToClipboard(const std::string& text) { Device::setClipboard(text); }

void Links::CheckInterstitialDeepLink(const std::string& url) {
    // Pages of the game are tried first, because their scheme is meant for the game itself and not
    // for the device.
    if (!CheckCVDeepLinks(url)) ProcessCVOpenURL(url);
}

bool Links::CheckCVDeepLinks(const std::string& url) {
    if (!url.starts_with(pageScheme)) return false;
    QuivexManager::Instance()->interstitials().ShowInterstitial(url.substr(pageScheme.size()), {}, {});
    return true;
}
