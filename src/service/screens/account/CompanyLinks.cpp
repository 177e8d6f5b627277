/*
 * Collects the buttons for help, privacy and terms in that order, each only if it has somewhere to
 * lead.
 */
#include "service/screens/account/CompanyLinks.h"

#include "engine/platform/Device.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/SmallWidgets.h"

std::vector<HubButton> companyLinks(std::string_view screen) {
    // Copies the name, since the view may point to text that is gone when the button is pressed.
    const auto openHelp = [screen = std::string(screen)] {
        EmitEvent(ServiceEvents::faq_popup{.src = screen});
        customerSupportButton::OpenCustomerSupport();
    };
    std::vector<HubButton> buttons;
    // The buttons refer to the settings themselves, not to copies: the address is read at the
    // press, and the settings must outlive the buttons.
    const ServiceSettings::Links& links = ServiceSettings::get().links;
    if (customerSupportButton::hasPlace()) buttons.push_back({"Account/Help", "goto_customer_support", openHelp});
    if (!links.privacy.empty())
        buttons.push_back({"Account/Privacy", "goto_privacy", [&links] { Device::openLink(links.privacy); }});
    if (!links.agreement.empty())
        buttons.push_back({"Account/Terms", "goto_terms", [&links] { Device::openLink(links.agreement); }});
    return buttons;
}
