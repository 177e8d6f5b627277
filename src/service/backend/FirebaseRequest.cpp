/*
 * Sends JSON to Firebase by POST and turns whatever comes of it into either a body or a failure.
 * askFirebase() only starts the request; once its task has ended, FirebaseAnswer reads it. Errors
 * pass through meaningOf(), which maps Firebase's texts to AuthError, and failureFor() makes that
 * the failure's code.
 */
#include "service/backend/FirebaseRequest.h"

#include <algorithm>
#include <iterator>

#include "service/backend/AuthError.h"

namespace {

// Compared as whole names, case included. Names that are not listed become AuthError::Failure;
// several may share one meaning.
constexpr std::pair<std::string_view, AuthError> errors[] = {
    {"INVALID_CUSTOM_TOKEN", AuthError::InvalidCustomToken},
    {"CREDENTIAL_MISMATCH", AuthError::CustomTokenMismatch},
    {"INVALID_LOGIN_CREDENTIALS", AuthError::InvalidCredential},
    {"USER_DISABLED", AuthError::UserDisabled},
    {"OPERATION_NOT_ALLOWED", AuthError::OperationNotAllowed},
    {"PASSWORD_LOGIN_DISABLED", AuthError::OperationNotAllowed},
    {"EMAIL_EXISTS", AuthError::EmailAlreadyInUse},
    {"CREDENTIAL_TOO_OLD_LOGIN_AGAIN", AuthError::RequiresRecentLogin},
    {"INVALID_EMAIL", AuthError::InvalidEmail},
    {"INVALID_PASSWORD", AuthError::WrongPassword},
    {"TOO_MANY_ATTEMPTS_TRY_LATER", AuthError::TooManyRequests},
    {"EMAIL_NOT_FOUND", AuthError::UserNotFound},
    {"USER_NOT_FOUND", AuthError::UserNotFound},
    {"INVALID_ID_TOKEN", AuthError::InvalidUserToken},
    {"INVALID_REFRESH_TOKEN", AuthError::InvalidUserToken},
    {"TOKEN_EXPIRED", AuthError::UserTokenExpired},
    {"WEAK_PASSWORD", AuthError::WeakPassword},
    {"INVALID_OOB_CODE", AuthError::InvalidActionCode},
    {"MISSING_EMAIL", AuthError::MissingEmail},
    {"MISSING_PASSWORD", AuthError::MissingPassword},
    {"QUOTA_EXCEEDED", AuthError::QuotaExceeded},
};

AuthError meaningOf(const Json& error, std::string_view message) {
    // These errors come as sentences, not as names, so the table cannot find them; the beginning
    // or the reason has to do.
    if (message.starts_with("API key not valid") || error["errors"].at(0)["reason"].text() == "keyInvalid")
        return AuthError::InvalidApiKey;
    if (message.starts_with("Requests from this")) return AuthError::AppNotAuthorized;  // "... are blocked."
    const auto found = std::ranges::find(errors, message, &std::pair<std::string_view, AuthError>::first);
    return found == std::end(errors) ? AuthError::Failure : found->second;
}

Failure failureFor(AuthError error, std::string message) { return {static_cast<int>(error), std::move(message)}; }

}  // namespace

Task<HttpReply> askFirebase(std::string address, const Json& question, HttpHeaders headers) {
    constexpr float patience = 20.0f;  // seconds; some functions have to be woken up first
    headers.emplace_back("Content-Type", "application/json");
    return askWeb({.address = std::move(address),
                   .method = "POST",
                   .headers = std::move(headers),
                   .body = question.write(),
                   .timeoutSeconds = patience});
}

// The task must have ended. Cancelling is asked first, or it would pass for a network error. An
// HTTP error status still counts as a reply that succeeded, and is sorted out last, where the body
// explains it. After a failure body stays as it was made.
FirebaseAnswer::FirebaseAnswer(const Task<HttpReply>& reply) {
    if (reply.wasCancelled()) {
        failure = failureFor(AuthError::Cancelled, reply.failure().message);
    } else if (!reply.hasSucceeded()) {
        failure = failureFor(AuthError::NetworkRequestFailed, reply.failure().message);
    } else if (const std::optional<Json> read = Json::parse(reply.value().body); !read) {
        failure = failureFor(AuthError::NetworkRequestFailed, "the answer is no JSON");
    } else if (reply.value().isGood()) {
        body = *read;
    } else {
        const Json& error = (*read)["error"];
        const std::string message = error["message"].text(problemOf(reply));
        // "WEAK_PASSWORD : too short" becomes "WEAK_PASSWORD". Without the separator find() gives
        // npos and the whole message stays.
        const std::string name = message.substr(0, message.find(" : "));  // an explanation may follow
        failure = failureFor(meaningOf(error, name), name);
    }
}
