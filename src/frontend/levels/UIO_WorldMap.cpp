/*
 * Hands the data of map and markers to Fields by name, after that of their base class.
 */
#include "frontend/levels/UIO_WorldMap.h"

#include "engine/scene/Fields.h"

void UIO_WorldMapLevelMarker::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("mapName", mapName);
    f("pinCoordinate", pinCoordinate);
    f("unlocked", unlocked);
    f("techUnlock", techUnlock);
    f("unlockedBy", unlockedBy);
}

void UIO_WorldMap::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("mapMarkers", mapMarkers);
}
