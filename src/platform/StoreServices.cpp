#include "platform/StoreServices.h"

#include "engine/resources/Resources.h"

StoreKeys StoreKeys::read() {
    const std::optional<XmlElement> keys = Resources::xml("data/services");
    if (!keys) return {};
    return {.analytics = std::string(keys->attribute("analytics", "")),
            .crashReports = std::string(keys->attribute("crashReports", ""))};
}
