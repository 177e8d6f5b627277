// A map with a pin for each mission, as a template draws it.
#pragma once

#include <string>
#include <vector>

#include "framework/sprites/RVBaseObject.h"

class UIO_WorldMapLevelMarker : public RVBaseObject {
public:
    std::string mapName;
    Vec3 pinCoordinate;
    bool unlocked = false;
    int techUnlock = 0;          // the tower level that comes with it
    Ref<SceneObject> unlockedBy;  // the pin that has to be won first

    void fields(Fields& f) override;
};

class UIO_WorldMap : public RVBaseObject {
public:
    std::vector<Ref<UIO_WorldMapLevelMarker>> mapMarkers;

    void fields(Fields& f) override;
};
