/*
 * Gets a player to the verification with one address, whether he is new or not. The button stores
 * the address and starts signUpOrIn, which tries a sign-up first and asks for a login if that is
 * refused. Both requests leave their result in the service's last error, so the first result must
 * be copied before the second request starts.
 */
#include "service/screens/account/screenRegisterFull.h"

#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/core/EmailAddress.h"
#include "service/screens/SpinningWheel.h"
#include "service/screens/account/LinkRequests.h"
#include "service/screens/mainMenu.h"

void screenRegisterFull::whenShown() {
    // The address typed on registerScreen arrives here through the preferences.
    typed = Preferences::getText(storedKeys.typedAddress);
    allowSpam = false;
}

void screenRegisterFull::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/SignUpTitle", {.onBack = [this] { goBackHandler(); }});
    addText(sheet, Translation::GetTranslation("Account/RegisterInfo"));
    EmailField& email = EmailField::addTo(sheet, {.screen = "Register"}, typed);
    addNewsToggle(sheet, email.input().w(), allowSpam);
    if (!theService().IsRegistrationApp()) addText(sheet, Translation::GetTranslation("Account/GetTheApp"));

    UIO_TextButton& go = addButton(
        sheet.foot(), "Account/CreateAccount", "action_signup", [this] { create(); }, Palette::gcol_btnOrange);
    go.setInteractable(email.isValid());
    email.onChange = [this, &email, &go] {
        typed = email.text();
        go.setInteractable(email.isValid());
    };
    sheet.settle();
}

void screenRegisterFull::goBackHandler() { dismiss(); }

void screenRegisterFull::create() {
    // A text that is no plain address is dropped without a message, and nothing is stored or sent.
    if (!isPlainAddress(typed)) return;
    Preferences::setText(storedKeys.typedAddress, typed);
    startRoutine(*this, signUpOrIn(typed));
}

Routine screenRegisterFull::signUpOrIn(std::string email) {
    SpinningWheel& wheel = mainMenu::Instance()->screen<SpinningWheel>();
    corvellPlusSystem& service = theService();
    const Task<void> signUp = requestLink(email, false, allowSpam);
    wheel.waitFor(signUp);
    co_await signUp;
    reportSignup(signupAttempts, allowSpam);
    // Kept because the login request below replaces the last error.
    const AuthError refusal = service.GetLastErrorCode();
    if (refusal == AuthError::EmailAlreadyInUse || service.wasRefused()) {
        EmailLinks::forgetWishForNews();  // he has an account, it seems, and said there what he wants
        const Task<void> signIn = requestLink(email, true, false);
        wheel.waitFor(signIn);
        co_await signIn;
        if (service.GetLastErrorCode() == AuthError::UserNotFound) {  // he is new, and was refused for another reason
            // Puts the reason of the sign-up back, so that the last error does not end up as
            // UserNotFound, which says nothing about why the sign-up failed.
            service.ForceLastError(refusal);
            co_return mainMenu::Instance()->playErrorBanner();
        }
    }
    // Reached after a sign-up that was not refused, and after a login request with any result but
    // UserNotFound.
    service.SetupLastAuthError();
    goToVerification("screenRegisterFull");
}
