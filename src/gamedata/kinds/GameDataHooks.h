// What the game's data needs to know of the rooms above it, handed in at start-up.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

struct GameDataHooks {
    // gear, by the name of its template
    std::function<bool(std::string_view prefabName)> isGearLost = [](std::string_view) { return false; };  // for good
    std::function<std::optional<std::string>(std::string_view prefabName)> gearTitle =  // none without such a template
        [](std::string_view) { return std::nullopt; };

    // the platform's
    std::function<void(std::string_view achievementID)> unlockAchievement = [](std::string_view) {};
    std::function<void()> showAchievements = [] {};
};

GameDataHooks& gameDataHooks();
