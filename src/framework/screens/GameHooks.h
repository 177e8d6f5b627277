// What the framework needs to know of the game above it, handed in at start-up.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/sounds/SfxItem.h"

class RVCoreSystem;
class RVUIScreenBase;

struct ScreenEntry {
    std::string key;
    RVUIScreenBase* (*add)(RVCoreSystem& root, std::string_view key);
};

struct GameHooks {
    std::function<bool()> isLoaded = [] { return true; };          // touches count only once the game has loaded
    std::function<bool()> isOverlayActive = [] { return false; };  // the service's screens lie over the game
    std::function<void()> resumeGame = [] {};                      // the driver's
    std::function<SfxItem()> positiveSound = [] { return SfxItem("UI Sounds_2", 1.0f); };  // of buttons that go on
    std::function<SfxItem()> negativeSound = [] { return SfxItem("UI Sounds_1", 1.0f); };  // of those that close
    std::function<void(std::string_view name)> logEvent = [](std::string_view) {};         // analytics
    std::vector<ScreenEntry> screens;  // in the order in which the menu system registers them
};

GameHooks& gameHooks();
