/*
 * Picks adverts for placements and lays web pages over the game. For an advert, control runs from
 * ShowPlacement through check() and choose(), which count the question and pick a page, to
 * showContent(), which reports it; other pages come in through ShowInterstitial, and both ways end
 * in open(). The counters of a placement live in Preferences under a key of its own, and a list of
 * these keys lets them be reset or removed together. Open pages stand in a map by number, and
 * whatever a web view says is looked up there first.
 */
#include "service/messaging/Interstitials.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/log/Log.h"
#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "engine/resources/JsonRecord.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Xml.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/LinkParameters.h"
#include "service/backend/SafeLink.h"
#include "service/backend/StoredKeys.h"

namespace {

constexpr std::string_view recordKeyStart = "placement_";

int secondsNow() { return static_cast<int>(Time::now()); }

int countOne(std::string_view key) {
    const int count = Preferences::getInt(key) + 1;
    Preferences::setInt(key, count);
    return count;
}

std::optional<PlacementInstance> storedRecord(std::string_view key) {
    try {
        return readRecord<PlacementInstance>(Preferences::getText(key), JsonKeys::AnyCase);
    } catch (const std::exception&) {
        return std::nullopt;  // it is written anew
    }
}

// The list is compared name by name and not searched as text, since "placement_a" would otherwise
// be found inside "placement_ab" and never be listed itself.
void rememberRecordKey(const std::string& key) {
    const std::string keys = Preferences::getText(storedKeys.listPlacements);
    for (std::string_view rest = keys; !rest.empty();)
        if (takeUpTo(',', rest) == key) return;
    Preferences::setText(storedKeys.listPlacements, keys.empty() ? key : keys + "," + key);
}

// Where a page is, as a web view wants it. None for what no page of ours may be: plain http, scripts, files of the
// device.
std::optional<std::string> addressOfPage(const std::string& page) {
    const std::optional<WebAddress> address = WebAddress::parse(page);
    if (!address) {
        // Normalizing first folds "a/../../b" into "../b", so a look at the first part is enough
        // to see whether the path leaves the content folder. A colon refuses anything with a
        // scheme, and the test for an empty page must come before path.begin() is read.
        const std::filesystem::path path = std::filesystem::path(page).lexically_normal();
        if (page.empty() || page.find(':') != page.npos || path.is_absolute() || *path.begin() == "..")
            return std::nullopt;
        return "file://" + std::filesystem::absolute(Resources::folder() / path).string();
    }
    if (isSafeLink(page) && address->scheme != "market") return page;
    return std::nullopt;
}

}  // namespace

// ---- adverts

bool Interstitials::ShowPlacement(const std::string& id, const std::function<std::string()>& placementList) {
    loadPlacements(placementList);
    // The web view is asked for before check(), because check() already counts the advert as shown
    // and starts its cooldowns anew. The other way round, a device without web views would use up
    // adverts that nobody saw.
    const Content* content = adverts && WebView::open ? check(id) : nullptr;
    if (!content) return false;
    showContent(id, *content, records[id].timesShownDaily);
    return true;
}

void Interstitials::loadPlacements(const std::function<std::string()>& source) {
    if (adverts) return;
    try {
        // If the source throws or its text can't be read, adverts stays empty, and the next
        // ShowPlacement asks the source again.
        adverts = readRecord<QVXPlacement>(source(), JsonKeys::AnyCase);
    } catch (const std::exception& error) {
        logError("!!! : {}", error.what());
    }
}

// The first question for an id copies its usable placements out of the list, and later ones get
// the same record. A std::map leaves its elements where they are when others are added, which the
// pointers handed on by check() and choose() rely on. An id without a usable placement is not
// remembered, so it is looked for again each time.
PlacementInstance* Interstitials::recordOf(const std::string& id) {
    if (const auto known = records.find(id); known != records.end()) return &known->second;
    PlacementInstance record;
    for (Placement placement : adverts->placements) {
        if (placement.id != id) continue;
        const auto isRefused = [](const Content& content) { return !addressOfPage(content.url); };
        if (std::erase_if(placement.content, isRefused) > 0)
            logWarning("[QVX+] An advert's address is not allowed: {}", id);
        // One without a page could be chosen and would show nothing.
        if (!placement.content.empty()) record.placements.push_back(std::move(placement));
    }
    return record.placements.empty() ? nullptr : &records.emplace(id, std::move(record)).first->second;
}

