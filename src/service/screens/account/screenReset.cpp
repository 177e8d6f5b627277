/*
 * Takes an address, asks the service for a reset mail and shows the outcome on the same screen.
 * isSent chooses the layout: a form with a send button, or only the text that the mail is on its
 * way. Both a refused precheck and an answered request end in showOutcome.
 */
#include "service/screens/account/screenReset.h"

#include "service/screens/SpinningWheel.h"
#include "service/screens/account/LinkRequests.h"
#include "service/screens/mainMenu.h"

void screenReset::whenShown() {
    typed.clear();
    complaint.clear();
    isSent = false;
}

void screenReset::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/ResetTitle", {.onBack = [this] { goBackHandler(); }});
    addText(sheet, Translation::GetTranslation(isSent ? "Account/ResetSent" : "Account/ResetInfo"));
    if (!isSent) {
        EmailField& email = EmailField::addTo(sheet, {.screen = "Reset", .complaint = complaint}, typed);
        email.onChange = [this, &email] {
            typed = email.text();
            complaint.clear();
        };
        addButton(
            sheet.foot(), "Account/ResetSend", "action_reset", [this] { send(); }, Palette::gcol_btnOrange);
    }
    sheet.settle();
}

void screenReset::goBackHandler() {
    dismiss();
    SignIn::ShowLogin();
}

void screenReset::send() {
    // True means that the address was refused, so the outcome is known without a request.
    if (theService().PrecheckLogin(typed))
        showOutcome();
    else
        startRoutine(*this, askForLink(typed));
}

// Reads the last error, so it has to follow the attempt directly. Refused addresses count as
// attempts too. An error that is not about the address leaves the form as it is.
void screenReset::showOutcome() {
    ++mainMenu::Instance()->m_numberOfResetPswdAttempts;
    isSent = theService().GetLastErrorCode() == AuthError::None;
    complaint = complaintAboutAddress();
    if (isSent || !complaint.empty()) layOutAgain();
}

Routine screenReset::askForLink(std::string email) {
    corvellPlusSystem& service = theService();
    const Task<void> request =
        service.IsRegistrationApp() ? service.ResetEmailPassword(email) : service.ResetEmailPasswordClient(email);
    mainMenu::Instance()->screen<SpinningWheel>().waitFor(request);
    co_await request;
    service.SetupLastAuthError();
    showOutcome();
}
