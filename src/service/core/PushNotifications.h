// Messages that reach the player while he is not playing. The platform hands its token and each message over; here they
// are kept, sent on to the back end and reported. No platform of ours does so yet.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/resources/Json.h"
#include "engine/routines/Routine.h"
#include "engine/routines/Task.h"
#include "engine/time/Time.h"
#include "service/backend/Event.h"

struct NotificationMessage {
    std::string title, body;
    std::map<std::string, std::string> data;
};

class PushNotifications {
public:
    using Texts = std::map<std::string, std::string>;
    using Templates = std::map<std::string, NotificationMessage>;

    // the token, by which the platform finds this device
    static std::string GetFcmToken();  // empty: none so far
    static void SetFcmToken(std::string_view token);
    // True when the back end knows it; at most once in seven days for the same token and player.
    Task<bool> PushFcmToken(std::string prefix = "", std::string fcm_token = "", bool analytic = false);
    // A token that the platform has just delivered; without one, how things stand.
    Task<void> SendFcmTokenReceivedAnalytics(const std::optional<std::string>& token);

    // for the host
    Event<const std::string&> FirebaseTokenReceived;
    Event<const std::string&, const Texts&, bool> FirebaseMessageReceived;  // id, data, whether the player opened it
    void RegisterFirebaseTokenReceivedDelegate(Component& owner, Event<const std::string&>::Listener handler);
    void RegisterFirebaseMessageReceivedDelegate(Component& owner,
                                                 Event<const std::string&, const Texts&, bool>::Listener handler);
    static void SendFcmMessageReceivedAnalytics(std::string_view id, std::string_view deep_link, bool opened,
                                                std::string_view country);

    // The player's permission. The game stands still while the device asks him.
    void StartRequestNotificationPermissions(float delaySeconds, std::string_view prefix);
    static void SendNotificationPermissionsAnalytics(int status, int attempt);
    static void SendNotificationPermissionsAnalyticsOnChange(int status, int attempt);

    // to other players; a failed call fails the task
    Task<bool> SendPushNotification(std::string_view uuid, const Templates& templates, const Texts& data) {
        return SendPushNotificationToUuid(uuid, templates, data);
    }
    Task<bool> SendPushNotificationToUuid(std::string_view uuid, const Templates& templates, const Texts& data);
    Task<bool> SendPushNotificationToVendor(std::string_view vendor, const Templates& templates, const Texts& data);

private:
    Routine RequestNotificationPermissions(float delaySeconds);
    static Task<bool> SendPushNotificationBasic(Json::Map body, const Templates& templates, const Texts& data);

    TimeScaleFactor gameSpeed{"permission dialog"};
};
