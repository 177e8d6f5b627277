#include "service/core/AuthErrors.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "engine/log/Log.h"
#include "service/core/EmailAddress.h"
#include "service/core/ServiceHub.h"
#include "service/core/Translation.h"

namespace {

struct Message {
    AuthError code;
    std::string_view term;
    AuthErrors::ErrorType type;
};

using enum AuthErrors::ErrorType;

constexpr Message messages[] = {
    {AuthError::None, "", none},
    {AuthError::EmailAlreadyInUse, "SDKLocalization/Error_EmailAlreadyInUse", email},
    {AuthError::WrongPassword, "SDKLocalization/Error_WrongPassword", password},
    {AuthError::InvalidEmail, "SDKLocalization/Error_InvalidEmail", email},
    {AuthError::UserNotFound, "SDKLocalization/Error_UserNotFound", email},
    {AuthError::MissingPassword, "SDKLocalization/Error_MissingPassword", password},
    {AuthError::MissingEmail, "SDKLocalization/Error_MissingEmail", email},
    {AuthError::NetworkRequestFailed, "SDKLocalization/Error_NetworkRequestFailed", password},
    {AuthError::TooManyRequests, "SDKLocalization/Error_TooManyRequests", password},
    {AuthError::UserDisabled, "SDKLocalization/Error_UserDisabled", email},
};

const Message* messageFor(AuthError code) {
    const auto* found = std::ranges::find(messages, code, &Message::code);
    return found == std::end(messages) ? nullptr : found;
}

constexpr std::pair<std::string_view, AuthError> names[] = {
    {"ERROR_INVALID_CUSTOM_TOKEN", AuthError::InvalidCustomToken},
    {"ERROR_INVALID_ACTION_CODE", AuthError::InvalidActionCode},
    {"ERROR_CUSTOM_TOKEN_MISMATCH", AuthError::CustomTokenMismatch},
    {"ERROR_INVALID_CREDENTIAL", AuthError::InvalidCredential},
    {"ERROR_INVALID_EMAIL", AuthError::InvalidEmail},
    {"ERROR_WRONG_PASSWORD", AuthError::WrongPassword},
    {"ERROR_USER_MISMATCH", AuthError::UserMismatch},
    {"ERROR_REQUIRES_RECENT_LOGIN", AuthError::RequiresRecentLogin},
    {"ERROR_ACCOUNT_EXISTS_WITH_DIFFERENT_CREDENTIAL", AuthError::AccountExistsWithDifferentCredentials},
    {"ERROR_EMAIL_ALREADY_IN_USE", AuthError::EmailAlreadyInUse},
    {"ERROR_CREDENTIAL_ALREADY_IN_USE", AuthError::CredentialAlreadyInUse},
    {"ERROR_USER_DISABLED", AuthError::UserDisabled},
    {"ERROR_USER_TOKEN_EXPIRED", AuthError::UserTokenExpired},
    {"ERROR_USER_NOT_FOUND", AuthError::UserNotFound},
    {"ERROR_INVALID_USER_TOKEN", AuthError::InvalidUserToken},
    {"ERROR_OPERATION_NOT_ALLOWED", AuthError::OperationNotAllowed},
    {"ERROR_WEAK_PASSWORD", AuthError::WeakPassword},
    {"ERROR_INVALID_VERIFICATION_CODE", AuthError::InvalidVerificationCode},
    {"ERROR_INVALID_VERIFICATION_ID", AuthError::InvalidVerificationId},
    {"ERROR_SESSION_EXPIRED", AuthError::SessionExpired},
    {"ERROR_QUOTA_EXCEEDED", AuthError::QuotaExceeded},
    {"ERROR_NETWORK_REQUEST_FAILED", AuthError::NetworkRequestFailed},
    {"ERROR_MISSING_EMAIL", AuthError::MissingEmail},
};

constexpr std::pair<int, AuthError> iosNumbers[] = {
    {17000, AuthError::InvalidCustomToken},     {17002, AuthError::CustomTokenMismatch},
    {17004, AuthError::InvalidCredential},      {17005, AuthError::UserDisabled},
    {17006, AuthError::OperationNotAllowed},    {17008, AuthError::InvalidEmail},
    {17009, AuthError::WrongPassword},          {17010, AuthError::TooManyRequests},
    {17011, AuthError::UserNotFound},           {17012, AuthError::AccountExistsWithDifferentCredentials},
    {17014, AuthError::RequiresRecentLogin},    {17015, AuthError::ProviderAlreadyLinked},
    {17016, AuthError::NoSuchProvider},         {17017, AuthError::InvalidUserToken},
    {17020, AuthError::NetworkRequestFailed},   {17021, AuthError::UserTokenExpired},
    {17023, AuthError::InvalidApiKey},          {17024, AuthError::UserMismatch},
    {17025, AuthError::CredentialAlreadyInUse}, {17026, AuthError::WeakPassword},
    {17028, AuthError::AppNotAuthorized},       {17030, AuthError::InvalidActionCode},
    {17034, AuthError::MissingEmail},           {17995, AuthError::KeychainError},
    {17999, AuthError::WebInternalError},
};

template <class Spelling, size_t count>
AuthError lookUp(const std::pair<Spelling, AuthError> (&table)[count], const Spelling& spelling) {
    const auto* found = std::ranges::find(table, spelling, &std::pair<Spelling, AuthError>::first);
    return found == std::end(table) ? AuthError::Failure : found->second;
}

// What a server says may hold the player's address or a link.
std::string_view fitForLog(std::string_view text) {
    const bool isPrivate = text.find('@') != text.npos || text.find("://") != text.npos;
    return isPrivate ? std::string_view("(not for a log)") : text;
}

}  // namespace

