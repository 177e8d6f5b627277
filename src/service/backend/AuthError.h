// What can go wrong with an account. The numbers are the back end's own, and stand in events and Failure::code.
#pragma once

#include <string_view>

enum class AuthError {
    None = 0,
    Failure = 1,
    InvalidCustomToken = 2,
    CustomTokenMismatch = 3,
    InvalidCredential = 4,
    UserDisabled = 5,
    AccountExistsWithDifferentCredentials = 6,
    OperationNotAllowed = 7,
    EmailAlreadyInUse = 8,
    RequiresRecentLogin = 9,
    CredentialAlreadyInUse = 10,
    InvalidEmail = 11,
    WrongPassword = 12,
    TooManyRequests = 13,
    UserNotFound = 14,
    ProviderAlreadyLinked = 15,
    NoSuchProvider = 16,
    InvalidUserToken = 17,
    UserTokenExpired = 18,
    NetworkRequestFailed = 19,
    InvalidApiKey = 20,
    AppNotAuthorized = 21,
    UserMismatch = 22,
    WeakPassword = 23,
    InvalidActionCode = 27,
    InvalidVerificationCode = 33,
    InvalidVerificationId = 34,
    MissingEmail = 37,
    MissingPassword = 38,
    QuotaExceeded = 39,
    SessionExpired = 41,
    KeychainError = 50,
    Cancelled = 58,
    WebInternalError = 60,
};

std::string_view nameOf(AuthError error);  // "InvalidEmail"
