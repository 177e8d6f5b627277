/*
 * Casts a fan of rays from a place towards an aim to learn how far a unit could go each way. Each
 * ray becomes a node, free or cut short, and the nodes nearest to the goal come first. The
 * returned list is a member that the next call refills.
 */
#include "battle/core/units/GE_PathfindingRayFan.h"

#include <algorithm>
#include <cmath>

#include "battle/core/units/GE_BaseUnit.h"
#include "framework/tools/MathLib.h"

const std::vector<GE_PathfindingNode>& GE_PathfindingRayFan::castRays(int rays, Vec3 from, Vec3 aim, Vec3 goal) {
    constexpr float angleStep = MathLib::R11 * 1.175f, beyondAim = 100.0f, clearOfBlocker = 0.9f;
    const float distance = glm::distance(from, aim);
    const float baseAngle = MathLib::getXZVec3DiffRadians(from, aim);
    const Vec3 end = from + normalizedOrZero(aim - from) * (distance + beyondAim);

    fannedNodes.clear();
    overallCombinedSuccess = longestCastSqr = 0.0f;
    for (int ray = 0; ray < rays; ++ray) {  // straight ahead, then a step further to the left and to the right
        const float angle = angleStep * static_cast<float>(ray / 2);
        const float turn = ray % 2 == 0 ? angle : -angle;
        GE_PathfindingNode node{.angleVairanceFromPrimaryDirection = angle};
        float lengthSqr = distance * distance;
        if (const auto hit = parentUnit->rayCastAgainstMovementBlocksFromPointToPoint(from, end, turn)) {
            // Stops at nine tenths of the way to the hit, so that the node lies short of the
            // blocker.
            node.endPoint = from + (hit->point - from) * clearOfBlocker;
            lengthSqr = glm::dot(node.endPoint - from, node.endPoint - from);
            longestCastSqr = std::max(longestCastSqr, lengthSqr);
        } else {
            node.endPoint = from + MathLib::radiansToXZVector3(baseAngle + turn, distance);
            node.madeItToEndOfCast = true;
            longestCastSqr = lengthSqr;
        }
        overallCombinedSuccess += lengthSqr;
        node.squareDistanceToTargetLocation = glm::dot(node.endPoint - goal, node.endPoint - goal);
        fannedNodes.push_back(node);
    }
    const float possible = distance * distance * static_cast<float>(rays);
    // Lengths are squared, so a ray cut to half the distance counts a quarter: three free rays and
    // one such give 3.25 / 4, about 0.81.
    percentageSuccess = possible > 0.0f ? overallCombinedSuccess / possible : 0.0f;
    // Stable, so among equally near nodes the one cast earlier, closer to straight ahead, stays in
    // front.
    std::ranges::stable_sort(fannedNodes, {}, &GE_PathfindingNode::squareDistanceToTargetLocation);
    return fannedNodes;
}
