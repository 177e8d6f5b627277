/*
 * Shows the address of the signed-in player, the company's links, and the ways to log out or
 * delete the account. Logging out takes one confirmation. Deletion runs through confirmDeletion,
 * checkAddress and deleteAccount, each started by the positive answer to the one before, and the
 * last looks at the protected list before it asks the service. The notices belong to the hub, so
 * their handlers close them there.
 */
#include "service/screens/account/screenProfile.h"

#include "engine/resources/LowerCase.h"
#include "service/backend/ServiceSettings.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/DebugMenu.h"
#include "service/screens/SmallWidgets.h"
#include "service/screens/account/CompanyLinks.h"
#include "service/screens/account/landingScreen.h"
#include "service/screens/account/popupDeleteAccount.h"
#include "service/screens/creditsScreen.h"
#include "service/screens/mainMenu.h"

namespace {

// Giving up at the first question and giving up at the typed address send the same event, so the
// two cannot be told apart by it.
void report(bool isCanceled, bool isSuccessful) {
    EmitEvent(ServiceEvents::deleting_user_popup{.is_canceled_by_user = isCanceled, .is_succesful = isSuccessful});
}

void closeNotice() { mainMenu::Instance()->closeNotice(); }

// Accounts for trials, which nobody may delete.
bool isProtected(const std::string& email) {
    // Only the player's address is lowered here, so the entries in the settings must already be in
    // lower case to match.
    const std::string address = lowerCase(email);
    // This view is a working copy that the loop eats up from the front, while the settings stay as
    // they are. With "one,two" the first round compares "one" and the second "two". An empty list
    // protects nobody.
    std::string_view list = ServiceSettings::get().protectedAccounts;
    while (!list.empty())
        if (takeUpTo(',', list) == address) return true;
    return false;
}

}  // namespace

void screenProfile::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Account/ProfileTitle", {.onBack = [this] { goBackHandler(); }});
    auto* address = createCustomObject<UIO_RichText>("address");
    address->setText(
        SignIn::GetFirebaseUserEmail(),
        {.color = Palette::gcol_btnOrange, .width = sheet.body().width, .align = TextAlign::Center, .isPlain = true});
    sheet.body().add(*address);

    std::vector<HubButton> buttons = companyLinks("profile");
    buttons.push_back({"Account/Credits", "goto_credits", [] { mainMenu::Instance()->openPopup<creditsScreen>(); }});
    buttons.push_back({"Account/Inbox", "", mainMenu::openInbox});
    addButtons(sheet, buttons);
    UIO_RichText& version = addText(sheet, customerSupportButton::versionNumber());
    onClick(version, DebugMenu::UiViewUserDump, {.growth = 1.0f});

    addButton(
        sheet.foot(), "Account/LogOut", "action_logout", [this] { confirmLogout(); }, Palette::gcol_btnOrange);
    addButton(
        sheet.foot(), "Account/Delete", "action_delete", [this] { confirmDeletion(); }, Palette::gcol_uiRed);
    sheet.settle();
    DebugMenu::addButtonTo(*this);
}

void screenProfile::goBackHandler() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    dismiss();
}

void screenProfile::confirmLogout() {
    LastErrorShown::setTerm("Account/LogOutPrompt");
    mainMenu::Instance()->showNotice({
        .title = Translation::GetTranslation("Account/LogOutInfo"),
        .text = Translation::GetTranslation("Account/LogOutPrompt"),
        .ok = Translation::GetTranslation("Account/Yes"),
        .cancel = Translation::GetTranslation("Account/Cancel"),
        .onOk =
            [] {
                // The order matters: the sign-out comes first, then the screens are reset, and
                // landingScreen opens last so that the reset does not touch it.
                theService().SignOut(false, true, "");
                theService().LogoutMaster();
                theService().ResetScreens();
                mainMenu::Instance()->open<landingScreen>();
            },
        .onCancel = closeNotice,
        .type = "input",
        .context = "logout_confirm",
    });
}

// Deletion: he is asked, types his address, and only then it happens.

void screenProfile::confirmDeletion() {
    LastErrorShown::setTerm("Account/DeletePrompt");
    mainMenu::Instance()->showNotice({
        .title = Translation::GetTranslation("Account/DeleteInfo"),
        .text = Translation::GetTranslation("Account/DeletePrompt"),
        .ok = Translation::GetTranslation("Account/Yes"),
        .cancel = Translation::GetTranslation("Account/Cancel"),
        .onOk =
            [this] {
                // The question has to go before checkAddress pushes the next window.
                closeNotice();
                checkAddress();
            },
        .onCancel =
            [] {
                // Only a refusal is reported here. After a yes, the outcome depends on the steps
                // that follow.
                report(true, false);
                closeNotice();
            },
        .type = "input",
        .context = "delete_user_confirm",
    });
}

void screenProfile::checkAddress() {
    // The popup dismisses itself before it runs either callback, so neither has to close it. The
    // first one uses this screen, which must therefore still exist when the address is confirmed.
    mainMenu::Instance()->screen<popupDeleteAccount>().ShowPopup(
        [this] { deleteAccount(); }, [] { report(true, false); }, "input", "delete_user_verify");
}

void screenProfile::deleteAccount() {
    // Checked at the last step, so the owner of a protected account goes through both questions
    // before he is turned down. The return leaves before the wheel is shown and before the service
    // is asked.
    if (isProtected(SignIn::GetFirebaseUserEmail())) {
        // This message is not translated, so it is recorded as a text and not as a term.
        LastErrorShown::setText("CANNOT_DELETE_PROTECTION");
        return mainMenu::Instance()->showNotice(
            {.title = "Protected Account",
             .text = "This test account is protected against deletion. Please, do NOT try again later.",
             .ok = Translation::GetTranslation("Account/Ok"),
             .onOk = closeNotice,
             .type = "error",
             .context = "delete_user_protection"});
    }
    mainMenu& hub = *mainMenu::Instance();
    // The wheel is not tied to a task here, so both callbacks have to take it away. They hold the
    // hub and not this screen, and so do not need the screen when the answer comes.
    hub.ShowSpinningWheel(true);
    theService().DeleteAccount(
        [&hub] {
            hub.ShowSpinningWheel(false);
            theService().ResetScreens();
        },
        [&hub](const std::string&) {  // he stays signed in, and may try again
            hub.ShowSpinningWheel(false);
            hub.playErrorBanner();
        });
}
