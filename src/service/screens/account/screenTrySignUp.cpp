/*
 * Offers a sign-up or a login, and lets the player go back only if registration is not compulsory.
 * That one condition is asked in whenShown, in the layout and in goBackHandler, and the three must
 * agree.
 */
#include "service/screens/account/screenTrySignUp.h"

#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/screens/account/CompanyLinks.h"
#include "service/screens/mainMenu.h"

void screenTrySignUp::whenShown() {
    if (!ServiceAnalytics::IsForceRegistration()) return;
    // Only a compulsory gate is counted. The counter is raised first, so the stored number
    // includes this showing.
    Preferences::setInt(storedKeys.totalGatesShown, ++mainMenu::Instance()->m_total_forced_gates_shown);
}

void screenTrySignUp::createScreenArrangement() {
    const bool isCompulsory = ServiceAnalytics::IsForceRegistration();
    // An empty handler leaves a compulsory gate without a way back on the sheet; goBackHandler has
    // to block the back key separately.
    UIO_Sheet& sheet =
        createSheet("Account/GateTitle", {.onBack = isCompulsory ? std::function<void()>() : [this] { hide(); }});
    addText(sheet, Translation::GetTranslation("Account/GateInfo"));
    std::vector<HubButton> buttons = companyLinks("gate");
    buttons.push_back({"Account/Inbox", "", mainMenu::openInbox});
    addButtons(sheet, buttons);
    addButton(
        sheet.foot(), "Account/SignUp", "goto_signup", [this] { leaveFor(SignIn::ShowSignUp); },
        Palette::gcol_btnOrange);
    addButton(sheet.foot(), "Account/LogIn", "goto_login", [this] { leaveFor(SignIn::ShowLogin); });
    sheet.settle();
}

void screenTrySignUp::goBackHandler() {
    if (!ServiceAnalytics::IsForceRegistration()) hide();
}

void screenTrySignUp::leaveFor(void (*next)()) {
    next();
    hide();
}
