// Help and the company's small print, as buttons. What has no address is left out.
#pragma once

#include <vector>

#include "service/screens/HubScreen.h"

std::vector<HubButton> companyLinks(std::string_view screen);  // which events name when somebody needs help
