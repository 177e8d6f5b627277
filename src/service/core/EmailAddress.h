// What counts as an e-mail address.
#pragma once

#include <string_view>

// As e-mails themselves spell it; "Ann <ann@example.com>" is one, too (RFC 5322).
bool isMailbox(std::string_view text);

// As players may type it: letters, digits and a few signs, one "@", and a domain with a dot.
bool isPlainAddress(std::string_view text);
