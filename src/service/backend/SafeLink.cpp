#include "service/backend/SafeLink.h"

#include <optional>

#include "engine/net/WebAddress.h"

bool isSafeLink(std::string_view link) {
    const std::optional<WebAddress> address = WebAddress::parse(link);
    if (!address) return false;
    const bool isOnThisDevice = address->host == "127.0.0.1" || address->host == "localhost";
    return address->scheme == "https" || address->scheme == "market" || (address->scheme == "http" && isOnThisDevice);
}
