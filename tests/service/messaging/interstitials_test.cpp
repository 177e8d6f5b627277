/*
 * Shows adverts in pretended web pages and checks which placement may open, what address it gets,
 * and what is reported. ShowPlacement reads the list and opens a page through the WebView::open
 * hook, which records the address and a Page; the test then speaks for that page through its
 * listener. Time, preferences and the hook are global, so the fixture sets them up and takes its
 * hooks back.
 */
#include "service/messaging/Interstitials.h"

#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/SafeLink.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Pages of which a test knows what was opened, and for which it speaks.
class InterstitialsTest : public testing::Test {
protected:
    // Enters itself in the test's list when made and leaves it when destroyed, so open holds just
    // the living pages with the newest at the back.
    struct Page : WebView {
        explicit Page(InterstitialsTest& test, Listener listener) : test(test), listener(std::move(listener)) {
            test.open.push_back(this);
        }
        ~Page() override { std::erase(test.open, this); }
        InterstitialsTest& test;
        Listener listener;
    };

    // The members, pages among them, are built before this body runs, so their constructors can't
    // count on anything set here.
    InterstitialsTest() {
        Preferences::openInMemory();
        Time::setCalendar([this] { return now; });
        WebView::open = [this](const std::string& address, WebView::Listener listener) {
            addresses.push_back(address);
            return std::make_unique<Page>(*this, std::move(listener));
        };
    }
    // Both hooks point into this fixture and would dangle if they outlived it.
    ~InterstitialsTest() override {
        WebView::open = {};
        Time::setCalendar({});
    }

    // Tries a placement and, if it opened, closes its page at once, so that the next call doesn't
    // meet an open one. Without a page there is nothing at the back of open, hence the check.
    bool show(const std::string& id) {
        // The list is handed over as a function, so a test can change it between calls.
        const bool isShown = pages.ShowPlacement(id, [this] { return list; });
        if (isShown) open.back()->listener.onMessage("close");
        return isShown;
    }

    // Writes each report as one line: what happened, campaign, game, placement, sub-placement and
    // counter. An empty field leaves two blanks in a row. covers is above 0 while the game is
    // hidden behind a page.
    InterstitialCallbacks callbacks() {
        const auto log = [this](const std::string& what, const CrossPromoReport& report) {
            reports.push_back(fmt::format("{} {} {} {} {} {}", what, report.campaignId, report.gamePromoted,
                                          report.promoPlacement, report.sub_placement, report.sessionCounter));
        };
        return {.CallbackBeforeWebView = [this] { ++covers; },
                .CallbackAfterWebView = [this] { --covers; },
                .SendCrossPromoPresentAnalytic = [log](const auto& report) { log("shown", report); },
                .SendCrossPromoClickAnalytic = [log](const auto& report) { log("pressed", report); },
                .SendCrossPromoErrorAnalytic = log};
    }

    std::vector<Page*> open;
    std::vector<std::string> addresses, reports;
    int covers = 0;
    std::time_t now = 1000000;
    std::string list = R"({"placements": [
        {"id": "daily", "conditions": [{"type": "cooldown", "constant_int": 86400}], "content": [
            {"url": "https://ads/one?param=5&x=%20", "click_url": "https://x.y/?utm_campaign=a%20b&gamePromoted=keep"}]},
        {"id": "third", "conditions": [{"type": "cooldown_times_triggered", "constant_int": 3}], "content": [
            {"url": "https://ads/a"}, {"url": "https://ads/b"}]},
        {"id": "empty"},
        {"id": "rest", "conditions": [{"type": "cooldown", "constant_int": 60, "cooldown_type": "global"}],
         "content": [{"url": "https://ads/rest"}]}]})";
    // No facts about the player are given, so only cooldowns can decide here.
    Interstitials pages{Conditions({}), callbacks()};
};

TEST_F(InterstitialsTest, AdvertsCoolDown) {
    EXPECT_TRUE(show("daily"));
    // The value of param is replaced by the current time, while the rest of the query stays as
    // written, with its escaped blank.
    EXPECT_THAT(addresses, ElementsAre("https://ads/one?param=1000000&x=%20"));
    EXPECT_FALSE(show("rest"));  // some other was shown just now
    // The global cooldown of 60 needs more than 60 to pass, so 61 is the least that will do.
    now += 61;
    EXPECT_TRUE(show("rest"));
    // Its own cooldown still counts from the first showing, 61 ago. After a further 86400 it is
    // over.
    EXPECT_FALSE(show("daily"));
    now += 86400;
    EXPECT_TRUE(show("daily"));
    // A placement without content has nothing to show, even though no condition forbids it.
    EXPECT_FALSE(show("empty"));
    EXPECT_FALSE(show("unknown"));
}

TEST_F(InterstitialsTest, AdvertsTakeTurnsAndANewDayStartsThemAnew) {
    std::vector<int> shownAt;
    for (int time = 1; time <= 9; ++time)
        if (show("third")) shownAt.push_back(time);
    // Calls that show nothing are counted too: two are refused, the third shows, and the count
    // starts again.
    EXPECT_THAT(shownAt, ElementsAre(3, 6, 9));
    pages.ResetPlacementPrefs();
    for (int time = 0; time < 3; ++time) show("third");
    // Shown at 3, 6 and 9, the contents alternate: a, b, a. It would be b's turn next, but the
    // reset begins again with a. The count begins again as well, so three more calls show just
    // one.
    EXPECT_THAT(addresses, ElementsAre(testing::StartsWith("https://ads/a?"), testing::StartsWith("https://ads/b?"),
                                       testing::StartsWith("https://ads/a?"), testing::StartsWith("https://ads/a?")));
}

