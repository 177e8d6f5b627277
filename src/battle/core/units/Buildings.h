// Where buildings stand, and how one gets past them on foot. All are round, and maps keep them apart: whoever goes
// round one is past it, so nobody gets caught between them.
#pragma once

#include <vector>

#include "engine/math/Math.h"

class Buildings {
public:
    void clear() { all.clear(); }
    void add(Vec3 place, float radius);

    Vec3 beside(Vec3 point) const;               // the nearest place to stand; the point itself if it is free
    Vec3 wayAround(Vec3 from, Vec3 goal) const;  // where to head for; the goal itself if nothing is in between

private:
    struct Building {
        Vec3 place;
        float radius;  // with room for a pair of shoulders
    };
    std::vector<Building> all;
};
