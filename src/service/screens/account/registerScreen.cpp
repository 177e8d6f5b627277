/*
 * Takes an address, asks for a mail to it and moves on to the verification, either for a login or
 * for a sign-up. One screen builds both panels, and the typed texts live in members because a new
 * layout fills its fields from them. The buttons run a precheck first, and only an address that
 * passes it starts a routine that waits behind the spinning wheel. Results are read from the
 * service's last error, which belongs to the latest attempt, so it has to be read before another
 * one begins.
 */
#include "service/screens/account/registerScreen.h"

#include "engine/platform/Device.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/SpinningWheel.h"
#include "service/screens/account/LinkRequests.h"
#include "service/screens/account/screenRegisterFull.h"
#include "service/screens/mainMenu.h"

using RegisterPanel = ServiceHub::RegisterPanel;

// May be called before the screen is shown: then only the choice is stored, and whenShown and the
// layout pick it up. On a visible screen the typed address survives the switch, so one typed for a
// sign-up reappears in the login panel.
void registerScreen::showPanel(RegisterPanel wanted) {
    panel = wanted;
    complaint.clear();
    if (isShown()) layOutAgain();
}

void registerScreen::whenShown() {
    // Depends on the panel, so showPanel has to come before the screen is shown. Only a login
    // starts with the stored address.
    typed = panel == RegisterPanel::Login ? Preferences::getText(storedKeys.typedAddress) : "";
    typedAgain.clear();
    complaint.clear();
    allowSpam = false;
}

void registerScreen::whenHidden() {
    typed.clear();
    typedAgain.clear();
}

void registerScreen::createScreenArrangement() {
    const bool isLogin = panel == RegisterPanel::Login;
    UIO_Sheet& sheet =
        createSheet(isLogin ? "Account/LogInTitle" : "Account/SignUpTitle", {.onBack = [this] { goBackHandler(); }});
    if (isLogin)
        buildLogin(sheet);
    else
        buildSignUp(sheet);
    sheet.settle();
    // Comes after the panel is built, because it reads the new fields to set the state of the new
    // button.
    refresh();
}

void registerScreen::goBackHandler() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    dismiss();
}

void registerScreen::refresh() {
    // An empty confirmation counts as good, because the login panel builds no such field.
    const bool isGood = email->isValid() && (!confirmation || confirmation->isValid());
    go->setInteractable(isGood);
}

// logging in

void registerScreen::buildLogin(UIO_Sheet& sheet) {
    addText(sheet, Translation::GetTranslation("Account/LogInInfo"));
    email = EmailField::addTo(sheet, {.screen = "Login", .complaint = complaint}, typed);
    email->onChange = [this] {
        typed = email->text();
        // The complaint was about the old text, so an edit drops it and the next layout does not
        // bring it back.
        complaint.clear();
        refresh();
    };
    // Submitting from the keyboard goes past the button, so it has to ask whether the button is
    // active.
    email->input().onSubmit = [this](const std::string&) {
        if (go->isInteractable()) login();
    };
    go = addButton(
        sheet.foot(), "Account/LogIn", "action_login", [this] { login(); }, Palette::gcol_btnOrange);
    addButton(sheet.foot(), "Account/CreateAccount", "goto_signup", [this] { createAccount(); });
}

void registerScreen::createAccount() {
    // screenRegisterFull reads this preference when it is shown, so it is written before that
    // screen opens.
    Preferences::setText(storedKeys.typedAddress, typed);  // it need not be typed again
    mainMenu::Instance()->open<screenRegisterFull>();
}

void registerScreen::login() {
    // True means that the address is refused. The attempt is still counted and reported, but no
    // request is sent.
    if (theService().PrecheckLogin(typed)) {
        reportLogin();
        complain();
        return;
    }
    Preferences::setText(storedKeys.typedAddress, typed);
    startRoutine(*this, signIn(typed));
}

// The address is passed by value, because whenHidden clears typed and the routine may still be
// waiting then.
Routine registerScreen::signIn(std::string address) {
    const Task<void> request = requestLink(address, true, false);
    mainMenu::Instance()->screen<SpinningWheel>().waitFor(request);
    co_await request;
    reportLogin();
    // The order matters: if goToVerification returns true, nothing else runs. Otherwise complain
    // tries to show the error beside the address, and only an error it has no text for goes to
    // SetupLastAuthError.
    if (!goToVerification("Login") && !complain()) theService().SetupLastAuthError();
}

// The field receives its complaint when it is built, so showing a new one takes a new layout.
// Without a complaint the layout is left alone and false is returned.
bool registerScreen::complain() {
    complaint = complaintAboutAddress();
    if (!complaint.empty()) layOutAgain();
    return !complaint.empty();
}

