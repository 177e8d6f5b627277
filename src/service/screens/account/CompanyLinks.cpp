#include "service/screens/account/CompanyLinks.h"

#include "engine/platform/Device.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/SmallWidgets.h"

std::vector<HubButton> companyLinks() {
    std::vector<HubButton> buttons;
    const ServiceSettings::Links& links = ServiceSettings::get().links;
    if (customerSupportButton::hasPlace())
        buttons.push_back({"Account/Help", "goto_customer_support", customerSupportButton::OpenCustomerSupport});
    if (!links.privacy.empty())
        buttons.push_back({"Account/Privacy", "goto_privacy", [&links] { Device::openLink(links.privacy); }});
    if (!links.agreement.empty())
        buttons.push_back({"Account/Terms", "goto_terms", [&links] { Device::openLink(links.agreement); }});
    return buttons;
}
