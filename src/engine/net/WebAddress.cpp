/*
 * Takes web addresses apart with curl's parser and puts them together again. The parts stay
 * escaped as they came, and each query parameter keeps its spelling beside its decoded name and
 * value, so what nobody changes is written back the same. Whether an address may be used is a
 * separate question, answered by isSafe after parsing.
 */
#include "engine/net/WebAddress.h"

#include <algorithm>
#include <curl/curl.h>
#include <memory>

namespace {

using Handle = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

// A part that the address lacks comes back empty. A port is given only if it is written in the
// address. curl allocates the text, so it must be freed with curl_free.
std::string part(const Handle& address, CURLUPart which) {
    char* found = nullptr;
    if (curl_url_get(address.get(), which, &found, 0) != CURLUE_OK) return {};
    const std::unique_ptr<char, decltype(&curl_free)> text(found, curl_free);
    return text.get();
}

// Those that a part of an address may be without.
std::string orNone(std::string_view before, const std::string& part, std::string_view after = "") {
    // With ":" before it, 8080 becomes ":8080", while an empty port leaves no lone colon.
    return part.empty() ? std::string() : std::string(before).append(part).append(after);
}

std::string unescapeForm(std::string text) {
    // Has to come before unescaping, or an escaped plus would become a space too: "a+b%2Bc" means
    // "a b+c".
    std::ranges::replace(text, '+', ' ');
    return unescapeFromWeb(text);
}

}  // namespace

WebQuery::WebQuery(std::string_view text) {
    if (text.starts_with('?')) text.remove_prefix(1);
    while (!text.empty()) {
        const std::string_view spelling = text.substr(0, text.find('&'));
        // The last parameter has no & after it, so the step is held to what is left.
        text.remove_prefix(std::min(spelling.size() + 1, text.size()));
        if (spelling.empty()) continue;
        // Only the first = divides: "a=b=c" is a with the value "b=c". Without any, the whole is
        // the name and the value is empty.
        const size_t equals = std::min(spelling.find('='), spelling.size());
        const size_t value = std::min(equals + 1, spelling.size());
        all.push_back({std::string(spelling), unescapeForm(std::string(spelling.substr(0, equals))),
                       unescapeForm(std::string(spelling.substr(value)))});
    }
}

std::optional<std::string> WebQuery::find(std::string_view name) const {
    // Compares decoded names and takes the first match. An empty value is still found, which
    // value() cannot tell from a missing one.
    const auto found = std::ranges::find(all, name, &Parameter::name);
    return found == all.end() ? std::nullopt : std::optional(found->value);
}

std::string WebQuery::value(std::string_view name) const { return find(name).value_or(""); }

void WebQuery::set(std::string_view name, std::string_view value) {
    Parameter fresh{escapeForWeb(name) + "=" + escapeForWeb(value), std::string(name), std::string(value)};
    const auto isOld = [&](const Parameter& parameter) { return parameter.name == name; };
    const auto first = std::ranges::find_if(all, isOld);
    if (first == all.end()) return all.push_back(std::move(fresh));
    *first = std::move(fresh);
    // The new value takes the place of the first, and later ones of that name go: setting a to 9
    // in "a=1&b=2&a=3" gives "a=9&b=2".
    all.erase(std::remove_if(first + 1, all.end(), isOld), all.end());
}

std::string WebQuery::text() const {
    std::string text;
    for (const Parameter& parameter : all) text.append(text.empty() ? "" : "&").append(parameter.spelling);
    return text;
}

std::optional<WebAddress> WebAddress::parse(std::string_view text) {
    const Handle address(curl_url(), curl_url_cleanup);
    // Accepts schemes that curl itself cannot fetch. Text without a scheme fails.
    if (curl_url_set(address.get(), CURLUPART_URL, std::string(text).c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
        return std::nullopt;
    const std::string user = part(address, CURLUPART_USER), password = part(address, CURLUPART_PASSWORD);
    return WebAddress{.scheme = part(address, CURLUPART_SCHEME),
                      .host = part(address, CURLUPART_HOST),
                      .port = part(address, CURLUPART_PORT),
                      .path = part(address, CURLUPART_PATH),
                      .fragment = part(address, CURLUPART_FRAGMENT),
                      .login = user + orNone(":", password),
                      .query = WebQuery(part(address, CURLUPART_QUERY))};
}

std::string WebAddress::text() const {
    return scheme + "://" + orNone("", login, "@") + host + orNone(":", port) + path + orNone("?", query.text()) +
           orNone("#", fragment);
}

bool WebAddress::isSafe() const {
    // The host is compared letter by letter, so other ways to write this device do not count.
    const bool isOnThisDevice = host == "127.0.0.1" || host == "localhost";
    return scheme == "https" || (scheme == "http" && isOnThisDevice);
}

std::string escapeForWeb(std::string_view text) {
    if (text.empty()) return {};  // to curl, no length means that it shall look for the end by itself
    const std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    // curl gives null when it fails, which becomes empty text. "a b&c" becomes "a%20b%26c".
    return escaped ? escaped.get() : "";
}

std::string unescapeFromWeb(std::string_view text) {
    if (text.empty()) return {};
    int length = 0;
    const std::unique_ptr<char, decltype(&curl_free)> plain(
        curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length), curl_free);
    // Uses the length from curl, because the plain text may hold zero bytes.
    return plain ? std::string(plain.get(), static_cast<size_t>(length)) : "";
}