void registerScreen::reportLogin() {
    mainMenu& hub = *mainMenu::Instance();
    const AuthError code = theService().GetLastErrorCode();
    const bool isGood = code == AuthError::None;
    // The count includes this attempt and is reset only after the event is sent. After two
    // failures a success is reported as attempt 3, and the next attempt is 1 again. The hub's own
    // counter is not reset here.
    EmitEvent(ServiceEvents::login_attempt{
        .auth_error_code = static_cast<int>(code),
        .auth_error_message = std::string(nameOf(code)),
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_success = isGood,
        .number_of_login_attempts = ++loginAttempts,
    });
    ++hub.m_numberOfLoginAttempts;
    if (!isGood) return;
    loginAttempts = 0;
    hub.m_is_login_succeed = true;
    hub.m_is_automatic_login = false;
}

// signing up

void registerScreen::buildSignUp(UIO_Sheet& sheet) {
    addText(sheet, Translation::GetTranslation("Account/SignUpInfo"));
    email = EmailField::addTo(sheet, {.screen = "SignUp"}, typed);
    // Valid only while it equals the first address, so its verdict can change without an edit of
    // its own.
    confirmation = EmailField::addTo(sheet,
                                     {.screen = "SignUp",
                                      .element_id = "email_reenter_input",
                                      .placeholder = "Account/EmailAgain",
                                      .isValid = [this](std::string_view text) { return text == email->text(); }},
                                     typedAgain);
    email->input().next = &confirmation->input();
    email->onChange = [this] {
        typed = email->text();
        // An edit of the first address can make the second wrong or right again, so it is checked
        // anew. While its verdict is Unknown it is left alone and not judged early.
        if (confirmation->validity() != EmailField::Validity::Unknown) confirmation->check();
        refresh();
    };
    confirmation->onChange = [this] {
        typedAgain = confirmation->text();
        refresh();
    };
    addNewsToggle(sheet, email->input().w(), allowSpam);
    addSmallPrint(sheet);
    go = addButton(
        sheet.foot(), "Account/SignUp", "action_signup", [this] { signup(); }, Palette::gcol_btnOrange);
    addButton(sheet.foot(), "Account/HaveAccount", "action_login", [this] { showPanel(RegisterPanel::Login); });
}

void registerScreen::addSmallPrint(UIO_Sheet& sheet) {
    mainMenu& hub = *mainMenu::Instance();
    const ServiceSettings::Links& links = ServiceSettings::get().links;
    // Both handlers hold references, so the hub and the settings must outlive the buttons.
    const auto openPrivacy = [&hub, &links] {
        EmitEvent(ServiceEvents::privacy_clicked{.number_of_privacy_clicks = ++hub.m_numberOfPrivacyClicks});
        Device::openLink(links.privacy);
    };
    const auto openTerms = [&hub, &links] {
        EmitEvent(ServiceEvents::terms_clicked{.number_of_terms_clicks = ++hub.m_numberOfTermsClicks});
        Device::openLink(links.agreement);
    };
    std::vector<HubButton> buttons;
    // A link that is empty in the settings gets no button.
    if (!links.privacy.empty()) buttons.push_back({"Account/Privacy", "goto_privacy", openPrivacy});
    if (!links.agreement.empty()) buttons.push_back({"Account/Terms", "goto_terms", openTerms});
    addButtons(sheet, buttons);
}

void registerScreen::signup() {
    bool isGood = true;
    // The loop goes on after a refusal so that both fields can be marked in one go. Two refused
    // addresses also make two reports, and one is enough to stop the request.
    for (const Ref<EmailField>& field : {email, confirmation}) {
        if (!theService().PrecheckLogin(field->text())) continue;
        reportSignup(signupAttempts, allowSpam);
        field->markWrong();
        isGood = false;
    }
    if (isGood) startRoutine(*this, signUp(typed));
}

Routine registerScreen::signUp(std::string address) {
    mainMenu& hub = *mainMenu::Instance();
    const Task<void> request = requestLink(address, false, allowSpam);
    hub.screen<SpinningWheel>().waitFor(request);
    co_await request;
    corvellPlusSystem& service = theService();
    // A known address gets a notice of its own, but the routine does not end there: the attempt is
    // reported like the others.
    if (service.GetLastErrorCode() == AuthError::EmailAlreadyInUse) {
        LastErrorShown::setTerm("Account/EmailUsedPrompt");
        hub.showNotice({.title = Translation::GetTranslation("Account/EmailUsedTitle"),
                        .text = Translation::GetTranslation("Account/EmailUsedPrompt"),
                        .ok = Translation::GetTranslation("Account/Ok"),
                        .onOk = [&hub] { hub.closeNotice(); },
                        .type = "error",
                        .context = "email_already_used"});
    }
    service.SetupLastAuthError();
    reportSignup(signupAttempts, allowSpam);
    goToVerification("SignUp");
}
