#include "service/core/PushNotifications.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/Xml.h"
#include "engine/storage/Preferences.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/ServiceBase.h"
#include "service/core/SignIn.h"
#include "service/core/Translation.h"

namespace {

bool wasUploadedLately(const std::string& token, const std::string& uuid) {
    constexpr std::time_t week = 604800;
    return Preferences::getText(storedKeys.fcmTokenUploaded) == token &&
           Preferences::getText(storedKeys.fcmTokenUploadedFor) == uuid &&
           Time::now() - Preferences::getInt(storedKeys.fcmTokenUploadDate) <= week;
}

// Why the token can't be sent; empty when it can.
std::string_view obstacle(const std::string& prefix, const std::string& given) {
    const ServiceBase& service = serviceBase();
    const std::string current = PushNotifications::GetFcmToken();
    if (prefix.empty()) return "a game prefix must be defined!";
    if (!given.empty() && given != current) return "the current token and the given token do not match!";
    if (current.empty()) return "current token is invalid!";
    if (service.GetVendorId().empty()) return "vendor_id is invalid!";
    constexpr int sharedByAllGames = 2;
    if (service.GetVendorIdScope() < sharedByAllGames) return "scope_vendor_id is invalid!";
    return "";
}

// Some functions write their numbers as texts.
int codeOf(const Json& answer) {
    const Json& code = answer["code"];
    return parseInt(code.text()).value_or(code.integer());
}

Json toJson(const PushNotifications::Texts& texts) {
    Json::Map map;
    for (const auto& [key, text] : texts) map.emplace_back(key, text);
    return map;
}

}  // namespace

std::string PushNotifications::GetFcmToken() { return Preferences::getText(storedKeys.fcmTokenCurrent); }

void PushNotifications::SetFcmToken(std::string_view token) {
    logInfo("FCM: Saving FCM token...");
    const std::string old = GetFcmToken();
    if (old != token) {
        Preferences::setText(storedKeys.fcmTokenPrevious, old);
        Preferences::setText(storedKeys.fcmTokenCurrent, token);
    }
    if (Preferences::getText(storedKeys.fcmTokenUploaded) != token)
        Preferences::setInt(storedKeys.fcmTokenUploadDate, 0);
    Preferences::flush();
}

Task<bool> PushNotifications::PushFcmToken(std::string prefix, std::string fcm_token, bool analytic) {
    logInfo("FCM: Starting FCM token upload routine...");
    ServiceBase& service = serviceBase();
    if (prefix.empty()) prefix = Preferences::getText(storedKeys.fcmPrefix, service.GameName());
    if (const std::string_view why = obstacle(prefix, fcm_token); !why.empty()) {
        logWarning("FCM: Cannot push token; {}", why);
        return succeeded(false);
    }
    const std::string token = GetFcmToken(), uuid = SignIn::GetCurrentUserId();
    if (wasUploadedLately(token, uuid)) {
        logInfo("FCM: Cannot push token; it is the same as the last token that was (recently) uploaded!");
        return succeeded(true);
    }

    const Json::Map request = {{"prefix", prefix},
                               {"app_version", Device::version()},
                               {"sdk_version", serviceVersion},
                               {"installer", CloudFunctions::orNull(service.backend().device->installer())},
                               {"email", CloudFunctions::orNull(SignIn::GetFirebaseUserEmail())},
                               {"vendor_id", service.GetVendorId()},
                               {"scope_vendor_id", service.GetVendorIdScope()},
                               {"fcm_token", token},
                               {"language", Translation::GetSystemLanguage()},
                               {"debug", false},
                               {"uuid", CloudFunctions::orNull(uuid)}};
    return service.backend()
        .functions->call("updateFcmToken", request)
        .then(service, [=, this](const Task<Json>& call) {
            constexpr int good = 200;
            const bool isGood =
                call.hasSucceeded() && call.value()["response"].text() == "ok" && codeOf(call.value()) == good;
            if (isGood) {
                Preferences::setInt(storedKeys.fcmTokenUploadDate, static_cast<int>(Time::now()));
                Preferences::setText(storedKeys.fcmTokenUploaded, token);
                Preferences::setText(storedKeys.fcmTokenUploadedFor, uuid);
                Preferences::setText(storedKeys.fcmPrefix, prefix);
                logInfo("FCM: Token uploaded");
            } else if (call.hasSucceeded()) {
                logWarning("FCM: Token upload response was off (either empty, not ok, or code is not 200)");
            } else {
                logError("FCM: Could not upload token; exception: {}", call.failure().message);
                Preferences::setInt(storedKeys.fcmTokenUploadDate, 0);
                Preferences::flush();
            }
            if (analytic && call.hasSucceeded()) SendFcmTokenReceivedAnalytics(std::nullopt);
            return isGood;
        });
}

Task<void> PushNotifications::SendFcmTokenReceivedAnalytics(const std::optional<std::string>& token) {
    const std::string current = GetFcmToken();
    if (!token) {
        EmitEvent(ServiceEvents::fcm_token_received{.changed = "null",
                                                    .refresh = "null",
                                                    .uploaded = Preferences::getInt(storedKeys.fcmTokenUploadDate) != 0,
                                                    .valid = current.empty()});
        return succeeded();
    }
    const auto name = [](bool value) { return value ? "True" : "False"; };
    const bool changed = *token != current, refresh = changed && current.empty();
    SetFcmToken(*token);
    return PushFcmToken("", *token, false).then([=](const Task<bool>& upload) {
        EmitEvent(ServiceEvents::fcm_token_received{.changed = name(changed),
                                                    .refresh = name(refresh),
                                                    .uploaded = upload.hasSucceeded() && upload.value(),
                                                    .valid = true});
    });
}

