#include "service/core/CloudFunctions.h"

#include <stdexcept>
#include <utility>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/ServiceSettings.h"
#include "service/core/ServiceBase.h"
#include "service/core/SignIn.h"
#include "service/core/Translation.h"

namespace {

Task<std::string> ask(std::string_view name, Json::Map request) {
    return serviceBase().backend().functions->call(name, std::move(request)).then([](const Json& answer) {
        const Json& text = answer["response"];
        if (!text.isText()) throw std::runtime_error("the answer has no response");
        return text.text();
    });
}

// Requests that lead to an e-mail, in the player's language.
Json::Map emailRequest(std::string_view email) {
    return {{"email", email},
            {"languageCode", Translation::GetSystemLanguage()},
            {"vendorId", serviceBase().GetVendorId()}};
}

void addProperties(Json::Map& request) {
    request.emplace_back("build", ServiceAnalytics::GetBuildProperties());
    request.emplace_back("firebase", ServiceAnalytics::GetFirebaseProperties());
    request.emplace_back("runtime", ServiceAnalytics::GetRuntimeProperties());
    request.emplace_back("engine", ServiceAnalytics::GetEngineProperties());
}

}  // namespace

std::string CloudFunctions::GetFunctionUrl(std::string_view name) {
    return serviceBase().backend().functions->address(name);
}

Json::Map CloudFunctions::AddClientMetadata(Json::Map request, std::string_view api_version) {
    const ServiceBase& service = serviceBase();
    const Json::Map metadata = {{"api_version", api_version},
                                {"app_version", Device::version()},
                                {"debug", ServiceSettings::get().isDevelopment},
                                {"email", orNull(SignIn::GetFirebaseUserEmail())},
                                {"game_name", service.GameName()},
                                {"package_name", service.AndroidPackageName()},
                                {"sdk_version", serviceVersion},
                                {"uuid", orNull(SignIn::GetCurrentUserId())},
                                {"vendor_id", service.GetVendorId()},
                                {"vendor_id_scope", service.GetVendorIdScope()},
                                {"client_sku", ServiceBase::GetSKUName()}};
    request.insert(request.end(), metadata.begin(), metadata.end());
    return request;
}

HttpRequest CloudFunctions::preparePost(std::string address, std::string_view api_version, const Json::Map& more) {
    if (api_version.empty()) {
        const std::string why = "api_version MUST always be defined";
        logError("{}", why);
        throw std::invalid_argument(why);
    }
    Json::Map record = AddClientMetadata({}, api_version);
    record.insert(record.end(), more.begin(), more.end());
    return {.address = std::move(address),
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = Json(std::move(record)).write()};
}

Task<std::string> CloudFunctions::getCustomTokenInternal(std::string_view uuid) {
    Json::Map request = AddClientMetadata({}, "1.0.0");
    request.emplace_back("subscription_uuid", uuid);
    request.emplace_back("password", ServiceSettings::get().secrets.customTokenPassword);
    return ask("customToken2", std::move(request));
}

Task<std::string> CloudFunctions::myDeleteUser(std::string_view uid) { return ask("deleteUser", {{"uid", uid}}); }

Task<std::string> CloudFunctions::sendLinkInternal(std::string_view email, bool checkEmail, bool allowSpam) {
    Json::Map request = emailRequest(email);
    request.emplace_back("gateActive", ServiceAnalytics::IsForceRegistration());
    request.emplace_back("checkEmail", checkEmail);
    request.emplace_back("allowSpam", allowSpam);
    addProperties(request);
    request.emplace_back("digit4Code", true);
    return ask("sendLinkEmailNew", std::move(request));
}

Task<std::string> CloudFunctions::sendLinkClientInternal(std::string_view email, bool checkEmail, bool allowSpam) {
    const ServiceBase& service = serviceBase();
    Json::Map request = emailRequest(email);
    request.emplace_back("gateActive", ServiceAnalytics::IsForceRegistration());
    request.emplace_back("url", service.ActionLink());
    request.emplace_back("androidPackageName", service.AndroidPackageName());
    request.emplace_back("iosPackageName", service.IosPackageName());
    request.emplace_back("gameName", service.GameName());
    request.emplace_back("checkEmail", checkEmail);
    request.emplace_back("allowSpam", allowSpam);
    request.emplace_back("digit4Code", true);
    addProperties(request);
    return ask("sendLinkEmailClientNew", std::move(request));
}

Task<std::string> CloudFunctions::getLinkCodeInternal(std::string_view email, std::string_view code) {
    Json::Map request = {{"email", email}, {"code", code}, {"gameName", serviceBase().GameName()}};
    addProperties(request);
    return ask("getLinkCode", std::move(request));
}

Task<std::string> CloudFunctions::addMessage(std::string_view email) {
    Json::Map request = emailRequest(email);
    request.emplace_back("gateActive", ServiceAnalytics::IsForceRegistration());
    return ask("sendVerificationEmail", std::move(request));
}

Task<std::string> CloudFunctions::sendVerificationClient(std::string_view email, std::string_view linkOption) {
    return ask("sendVerificationEmailClient2", {{"email", email},
                                                {"gameName", serviceBase().GameName()},
                                                {"gateActive", ServiceAnalytics::IsForceRegistration()},
                                                {"languageCode", Translation::GetSystemLanguage()},
                                                {"linkOption", linkOption},
                                                {"vendorId", serviceBase().GetVendorId()}});
}

Task<std::string> CloudFunctions::sendResetPasswordFunction(std::string_view email) {
    return ask("sendResetPasswordEmail", emailRequest(email));
}

Task<std::string> CloudFunctions::sendResetPasswordClient(std::string_view email, std::string_view linkOption) {
    return ask("sendResetPasswordEmailClient2", {{"email", email},
                                                 {"gameName", serviceBase().GameName()},
                                                 {"languageCode", Translation::GetSystemLanguage()},
                                                 {"linkOption", linkOption},
                                                 {"vendorId", serviceBase().GetVendorId()}});
}

Task<std::string> CloudFunctions::saveFeedback(std::string_view feedback, int sentiment) {
    const ServiceBase& service = serviceBase();
    return ask("saveFeedback", {{"email", orNull(SignIn::GetFirebaseUserEmail())},
                                {"languageCode", Translation::GetSystemLanguage()},
                                {"vendorId", service.GetVendorId()},
                                {"feedback", feedback},
                                {"sentiment", sentiment},
                                {"application", service.AndroidPackageName()},
                                {"appVersion", Device::version()}});
}
