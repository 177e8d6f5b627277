// Bytes as readable text, and back. What is no such text reads as none.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string toHex(std::string_view bytes);  // lower case
std::optional<std::string> fromHex(std::string_view text);

std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

std::string toBase64Url(std::string_view bytes);  // for web addresses and tokens: "-" and "_", no "=" at the end
