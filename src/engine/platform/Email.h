// E-mails that the player writes, in the device's own program.
#pragma once

#include <string_view>

// The escaped texts of a "mailto:" address: opens a message that is filled in, and sends nothing.
void writeEmail(std::string_view address, std::string_view escapedSubject, std::string_view escapedBody);
