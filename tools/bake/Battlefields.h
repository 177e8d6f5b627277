// What missions may refer to: the paths, places and towers of each map (content/missions/maps.xml) and the scripted
// events and conditions of the battle (content/missions/script.xml).
#pragma once

#include <map>
#include <string>
#include <vector>

#include "XmlSource.h"

namespace bake {

struct Battlefield {
    struct Road {
        double length = 0;
        bool isFlight = false;
    };
    struct Tower {
        std::string name;
        bool waits = false;
    };

    std::string name, world;
    std::vector<Road> paths;  // by id
    std::vector<Tower> towers;
    std::vector<std::string> places;
    int buildPoints = 0;

    const Tower* tower(const std::string& tag) const;
    // Fails when the map lacks one of the places or towers that `what` needs.
    void expect(const std::vector<std::string>& needed, const std::string& what, const XmlElement& at) const;
};

std::vector<Battlefield> readBattlefields(const Path& file);
const Battlefield& expectMap(const std::vector<Battlefield>& maps, const std::string& name, const Path& askedBy);

// Fails when a level template lacks what the missions on its map count on: enemies sent on a path that isn't there
// would never appear, and the mission could not be won.
void checkLevel(const Path& file, const Battlefield& map);

// Each name with the places and towers it needs.
struct ScriptNames {
    std::map<std::string, std::vector<std::string>> events, conditions;
};

ScriptNames readScriptNames(const Path& file);

}  // namespace bake
