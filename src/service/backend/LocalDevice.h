// A device that offers nothing of its own: no store, no notifications, and none of the maker's other games.
#pragma once

#include "service/backend/DevicePlugin.h"

class LocalDevice : public DevicePlugin {
public:
    Task<VendorId> vendorId() override;  // by chance, and kept from then on

    std::string credentials() const override;
    void writeCredentials(std::string_view email, std::string_view encryptedPassword,
                          std::string_view timestamp) override;
    std::string value(std::string_view) const override { return {}; }
    void writeValue(std::string_view, std::string_view) override {}
    bool isInstalled(std::string_view) const override { return false; }
    void writeInstalled(std::string_view) override {}

    Task<std::string> installReferrer() override { return failed<std::string>({.message = "no store tells"}); }
    std::string installer() const override { return {}; }

    NotificationPermission notificationPermission() const override {
        return NotificationPermission::NotificationsBlockedForApp;
    }
    Task<NotificationPermission> askForNotifications() override { return succeeded(notificationPermission()); }
};
