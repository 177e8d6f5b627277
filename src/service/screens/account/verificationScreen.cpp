/*
 * Finishes a login or a sign-up, either with a typed code or with an opened link. checkCode trades
 * the code for a link, onStep picks up an opened one, and both paths meet in awaitSignIn, which
 * ends in finishSignIn or finishFailure. isBusy keeps the two paths from overlapping, and mode
 * remembers which one is running, for the events and for the choice of notice. EmailLinks supplies
 * the pending address and the name of the screen that began it all.
 */
#include "service/screens/account/verificationScreen.h"

#include <fmt/format.h>

#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/SmallWidgets.h"
#include "service/screens/SpinningWheel.h"
#include "service/screens/account/LinkRequests.h"
#include "service/screens/mainMenu.h"

namespace {

constexpr int codeLength = 4;

bool isSignUp() {
    // These names must match what the sign-up screens pass to goToVerification. "Login" is not
    // among them and counts as coming back.
    const std::string source = EmailLinks::GetParentVerification();
    return source == "SignUp" || source == "screenRegisterFull";
}

// Whether he wants news of the company; none: he only comes back.
std::optional<bool> wishForNews() { return isSignUp() ? EmailLinks::wishForNews() : std::nullopt; }

}  // namespace

void verificationScreen::whenShown() {
    typed.clear();
    wasResent = isBusy = false;
    EmitEvent(ServiceEvents::verification_screen_shown{
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_from_loading = theService().GetFromLoading() != 0,
        .verification_login_or_signup = EmailLinks::GetParentVerification(),
    });
}

void verificationScreen::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/VerifyTitle", {.onBack = [this] { goBackHandler(); }});
    // His address, his wishes and the code; whoever comes back has no wishes.
    auto* progress = createCustomObject<stepsBar>("progress");
    progress->build(isSignUp() ? 3 : 2, isSignUp() ? 2 : 1);
    sheet.body().add(*progress);
    addText(sheet, Translation::GetTranslation("Account/VerifyInfo"));
    auto* address = createCustomObject<UIO_RichText>("address");
    address->setText(
        EmailLinks::GetPendingEmailLink(),
        {.color = Palette::gcol_btnOrange, .width = sheet.body().width, .align = TextAlign::Center, .isPlain = true});
    sheet.body().add(*address);

    boxes = createCustomObject<UIO_CodeBoxes>("code");
    boxes->build(codeLength, sheet.scroll());
    // The letters are put back before the handlers are set, so a complete code that returns with a
    // new layout is not sent for checking again.
    boxes->add(typed);
    boxes->onChange = [this](const std::string& code) { typed = code; };
    boxes->onComplete = [this](const std::string& code) {
        typed = code;
        onCodeVerify();
    };
    // Builds a handler for one action. The letters are counted when the event happens, not here:
    // after two letters it sends "pass_code_2". The action is kept as a view, so it has to be a
    // literal or something else that lasts.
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
    // A code completed while another attempt is running is ignored.
    if (isBusy) return;
    ServiceAnalytics::SendInteractionAnalyticsButton("action_verify");
    startRoutine(*this, checkCode(EmailLinks::GetPendingEmailLink(), typed));
}

// Both texts are copies, because the boxes can change typed while the answer is awaited.
Routine verificationScreen::checkCode(std::string email, std::string code) {
    mainMenu& hub = *mainMenu::Instance();
    corvellPlusSystem& service = theService();
    mode = "CodePass";
    isBusy = true;
    const Task<std::string> link = service.GetLinkCode(email, code);
    hub.screen<SpinningWheel>().waitFor(link);
    co_await link;

    const AuthError error = service.GetLastErrorCode();
    // The link is read only if there was no error, and it must be accepted as well. On this path
    // isBusy stays set, and awaitSignIn clears it.
    if (error == AuthError::None && service.ProcessEmailLink(link.value())) {
        hub.SendLoginFunnelAnalytic();
        co_return co_await awaitSignIn();
    }
    // From here on the attempt has failed, and the player may try another code.
    isBusy = false;
    if (error == AuthError::WrongPassword) {
        report(false, AuthError::None, "Wrong Password");
        co_return showInvalidCode(false);
    }
    // No error at this point means that a link came but was not accepted, hence "Invalid Code";
    // other errors are reported as "Task Error". A cancelled request is reported too, but shows no
    // banner.
    report(false, AuthError::None, error == AuthError::None ? "Invalid Code" : "Task Error");
    if (!link.wasCancelled()) hub.playErrorBanner();
}

