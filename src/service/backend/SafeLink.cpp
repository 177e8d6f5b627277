/*
 * Accepts a link that parses and is either safe or of the scheme "market".
 */
#include "service/backend/SafeLink.h"

#include <optional>

#include "engine/net/WebAddress.h"

bool isSafeLink(std::string_view link) {
    const std::optional<WebAddress> address = WebAddress::parse(link);
    return address && (address->isSafe() || address->scheme == "market");
}