// Counts the question, and gives the page to show if there is one for now.
const Content* Interstitials::check(const std::string& id) {
    PlacementInstance* record = recordOf(id);
    if (!record) return nullptr;
    const std::string key = std::string(recordKeyStart) + id;
    if (std::optional<PlacementInstance> stored = storedRecord(key)) {
        // The counters come from the store, but the placements from the list loaded in this
        // session, so that changed pages and conditions take effect. Reading the store each time
        // also brings in what ResetPlacementPrefs has written there, as it doesn't touch the
        // records in memory.
        stored->placements = std::move(record->placements);
        *record = std::move(*stored);
    }
    const Placement* chosen = choose(*record);
    // Written even if nothing was chosen, since the question itself has been counted.
    Preferences::setText(key, writeRecord(*record));
    rememberRecordKey(key);
    Preferences::flush();
    if (!chosen) return nullptr;
    // choose() has already counted this showing, hence the 1 taken off: with three pages, the
    // first showing of the day gives 0 and the fourth gives 3 % 3 = 0 again. The content can't be
    // empty here, because recordOf() drops such placements.
    const auto turn = static_cast<size_t>(std::max(record->timesShownDaily - 1, 0));
    return &chosen->content[turn % chosen->content.size()];
}

const Placement* Interstitials::choose(PlacementInstance& record) {
    ++record.timesTriggeredDaily;
    ++record.timesTriggeredCooldown;
    const int now = secondsNow();
    if (record.timeStampFirstTriggered == 0) record.timeStampFirstTriggered = now;
    // Filling this in raises two stored counts through countOne(), so it has to happen once for a
    // question and not once for each placement that is tried. The conditions see counts that
    // include the present question.
    const Conditions::Moment moment{.currentTime = now,
                                    .timeStampLastShown = Preferences::getInt(storedKeys.advertLastShown),
                                    .realtimeSinceStartup = static_cast<int>(Time::real()),
                                    .timesTriggered = countOne(storedKeys.advertsSinceShown),
                                    .timesTriggeredBoot = countOne(storedKeys.advertsToday)};
    const auto mayShow = [&](const Placement& one) {
        return conditions.CheckConditions(one.conditions, &record, moment);
    };
    const auto chosen = std::ranges::find_if(record.placements, mayShow);
    if (chosen == record.placements.end()) return nullptr;

    ++record.timesShownDaily;
    record.timesTriggeredCooldown = 0;
    record.timeStampLastShown = now;
    // These two stored values are shared by all placements, while the record's own fields above
    // speak for this id alone.
    Preferences::setInt(storedKeys.advertLastShown, now);
    Preferences::setInt(storedKeys.advertsSinceShown, 0);
    return &*chosen;
}

void Interstitials::forgetPlacements() {
    const std::string keys = Preferences::getText(storedKeys.listPlacements);
    for (std::string_view rest = keys; !rest.empty();)
        if (const std::string_view key = takeUpTo(',', rest); key.starts_with(recordKeyStart)) Preferences::remove(key);
}

void Interstitials::ResetPlacementPrefs() {
    Preferences::setInt(storedKeys.advertsToday, 0);
    const std::string keys = Preferences::getText(storedKeys.listPlacements);
    for (std::string_view rest = keys; !rest.empty();) {
        const std::string key(takeUpTo(',', rest));
        if (!key.starts_with(recordKeyStart)) continue;  // an id with a comma could name anything
        std::optional<PlacementInstance> record = storedRecord(key);
        if (!record) continue;
        // The time of the last showing and the count since then are left as they are, so a
        // cooldown that is under way goes on past the new day.
        record->timesShownDaily = record->timeStampFirstTriggered = record->timesTriggeredDaily = 0;
        Preferences::setText(key, writeRecord(*record));
    }
    Preferences::flush();
}

