// Files that the game keeps for itself, beside the preferences.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Replaces the file once the new one is whole, and makes its folder. Nobody but the player can read it. False if it
// cannot be written; then the old one stays.
bool writeFile(const std::filesystem::path& file, std::string_view content);

std::optional<std::string> readFile(const std::filesystem::path& file);  // none: there is none, or it cannot be read

bool writeAll(int descriptor, std::string_view text);  // however often it is interrupted
