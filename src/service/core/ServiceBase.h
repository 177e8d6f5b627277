// What nearly every part of the service needs of the others: the back end, this device's identity, how the game
// introduces itself (ServiceOptions), and how the last thing that was done with an account ended (AuthErrors).
//
// Parts that need more include the one that has it; corvellPlusSystem.h holds them all, and costs as much to compile.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "service/backend/Backend.h"
#include "service/backend/CorvellPlusSystemOptions.h"
#include "service/core/AuthErrors.h"

class ServiceBase : public Component, public AuthErrors, public ServiceOptions {
public:
    Backend& backend() const { return *services; }

    const std::string& GetVendorId() const { return vendorId; }  // empty until it is known
    int GetVendorIdScope() const { return vendorIdScope; }       // how widely it holds (VendorId)

    static std::string_view GetSKUName() { return "Android"; }

protected:
    bool IsInitVendorId() const { return vendorIdScope >= 1 && !vendorId.empty(); }
    Task<void> get_cvid();  // fails if the device has no identity
    void SetVendorId(const std::string& id);

    Ref<Backend> services;

private:
    std::string vendorId;
    int vendorIdScope = 0;
};

ServiceBase& serviceBase();  // for the service's own parts, which only live beside it
