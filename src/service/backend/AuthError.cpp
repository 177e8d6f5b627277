#include "service/backend/AuthError.h"

#include <algorithm>
#include <iterator>
#include <utility>

std::string_view nameOf(AuthError error) {
    constexpr std::pair<AuthError, std::string_view> names[] = {
        {AuthError::None, "None"},
        {AuthError::Failure, "Failure"},
        {AuthError::InvalidCustomToken, "InvalidCustomToken"},
        {AuthError::CustomTokenMismatch, "CustomTokenMismatch"},
        {AuthError::InvalidCredential, "InvalidCredential"},
        {AuthError::UserDisabled, "UserDisabled"},
        {AuthError::AccountExistsWithDifferentCredentials, "AccountExistsWithDifferentCredentials"},
        {AuthError::OperationNotAllowed, "OperationNotAllowed"},
        {AuthError::EmailAlreadyInUse, "EmailAlreadyInUse"},
        {AuthError::RequiresRecentLogin, "RequiresRecentLogin"},
        {AuthError::CredentialAlreadyInUse, "CredentialAlreadyInUse"},
        {AuthError::InvalidEmail, "InvalidEmail"},
        {AuthError::WrongPassword, "WrongPassword"},
        {AuthError::TooManyRequests, "TooManyRequests"},
        {AuthError::UserNotFound, "UserNotFound"},
        {AuthError::ProviderAlreadyLinked, "ProviderAlreadyLinked"},
        {AuthError::NoSuchProvider, "NoSuchProvider"},
        {AuthError::InvalidUserToken, "InvalidUserToken"},
        {AuthError::UserTokenExpired, "UserTokenExpired"},
        {AuthError::NetworkRequestFailed, "NetworkRequestFailed"},
        {AuthError::InvalidApiKey, "InvalidApiKey"},
        {AuthError::AppNotAuthorized, "AppNotAuthorized"},
        {AuthError::UserMismatch, "UserMismatch"},
        {AuthError::WeakPassword, "WeakPassword"},
        {AuthError::InvalidActionCode, "InvalidActionCode"},
        {AuthError::InvalidVerificationCode, "InvalidVerificationCode"},
        {AuthError::InvalidVerificationId, "InvalidVerificationId"},
        {AuthError::MissingEmail, "MissingEmail"},
        {AuthError::MissingPassword, "MissingPassword"},
        {AuthError::QuotaExceeded, "QuotaExceeded"},
        {AuthError::SessionExpired, "SessionExpired"},
        {AuthError::KeychainError, "KeychainError"},
        {AuthError::Cancelled, "Cancelled"},
        {AuthError::WebInternalError, "WebInternalError"},
    };
    const auto found = std::ranges::find(names, error, &std::pair<AuthError, std::string_view>::first);
    return found == std::end(names) ? "Failure" : found->second;
}
