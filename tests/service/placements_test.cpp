/*
 * Checks what opens when the game reports a placement: user journeys chosen by their rules, and
 * inbox posts that ask to pop up. A ServiceStage supplies the remote values and collects the
 * events, while a fake inbox notes which posts it was told to open. The tests set values or raise
 * posts, report placements or run frames, and then compare events, stored preferences and the time
 * scale. Playing time, broken remote data, withheld keys, failed fetches and the language codes of
 * posts are covered too.
 */
#include "service/core/Placements.h"

#include <gmock/gmock.h>
#include <thread>

#include "engine/log/Log.h"
#include "engine/platform/Window.h"
#include "engine/storage/Preferences.h"
#include "service/ServiceStage.h"
#include "service/core/InboxView.h"
#include "service/core/QuivexManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FakeInbox : InboxView {
    // The service finds its inbox through this shared pointer, so one fake at a time can be in
    // place. The destructor clears it so that no later test reaches a dead object.
    FakeInbox() { instance = this; }
    ~FakeInbox() override { instance = nullptr; }
    void open(std::shared_ptr<RichInboxPost> post) override {
        isThere = true;
        // A null post stands for the inbox's list and is noted as "list", which keeps it apart
        // from a post's id.
        opened.push_back(post ? post->id : "list");
    }
    void close() override { isThere = false; }
    bool isOpen() const override { return isThere; }

    bool isThere = false;
    std::vector<std::string> opened;
};

struct PlacementsTest : testing::Test {
    // A journey that always suits, unless its conditions say otherwise.
    static std::string journey(std::string_view id, std::string_view rule = R"("type": "int", "value": "0")") {
        // Doubled braces come out of fmt as single ones, and the two plain pairs take the id and
        // the rest of the rule. The placement "*" suits "LevelEnd" like any other name used here.
        return fmt::format(R"({{"id": "{}", "placement": "*", "placementType": "popup", "content_popup": )"
                           R"({{"to_screen": "none"}}, "conditions": {{"logic": "AND", "rules": [)"
                           R"({{"comparison": "equal_to", "key": "nothing", {}}}]}}}})",
                           id, rule);
    }
    void setJourneys(const std::string& journeys) {
        stage.values().values["user_journeys"] = R"({"userJourneys": [)" + journeys + "]}";
        // New values have no effect until the service reads them again, so this call has to follow
        // the assignment.
        stage.service.GetUserJourneyData();
    }
    std::vector<std::string> shownAt(std::string_view placement) {  // the journeys, by what was reported
        // The stage keeps its events for the whole test. The number of earlier ones is taken
        // first, so that they can be cut from the front and the new ones remain.
        const size_t before = stage.events().named("on_placement").size();
        const bool isShown = stage.service.OnPlacement(placement);
        std::vector<std::string> ids;
        for (const Json& event : stage.events().named("on_placement")) ids.push_back(event["user_journey"].text());
        ids.erase(ids.begin(), ids.begin() + static_cast<std::ptrdiff_t>(before));
        // OnPlacement has to return true exactly when it reported a journey.
        EXPECT_EQ(isShown, !ids.empty());
        return ids;
    }
    static std::shared_ptr<RichInboxPost> post(std::string id, std::string title) {
        // The end is the largest 32-bit number of seconds, so the post doesn't run out during a
        // test.
        RichInboxPost made{.id = std::move(id), .title = std::move(title), .endDatetime = 2147483647};
        made.translations.emplace_back();
        return std::make_shared<RichInboxPost>(std::move(made));
    }

    // The members exist before this body runs, so the fake inbox is already registered when the
    // service starts.
    PlacementsTest() { stage.start(); }

    ServiceStage stage;
    // Declared after the stage and therefore destroyed before it.
    FakeInbox inbox;
};

TEST_F(PlacementsTest, AJourneyOpensOnceInALifetime) {
    // "j1" is the beginning of "j10". If the list of seen journeys were searched as plain text,
    // "j1" would count as seen once "j10" was shown. The value "x" is no int, so the third journey
    // never suits.
    setJourneys(journey("j10") + "," + journey("j1") + "," + journey("never", R"("type": "int", "value": "x")"));
    EXPECT_THAT(shownAt("LevelEnd"), ElementsAre("j10"));
    EXPECT_THAT(shownAt("LevelEnd"), ElementsAre("j1"));
    EXPECT_THAT(shownAt("LevelEnd"), IsEmpty());
    // Each id is stored with a comma before it, in the order of showing.
    EXPECT_EQ(Preferences::getText("userJourneys_seen"), ",j10,j1");
    EXPECT_EQ(stage.service.LastPlacement(), "LevelEnd");
}