void Interstitials::showContent(const std::string& placement, const Content& content, int timesShown) {
    std::string link = game.ProcessURL(content.click_url);
    if (link.empty()) link = content.click_url;
    const CrossPromoReport report{.campaignId = GetURLParam(link, "utm_campaign"),
                                  .gamePromoted = GetURLParam(link, "gamePromoted"),
                                  .promoPlacement = content.type,
                                  .sub_placement = placement,
                                  .sessionCounter = timesShown};
    const auto onClick = [this, report, link] {
        game.SendCrossPromoClickAnalytic(report);
        // The press has been reported by now, whether or not the link may be opened. The page
        // stays open under the link, as closesOnClick is false, until it says "close" or fails.
        if (isSafeLink(link)) Device::openLink(link);
    };
    const auto onError = [this, report](const std::string& reason) {
        game.SendCrossPromoErrorAnalytic(reason, report);
    };
    game.SendCrossPromoPresentAnalytic(report);
    open(SetURLParam(content.url, "param", std::to_string(secondsNow())),
         {.onClick = onClick, .onError = onError, .closesOnClick = false});
}

// ---- pages

void Interstitials::ShowInterstitial(const std::string& page, Action onClick,
                                     std::function<void(const std::string& reason)> onError) {
    if (open(page, {.onClick = std::move(onClick), .onError = std::move(onError)})) ++shownInSession;
}

void Interstitials::ShowLocalInterstitial(const std::string& page, const CrossPromoReport& report, Action onClick) {
    // Builds the report anew for each event, so its counter is that of the moment when the event
    // happens. Whatever counter the caller had put in is overwritten.
    const auto current = [this, report] {
        CrossPromoReport counted = report;
        counted.sessionCounter = shownInSession;
        return counted;
    };
    const auto onPress = [this, current, onClick = std::move(onClick)] {
        game.SendCrossPromoClickAnalytic(current());
        if (onClick) onClick();
    };
    const auto onError = [this, current](const std::string& reason) {
        game.SendCrossPromoErrorAnalytic(reason, current());
    };
    game.SendCrossPromoPresentAnalytic(current());
    ShowInterstitial(page, onPress, onError);
    ++shownInSession;
}

bool Interstitials::open(const std::string& address, Page page) {
    const std::optional<std::string> whole = addressOfPage(address);
    if (!whole || !WebView::open) {
        logWarning("[QVX+] A page cannot be shown: {}", whole ? "there is no web view" : "its address is not allowed");
        if (page.onError) page.onError("it cannot be shown");
        return false;
    }
    // Numbers are not used twice, and the callbacks hold the number instead of a reference to the
    // page. A message that comes after the page has gone thus finds nothing in hear() or fail().
    const int number = ++pagesOpened;
    // Its counterpart is called in close(), once for each page, even if several lie over each
    // other. A page refused above causes neither.
    game.CallbackBeforeWebView();
    Page& opened = pages.emplace(number, std::move(page)).first->second;
    opened.view = WebView::open(*whole, {.onMessage = [this, number](const std::string& text) { hear(number, text); },
                                         .onError = [this, number](const std::string& why) { fail(number, why); }});
    return true;
}

void Interstitials::hear(int number, const std::string& message) {
    const auto page = pages.find(number);
    if (page == pages.end()) return;
    // "close" is looked for first, so a message that contains both words closes the page and does
    // not count as a press.
    if (message.find("close") != message.npos) return close(number);
    if (message.find("open") == message.npos) return;
    const Action onClick = page->second.onClick;  // the page may be gone when it is called
    if (page->second.closesOnClick) close(number);
    if (onClick) onClick();
}

void Interstitials::fail(int number, const std::string& reason) {
    const auto page = pages.find(number);
    if (page == pages.end()) return;
    if (page->second.onError) page->second.onError(reason);
    close(number);
}

void Interstitials::close(int number) {
    // The page is out of the map before the callback runs, so isAdShowing() is already false there
    // if it was the last one. Closing a second time extracts nothing and calls nobody.
    if (pages.extract(number)) game.CallbackAfterWebView();
}
