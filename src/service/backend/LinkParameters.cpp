/*
 * Reads and changes single parameters of a link's query; both functions parse the link and look
 * the name up through find(), which ignores case.
 */
#include "service/backend/LinkParameters.h"

#include <algorithm>
#include <optional>

#include "engine/net/WebAddress.h"
#include "engine/resources/LowerCase.h"

namespace {

// As the link spells it; none: it has no such parameter.
const WebQuery::Parameter* find(const WebAddress& link, std::string_view name) {
    const auto isWanted = [wanted = lowerCase(name)](const WebQuery::Parameter& parameter) {
        return lowerCase(parameter.name) == wanted;
    };
    const auto found = std::ranges::find_if(link.query.parameters(), isWanted);
    // Points into the link's own query, so it holds only while that link lives unchanged.
    return found == link.query.parameters().end() ? nullptr : &*found;
}

}  // namespace

std::string GetURLParam(const std::string& url, std::string_view paramKey) {
    const std::optional<WebAddress> link = WebAddress::parse(url);
    const WebQuery::Parameter* found = link ? find(*link, paramKey) : nullptr;
    return found ? found->value : "";
}

std::string SetURLParam(const std::string& url, std::string_view key, std::string_view value) {
    std::optional<WebAddress> link = WebAddress::parse(url);
    if (!link) return url;
    const WebQuery::Parameter* known = find(*link, key);
    // The link's spelling wins: key "code" changes an existing "Code". The name is copied first,
    // since known points into the query being changed.
    link->query.set(known ? std::string(known->name) : std::string(key), value);
    return link->text();
}
