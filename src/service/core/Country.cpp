/*
 * Finds the player's country as a code of two capital letters, first in Preferences and otherwise
 * through the back end's lookup function. A code that passes isCountry goes both to countryCode
 * and to Preferences, where findCountry meets it at the next start. A failed lookup stores
 * nothing, so the next start asks again.
 */
#include "service/core/Country.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/resources/Json.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/ServiceBase.h"

namespace {

bool isCountry(std::string_view code) {
    return code.size() == 2 && std::ranges::all_of(code, [](char letter) { return 'A' <= letter && letter <= 'Z'; });
}

}  // namespace

void Country::findCountry() {
    // The stored text has to pass the same test as an answer, so an empty or damaged entry leads
    // to a new request.
    if (const std::string known = Preferences::getText(storedKeys.country); isCountry(known))
        countryCode = known;
    else
        startRoutine(serviceBase(), GetCountryCodeCloud(), WhileHidden::GoOn);
}

Routine Country::GetCountryCodeCloud() {
    const std::string endpoint = CloudFunctions::GetFunctionUrl("GeoIPLookup");
    const std::string& secret = ServiceSettings::get().secrets.countrySecret;
    if (endpoint.empty() || secret.empty()) co_return;

    const Task<HttpReply> lookup = askWeb({.address = endpoint + "?secret=" + escapeForWeb(secret)});
    co_await lookup;
    // A request can succeed and still bring a bad status, so both are tested, and value() is read
    // only after success.
    if (!lookup.hasSucceeded() || !lookup.value().isGood()) {
        const std::string why =
            lookup.hasSucceeded() ? std::to_string(lookup.value().status) : lookup.failure().message;
        co_return logError("Error getting country code: {}", why);
    }
    constexpr size_t longestInLog = 200;
    const std::string& body = lookup.value().body;
    // A body that isn't JSON becomes an empty Json here, and isCountry then turns down what comes
    // out of it.
    const std::string code = Json::parse(body).value_or(Json())["country"]["iso_code"].text();
    if (!isCountry(code)) co_return logError("Error getting country code: {}", body.substr(0, longestInLog));
    countryCode = code;
    Preferences::setText(storedKeys.country, code);
    Preferences::flush();
}
