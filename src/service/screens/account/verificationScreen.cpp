#include "service/screens/account/verificationScreen.h"

#include <fmt/format.h>

#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/account/LinkRequests.h"
#include "service/screens/mainMenu.h"

namespace {

constexpr int codeLength = 4;

// The player creates an account, and has said whether he wants news of the company.
bool isSignUp() {
    const std::string source = EmailLinks::GetParentVerification();
    return source == "SignUp" || source == "screenRegisterFull";
}
bool allowsNews() { return Preferences::getInt(storedKeys.allowSpam) == 1; }

}  // namespace

void verificationScreen::whenShown() {
    typed.clear();
    wasResent = isChecking = isSigningIn = false;
    EmitEvent(ServiceEvents::verification_screen_shown{
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_from_loading = theService().GetFromLoading() != 0,
        .verification_login_or_signup = EmailLinks::GetParentVerification(),
    });
}

void verificationScreen::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/VerifyTitle", {.onBack = [this] { goBackHandler(); }});
    addText(sheet, Translation::GetTranslation("Account/VerifyInfo"));
    auto* address = createCustomObject<UIO_RichText>("address");
    address->setText(
        EmailLinks::GetPendingEmailLink(),
        {.color = Palette::gcol_btnOrange, .width = sheet.body().width, .align = TextAlign::Center, .isPlain = true});
    sheet.body().add(*address);

    boxes = createCustomObject<UIO_CodeBoxes>("code");
    boxes->build(codeLength, sheet.scroll());
    boxes->add(typed);
    boxes->onChange = [this](const std::string& code) { typed = code; };
    boxes->onComplete = [this](const std::string& code) {
        typed = code;
        onCodeVerify();
    };
    const auto report = [this](std::string_view action) {
        return [this, action](EditReason reason) {
            ServiceAnalytics::SendInteractionAnalytics(
                "Verification", "input", fmt::format("pass_code_{}", boxes->letterCount()), action, nameOf(reason));
        };
    };
    boxes->keyboard().onBeginEdit = report("begin_edit");
    boxes->keyboard().onEndEdit = report("end_edit");
    sheet.body().add(*boxes);

    if (wasResent) addText(sheet, Translation::GetTranslation("Account/EmailSent"));
    addButton(sheet.foot(), "Account/Resend", "action_resend", [this] { onClicResendEmail(); });
    sheet.settle();
}

// the code

void verificationScreen::onCodeVerify() {
    if (isChecking || isSigningIn) return;
    ServiceAnalytics::SendInteractionAnalyticsButton("action_verify");
    startRoutine(*this, checkCode(EmailLinks::GetPendingEmailLink(), typed));
}

Routine verificationScreen::checkCode(std::string email, std::string code) {
    mainMenu& hub = *mainMenu::Instance();
    corvellPlusSystem& service = theService();
    hub.ShowSpinningWheel(true);
    isChecking = true;
    const Task<std::string> link = service.GetLinkCode(email, code);
    co_await link;
    isChecking = false;

    const AuthError error = service.GetLastErrorCode();
    if (error == AuthError::None && service.ProcessEmailLink(link.value())) {
        hub.SendLoginFunnelAnalytic();
        co_return awaitSignIn("CodePass");
    }
    hub.ShowSpinningWheel(false);
    mode = "CodePass";
    if (error == AuthError::WrongPassword) {
        report(false, AuthError::None, "Wrong Password");
        co_return showInvalidCode(false);
    }
    report(false, AuthError::None, error == AuthError::None ? "Invalid Code" : "Task Error");
    hub.playErrorBanner();
}

// the link, typed or opened

void verificationScreen::awaitSignIn(std::string_view how) {
    mode = how;
    isSigningIn = true;
    mainMenu::Instance()->ShowSpinningWheel(true);
}

void verificationScreen::onStep() {
    corvellPlusSystem& service = theService();
    if (isSigningIn) {
        const int outcome = service.GetCodeProcessEmailLink();
        if (outcome == 1 && SignIn::isSignedIn()) return finishSignIn();
        if (outcome < 0) finishFailure();
    } else if (service.IsEmailLink() && !isChecking) {
        const bool hasBegun = service.ProcessEmailLinkFromDeepLink();
        service.ResetEmailLink();
        if (hasBegun) awaitSignIn("DeepLink");
    }
}

void verificationScreen::finishSignIn() {
    isSigningIn = false;
    corvellPlusSystem& service = theService();
    mainMenu& hub = *mainMenu::Instance();
    SignIn::SetHasSignedOut(false);
    service.announceLogin();
    if (service.IsRegistrationApp())
        SignIn::UpdateCredentials(SignIn::GetFirebaseUserEmail(), SignIn::GetCurrentUserId());
    report(true, AuthError::None, "");
    if (isSignUp()) SignIn::SetCustomClaims({.allow_spam = allowsNews()});
    EmailLinks::ResetEmailLinkKey();
    hub.m_is_automatic_login = false;
    hub.ShowSpinningWheel(false);
    service.ResetScreens();
    if (service.IsRegistrationApp())
        hub.ResetScreens();
    else
        hub.ToHubScreen(false);
}

void verificationScreen::finishFailure() {
    isSigningIn = false;
    mainMenu& hub = *mainMenu::Instance();
    hub.ShowSpinningWheel(false);
    const AuthError code = theService().GetLastErrorCode();
    report(false, code, nameOf(code));
    if (code == AuthError::InvalidActionCode)
        showInvalidCode(true);
    else
        hub.playErrorBanner();
}

void verificationScreen::report(bool isSuccess, AuthError code, std::string_view message) const {
    EmitEvent(ServiceEvents::verification_attempt{
        .auth_error_code = static_cast<int>(code),
        .auth_error_message = std::string(message),
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_from_loading = theService().GetFromLoading() != 0,
        .is_login_or_signup = EmailLinks::GetParentVerification(),
        .is_success = isSuccess,
        .verification_mode = std::string(mode),
    });
}

void verificationScreen::showInvalidCode(bool backKeyCancels) {
    LastErrorShown::setTerm("Account/InvalidCodeBody");
    const std::function<void()> close = [] { theService().PopScreen(); };
    mainMenu::Instance()->showNotice({.title = Translation::GetTranslation("Account/InvalidCodeTitle"),
                                      .text = Translation::GetTranslation("Account/InvalidCodeBody"),
                                      .ok = Translation::GetTranslation("Account/Ok"),
                                      .onOk = close,
                                      .onCancel = backKeyCancels ? close : nullptr,
                                      .type = "error",
                                      .context = "invalid_verification_code",
                                      .backKeyCancels = backKeyCancels});
}

// other ways on

void verificationScreen::onClicResendEmail() { startRoutine(*this, resend()); }

Routine verificationScreen::resend() {
    mainMenu& hub = *mainMenu::Instance();
    hub.ShowSpinningWheel(true);
    const Task<void> request = requestLink(EmailLinks::GetPendingEmailLink(), false, isSignUp() && allowsNews());
    co_await request;
    hub.ShowSpinningWheel(false);
    const std::string& error = theService().GetLastError();
    if (error.empty()) {
        wasResent = true;
        layOutAgain();
    } else if (error.find("TOO_MANY_ATTEMPTS_TRY_LATER") != std::string::npos) {
        showInvalidCode(false);
    } else {
        hub.playErrorBanner();
    }
}

void verificationScreen::onLogOut() {
    if (isSigningIn) return;  // too late
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    theService().SignOut(false, false, "cancel verification");
    theService().LogoutMaster();
    theService().PopScreen();
}