void AuthErrors::setLastError(AuthError code, std::string text) {
    lastErrorCode = code;
    lastError = std::move(text);
    isRefusal = false;
}

void AuthErrors::clearLastError() { setLastError(AuthError::None, ""); }
void AuthErrors::ForceLastError(AuthError code) { setLastError(code, std::string(nameOf(code))); }

std::string AuthErrors::GetHumanErrorMessage(AuthError code) {
    if (const Message* message = messageFor(code)) return Translation::GetTranslation(message->term);
    return fmt::format("Error code: {}", static_cast<int>(code));
}

AuthErrors::ErrorType AuthErrors::GetErrorType(AuthError code) {
    const Message* message = messageFor(code);
    return message ? message->type : password;
}

void AuthErrors::SetupLastAuthError() const {
    const bool isForBanner = lastErrorCode == AuthError::Failure || lastErrorCode == AuthError::NetworkRequestFailed;
    if (isForBanner && ServiceHub::instance) ServiceHub::instance->playErrorBanner();
}

bool AuthErrors::IsValidEmail(std::string_view email) { return isMailbox(email); }

bool AuthErrors::PrecheckLogin(std::string_view loginText) {
    if (IsValidEmail(loginText)) return false;
    ForceLastError(loginText.empty() ? AuthError::MissingEmail : AuthError::InvalidEmail);
    SetupLastAuthError();
    return true;
}

AuthError AuthErrors::IntenalFirebaseStringToAuthError(std::string_view value) { return lookUp(names, value); }
AuthError AuthErrors::IosNumberToAuthError(int number) { return lookUp(iosNumbers, number); }

bool AuthErrors::LogTaskCompletion(const Task<void>& task, std::string_view operation) {
    if (task.hasSucceeded()) {
        lastErrorCode = AuthError::None;
        logInfo("{} completed", operation);
        return true;
    }
    if (task.wasCancelled()) {
        setLastError(AuthError::Cancelled, fmt::format("{} canceled.", operation));
    } else {
        const auto code = static_cast<AuthError>(task.failure().code);
        setLastError(code, fmt::format("{} encounted an error. AuthError.{}: {}", operation, nameOf(code),
                                       task.failure().message));
    }
    logError("{} ended with AuthError.{}", operation, nameOf(lastErrorCode));
    return false;
}

bool AuthErrors::recordCall(const Task<std::string>& call, std::string_view operation, AnswerTest isGood) {
    if (call.wasCancelled()) {
        setLastError(AuthError::Cancelled, fmt::format("{} was canceled", operation));
    } else if (!call.hasSucceeded()) {
        setLastError(AuthError::Failure, "encountered an error: " + call.failure().message);
    } else if (!isGood(call.value())) {
        setLastError(AuthError::Failure, "encountered an error: " + call.value());
        isRefusal = true;
    } else {
        clearLastError();
        logInfo("{} successfully.", operation);
        return true;
    }
    logError("{}: {}", operation, fitForLog(lastError));
    return false;
}