// the link, typed or opened

void verificationScreen::onStep() {
    // A link opened during another attempt is not taken up now; a later step can do so once isBusy
    // is cleared.
    if (theService().IsEmailLink() && !isBusy) startRoutine(*this, openLink());
}

Routine verificationScreen::openLink() {
    const bool hasBegun = theService().ProcessEmailLinkFromDeepLink();
    // Forgotten at once, whether it was accepted or not and before anything is awaited, so that
    // the next step does not start the same link again.
    theService().ResetEmailLink();
    if (!hasBegun) co_return;
    mode = "DeepLink";
    co_await awaitSignIn();
}

Routine verificationScreen::awaitSignIn() {
    isBusy = true;
    const Task<void> signIn = theService().signInByLink();
    mainMenu::Instance()->screen<SpinningWheel>().waitFor(signIn);
    co_await signIn;
    // Cleared before the outcome is handled, so that after a failure the player can try again.
    isBusy = false;
    if (signIn.hasSucceeded())
        finishSignIn();
    else
        finishFailure(theService().GetLastErrorCode());
}

// The order counts here: the report and the wish for news both read EmailLinks, so they come
// before ResetEmailLinkKey, and the screens are reset last.
void verificationScreen::finishSignIn() {
    corvellPlusSystem& service = theService();
    mainMenu& hub = *mainMenu::Instance();
    SignIn::SetHasSignedOut(false);
    service.announceLogin();
    if (service.IsRegistrationApp())
        SignIn::UpdateCredentials(SignIn::GetFirebaseUserEmail(), SignIn::GetCurrentUserId());
    report(true, AuthError::None, "");
    // Some back ends tell only now that his address had an account; then he keeps what he said before.
    if (const std::optional<bool> wish = wishForNews(); wish && !SignIn::hadAccount())
        SignIn::SetCustomClaims({.allow_spam = wish});
    EmailLinks::ResetEmailLinkKey();
    hub.m_is_automatic_login = false;
    service.ResetScreens();
    if (service.IsRegistrationApp())
        hub.ResetScreens();
    else
        hub.ToHubScreen(false);
}

// Every failure is reported, even one the player caused by cancelling, which then shows nothing.
// InvalidActionCode gets a notice that fits the path: an opened link is said to be over, a typed
// code to be invalid. Other errors get the banner.
void verificationScreen::finishFailure(AuthError code) {
    report(false, code, nameOf(code));
    if (theService().signInByLink().wasCancelled()) return;  // by the player
    if (code != AuthError::InvalidActionCode)
        mainMenu::Instance()->playErrorBanner();
    else if (mode == "DeepLink")
        mainMenu::showLinkIsOver();
    else
        showInvalidCode(true);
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

// With backKeyCancels the back key closes the notice just as the button does; without it there is
// no cancel handler, and only the button is given one.
void verificationScreen::showInvalidCode(bool backKeyCancels) {
    LastErrorShown::setTerm("Account/InvalidCodeBody");
    const std::function<void()> close = [] { mainMenu::Instance()->closeNotice(); };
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
    const std::optional<bool> wish = wishForNews();  // it is asked for as the first time
    // The test is whether there is a wish, not what it says. A wish of false still asks for a
    // sign-up, without news; no wish at all asks for a login.
    const Task<void> request = requestLink(EmailLinks::GetPendingEmailLink(), !wish, wish.value_or(false));
    hub.screen<SpinningWheel>().waitFor(request);
    co_await request;
    const std::string& error = theService().GetLastError();
    if (error.empty()) {
        // Set before the new layout, which adds the line about the sent mail because of it. The
        // line stays until the screen is shown afresh.
        wasResent = true;
        layOutAgain();
    } else if (error.find("TOO_MANY_ATTEMPTS_TRY_LATER") != std::string::npos) {
        showInvalidCode(false);
    } else if (!request.wasCancelled()) {
        hub.playErrorBanner();
    }
}

void verificationScreen::onLogOut() {
    if (isBusy) return;  // too late
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    theService().SignOut(false, false, "cancel verification");
    theService().LogoutMaster();
    dismiss();
}
