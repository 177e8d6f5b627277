/*
 * Sends the sign-in, verification and password e-mails through CloudFunctions, and signs the
 * player in with the link that comes back. The sending methods go through send, which records the
 * outcome in the service's last-error record and, for sign-in and verification, stores the address
 * as pending. ProcessEmailLink later joins that address with the opened link, and GetLinkCode gets
 * the link in exchange for a typed code. The address, the wish for news and the screen that began
 * it lie in Preferences and outlast a restart; the opened link and the running sign-in live in the
 * object.
 */
#include "service/core/EmailLinks.h"

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/core/CloudFunctions.h"
#include "service/core/ServiceBase.h"
#include "service/core/SignIn.h"

namespace {

// What the back end says of addresses, word for word.
constexpr std::string_view noSuchUser = "Error: There is no user record corresponding to the provided email.";
constexpr std::string_view isInUse = "Error: The email address is already in use by another account.";

// Must run with the player's choice before the e-mail goes out. With checkEmail set it leaves an
// earlier wish as it is, instead of overwriting it with an allowSpam that nobody was asked about.
void rememberWishForNews(bool checkEmail, bool allowSpam) {
    if (checkEmail) return;  // he only comes back
    Preferences::setInt(storedKeys.allowSpam, allowSpam ? 1 : 0);
    Preferences::flush();
}

// Has the back end write to the player; the address, if any, waits for a link from then on. What became of it stands in
// the last-error record.
Task<void> send(const Task<std::string>& call, std::string_view operation, const std::string& waitingAddress = "") {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    // Runs after send has returned, so the address is captured by value. The operation is kept as
    // a view, which is why callers pass literals.
    return call.then(service, [&service, operation, waitingAddress](const Task<std::string>& ended) {
        const bool isSent = service.recordCall(ended, operation);
        const std::string answer = ended.hasSucceeded() ? ended.value() : "";
        if (isSent && !waitingAddress.empty()) EmailLinks::SetPendingEmailLink(waitingAddress);
        // These two refusals arrive as the answer of a call that succeeded, so they are told by
        // their text. Only the code is replaced: the text that is already in the record is passed
        // back in.
        if (answer == noSuchUser) service.setLastError(AuthError::UserNotFound, service.GetLastError());
        if (answer == isInUse) service.setLastError(AuthError::EmailAlreadyInUse, service.GetLastError());
    });
}

}  // namespace

Task<void> EmailLinks::SendEmailLink(const std::string& email, bool checkEmail, bool allowSpam) {
    rememberWishForNews(checkEmail, allowSpam);
    return send(CloudFunctions::sendLinkInternal(email, checkEmail, allowSpam), "SendEmailLink", email);
}

Task<void> EmailLinks::SendEmailLinkClient(const std::string& email, bool checkEmail, bool allowSpam) {
    rememberWishForNews(checkEmail, allowSpam);
    return send(CloudFunctions::sendLinkClientInternal(email, checkEmail, allowSpam), "SendEmailLinkClient", email);
}

// The address comes from the signed-in user, not from the caller, and waits for its link once the
// e-mail has been sent.
Task<void> EmailLinks::SendEmailVerification() {
    const std::string email = SignIn::GetFirebaseUserEmail();
    return send(CloudFunctions::addMessage(email), "SendEmailVerification", email);
}

Task<void> EmailLinks::SendEmailVerificationClient() {
    const std::string email = SignIn::GetFirebaseUserEmail();
    return send(CloudFunctions::sendVerificationClient(email, serviceBase().ActionLink()), "SendEmailVerification",
                email);
}

// No waiting address is given, so a reset leaves the address that waits for a sign-in link
// untouched.
Task<void> EmailLinks::ResetEmailPassword(const std::string& emailAddress) {
    return send(CloudFunctions::sendResetPasswordFunction(emailAddress), "ResetEmailPassword");
}

Task<void> EmailLinks::ResetEmailPasswordClient(const std::string& email) {
    return send(CloudFunctions::sendResetPasswordClient(email, serviceBase().ActionLink()), "SendResetPasswordClient");
}

Task<std::string> EmailLinks::GetLinkCode(const std::string& email, const std::string& code) {
    ServiceBase& service = serviceBase();
    service.clearLastError();
    return CloudFunctions::getLinkCodeInternal(email, code).then(service, [&service](const Task<std::string>& call) {
        // The back end answers "error" for a wrong code although the call itself succeeds, so
        // recordCall gets a test of its own.
        const bool isLink =
            service.recordCall(call, "GetLinkCode", [](std::string_view answer) { return answer != "error"; });
        // WrongPassword is set only when an answer came but was refused. For a call that failed,
        // the record stays as recordCall left it.
        if (!isLink && call.hasSucceeded()) service.setLastError(AuthError::WrongPassword, "encountered an error");
        return call.hasSucceeded() ? call.value() : "";
    });
}

// Without a pending address it returns false and starts nothing, since the sign-in needs the
// address as well as the link.
bool EmailLinks::ProcessEmailLink(const std::string& url) {
    const std::string email = GetPendingEmailLink();
    return !email.empty() && ProcessEmailLink(email, url);
}

bool EmailLinks::ProcessEmailLink(const std::string& email, const std::string& url) {
    if (!Accounts::isSignInLink(url)) return false;
    ServiceBase& service = serviceBase();
    service.clearLastError();
    // Replaces the task of an earlier sign-in, so GetCodeProcessEmailLink and signInByLink speak
    // of the newest one from here on.
    lastSignIn = service.backend().accounts->signInWithLink(email, url);
    lastSignIn.onEnd(service, [&service](const Task<void>& signIn) {
        if (signIn.hasSucceeded()) return;
        // A cancelled task is told apart first; the failure's code is read only for one that
        // really failed.
        const AuthError code = signIn.wasCancelled() ? AuthError::Cancelled : AuthError(signIn.failure().code);
        service.setLastError(code, "encountered an error");
    });
    return true;
}

// Success is tested first, so -1 covers an end by failure and by cancelling alike.
int EmailLinks::GetCodeProcessEmailLink() const {
    if (lastSignIn.hasSucceeded()) return 1;
    return lastSignIn.hasEnded() ? -1 : 0;
}

std::optional<bool> EmailLinks::wishForNews() {
    // The default of -1 stands for a player who wasn't asked. A stored 0 is a real "no" and gives
    // false, not nullopt.
    const int wish = Preferences::getInt(storedKeys.allowSpam, -1);
    return wish < 0 ? std::nullopt : std::optional(wish == 1);
}

void EmailLinks::forgetWishForNews() {
    Preferences::remove(storedKeys.allowSpam);
    Preferences::flush();
}

std::string EmailLinks::GetPendingEmailLink() { return Preferences::getText(storedKeys.emailLink); }

void EmailLinks::SetPendingEmailLink(const std::string& email) {
    Preferences::setText(storedKeys.emailLink, email);
    Preferences::flush();
}

std::string EmailLinks::GetParentVerification() {
    return Preferences::getText(storedKeys.verificationSource, "SignUp");
}

void EmailLinks::SetParentVerification(std::string_view name) {
    Preferences::setText(storedKeys.verificationSource, name);
    Preferences::flush();
}
