#include "service/backend/CorvellPlusSystemOptions.h"

#include "engine/log/Log.h"
#include "service/backend/ServiceSettings.h"

namespace {
constexpr std::string_view isMissing =
    "The CorvellPlusSystemOptions scriptable object was not loaded, please migrate it";
}

const CorvellPlusSystemOptions& CorvellPlusSystemOptions::Instance() { return ServiceSettings::get().game; }

const CorvellPlusSystemOptions& ServiceOptions::current(std::string_view option) const {
    const CorvellPlusSystemOptions& options = CorvellPlusSystemOptions::Instance();
    if (options.Loaded()) return options;
    if (!option.empty()) logWarning("{}; using the original component field: {}", isMissing, option);
    return ownOptions;
}

bool ServiceOptions::IsRegistrationApp() {
    const CorvellPlusSystemOptions& options = CorvellPlusSystemOptions::Instance();
    if (!options.Loaded()) logError("{}", isMissing);
    return options.IsRegistrationApp();
}
