// A fan of rays with which a hero feels his way around what stands on the map.
#pragma once

#include <vector>

#include "engine/math/Math.h"

class GE_BaseUnit;

struct GE_PathfindingNode {  // one ray
    bool madeItToEndOfCast = false;
    float angleVairanceFromPrimaryDirection = 0.0f;  // radians
    float squareDistanceToTargetLocation = 0.0f;     // of its end
    Vec3 endPoint;
};

struct GE_PathfindingRayFan {
    const GE_BaseUnit* parentUnit = nullptr;
    std::vector<GE_PathfindingNode> fannedNodes;  // after the cast: the nearest to the goal first
    float overallCombinedSuccess = 0.0f;          // squared lengths of all rays together
    float percentageSuccess = 0.0f;               // 1: nothing was in the way
    float longestCastSqr = 0.0f;

    const std::vector<GE_PathfindingNode>& castRays(int rays, Vec3 from, Vec3 aim, Vec3 goal);
};
