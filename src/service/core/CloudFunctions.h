// The requests that the service makes of its back end's functions. Each gives the answer's "response" as a text; an
// answer without one is a failure.
#pragma once

#include <string>
#include <string_view>

#include "engine/net/Http.h"
#include "engine/resources/Json.h"
#include "engine/routines/Task.h"

class CloudFunctions {
public:
    static std::string GetFunctionUrl(std::string_view name);  // for plain requests; empty without a back end
    static Json::Map AddClientMetadata(Json::Map request, std::string_view api_version);
    static Json orNull(const std::string& text) { return text.empty() ? Json() : Json(text); }  // for who is unknown

    // For hosts: a request to another address, with the client's metadata and whatever else; askWeb sends it. Throws
    // when it has no version.
    static HttpRequest preparePost(std::string address, std::string_view api_version, const Json::Map& more = {});

    static Task<std::string> getCustomTokenInternal(std::string_view uuid);
    static Task<std::string> myDeleteUser(std::string_view uid);
    static Task<std::string> sendLinkInternal(std::string_view email, bool checkEmail, bool allowSpam);
    static Task<std::string> sendLinkClientInternal(std::string_view email, bool checkEmail, bool allowSpam);
    static Task<std::string> getLinkCodeInternal(std::string_view email, std::string_view code);
    static Task<std::string> addMessage(std::string_view email);  // sends a verification e-mail
    static Task<std::string> sendVerificationClient(std::string_view email, std::string_view linkOption);
    static Task<std::string> sendResetPasswordFunction(std::string_view email);
    static Task<std::string> sendResetPasswordClient(std::string_view email, std::string_view linkOption);
    static Task<std::string> saveFeedback(std::string_view feedback, int sentiment);
};
