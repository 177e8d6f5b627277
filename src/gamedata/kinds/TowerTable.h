// Prices, strengths and names of towers, as the balance has them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/kinds/GE_GameConst.h"

struct XmlElement;

// What ends in Inc comes on top with each level.
struct TowerKind {
    std::string id;  // "gatling"

    // as players see it
    std::string icon, buildName, description;

    // money, and what the player must have reached
    int techLevel = 0;  // available from the next one on
    int maxLevel = 0;
    float cost = 0.0f, costInc = 0.0f;
    float conversionCost = 0.0f;                                 // to turn another tower into this one
    std::string transformLinkA, transformLinkB, transformLinkC;  // ids of what it can turn into; empty for no such path
    bool canBeBuilt() const { return conversionCost == 0.0f; }   // on a bare place; all others are turned into

    // defence; resistances are shares of 1
    float health = 0.0f, healthInc = 0.0f;
    float resP = 0.0f, resPInc = 0.0f;  // physical
    float resE = 0.0f, resEInc = 0.0f;  // energy
    float resF = 0.0f, resFInc = 0.0f;  // fire
    float resC = 0.0f, resCInc = 0.0f;  // special

    // attack
    GE_GameConst::dmgType dmgType{};  // "P", "E" or "F" as a text
    float dmg = 0.0f, dmgInc = 0.0f;  // a shot
    float RPS = 0.0f, RPSInc = 0.0f;  // shots a second
    float magSize = 0.0f, magSizeInc = 0.0f;
    float reloadTime = 0.0f, reloadTimeInc = 0.0f;  // seconds
    float range = 0.0f, rangeInc = 0.0f;
    float aimSpeed = 0.0f, aimSpeedInc = 0.0f;

    void fields(auto& f);
};

class TowerTable {
public:
    static void readTowers(const XmlElement& file);  // data/gamedata; at start-up
    static const std::vector<TowerKind>& towerKinds();
    static const TowerKind* towerKindNamed(std::string_view id);  // none, silently

    // The same by name, for whoever has no more than that. An unknown one is an error, and reads as 0 or empty.
    static float getFloatValForTower(std::string_view tower, std::string_view attribute);
    static std::string getStringValForTower(std::string_view tower, std::string_view attribute);

    // Of what may stand on a build point, some kinds are no towers.
    static constexpr bool isTower(GE_GameConst::towerArchType type) {
        return type >= GE_GameConst::towerArchType::gatling && type < GE_GameConst::towerArchType::rift;
    }
    static GE_GameConst::towerArchType GetTowerAtTechLevel(int techLevel);  // that it brings; NONE if it brings none
    static std::string_view getTowerInternalName(GE_GameConst::towerArchType type);
    static GE_GameConst::towerArchType getTowerType(std::string_view tower);
    static std::string getTowerIconName(GE_GameConst::towerArchType type);  // empty for what is not a tower
    static std::string getTowerDisplayName(GE_GameConst::towerArchType type);
};
