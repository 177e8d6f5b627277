// Pages of the web that lie over the whole game: adverts for the company's other games, and whatever a link or a
// player's journey leads to. A page says "close" when it wants to go, and "open" when it was pressed.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "service/backend/WebView.h"
#include "service/messaging/Conditions.h"

// An advert was shown, pressed, or could not be loaded.
struct CrossPromoReport {
    std::string campaignId, gamePromoted, promoPlacement, sub_placement;
    int sessionCounter = 0;
};

// What happens around such pages, and who hears of it.
struct InterstitialCallbacks {
    using Report = std::function<void(const CrossPromoReport&)>;

    std::function<void()> CallbackBeforeWebView = [] {}, CallbackAfterWebView = [] {};
    // Adds to a link who follows it.
    std::function<std::string(const std::string& link)> ProcessURL = [](const auto& link) { return link; };
    Report SendCrossPromoPresentAnalytic = [](const auto&) {}, SendCrossPromoClickAnalytic = [](const auto&) {};
    std::function<void(const std::string& error, const CrossPromoReport&)> SendCrossPromoErrorAnalytic =
        [](const auto&, const auto&) {};
};

class Interstitials {
public:
    using Action = std::function<void()>;

    Interstitials(Conditions conditions, InterstitialCallbacks game)
        : conditions(std::move(conditions)), game(std::move(game)) {}

    // The advert whose turn it is at this placement; false if there is none. The list of all is asked for until there
    // is one, and then never again.
    bool ShowPlacement(const std::string& id, const std::function<std::string()>& placementList);
    void ResetPlacementPrefs();      // a new day begins, for whoever counts days
    static void forgetPlacements();  // their records; what they share stands among the stored keys

    // A page on the web, or one of the game's own by its path among the content. A press closes it.
    void ShowInterstitial(const std::string& page, Action onClick,
                          std::function<void(const std::string& reason)> onError);
    // The same, and reports what becomes of it. The report's counter is the service's own.
    void ShowLocalInterstitial(const std::string& page, const CrossPromoReport& report, Action onClick);

    bool isAdShowing() const { return !pages.empty(); }

private:
    struct Page {
        std::unique_ptr<WebView> view;
        Action onClick;
        std::function<void(const std::string& reason)> onError;
        bool closesOnClick = true;
    };

    // adverts
    void loadPlacements(const std::function<std::string()>& source);
    PlacementInstance* recordOf(const std::string& id);
    const Placement* choose(PlacementInstance& record);
    const Content* check(const std::string& id);
    void showContent(const std::string& placement, const Content& content, int timesShown);

    // pages
    bool open(const std::string& address, Page page);  // false, after its onError, for a page that can't be shown
    void hear(int number, const std::string& message);
    void fail(int number, const std::string& reason);
    void close(int number);

    Conditions conditions;
    InterstitialCallbacks game;
    std::optional<QVXPlacement> adverts;
    std::map<std::string, PlacementInstance> records;  // by placement
    std::map<int, Page> pages;                         // that are open, one over the other
    int pagesOpened = 0;
    int shownInSession = 0;
};
