/*
 * Offers the ways into an account and finds out whether the service can be reached. whenShown
 * sends a request, whose end sets isOffline, and createScreenArrangement chooses its text by that.
 * Only a failed request causes a new layout.
 */
#include "service/screens/account/landingScreen.h"

#include "engine/net/Http.h"
#include "service/screens/DebugMenu.h"
#include "service/screens/mainMenu.h"

namespace {

// An empty function name asks for the bare address of the service; if that is empty, no service is
// set up.
bool hasService() { return !CloudFunctions::GetFunctionUrl("").empty(); }

}  // namespace

void landingScreen::whenShown() {
    isOffline = false;
    if (!hasService()) return;
    constexpr float patience = 5.0f;  // seconds
    const HttpRequest knock{.address = CloudFunctions::GetFunctionUrl(""), .timeoutSeconds = patience};
    askWeb(knock).onEnd(*this, [this](const Task<HttpReply>& answer) {
        isOffline = !answer.hasSucceeded();  // whatever it says, somebody is there
        // The answer can take up to five seconds, and the player may have left the screen by then.
        if (isOffline && isShown()) layOutAgain();
    });
}

void landingScreen::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/LandingTitle", {.onBack = [this] { goBackHandler(); }});
    const std::string_view info = isOffline ? "Account/NoNet" : "Account/LandingInfo";
    // A missing service is told before a missing connection. Only the former disables the login
    // below; when offline it can still be pressed.
    addText(sheet, Translation::GetTranslation(hasService() ? info : "Account/NoService"));

    UIO_TextButton& login =
        addButton(sheet.foot(), "Account/LogIn", "goto_login", SignIn::ShowLogin, Palette::gcol_btnOrange);
    login.setInteractable(hasService());
    if (theService().IsRegistrationApp()) addButton(sheet.foot(), "Account/SignUp", "goto_signup", SignIn::ShowSignUp);
    addButton(sheet.foot(), "Account/Inbox", "", mainMenu::openInbox);
    sheet.settle();
    DebugMenu::addButtonTo(*this);
}

void landingScreen::goBackHandler() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    dismiss();
}