TEST_F(PlacementsTest, AHostMayChooseTheJourney) {
    setJourneys(journey("one") + "," + journey("two") + "," + journey("never", R"("type": "moon", "value": "0")"));
    EXPECT_THAT(shownAt("LevelEnd"), ElementsAre("one"));
    // "one" was shown a moment ago and is still named: this check goes by the conditions, not by
    // what has been seen.
    EXPECT_THAT(stage.service.CheckUserJourneyConditions("LevelEnd"), ElementsAre("one", "two"));
    const size_t shown = stage.events().named("on_placement").size();
    // "one" is already seen and the rule of "never" has an unknown type, yet both are deployed,
    // because the host's choice goes before either. An id that no journey has gives false.
    for (const std::string_view id : {"one", "never"})
        EXPECT_TRUE(stage.service.DeployUserJourneyContent(id, "LevelEnd")) << id;
    EXPECT_FALSE(stage.service.DeployUserJourneyContent("nobody's", "LevelEnd"));
    EXPECT_EQ(stage.events().named("on_placement").size(), shown + 2);
    // Deploying leaves the list of seen journeys alone, so "never" isn't added.
    EXPECT_EQ(Preferences::getText("userJourneys_seen"), ",one");
}

TEST_F(PlacementsTest, AllPlayCountsAndNothingElse) {
    const float before = stage.service.playedSeconds();
    // The stage runs 60 frames to a second, hence the 1.0 expected below.
    stage.run(60);
    Window::changeFocus(false);
    EXPECT_NEAR(Preferences::getFloat("played_time"), before + 1.0f, 0.01f);  // a phone may end the game now
    // These ten seconds without focus must not count. If they did, the last check would find about
    // 12 seconds more instead of 2.
    stage.run(600);
    Window::changeFocus(true);
    stage.run(60);
    Window::announceQuit();
    EXPECT_NEAR(Preferences::getFloat("played_time"), before + 2.0f, 0.01f);
}

TEST_F(PlacementsTest, NonsenseFromAfarStopsNothing) {
    const LogCapture log;
    setJourneys(journey("sound"));
    // The texts go from broken JSON to sound JSON of the wrong kind: a number in place of the
    // object, of the list, of a journey or of an id.
    for (const char* broken :
         {"{", "[[[[", "7", R"({"userJourneys": 7})", R"({"userJourneys": [7, {}, {"id": {}}]})"}) {
        stage.values().values["user_journeys"] = broken;
        stage.service.GetUserJourneyData();
        EXPECT_NO_THROW(stage.service.OnPlacement("LevelEnd")) << broken;
    }
}

TEST_F(PlacementsTest, RulesAndPostsReadNoSecrets) {
    const LogCapture log;
    // Every key gets a value first, so an empty answer below means that the key is withheld and
    // not that nothing is stored.
    for (const char* key :
         {"account", "credentials", "email_link", "fcm_token_current", "nakama.session", "vendor_id", "rank"})
        Preferences::setText(key, "known");
    // "Email_Link" is spelled unlike the stored key and must come back empty as well.
    for (const char* key : {"account", "credentials", "Email_Link", "fcm_token_current", "nakama.session", "vendor_id"})
        EXPECT_EQ(Placements::GetCustomValue(key), "") << key;
    EXPECT_EQ(Placements::GetCustomValue("rank"), "known");
    // Nothing was stored under this key here, and still it answers "0" rather than an empty text.
    EXPECT_EQ(Placements::GetCustomValue("is_early_adopter"), "0");
}

