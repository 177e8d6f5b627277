// Prices, strengths and names of towers, by id and attribute.
#pragma once

#include <string>
#include <string_view>

#include "gamedata/kinds/GE_GameConst.h"

struct XmlElement;

class TowerTable {
public:
    static void readTowers(const XmlElement& file);  // data/gamedata; at start-up

    // What is missing is logged, and reads as 0 or empty.
    static float getFloatValForTower(std::string_view tower, std::string_view attribute);
    static std::string getStringValForTower(std::string_view tower, std::string_view attribute);

    static GE_GameConst::towerArchType GetTowerAtTechLevel(int techLevel);  // that it brings; NONE if it brings none
    static std::string_view getTowerInternalName(GE_GameConst::towerArchType type);
    static GE_GameConst::towerArchType getTowerType(std::string_view tower);
    static std::string getTowerIconName(GE_GameConst::towerArchType type);  // empty for what is not a tower
    static std::string getTowerDisplayName(GE_GameConst::towerArchType type);
};
