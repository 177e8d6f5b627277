// Who is signed in, and how he gets in and out. What an operation came to stands in the last-error record (AuthErrors).
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/routines/Task.h"

struct CorvellCustomClaims {
    std::optional<bool> allow_spam;
};

class SignIn {
public:
    // who
    static bool isSignedIn();
    static bool isUserValidated();          // for hosts: his address has been verified
    static bool hadAccount();               // before this sign-in, as far as the back end tells
    static std::string GetCurrentUserId();  // empty when nobody is signed in, as the next
    static std::string GetFirebaseUserEmail();
    static std::optional<Task<std::string>> GetCurrentUserToken();  // proves to other servers who he is

    // He left by himself, so nobody signs him in again without being asked.
    static bool HasSignedOut();
    static void SetHasSignedOut(bool hasSignedOut);

    // in
    static std::string GetUuidCloud();  // the account that this device belongs to; empty: none
    Task<void> GetCustomToken(const std::string& uuid);
    Task<void> SigninWithCustomToken();
    static Task<void> SetCustomClaims(const CorvellCustomClaims& claims);
    static void ShowLogin();
    static void ShowSignUp();

    // for hosts: with a password, which no screen of this game asks for
    Task<void> CreateUserWithEmailAsync(const std::string& email, const std::string& password);
    Task<void> SigninWithEmailCredentialAsync(const std::string& email, const std::string& password, bool saltPassword);
    static Task<void> Reload();

    // out: every way leads through both
    void SignOut(bool isAutomatic, bool insideGame, std::string_view logoutCause);
    void LogoutMaster() const;
    Task<bool> DeleteCurrentUser() const;  // on the back end; he stays signed in here

    // what the maker's games on this device share
    static void UpdateCredentials(std::string_view email, std::string_view password);
    static std::string GetCredentials();  // for hosts, as the next
    static std::string GetLogoutTimeStamp();
    static std::string hashPassword(std::string_view email, std::string_view password);
    static std::string encryptPassword(std::string_view password);
    static std::string decryptPassword(std::string_view input);  // what is none of ours comes back as it is

    // for the host
    std::function<void()> onLoginAction, onLogoutAction, onDeleteAccountAction;
    void announceLogin() const;  // by the screens that saw it happen

protected:
    void followAccounts();  // from now on

private:
    void AuthStateChanged();

    std::string lastUserId, customToken;
};
