// Sends the service's events and what they say of the player.
//
//     EmitEvent(ServiceEvents::custom_token{.errored = true});
//
// Until the back end is ready, both wait here; of too many events the oldest go.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/resources/JsonRecord.h"
#include "engine/scene/Component.h"
#include "service/backend/Backend.h"
#include "service/backend/ServiceEvents.h"

constexpr std::string_view serviceVersion = "1.4.12";  // of the service's part in all of the maker's games

// Who plays, as far as the service knows.
struct PlayerFacts {
    std::string vendorId;
    int vendorIdScope = 0;
    std::string email;  // of the account that is signed in
    std::optional<std::string> countryCode;
    std::string language;
};

class FirebaseAnalyticsManager : public Component {
public:
    static constexpr int MaxStringParameterLength = 100;  // in characters
    static constexpr size_t mostQueuedEvents = 500;

    static FirebaseAnalyticsManager& Instance();  // made at the first call; it stays when scenes change

    // filled in by the service
    std::function<PlayerFacts()> whoPlays = [] { return PlayerFacts{}; };
    std::function<std::string()> currentScreen = [] { return std::string{}; };   // of its own; empty: the game's
    std::function<std::string()> selectedObject = [] { return std::string{}; };  // the button that is being pressed

    void OnFirebaseInitialize(Backend& backend);  // it is ready, and all that waited is sent

    void EmitEvent(std::string_view name, Json::Map parameters);
    void SetUserProperty(std::string_view name, std::string_view value);
    std::optional<std::string> GetCachedUserProperty(std::string_view name) const;  // of those that wait
    void SetFirebaseUserID(std::string_view id);

private:
    struct Event {
        std::string name;
        Json::Map parameters;
    };

    void send(std::string_view name, const Json::Map& fields);
    void sendUserProperty(std::string_view name, std::string_view value);

    inline static Ref<FirebaseAnalyticsManager> instance;

    Ref<Backend> readyBackend;  // none until it is ready
    std::deque<Event> waitingEvents;
    std::map<std::string, std::string, std::less<>> waitingProperties;
};

// The name of a record, without what it stands in.
template <class Event>
constexpr std::string_view eventName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with Event = ServiceEvents::custom_token; ...]"
    name.remove_prefix(name.find("ServiceEvents::") + std::string_view("ServiceEvents::").size());
    return name.substr(0, name.find_first_of(";]"));
}

template <class Event>
void EmitEvent(Event event) {
    FirebaseAnalyticsManager::Instance().EmitEvent(eventName<Event>(), RecordWriter::toJson(event).map());
}

// A part of corvellPlusSystem: the events that many screens send, and what requests tell of game and player.
class ServiceAnalytics {
public:
    static void SendInteractionAnalytics(std::string_view screen_name, std::string_view element_type,
                                         std::string_view element_id, std::string_view action_type,
                                         std::string_view action_data);
    static void SendInteractionAnalyticsButton(std::string_view action_data);  // the button that is being pressed
    static void SendLogoutAnalytic(bool isAutomatic, bool insideGame, std::string_view logoutCause);

    static Json::Map GetBuildProperties();
    static Json::Map GetFirebaseProperties();
    static Json::Map GetRuntimeProperties();
    static Json::Map GetEngineProperties();

    static bool IsForceRegistration();  // nobody plays here without an account
    static bool HasBeenPrevioslyLogged();
};
