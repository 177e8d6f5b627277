// What the service asks of the device it runs on.
#pragma once

#include <string>
#include <string_view>

#include "engine/routines/Task.h"

struct VendorId {
    std::string id;
    int scope = 0;  // how widely it holds: 0 not at all, 2 for all games of the maker on this device
};

enum class NotificationPermission {
    NotRequested,
    Allowed,
    Denied,
    DeniedDontAskAgain,
    RequestPending,
    NotificationsBlockedForApp,
};

class DevicePlugin {
public:
    virtual ~DevicePlugin() = default;

    virtual Task<VendorId> vendorId() = 0;

    // What the maker's games on this device share.
    virtual std::string credentials() const = 0;  // as they were written last, in one text; empty when there are none
    virtual void writeCredentials(std::string_view email, std::string_view encryptedPassword,
                                  std::string_view timestamp) = 0;
    virtual std::string value(std::string_view key) const = 0;
    virtual void writeValue(std::string_view key, std::string_view value) = 0;
    virtual bool isInstalled(std::string_view packageName) const = 0;
    virtual void writeInstalled(std::string_view packageName) = 0;

    virtual Task<std::string> installReferrer() = 0;  // "utm_campaign=..."; fails where no store tells
    virtual std::string installer() const = 0;        // the store's package; empty when there is none

    virtual NotificationPermission notificationPermission() const = 0;
    virtual Task<NotificationPermission> askForNotifications() = 0;  // ends when the player has answered
};
