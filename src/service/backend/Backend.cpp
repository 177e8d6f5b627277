#include "service/backend/Backend.h"

#include "service/backend/FirebaseAccounts.h"
#include "service/backend/FirebaseFunctions.h"
#include "service/backend/FirebaseRemoteValues.h"
#include "service/backend/LocalDevice.h"
#include "service/backend/OfflineBackend.h"
#include "service/backend/ServiceSettings.h"

void Backend::onCreate() {
    const FirebaseAppOptions& project = ServiceSettings::get().project;
    const bool hasAccounts = !project.ApiKey().empty(), hasProject = hasAccounts && !project.ProjectId().empty();
    if (hasAccounts) accounts = std::make_unique<FirebaseAccounts>(*this);
    if (hasProject) functions = std::make_unique<FirebaseFunctions>(*this, *accounts);
    if (hasProject && !project.AppId().empty()) remoteValues = std::make_unique<FirebaseRemoteValues>(*this);

    if (!accounts) accounts = std::make_unique<OfflineAccounts>();
    if (!functions) functions = std::make_unique<OfflineFunctions>();
    if (!remoteValues) remoteValues = std::make_unique<OfflineValues>();
    events = std::make_unique<SilentEvents>();
    crashReports = std::make_unique<NoCrashReports>();
    device = std::make_unique<LocalDevice>();
}

Task<DependencyStatus> Backend::checkDependencies() { return succeeded(DependencyStatus::Available); }
