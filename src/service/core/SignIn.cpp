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
#include "service/core/corvellPlusSystem.h"

namespace {

constexpr std::string_view signedOutKey = "has_signed_out", logoutStampKey = "logout_stamp";

Accounts& accounts() { return *theService().backend().accounts; }
DevicePlugin& device() { return *theService().backend().device; }

std::string utcNow() { return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(Time::now())); }

std::string credentialsKey() { return fromHex(ServiceSettings::get().secrets.credentialsKey).value_or(""); }

}  // namespace

bool SignIn::isSignedIn() { return accounts().currentUser().has_value(); }
bool SignIn::isUserValidated() { return isSignedIn() && accounts().currentUser()->isEmailVerified; }
std::string SignIn::GetCurrentUserId() { return isSignedIn() ? accounts().currentUser()->id : ""; }
std::string SignIn::GetFirebaseUserEmail() { return isSignedIn() ? accounts().currentUser()->email : ""; }

std::optional<Task<std::string>> SignIn::GetCurrentUserToken() {
    if (!isSignedIn()) return std::nullopt;
    return accounts().idToken();
}

bool SignIn::HasSignedOut() { return Preferences::getInt(signedOutKey) == 1; }

void SignIn::SetHasSignedOut(bool hasSignedOut) {
    Preferences::setInt(signedOutKey, hasSignedOut ? 1 : 0);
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
    const TaskSource<void> done;
    corvellPlusSystem& service = theService();
    service.clearLastError();
    CloudFunctions::getCustomTokenInternal(uuid).onEnd(service, [this, &service, done](const auto& call) {
        const bool isToken =
            service.recordCall(call, "GetCustomToken", [](std::string_view answer) { return answer != "error"; });
        EmitEvent(ServiceEvents::custom_token{.errored = !isToken, .request_function = true});
        if (isToken) m_customToken = call.value();
        done.succeed();
    });
    return done.task();
}

Task<void> SignIn::SigninWithCustomToken() {
    const TaskSource<void> done;
    corvellPlusSystem& service = theService();
    service.clearLastError();
    accounts().signInWithCustomToken(m_customToken).onEnd(service, [&service, done](const Task<void>& signIn) {
        const bool isIn = service.LogTaskCompletion(signIn, "Sign-in");
        EmitEvent(ServiceEvents::custom_token{.errored = !isIn, .request_auth = true});
        done.succeed();
    });
    return done.task();
}

Task<void> SignIn::CreateUserWithEmailAsync(const std::string& email, const std::string& password) {
    corvellPlusSystem& service = theService();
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
    const TaskSource<void> done;
    corvellPlusSystem& service = theService();
    service.clearLastError();
    const std::string chosen = saltPassword ? hashPassword(email, password) : password;
    accounts().signInWithPassword(email, chosen).onEnd(service, [=, &service](const Task<void>& signIn) {
        if (service.LogTaskCompletion(signIn, "Sign-in")) {
            UpdateCredentials(email, chosen);
            EmailLinks::SetPendingEmailLink(GetFirebaseUserEmail());
        }
        done.succeed();
    });
    return done.task();
}

Task<void> SignIn::Reload() { return accounts().reload(); }

Task<void> SignIn::SetCustomClaims(const CorvellCustomClaims& claims) {
    const TaskSource<void> done;
    Json::Map request;
    if (claims.allow_spam) request.emplace_back("allow_spam", *claims.allow_spam);
    theService().backend().functions->call("setCustomClaims", request).onEnd([done](const Task<Json>&) {
        logInfo("Called setCustomClaims");
        done.succeed();
    });
    return done.task();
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
    device().writeValue(logoutStampKey, utcNow());
    UpdateCredentials("", "");
    CorvellNakamaManager::SessionAuth();
    if (onLogoutAction) onLogoutAction();
}

Task<bool> SignIn::DeleteCurrentUser() const {
    if (!isSignedIn()) return succeeded(false);
    const TaskSource<bool> outcome;
    CloudFunctions::myDeleteUser(GetCurrentUserId()).onEnd(theService(), [this, outcome](const auto& call) {
        const bool isDeleted = call.hasSucceeded() && call.value() == "ok";
        if (isDeleted && onDeleteAccountAction) onDeleteAccountAction();
        outcome.succeed(isDeleted);
    });
    return outcome.task();
}

void SignIn::UpdateCredentials(std::string_view email, std::string_view password) {
    device().writeCredentials(email, password.empty() ? "" : encryptPassword(password), utcNow());
}

std::string SignIn::GetCredentials() { return device().credentials(); }
std::string SignIn::GetLogoutTimeStamp() { return device().value(logoutStampKey); }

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

void SignIn::get_cvid() {
    theService().backend().device->vendorId().onEnd(theService(), [this](const Task<VendorId>& answer) {
        if (!answer.hasSucceeded()) {
            logWarning("the device has no vendor id: {}", answer.failure().message);
            return;
        }
        m_vendorIdScope = answer.value().scope;
        SetVendorId(answer.value().id);
        logInfo("New vendor id scope: {} is init {}", m_vendorIdScope, IsInitVendorId() ? "True" : "False");
    });
}

void SignIn::SetVendorId(const std::string& id) {
    m_vendorId = id;
    FirebaseAnalyticsManager& analytics = FirebaseAnalyticsManager::Instance();
    analytics.SetUserProperty("vendor_id", id);
    analytics.SetFirebaseUserID(id);
    theService().backend().crashReports->setUserId(id);
    theService().ProcessQueuedDeepLinks();
}
