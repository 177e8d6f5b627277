// Reads missions: the waves of a campaign mission, or the paths on which an endless one sends its enemies.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/Xml.h"
#include "gamedata/missions/GE_EndlessPath.h"
#include "gamedata/missions/GE_MissionWave.h"

class GE_MissionLoader {
public:
    // By path ("missions/tutorial_normal"). Nothing, with a message, if there is no such mission or nothing happens in
    // it: then the battle must not begin, or it would be won at once.
    std::vector<GE_MissionWave> loadMission(std::string_view missionPath);
    std::vector<GE_EndlessPath> loadEndlessMission(std::string_view missionPath);

    // of the mission that was loaded
    int startingCash = 0;
    float maxEndlessWaveDuration = 0.0f;     // seconds
    float maxEndlessWaveDurationInc = 0.0f;  // more with each wave
    std::string missionDescription;

    // An attribute that every such element must have; 0 or empty, with a message, if it hasn't.
    static int getIntAttribute(const XmlElement& node, std::string_view name);
    static float getFloatAttribute(const XmlElement& node, std::string_view name);
    static std::string getStringAttribute(const XmlElement& node, std::string_view name);
};
