// The services outside the game, as the settings name them; one component on the service's object. Where a setting is
// missing, an offline form takes the place: it answers like a device without a net.
//
// Tests put forms of their own into the fields.
#pragma once

#include <memory>

#include "engine/routines/Task.h"
#include "engine/scene/Component.h"
#include "service/backend/Accounts.h"
#include "service/backend/DevicePlugin.h"
#include "service/backend/EventSink.h"
#include "service/backend/Functions.h"
#include "service/backend/RemoteValues.h"

enum class DependencyStatus { Available, UnavailableOther };

class Backend : public Component {
public:
    std::unique_ptr<Accounts> accounts;  // none of these is ever empty
    std::unique_ptr<Functions> functions;
    std::unique_ptr<RemoteValues> remoteValues;
    std::unique_ptr<EventSink> events;
    std::unique_ptr<CrashReports> crashReports;
    std::unique_ptr<DevicePlugin> device;

    void onCreate() override;

    Task<DependencyStatus> checkDependencies();  // what the services need of the device
};
