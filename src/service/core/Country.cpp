#include "service/core/Country.h"

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/resources/Json.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/ServiceBase.h"

void Country::findCountry() {
    if (Preferences::has(storedKeys.country))
        countryCode = Preferences::getText(storedKeys.country);
    else
        startRoutine(serviceBase(), GetCountryCodeCloud(), WhileHidden::GoOn);
}

Routine Country::GetCountryCodeCloud() {
    const std::string endpoint = CloudFunctions::GetFunctionUrl("GeoIPLookup");
    const std::string& secret = ServiceSettings::get().secrets.countrySecret;
    if (endpoint.empty() || secret.empty()) co_return;

    const Task<HttpReply> lookup = askWeb({.address = endpoint + "?secret=" + escapeForWeb(secret)});
    co_await lookup;
    if (!lookup.hasSucceeded() || !lookup.value().isGood()) {
        const std::string why =
            lookup.hasSucceeded() ? std::to_string(lookup.value().status) : lookup.failure().message;
        co_return logError("Error getting country code: {}", why);
    }
    const std::string& body = lookup.value().body;
    const std::string code = Json::parse(body).value_or(Json())["country"]["iso_code"].text();
    if (code.empty()) co_return logError("Error getting country code: {}", body);
    countryCode = code;
    Preferences::setText(storedKeys.country, code);
    Preferences::flush();
}
