// Reads a map drawn in another program: a list of things, each with a place and properties of its own.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct GE_MapItem {
    std::string objName, groupName;
    float x = 0.0f, y = 0.0f, r = 0.0f, s = 0.0f;
    std::map<std::string, std::string> properties;
};

class GE_MapLoader {
public:
    static std::vector<GE_MapItem> loadMap(std::string_view mapPath);  // empty, with a message, if there is no such map
};
