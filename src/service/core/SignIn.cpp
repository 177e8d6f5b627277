#include "service/core/SignIn.h"

#include <fmt/chrono.h>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/log/Log.h"
#include "engine/resources/LowerCase.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/EmailLinks.h"
#include "service/core/ServiceBase.h"
#include "service/core/ServiceHub.h"
#include "service/social/CorvellNakamaManager.h"

namespace {

constexpr std::string_view logoutStamp = "logout_stamp";  // among what the maker's games on this device share

Accounts& accounts() { return *serviceBase().backend().accounts; }
DevicePlugin& device() { return *serviceBase().backend().device; }

std::string utcNow() { return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(Time::now())); }

std::string credentialsKey() { return fromHex(ServiceSettings::get().secrets.credentialsKey).value_or(""); }

}  // namespace

bool SignIn::isSignedIn() { return accounts().currentUser().has_value(); }
bool SignIn::isUserValidated() { return isSignedIn() && accounts().currentUser()->isEmailVerified; }
bool SignIn::hadAccount() { return isSignedIn() && accounts().currentUser()->hadAccount; }
std::string SignIn::GetCurrentUserId() { return isSignedIn() ? accounts().currentUser()->id : ""; }
std::string SignIn::GetFirebaseUserEmail() { return isSignedIn() ? accounts().currentUser()->email : ""; }

std::optional<Task<std::string>> SignIn::GetCurrentUserToken() {
    if (!isSignedIn()) return std::nullopt;
    return accounts().idToken();
}

bool SignIn::HasSignedOut() { return Preferences::getInt(storedKeys.hasSignedOut) == 1; }

void SignIn::SetHasSignedOut(bool hasSignedOut) {
    Preferences::setInt(storedKeys.hasSignedOut, hasSignedOut ? 1 : 0);
    Preferences::flush();
}

std::string SignIn::GetUuidCloud() { return device().value("uuid"); }

void SignIn::followAccounts() {
    accounts().onChange = [this] { AuthStateChanged(); };
    AuthStateChanged();
}

void SignIn::AuthStateChanged() {
    const std::string id = GetCurrentUserId();
    if (id == lastUserId) return;
    lastUserId = id;
    if (id.empty()) return logInfo("Signed out");
    logInfo("AuthStateChanged Signed in {}", id);
    FirebaseAnalyticsManager::Instance().SetUserProperty("FirebaseAuthUID", id);
}

Task<void> SignIn::GetCustomToken(const std::string& uuid) {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    return CloudFunctions::getCustomTokenInternal(uuid).then(service, [this, &service](const Task<std::string>& call) {
        const bool isToken =
            service.recordCall(call, "GetCustomToken", [](std::string_view answer) { return answer != "error"; });
        EmitEvent(ServiceEvents::custom_token{.errored = !isToken, .request_function = true});
        if (isToken) customToken = call.value();
    });
}

Task<void> SignIn::SigninWithCustomToken() {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    return accounts().signInWithCustomToken(customToken).then(service, [&service](const Task<void>& signIn) {
        const bool isIn = service.LogTaskCompletion(signIn, "Sign-in");
        EmitEvent(ServiceEvents::custom_token{.errored = !isIn, .request_auth = true});
    });
}

Task<void> SignIn::CreateUserWithEmailAsync(const std::string& email, const std::string& password) {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    const std::string hashed = hashPassword(email, password);
    const Task<void> creation = accounts().createUser(email, hashed);
    creation.onEnd(service, [&service, email, hashed](const Task<void>& ended) {
        if (service.LogTaskCompletion(ended, "User Creation")) UpdateCredentials(email, hashed);
    });
    return creation;
}

Task<void> SignIn::SigninWithEmailCredentialAsync(const std::string& email, const std::string& password,
                                                  bool saltPassword) {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    const std::string chosen = saltPassword ? hashPassword(email, password) : password;
    return accounts().signInWithPassword(email, chosen).then(service, [=, &service](const Task<void>& signIn) {
        if (!service.LogTaskCompletion(signIn, "Sign-in")) return;
        UpdateCredentials(email, chosen);
        EmailLinks::SetPendingEmailLink(GetFirebaseUserEmail());
    });
}

Task<void> SignIn::Reload() { return accounts().reload(); }

Task<void> SignIn::SetCustomClaims(const CorvellCustomClaims& claims) {
    Json::Map request;
    if (claims.allow_spam) request.emplace_back("allow_spam", *claims.allow_spam);
    return serviceBase().backend().functions->call("setCustomClaims", request).then([](const Task<Json>&) {
        logInfo("Called setCustomClaims");
    });
}

void SignIn::ShowLogin() {
    if (ServiceHub::instance) ServiceHub::instance->showRegisterScreen(ServiceHub::RegisterPanel::Login);
}
void SignIn::ShowSignUp() {
    if (ServiceHub::instance) ServiceHub::instance->showRegisterScreen(ServiceHub::RegisterPanel::SignUp);
}

void SignIn::SignOut(bool isAutomatic, bool insideGame, std::string_view logoutCause) {
    SetHasSignedOut(true);
    ServiceAnalytics::SendLogoutAnalytic(isAutomatic, insideGame, logoutCause);
    logInfo("Signing out.");
    accounts().signOut();
    EmailLinks::ResetEmailLinkKey();
}

void SignIn::announceLogin() const {
    CorvellNakamaManager::SessionAuth();
    if (onLoginAction) onLoginAction();
}

void SignIn::LogoutMaster() const {
    device().writeValue(logoutStamp, utcNow());
    UpdateCredentials("", "");
    CorvellNakamaManager::SessionAuth();
    if (onLogoutAction) onLogoutAction();
}

Task<bool> SignIn::DeleteCurrentUser() const {
    if (!isSignedIn()) return succeeded(false);
    return CloudFunctions::myDeleteUser(GetCurrentUserId()).then(serviceBase(), [this](const Task<std::string>& call) {
        const bool isDeleted = call.hasSucceeded() && call.value() == "ok";
        if (isDeleted && onDeleteAccountAction) onDeleteAccountAction();
        return isDeleted;
    });
}

void SignIn::UpdateCredentials(std::string_view email, std::string_view password) {
    device().writeCredentials(email, password.empty() ? "" : encryptPassword(password), utcNow());
}

std::string SignIn::GetCredentials() { return device().credentials(); }
std::string SignIn::GetLogoutTimeStamp() { return device().value(logoutStamp); }

std::string SignIn::hashPassword(std::string_view email, std::string_view password) {
    return toBase64(Crypto::hmacSha256(lowerCase(email), password));
}

std::string SignIn::encryptPassword(std::string_view password) {
    const std::string key = credentialsKey();
    if (key.size() != Crypto::aesBlock) return "";  // without a key, nothing is kept
    const std::string start = Crypto::randomBytes(Crypto::aesBlock);
    return toBase64(start + Crypto::encryptAes(key, start, password));
}

std::string SignIn::decryptPassword(std::string_view input) {
    const std::string key = credentialsKey(), bytes = fromBase64(input).value_or("");
    if (key.size() != Crypto::aesBlock || bytes.size() <= Crypto::aesBlock) return std::string(input);
    const std::string_view all = bytes;
    return Crypto::decryptAes(key, all.substr(0, Crypto::aesBlock), all.substr(Crypto::aesBlock))
        .value_or(std::string(input));
}
