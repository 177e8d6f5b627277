#include "service/screens/account/screenTrySignUp.h"

#include "engine/platform/Device.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/SmallWidgets.h"
#include "service/screens/mainMenu.h"

void screenTrySignUp::whenShown() {
    if (!ServiceAnalytics::IsForceRegistration()) return;
    Preferences::setInt("totalGatesShown", ++mainMenu::Instance()->m_total_forced_gates_shown);
}

void screenTrySignUp::createScreenArrangement() {
    const bool isCompulsory = ServiceAnalytics::IsForceRegistration();
    UIO_Sheet& sheet =
        createSheet("Account/GateTitle", {.onBack = isCompulsory ? std::function<void()>() : [this] { hide(); }});
    addText(sheet, Translation::GetTranslation("Account/GateInfo"));
    const ServiceSettings::Links& links = ServiceSettings::get().links;
    const auto addLink = [&](std::string_view term, std::string_view action_data, const std::string& link,
                             std::function<void()> open) {
        if (!link.empty()) addButton(sheet.body(), term, action_data, std::move(open));
    };
    addLink("Account/Help", "goto_customer_support", theService().SupportLink(),
            [] { customerSupportButton::OpenCustomerSupport(); });
    addLink("Account/Privacy", "goto_privacy", links.privacy, [&links] { Device::openLink(links.privacy); });
    addLink("Account/Terms", "goto_terms", links.agreement, [&links] { Device::openLink(links.agreement); });
    addInboxButton(sheet.body());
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
