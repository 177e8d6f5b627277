#include "service/backend/FirebaseAnalyticsManager.h"

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "framework/tools/Utf8.h"
#include "service/backend/CorvellPlusSystemOptions.h"
#include "service/backend/StoredKeys.h"

namespace {

// The parameters of one field; false: there are none for its kind.
bool addParameters(Json::Map& parameters, const std::string& name, const Json& value) {
    if (value.isList()) {
        int index = 0;
        for (const Json& element : value.list())
            addParameters(parameters, fmt::format("{}_{}", name, index++), element);
    } else if (value.isFlag()) {
        parameters.emplace_back(name, value.flag() ? 1 : 0);
    } else if (value.isNumber()) {
        parameters.emplace_back(name, value);
    } else if (value.isText() || value.isNull()) {
        const std::string_view all = value.text();
        const std::string_view first = firstCharacters(all, FirebaseAnalyticsManager::MaxStringParameterLength);
        if (first.size() < all.size())
            logWarning(
                "Attempted to log a string parameter over length 100, the parameter will be limited to 100 "
                "characters. It is {}",
                name);  // the text itself may be a link
        parameters.emplace_back(name, first);
    } else {
        return false;
    }
    return true;
}

}  // namespace

FirebaseAnalyticsManager& FirebaseAnalyticsManager::Instance() {
    if (!instance) {
        SceneObject& object = SceneObject::create("Analytics Manager");
        Scene::keep(object);
        instance = object.add<FirebaseAnalyticsManager>();
    }
    return *instance;
}

void FirebaseAnalyticsManager::OnFirebaseInitialize(Backend& backend) {
    readyBackend = backend;
    // First, for they hold for the events, too; and what the events say of the player is newer.
    for (const auto& [name, value] : std::exchange(waitingProperties, {})) sendUserProperty(name, value);
    logInfo("FA: >> Flushing queued events...");
    for (Event& event : std::exchange(waitingEvents, {})) EmitEvent(event.name, std::move(event.parameters));
    logInfo("FA: << Flushing queued events...");
}

void FirebaseAnalyticsManager::EmitEvent(std::string_view name, Json::Map parameters) {
    const PlayerFacts player = whoPlays();
    SetUserProperty("is_dev", "0");
    SetUserProperty("version_sdk", serviceVersion);
    SetUserProperty("vendor_id", player.vendorId);
    SetUserProperty("cvplus_id", player.email);
    if (readyBackend) return send(name, parameters);
    if (waitingEvents.size() == mostQueuedEvents) waitingEvents.pop_front();
    waitingEvents.push_back({std::string(name), std::move(parameters)});
}

void FirebaseAnalyticsManager::send(std::string_view name, const Json::Map& fields) {
    Json::Map parameters;
    for (const auto& [field, value] : fields)
        if (!addParameters(parameters, field, value))
            return logError("Invalid parameter type of {}. Analytic {} will not be sent!", field, name);
    readyBackend->events->logEvent(name, parameters);
}

void FirebaseAnalyticsManager::SetUserProperty(std::string_view name, std::string_view value) {
    if (readyBackend)
        sendUserProperty(name, value);
    else
        waitingProperties.insert_or_assign(std::string(name), std::string(value));
}

void FirebaseAnalyticsManager::sendUserProperty(std::string_view name, std::string_view value) {
    if (!value.empty()) readyBackend->crashReports->setKey(name, value);
    readyBackend->events->setUserProperty(name, value);
}

std::optional<std::string> FirebaseAnalyticsManager::GetCachedUserProperty(std::string_view name) const {
    const auto found = waitingProperties.find(name);
    return found == waitingProperties.end() ? std::nullopt : std::optional(found->second);
}

void FirebaseAnalyticsManager::SetFirebaseUserID(std::string_view id) {
    if (readyBackend) readyBackend->events->setUserId(id);
}

void ServiceAnalytics::SendInteractionAnalytics(std::string_view screen_name, std::string_view element_type,
                                                std::string_view element_id, std::string_view action_type,
                                                std::string_view action_data) {
    EmitEvent(ServiceEvents::element_interaction{.action_data = std::string(action_data),
                                                 .action_type = std::string(action_type),
                                                 .element_id = std::string(element_id),
                                                 .element_type = std::string(element_type),
                                                 .screen_name = std::string(screen_name)});
}

void ServiceAnalytics::SendInteractionAnalyticsButton(std::string_view action_data) {
    const FirebaseAnalyticsManager& manager = FirebaseAnalyticsManager::Instance();
    SendInteractionAnalytics(manager.currentScreen(), "button", manager.selectedObject(), "on_click", action_data);
}

void ServiceAnalytics::SendLogoutAnalytic(bool isAutomatic, bool insideGame, std::string_view logoutCause) {
    EmitEvent(ServiceEvents::user_logout{
        .inside_game = insideGame, .is_automatic = isAutomatic, .logout_cause = std::string(logoutCause)});
}

Json::Map ServiceAnalytics::GetBuildProperties() {
    const CorvellPlusSystemOptions& options = CorvellPlusSystemOptions::Instance();
    return {{"app_identifier", options.AndroidPackageName()},
            {"app_version", Device::version()},
            {"debug", false},
            {"sdk_version", serviceVersion},
            {"game_name", options.GameName()}};
}

Json::Map ServiceAnalytics::GetFirebaseProperties() {
    const auto cached = [](std::string_view name) {
        return Json(FirebaseAnalyticsManager::Instance().GetCachedUserProperty(name));
    };
    return {{"cvplus_id", cached("cvplus_id")},
            {"install_version", cached("install_version")},
            {"landing_screen_variant", cached("landingScreenVariant")},
            {"previously_logged", cached("previouslyLogged")},
            {"rolling_played_day", cached("rollingPlayedDay")},
            {"utm_campaign", cached("utm_campaign")},
            {"vendor_id", cached("vendor_id")}};
}

Json::Map ServiceAnalytics::GetRuntimeProperties() {
    const PlayerFacts player = FirebaseAnalyticsManager::Instance().whoPlays();
    return {{"country", player.countryCode}, {"gate_forced", IsForceRegistration()},
            {"language", player.language},   {"previously_logged", HasBeenPrevioslyLogged()},
            {"vendor_id", player.vendorId},  {"vendor_id_scope", player.vendorIdScope}};
}

Json::Map ServiceAnalytics::GetEngineProperties() { return {{"ios", false}, {"android", true}, {"editor", false}}; }

bool ServiceAnalytics::IsForceRegistration() { return Preferences::getInt(storedKeys.forceRegistration) == 1; }
bool ServiceAnalytics::HasBeenPrevioslyLogged() { return Preferences::getInt(storedKeys.previouslyLogged) == 1; }
