// The rules by which the company shows a player something at a moment that suits him: who has played for an hour and
// never chose a favourite may be asked for it when a mission ends.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct UserJourney_Rule {
    std::string type;        // "int", "string", or "time": the seconds played so far
    std::string comparison;  // "equal_to", "greater_than", "less_than"; texts know only the first
    std::string key;         // of a custom value
    std::string value;

    void fields(auto& f) { f("type", type), f("comparison", comparison), f("key", key), f("value", value); }
};

struct UserJourney_Conditions {
    std::string logic;  // "AND", "OR"; else the last rule decides
    std::vector<UserJourney_Rule> rules;

    void fields(auto& f) { f("logic", logic), f("rules", rules); }
};

struct UserJourney_PopupContent {
    std::string to_screen;  // "screen1" or "stats"
    std::string param;

    void fields(auto& f) { f("to_screen", to_screen), f("param", param); }
};

struct UserJourney_InterstitialContent {
    std::string ad_url;     // the page
    std::string click_url;  // where it leads
    std::string game_promoted;

    void fields(auto& f) { f("ad_url", ad_url), f("click_url", click_url), f("game_promoted", game_promoted); }
};

struct UserJourney {
    std::string id;
    std::string placement;      // "*", or ids with "|" between them
    std::string placementType;  // "popup" or "interstitial"
    UserJourney_Conditions conditions;
    UserJourney_PopupContent content_popup;
    UserJourney_InterstitialContent content_interstitial;

    bool isFor(std::string_view placementId) const;

    void fields(auto& f) {
        f("id", id);
        f("placement", placement);
        f("placementType", placementType);
        f("conditions", conditions);
        f("content_popup", content_popup);
        f("content_interstitial", content_interstitial);
    }
};

// What rules ask of the player.
struct JourneyFacts {
    std::function<std::string(const std::string& key)> customValue;
    float playedSeconds = 0.0f;
};

struct UserJourneys {
    std::string experiment_variant;
    std::vector<UserJourney> userJourneys;

    // Those whose rules hold at this placement, in order. A journey without any rule hides them all.
    std::vector<const UserJourney*> matching(std::string_view placement, const JourneyFacts& facts) const;

    void fields(auto& f) { f("experiment_variant", experiment_variant), f("userJourneys", userJourneys); }
};

bool CheckRule(const UserJourney_Rule& rule, const JourneyFacts& facts);  // one that makes no sense doesn't hold
