#include "service/core/RemoteConfiguration.h"

#include <algorithm>
#include <fmt/chrono.h>
#include <vector>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/Xml.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/SafeLink.h"
#include "service/core/ServiceBase.h"
#include "service/core/ServiceHub.h"
#include "service/core/Translation.h"

namespace {

std::vector<std::string_view> partsOf(std::string_view version) {
    std::vector<std::string_view> parts;
    for (size_t start = 0; start <= version.size();) {
        const size_t end = std::min(version.find('.', start), version.size());
        parts.push_back(version.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

void showUpdateNotice() {
    if (!ServiceHub::instance) return;
    ServiceHub::instance->showNotice({.title = Translation::GetTranslation("Hub/UpdateTitle"),
                                      .text = Translation::GetTranslation("Hub/UpdateInfo"),
                                      .ok = Translation::GetTranslation("Hub/UpdateAction"),
                                      .onOk = RemoteConfiguration::OnUpdatePressed,
                                      .type = "error",
                                      .context = "version_check_success",
                                      .backKeyCancels = false,
                                      .isLastWord = true});
}

}  // namespace

std::string RemoteConfiguration::GetRemoteConfigString(std::string_view key) {
    return serviceBase().backend().remoteValues->value(key).text;
}

Routine RemoteConfiguration::StartFetch() {
    RemoteValues& values = *serviceBase().backend().remoteValues;
    const Task<void> fetch = values.fetch();
    co_await fetch;
    const RemoteFetch::Status status = values.lastFetch().status;
    bool areNew = false;
    if (status == RemoteFetch::Status::Success) {
        const Task<void> activation = values.activate();
        co_await activation;
        areNew = activation.hasSucceeded();
        if (areNew)
            logInfo("[RemoteConfig] Fetch completed. Fetch time = {:%d / %m / %Y %I: %M:%S %p %z}",
                    fmt::localtime(values.lastFetch().time));
        else
            logWarning("[RemoteConfig] the fetched values cannot be used: {}", activation.failure().message);
    } else {
        logInfo("error remote config fetch{}", status == RemoteFetch::Status::Pending ? " pending" : "");
    }
    isFetchOver = true;  // first: a listener may fail
    if (areNew) OnRemoteConfigFetch.raise();
}

bool RemoteConfiguration::DoVersionCheck(std::string_view requiredVersion) {
    if (requiredVersion.empty()) return false;
    const std::string installedVersion = Device::version();
    const auto required = partsOf(requiredVersion), installed = partsOf(installedVersion);
    for (size_t place = 0; place < std::max(required.size(), installed.size()); ++place) {
        const auto number = [&](const auto& parts) { return place < parts.size() ? safeParse(parts[place]) : 0; };
        const int wanted = number(required), there = number(installed);
        if (wanted < there) break;
        if (wanted == there) continue;
        showUpdateNotice();
        EmitEvent(ServiceEvents::force_update{
            .from_version = installedVersion, .reason = "update need", .to_version = std::string(requiredVersion)});
        return true;
    }
    logInfo("Version check passed");
    return false;
}

int RemoteConfiguration::safeParse(std::string_view versionComponent) {
    const std::string_view digits = versionComponent.substr(0, versionComponent.find('-'));
    const std::optional<int> number = parseInt(digits);
    if (!number) logWarning("Error parsing version component (assuming 0): {}", digits);
    return number.value_or(0);
}

void RemoteConfiguration::OnUpdatePressed() {
    const std::string store = GetRemoteConfigString("app_store_update_url");
    if (store.empty()) return logWarning("App Store update URL is null or empty string");
    if (!isSafeLink(store)) return logWarning("The App Store update URL leads neither to the safe web nor to a store");
    Device::openLink(store);
}
