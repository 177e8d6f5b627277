/*
 * Holds the steps that several screens take around a request for an e-mail with a code.
 * requestLink starts it; goToVerification, complaintAboutAddress and reportSignup then read the
 * outcome from the service's last error. They must therefore run after the request has ended, and
 * before another one replaces that error.
 */
#include "service/screens/account/LinkRequests.h"

#include "framework/widgets/UIO_Toggle.h"
#include "service/screens/account/verificationScreen.h"
#include "service/screens/mainMenu.h"

Task<void> requestLink(const std::string& email, bool checkEmail, bool allowSpam) {
    corvellPlusSystem& service = theService();
    return service.IsRegistrationApp() ? service.SendEmailLink(email, checkEmail, allowSpam)
                                       : service.SendEmailLinkClient(email, checkEmail, allowSpam);
}

bool goToVerification(std::string_view source) {
    corvellPlusSystem& service = theService();
    // After any error nothing is changed and no screen is opened, so the caller can stay and show
    // its complaint.
    if (service.GetLastErrorCode() != AuthError::None) return false;
    EmailLinks::SetParentVerification(source);
    service.SetFromLoading(0);
    mainMenu::Instance()->open<verificationScreen>();
    return true;
}

std::string complaintAboutAddress() {
    // A refusal comes first, whatever the error code says. Otherwise only errors of the type email
    // give a text; an empty string means that there is nothing to complain about.
    if (theService().wasRefused()) return Translation::GetTranslation("Account/Refused");
    const AuthError code = theService().GetLastErrorCode();
    const bool isAboutAddress =
        code != AuthError::None && AuthErrors::GetErrorType(code) == AuthErrors::ErrorType::email;
    return isAboutAddress ? AuthErrors::GetHumanErrorMessage(code) : "";
}

// Counts this attempt before reporting it, and a success sets the caller's count back. Two
// failures and a success are reported as 1, 2 and 3, and the next attempt is 1 again. The hub's
// own counters only rise here.
void reportSignup(int& attempts, bool allowSpam) {
    mainMenu& hub = *mainMenu::Instance();
    const AuthError code = theService().GetLastErrorCode();
    const bool isGood = code == AuthError::None;
    EmitEvent(ServiceEvents::signup_attempt{
        .allow_spam = allowSpam,
        .auth_error_code = static_cast<int>(code),
        .auth_error_message = std::string(nameOf(code)),
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_success = isGood,
        .number_of_privacy_clicks = hub.m_numberOfPrivacyClicks,
        .number_of_signup_attempts = ++attempts,
        .number_of_terms_clicks = hub.m_numberOfTermsClicks,
    });
    ++hub.m_numberOfSignupAttempts;
    if (!isGood) return;
    attempts = 0;
    ++hub.m_numberOfSignUpSuccess;
}

void addNewsToggle(UIO_Sheet& sheet, float width, bool& allowSpam) {
    auto* news = sheet.uiScreen()->createCustomObject<UIO_Toggle>("news");
    news->build(Translation::GetTranslation("Account/AllowNews"), width, sheet.scroll());
    news->setOn(allowSpam);
    // The toggle writes straight into the caller's variable, which must live at least as long as
    // the toggle: a member of the screen, not a local.
    news->onChange = [&allowSpam](bool isOn) { allowSpam = isOn; };
    sheet.body().add(*news);
}