void PushNotifications::RegisterFirebaseTokenReceivedDelegate(Component& owner,
                                                              Event<const std::string&>::Listener handler) {
    FirebaseTokenReceived.unsubscribe(owner);
    FirebaseTokenReceived.subscribe(owner, std::move(handler));
}

void PushNotifications::RegisterFirebaseMessageReceivedDelegate(
    Component& owner, Event<const std::string&, const Texts&, bool>::Listener handler) {
    FirebaseMessageReceived.unsubscribe(owner);
    FirebaseMessageReceived.subscribe(owner, std::move(handler));
}

void PushNotifications::SendFcmMessageReceivedAnalytics(std::string_view id, std::string_view deep_link, bool opened,
                                                        std::string_view country) {
    EmitEvent(ServiceEvents::fcm_message_received{
        .country = std::string(country), .deep_link = std::string(deep_link), .id = std::string(id), .opened = opened});
}

// permission

void PushNotifications::StartRequestNotificationPermissions(float delaySeconds, std::string_view prefix) {
    if (!prefix.empty())
        Preferences::setText(storedKeys.fcmPrefix, prefix);
    else if (Preferences::has(storedKeys.fcmPrefix) && Preferences::getText(storedKeys.fcmPrefix).empty())
        Preferences::remove(storedKeys.fcmPrefix);
    Preferences::flush();
    startRoutine(serviceBase(), RequestNotificationPermissions(delaySeconds), WhileHidden::GoOn);
}

Routine PushNotifications::RequestNotificationPermissions(float delaySeconds) {
    using enum NotificationPermission;
    DevicePlugin& device = *serviceBase().backend().device;
    const int attempt = Preferences::getInt(storedKeys.permissionsAttempt) + 1;
    const NotificationPermission before = device.notificationPermission();
    if (before != NotRequested && before != DeniedDontAskAgain) {
        SendNotificationPermissionsAnalyticsOnChange(static_cast<int>(before), attempt - 1);
        co_return logInfo("FCM: Notification permissions are settled; will not request them!");
    }
    co_await realSeconds(delaySeconds);

    logInfo("FCM: Requesting notification permission...");
    Preferences::setInt(storedKeys.permissionsAttempt, attempt);
    Preferences::flush();
    gameSpeed.set(0.0f);
    const Task<NotificationPermission> answer = device.askForNotifications();
    co_await answer;
    gameSpeed.set(1.0f);
    const NotificationPermission after = answer.hasSucceeded() ? answer.value() : device.notificationPermission();
    SendNotificationPermissionsAnalyticsOnChange(static_cast<int>(after), attempt);
}

void PushNotifications::SendNotificationPermissionsAnalytics(int status, int attempt) {
    EmitEvent(ServiceEvents::notification_permissions{.attempt = attempt, .status = status});
}

void PushNotifications::SendNotificationPermissionsAnalyticsOnChange(int status, int attempt) {
    const int previous = Preferences::getInt(storedKeys.permissionsStatus, -1);
    if (previous == status) return;
    logInfo("FCM: Notification permissions changed from {} to {}; analytics will be sent!", previous, status);
    Preferences::setInt(storedKeys.permissionsStatus, status);
    Preferences::flush();
    SendNotificationPermissionsAnalytics(status, attempt);
}

// to other players

Task<bool> PushNotifications::SendPushNotificationToUuid(std::string_view uuid, const Templates& templates,
                                                         const Texts& data) {
    return SendPushNotificationBasic({{"uuid", uuid}}, templates, data);
}

Task<bool> PushNotifications::SendPushNotificationToVendor(std::string_view vendor, const Templates& templates,
                                                           const Texts& data) {
    return SendPushNotificationBasic({{"vendor", vendor}}, templates, data);
}

Task<bool> PushNotifications::SendPushNotificationBasic(Json::Map body, const Templates& templates, const Texts& data) {
    ServiceBase& service = serviceBase();
    Json::Map messages;
    for (const auto& [key, message] : templates)
        messages.emplace_back(
            key, Json::Map{{"title", message.title}, {"body", message.body}, {"data", toJson(message.data)}});
    body.emplace_back("pwd", ServiceSettings::get().secrets.pushPassword);
    body.emplace_back("game", service.GameName());
    body.emplace_back("project", ServiceSettings::get().project.ProjectId());
    body.emplace_back("src_vendor", service.GetVendorId());
    body.emplace_back("src_uuid", CloudFunctions::orNull(SignIn::GetCurrentUserId()));
    body.emplace_back("data", toJson(data));
    body.emplace_back("templates", std::move(messages));

    return service.backend().functions->call("sendPushNotification", std::move(body)).then([](const Json& answer) {
        const bool isGood = answer["response"].text() == "ok";
        if (!isGood)
            logError("sendPushNotification message ({}): {}", answer["code"].write(), answer["message"].text());
        return isGood;
    });
}