TEST_F(InterstitialsTest, AnAdvertThatCannotBeShownCountsForNothing) {
    const LogCapture log;
    list = R"({"placements": [{"id": "ad", "conditions": [{"type": "cooldown", "constant_int": 60}], "content": [
        {"url": "http://plain.example"}, {"url": "https://ads/allowed"}]},
        {"id": "refused", "content": [{"url": "file:///etc/passwd"}]}]})";
    // Without a hook no page can open. This must leave no time stamp, or the cooldown would refuse
    // the same advert below, where the clock hasn't moved.
    const auto openPage = std::exchange(WebView::open, {});
    EXPECT_FALSE(show("ad"));
    EXPECT_FALSE(show("refused"));
    EXPECT_FALSE(Preferences::has("interstitialTimeStampLastShown"));
    WebView::open = openPage;
    EXPECT_FALSE(show("refused"));
    // The first content has a plain http address and is passed over in favour of the second, which
    // is the only address that reaches the hook.
    EXPECT_TRUE(show("ad"));
    EXPECT_THAT(addresses, ElementsAre(testing::StartsWith("https://ads/allowed")));
}

TEST_F(InterstitialsTest, TheListIsAskedForUntilThereIsOne) {
    const LogCapture log;
    const std::string sound = std::exchange(list, "");
    // Neither an empty nor a broken list is kept, so the next call asks for it again.
    EXPECT_FALSE(show("daily"));
    list = "{broken";
    EXPECT_FALSE(show("daily"));
    list = sound;
    EXPECT_TRUE(show("daily"));
}

TEST_F(InterstitialsTest, AnAdvertReportsWhoLeadsWhere) {
    pages.ShowPlacement("daily", [this] { return list; });
    // The message only has to contain the word to count as a press.
    open.back()->listener.onMessage("please open it");
    EXPECT_EQ(covers, 1);  // the advert stays
    open.back()->listener.onError("no net");
    EXPECT_EQ(covers, 0);
    // Campaign and game come from the query of click_url, where a%20b is decoded to "a b". The
    // placement's id serves as the sub-placement. An error uncovers the game and is reported with
    // its own text.
    EXPECT_THAT(reports,
                ElementsAre("shown a b keep  daily 1", "pressed a b keep  daily 1", "no net a b keep  daily 1"));
}

TEST_F(InterstitialsTest, OnePageOverAnotherKeepsTheGameCovered) {
    int presses = 0;
    pages.ShowInterstitial("https://one", [&] { ++presses; }, {});
    pages.ShowInterstitial("https://two", [&] { ++presses; }, {});
    open.back()->listener.onMessage("closeAndOpen");
    // The game stays covered until both pages are gone; covers reaches 0 only when open is empty.
    EXPECT_EQ(covers, 1);
    EXPECT_TRUE(pages.isAdShowing());
    open.back()->listener.onMessage("something else");
    open.back()->listener.onMessage("open");
    EXPECT_EQ(covers, 0);
    EXPECT_EQ(presses, 1);
    EXPECT_THAT(open, IsEmpty());
}

TEST_F(InterstitialsTest, AJourneysPageCountsTwice) {
    pages.ShowLocalInterstitial("https://one", {.campaignId = "j1", .sub_placement = "LevelEnd"}, {});
    open.back()->listener.onMessage("open");
    // The counter is still 0 in the report of the showing and has gone up by two in that of the
    // press.
    EXPECT_THAT(reports, ElementsAre("shown j1   LevelEnd 0", "pressed j1   LevelEnd 2"));
}

TEST_F(InterstitialsTest, OnlyPagesOfTheWebAndOfTheGameOpen) {
    const LogCapture log;
    std::vector<std::string> refused;
    // Plain http, other schemes, absolute paths, paths that climb out of their folder, and no path
    // at all. Each is refused through the error callback and never covers the game.
    for (const char* page : {"http://plain.example", "javascript:alert(1)", "file:///etc/passwd", "/etc/passwd",
                             "../preferences.json", "pages/../../x", ""})
        pages.ShowInterstitial(page, {}, [&](const std::string&) { refused.emplace_back(page); });
    EXPECT_EQ(refused.size(), 7u);
    EXPECT_EQ(covers, 0);
    pages.ShowInterstitial("pages/welcome.html", {}, {});
    // A relative path is completed to a full address before it reaches the page.
    EXPECT_THAT(addresses, ElementsAre(testing::EndsWith("/pages/welcome.html")));
}

TEST(SafeLink, LeadsToTheSafeWebAndToStores) {
    // Plain http is accepted only for the machine itself.
    for (const char* link :
         {"https://example.com/a?b", "market://details?id=x", "http://127.0.0.1:8080/", "http://localhost/"})
        EXPECT_TRUE(isSafeLink(link)) << link;
    for (const char* link : {"http://example.com", "http://127.0.0.1.example.com/", "file:///etc/passwd", "intent://x",
                             "javascript:alert(1)", "example.com", "", "http://x@example.com:1/127.0.0.1"})
        EXPECT_FALSE(isSafeLink(link)) << link;
}

}  // namespace
