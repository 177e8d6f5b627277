// The product as it presents itself: its version, and the company's trade mark.
#pragma once

#include <string>
#include <string_view>

class Product {
public:
    static constexpr float game_version = 1.3f;
    static constexpr std::string_view game_version_string = "1.3.0";

    static const std::string& TM();                      // follows the company's name; the settings may leave it out
    static std::string withTrademark(std::string text);  // TM() in place of every "™"
    static void readTrademark();                         // from the settings; at start-up
};
