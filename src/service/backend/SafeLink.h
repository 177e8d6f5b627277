// Links that come from afar may lead to the safe part of the web and to stores, and nowhere else. A server on this
// device is for trials.
#pragma once

#include <string_view>

bool isSafeLink(std::string_view link);
