#include "service/backend/OfflineBackend.h"

#include "engine/log/Log.h"
#include "service/backend/ServiceSettings.h"

namespace {

// Links can hold what signs somebody in, and a log goes from hand to hand.
Json withoutLinks(Json::Map parameters) {
    for (auto& [name, value] : parameters)
        if (value.text().find("://") != std::string::npos) value = "(a link)";
    return parameters;
}

}  // namespace

void SilentEvents::logEvent(std::string_view name, const Json::Map& parameters) {
    if (ServiceSettings::get().isDevelopment) logInfo("Event {} {}", name, withoutLinks(parameters).write());
}
