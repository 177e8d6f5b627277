#include "service/core/ServiceBase.h"

#include "engine/log/Log.h"
#include "service/backend/FirebaseAnalyticsManager.h"

Task<void> ServiceBase::get_cvid() {
    return backend().device->vendorId().then(*this, [this](const VendorId& device) {
        vendorIdScope = device.scope;
        SetVendorId(device.id);
        logInfo("New vendor id scope: {} is init {}", vendorIdScope, IsInitVendorId() ? "True" : "False");
    });
}

void ServiceBase::SetVendorId(const std::string& id) {
    vendorId = id;
    FirebaseAnalyticsManager& analytics = FirebaseAnalyticsManager::Instance();
    analytics.SetUserProperty("vendor_id", id);
    analytics.SetFirebaseUserID(id);
    backend().crashReports->setUserId(id);
}
