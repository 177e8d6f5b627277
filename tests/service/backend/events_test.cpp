/*
 * Checks how the analytics manager passes events and user properties on to the back end.
 * EventsTest puts an EventList in place of the back end's events, and the tests compare the texts
 * it wrote down. Until OnFirebaseInitialize() is called the manager holds everything back, so each
 * test chooses when that happens. The manager comes from Instance() rather than from the fixture,
 * while the back end and the list are made anew for each test.
 */
#include "service/ServiceGame.h"
#include "service/backend/FirebaseAnalyticsManager.h"

namespace {

using testing::ElementsAre;

// Writes down what it hears.
struct EventList : EventSink {
    void logEvent(std::string_view name, const Json::Map& parameters) override {
        events.push_back(std::string(name) + " " + Json(parameters).write());
    }
    void setUserProperty(std::string_view name, std::string_view value) override {
        properties.emplace_back(name, value);
    }
    void setUserId(std::string_view) override {}

    std::vector<std::string> events;
    std::vector<std::pair<std::string, std::string>> properties;
};

struct EventsTest : testing::Test, ServiceGame {
    EventsTest() {
        auto heard = std::make_unique<EventList>();
        // The back end takes ownership on the next line, so the plain pointer has to be taken
        // first. It is good until the back end is replaced; a test here must not call start()
        // again.
        list = heard.get();
        start().events = std::move(heard);
        manager.whoPlays = [] { return PlayerFacts{.vendorId = "v7", .email = "ann@example.org"}; };
    }

    // In the order they were set, so back() is the latest value.
    std::vector<std::string> valuesOf(std::string_view property) const {
        std::vector<std::string> values;
        for (const auto& [name, value] : list->properties)
            if (name == property) values.push_back(value);
        return values;
    }

    EventList* list;
    FirebaseAnalyticsManager& manager = FirebaseAnalyticsManager::Instance();
    LogCapture log;
};

TEST_F(EventsTest, WaitForTheBackEndAsTheyWere) {
    EmitEvent(ServiceEvents::faq_popup{.src = "first"});
    manager.SetUserProperty("played_games", "1");
    // Waiting events are all kept in order, but of a waiting property just the last value counts:
    // "2" arrives and "1" never does.
    manager.SetUserProperty("played_games", "2");
    EXPECT_EQ(Json(ServiceAnalytics::GetFirebaseProperties())["cvplus_id"].text(), "ann@example.org");
    EXPECT_THAT(list->events, ElementsAre());

    manager.OnFirebaseInitialize(*backend);
    EmitEvent(ServiceEvents::faq_popup{.src = "second"});
    EXPECT_THAT(list->events, ElementsAre(R"(faq_popup {"src":"first"})", R"(faq_popup {"src":"second"})"));
    EXPECT_THAT(valuesOf("played_games"), ElementsAre("2"));
    EXPECT_EQ(valuesOf("vendor_id").back(), "v7");
    // Before the start this list had the player's address under cvplus_id; once the back end is
    // ready, it no longer does.
    EXPECT_TRUE(Json(ServiceAnalytics::GetFirebaseProperties())["cvplus_id"].isNull());
}

TEST_F(EventsTest, OfTooManyTheOldestGo) {
    // The <= sends one event more than fits, numbered from 0. Number 0 is dropped, so the list is
    // full and begins with 1.
    for (int event = 0; event <= static_cast<int>(FirebaseAnalyticsManager::mostQueuedEvents); ++event)
        EmitEvent(ServiceEvents::privacy_clicked{.number_of_privacy_clicks = event});
    manager.OnFirebaseInitialize(*backend);
    EXPECT_EQ(list->events.size(), FirebaseAnalyticsManager::mostQueuedEvents);
    EXPECT_EQ(list->events.front(), R"(privacy_clicked {"number_of_privacy_clicks":1})");
}

TEST_F(EventsTest, CarryWhatTheBackEndTakes) {
    manager.OnFirebaseInitialize(*backend);
    EmitEvent(ServiceEvents::screen_view{.direction = "push"});
    EmitEvent(ServiceEvents::custom_token{.errored = true});
    std::string longText;
    // The limit counts letters, not bytes: 101 letters of two bytes each make 202 bytes, and one
    // letter has to go. Since all are alike, substr(2) below gives the expected 100.
    for (int letter = 0; letter < 101; ++letter) longText += "ü";
    EmitEvent(ServiceEvents::landing_custom{.custom_param = longText});
    // Lists are spread over numbered parameters, names_0 and names_1. A map can't be spread like
    // that, so the event after this one is dropped whole and leaves an error in the log.
    manager.EmitEvent("list", {{"names", Json::List{"a", 2}}});
    manager.EmitEvent("nonsense", {{"map", Json::Map{{"a", 1}}}});
    // Fields nobody set are sent too, as -1 or an empty text, and true and false become 1 and 0.
    EXPECT_THAT(list->events,
                ElementsAre(R"(screen_view {"count_stack_popup":-1,"count_stack_screen":-1,"direction":"push",)"
                            R"("last_screen_class":"","last_screen_name":"","screen_class":"","screen_name":""})",
                            R"(custom_token {"errored":1,"request_auth":0,"request_function":0})",
                            R"(landing_custom {"custom_param":")" + longText.substr(2) + R"("})",
                            R"(list {"names_0":"a","names_1":2})"));
    EXPECT_TRUE(log.has("over length 100"));
    EXPECT_TRUE(log.has("Analytic nonsense will not be sent"));
}

}  // namespace
