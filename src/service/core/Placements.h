// Moments of the game at which the service may show the player something: the title, and the end of a mission. A
// journey that suits him opens once in his life; posts that are meant to be seen open one after the other, never over a
// battle.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "service/core/UserJourneys.h"

struct RichInboxPost;

class Placements {
public:
    bool OnPlacement(std::string_view placement);  // true when a journey opened
    std::string LastPlacement() const { return lastPlacement.empty() ? "init" : lastPlacement; }
    void setLastPlacement(std::string placement) { lastPlacement = std::move(placement); }  // for hosts
    bool mayInterrupt() const { return !hasGameBegun || isCalm; }                           // no battle is going on

    void GetUserJourneyData();  // the company's latest rules, or those that the game came with

    // for hosts that choose by themselves: who may come at a placement, by id, seen or not; and to show one in any case
    std::vector<std::string> CheckUserJourneyConditions(std::string_view placement) const;
    bool DeployUserJourneyContent(std::string_view id, std::string_view placement);  // false: there is no such journey

    // What rules and posts may know of the player: texts among his preferences, but never what opens his account.
    static std::string GetCustomValue(const std::string& key);
    static void SetCustomValue(const std::string& key, const std::string& value);  // for hosts
    float playedSeconds() const;

    // the inbox, over the game
    void ShowRichInbox(std::shared_ptr<RichInboxPost> post = nullptr);  // at the list, or as a pop-up at one post
    void HideRichInbox();

    // around pages of the web
    void CallbackBeforeInterstitial();
    void CallbackAfterInterstitial();

protected:
    ~Placements() = default;
    void startPlacements();                     // the inbox's manager is there
    void openWaitingPopup();                    // each frame: one, if now is a good moment
    void setCalm(bool calm) { isCalm = calm; }  // a menu, or the end of a mission

private:
    void commitPlayedTime();
    bool deployJourney(std::string_view placement);
    void deploy(const UserJourney& journey, std::string_view placement);
    void queuePopups(const std::vector<std::shared_ptr<RichInboxPost>>& posts);

    UserJourneys userJourney;
    std::string lastPlacement;
    double committedAt = 0.0;                                  // the played time, on the program's clock
    bool isAway = false;                                       // the player looks at something else
    std::vector<std::shared_ptr<RichInboxPost>> waitingPosts;  // the last one opens first
    bool hasGameBegun = false;                                 // the game has got as far as its title
    bool isCalm = false;
};
