#include "service/screens/account/landingScreen.h"

#include "service/screens/DebugMenu.h"
#include "service/screens/mainMenu.h"

namespace {

// Why nobody can get in now; empty when he can.
std::string_view obstacle() {
    const corvellPlusSystem& service = theService();
    if (CloudFunctions::GetFunctionUrl("").empty()) return "Account/NoService";
    const bool isOffline = service.backend().remoteValues->lastFetch().status == RemoteFetch::Status::Failure;
    return isOffline ? "Account/NoNet" : "";
}

}  // namespace

void landingScreen::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/LandingTitle", {.onBack = [this] { goBackHandler(); }});
    const std::string_view why = obstacle();
    addText(sheet, Translation::GetTranslation(why.empty() ? "Account/LandingInfo" : why));

    UIO_TextButton& login =
        addButton(sheet.foot(), "Account/LogIn", "goto_login", SignIn::ShowLogin, Palette::gcol_btnOrange);
    login.setInteractable(why != "Account/NoService");
    if (theService().IsRegistrationApp()) addButton(sheet.foot(), "Account/SignUp", "goto_signup", SignIn::ShowSignUp);
    addButton(sheet.foot(), "Account/Inbox", "", mainMenu::openInbox);
    sheet.settle();
    DebugMenu::addButtonTo(*this);
}

void landingScreen::goBackHandler() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    theService().PopScreen();
}
