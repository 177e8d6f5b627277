// A level as the menus and the battle know it: its names and texts, and what an endless one asks of the player.
#pragma once

#include <array>
#include <string>

struct GE_LevelInfo {
    std::string levelDisplayName;
    std::string prefabName;        // of its template; its map, mission and stored results go by the same name
    int levelNum = 0;              // its place in its list
    std::string levelDescription;  // the briefing before it
    std::string bulletinMessage;   // the news after it
    bool isEndless = false;
};

struct GE_EndlessLevelInfo : GE_LevelInfo {
    int starsToUnlock = 0;
    std::array<int, 3> wavesForStars{};  // to reach for one, two and three stars
};