TEST_F(PlacementsTest, PostsThatWantToBeSeenOpenOneByOneAndNeverOverABattle) {
    SceneObject& anchor = SceneObject::create("anchor");
    const auto read = post("read", "Old_popup");
    read->isRead = true;
    const auto featured = post("featured", "Sale_popup");
    featured->categories = {"Feature"};
    const auto over = post("over", "Yesterday_popup");  // since it was fetched
    over->endDatetime = static_cast<int>(Time::now()) - 1;
    // Two of the six may open. "quiet" lacks the mark "_popup" in its title; the mark may stand
    // anywhere and in any case, as in "Summer_POPUP sale". "over", "read" and "featured" have the
    // mark but are out of date, read already or in the category "Feature".
    const Posts posts = {
        post("first", "Summer_POPUP sale"), over, post("quiet", "News"), read, featured, post("last", "a_popup")};
    // Raises the event by hand, as if a fetch had just brought these posts.
    QuivexManager::Instance()->OnResultsArrive.raise(posts);
    stage.run(2);
    EXPECT_THAT(inbox.opened, IsEmpty());  // the game hasn't shown its title yet

    // The main menu would now allow a post, but the battle begins before another frame runs, so
    // nothing may open.
    stage.service.OnPlacement("MainMenu");
    stage.service.SetProfileButtonActive(nullptr, nullptr);  // a battle begins
    stage.run(2);
    EXPECT_THAT(inbox.opened, IsEmpty());

    // The end of the level lets the posts come again. The one at the end of the list opens first,
    // and the game stands still under it.
    stage.service.OnPlacement("LevelEnd");
    stage.run(5);
    EXPECT_THAT(inbox.opened, ElementsAre("last"));
    EXPECT_EQ(Time::scale(), 0.0f);
    // The next post waits until the open one is hidden.
    stage.service.HideRichInbox();
    stage.run(5);
    EXPECT_THAT(inbox.opened, ElementsAre("last", "first"));
    stage.service.HideRichInbox();
    // An anchor for the profile button means that no battle is on. Nothing opens even so, since
    // both fitting posts have had their turn.
    stage.service.SetProfileButtonActive(nullptr, &anchor);
    stage.run(5);
    EXPECT_THAT(inbox.opened, ElementsAre("last", "first"));
    EXPECT_EQ(Time::scale(), 1.0f);
    EXPECT_EQ(stage.events().named("rib_popup_shown").size(), 2u);
}

TEST_F(PlacementsTest, AnInboxAlwaysAnswers) {
    const LogCapture log;
    std::vector<std::string> heard;
    QuivexManager& manager = *QuivexManager::Instance();
    manager.OnResultsArrive.subscribe(
        stage.service, [&](const Posts& posts) { heard.push_back(fmt::format("{} posts", posts.size())); });
    manager.OnFetchFailed.subscribe(stage.service, [&](const std::string& reason) { heard.push_back(reason); });
    // Asks twice in a row and collects what is heard. The expectations hold one entry each, so
    // both calls must share a single answer. The list is cleared first, and the wait ends with the
    // first entry or after 1000 frames.
    const auto fetch = [&] {
        heard.clear();
        manager.FetchInboxMessages();
        manager.FetchInboxMessages();  // a second view asks meanwhile
        for (int frame = 0; frame < 1000 && heard.empty(); ++frame) {
            stage.run(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return heard;
    };
    EXPECT_THAT(fetch(), ElementsAre("unable to retrieve remote config index"));
    // An index that can't be parsed is reported with the same reason as a missing one.
    stage.values().values["qvxp_index"] = "{{{{";
    EXPECT_THAT(fetch(), ElementsAre("unable to retrieve remote config index"));
    // This index is sound, but its post can't be loaded from the address. That post is left out,
    // and the fetch still succeeds with an empty list.
    stage.values().values["qvxp_index"] = R"({"baseUrl": "http://127.0.0.1:1/", "posts": [{"filename": "a.json"}]})";
    EXPECT_THAT(fetch(), ElementsAre("0 posts"));
    // Asks once more to show that a finished fetch doesn't block the next.
    EXPECT_THAT(fetch(), ElementsAre("0 posts"));
}

TEST(InboxLanguage, IsThatOfThePosts) {
    // Spanish without a region or from Spain becomes "es-es", while "es_AR" goes to the Latin
    // American "es-419". Chinese is told apart by script: "zh_TW" reads the traditional one,
    // "zh_CN" and plain "zh" the simplified one.
    const std::pair<const char*, const char*> cases[] = {{"es_AR", "es-419"},  {"es", "es-es"},   {"es_ES", "es-es"},
                                                         {"zh_CN", "zh-hans"}, {"zh", "zh-hans"}, {"zh_TW", "zh-hant"},
                                                         {"pt_BR", "pt-br"}};
    for (const auto& [device, posts] : cases) EXPECT_EQ(QuivexManager::inboxLanguage(device), posts) << device;
}

}  // namespace
