// Links into the game and out of it. Those that open the game wait until the service is ready; those that the service
// opens tell its own pages which game and device they come from.
//
// Links can hold what signs somebody in: no log line shows one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "service/backend/Event.h"
#include "service/backend/LinkParameters.h"

class WebQuery;

class Links {
public:
    // into the game
    Event<bool, const std::string&> DeepLinkActivated;  // whether the service knew it, and the link
    void OnDeepLinkActivated(const std::string& url);
    void ProcessQueuedDeepLinks();
    const std::string& GetDeepLinkUrl() const { return lastLink; }  // for hosts, as the next: the last one
    void ResetDeepLinkUrl() { lastLink.clear(); }

    // the campaign that the player came by, as the store tells it once: "utm_campaign=...&utm_content=..."
    void callbackReferral(const std::string& url);
    static void SetUtmCampaign();

    // friends who invited him
    void AddDeepLinkFriendRequest(const std::string& friendId) { friendRequests.push_back(friendId); }
    const std::vector<std::string>& GetFriendRequestsQuery() const { return friendRequests; }
    void ForgetFriendRequests() { friendRequests.clear(); }

    // out of the game
    static void ProcessCVOpenURL(const std::string& url);
    static std::string AddCvParametersToURL(const std::string& url);
    static bool IsCVDynamicLink(const std::string& url) { return !GetURLParam(url, "gamePromoted").empty(); }
    static std::string GetURLParam(const std::string& url, std::string_view paramKey) {
        return ::GetURLParam(url, paramKey);
    }
    static void SetURLParam(std::string& url, std::string_view key, std::string_view value) {
        url = ::SetURLParam(url, key, value);
    }
    static void CopyToClipboard(const std::string& text);  // for hosts, as the next
    static void SendDynamicLinkServerAnalytic(const std::string& openedUrl);

    // wherever a post or a page of the web leads
    static void CheckInterstitialDeepLink(const std::string& url);
    static bool CheckCVDeepLinks(const std::string& url);  // true: to a page of its own, which opens over the game

protected:
    void SetDeepLinkHandlers();
    void askForReferral();

private:
    enum class Outcome { Unknown, Recognised, TryLater };
    Outcome ProcessDeepLink(const std::string& url);
    void SetFriendRequest(const WebQuery& query);

    std::string lastLink;
    std::vector<std::string> waitingLinks, friendRequests;
};
