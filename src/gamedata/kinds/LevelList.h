// The campaign and the endless missions, in the order in which they are played, and which of them was played last.
#pragma once

#include <string_view>
#include <vector>

#include "gamedata/kinds/GE_LevelInfo.h"

struct XmlElement;

class LevelList {
public:
    static void readLevels(const XmlElement& file);  // data/levels; at start-up
    static const std::vector<GE_LevelInfo>& getCampaignLevels();
    static const std::vector<GE_EndlessLevelInfo>& getEndlessLevels();
    static const GE_EndlessLevelInfo* endlessLevelOn(std::string_view map);  // none if there is no such mission

    inline static int currentLevelNum = 0;  // the one being played, or played last: its place in its list
    inline static bool lastLevelLost = false;
    inline static bool lastLevelEndless = false;
};
