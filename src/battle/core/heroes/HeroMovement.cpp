// How a hero gets where he was sent: he feels his way around what stands there, and walks from corner to corner.
#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_PathfindingRayFan.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "battle/field/BattleField.h"
#include "engine/log/Log.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_BaseHero::setTargetPosition(Vec3 position) {
    if (sinceLastOrder < 0.1f) logWarning("rapid repeated pathfinding detected");
    sinceLastOrder = 0.0f;
    resolvePathToLocation(BattleUnits::instance()->buildings().beside(position));
}

void GE_BaseHero::clearPath() {
    for (const Ref<GE_MovementLocatorNode>& node : _movementNodes)
        if (node) node->destruct();
    _movementNodes.clear();
}

void GE_BaseHero::createSubNodeAtLocation(Vec3 location) {
    appendGoal(location);
    if (!_movementNodes.empty() && _movementNodes.back()) _movementNodes.back()->setAsSubNode();
}

void GE_BaseHero::appendGoal(Vec3 location) {
    auto* node = BattleField::instance()->createTypedObjectFromPrefab<GE_MovementLocatorNode>(
        BruntkeepAssets::instance()->mapHUD_destinationLocator);
    if (!node) return;
    node->object().setPosition(location);
    if (isClone) node->setVisibleChildren(false);
    _movementNodes.push_back(node);
}

// Feels forward from point to point: if the straight line to the goal is blocked, a fan of 25 rays
// looks for a way past, and the end it settles on is where the next attempt starts. After 15
// attempts, or when the fan offers nothing, the goal is appended anyway, so he sets out even on an
// unfinished path.
void GE_BaseHero::resolvePathToLocation(Vec3 goal) {
    constexpr int mostAttempts = 15, rays = 25;
    clearPath();
    const Vec3 start = object().position();
    Vec3 from = start;
    bool isClear = false;
    for (int attempt = 0; attempt < mostAttempts; ++attempt) {
        const auto blocker = rayCastAgainstMovementBlocksFromPointToPoint(from, goal);
        isClear = !blocker;
        if (isClear) break;

        const Vec3 wayToBlocker = blocker->object().position() - from;
        // Near an obstacle the rays are doubled to reach past it: with its middle 40 units off
        // they are cast over 80. This isn't done when the goal itself lies within 75 units of
        // where he stands.
        const bool isClose = glm::length(wayToBlocker) < 75.0f && glm::distance(goal, start) > 75.0f;
        GE_PathfindingRayFan fan{.parentUnit = this};
        const auto& ends = fan.castRays(rays, from, from + wayToBlocker * (isClose ? 2.0f : 1.0f), goal);
        const auto free = std::ranges::find_if(ends, &GE_PathfindingNode::madeItToEndOfCast);
        if (free != ends.end()) {
            from = free->endPoint;
            createSubNodeAtLocation(from);
        } else if (fan.longestCastSqr > 2500.0f && fan.percentageSuccess > 0.33f) {
            // No ray made it to its end, but the longest got beyond 50 units, 2500 being the
            // square: enough to go on from the first end.
            from = ends.front().endPoint;
            createSubNodeAtLocation(from);
        } else if (ends.size() > 1) {
            from = ends[1].endPoint;  // the second best may lead out of the corner
        } else {
            break;
        }
    }
    if (!isClear) logInfo("pathfinding gave up");

    // What he can reach in a straight line needs no corners before it.
    size_t firstNeeded = 0;
    // The last corner in plain sight of the start decides: of corners 0 to 3, with 0 and 2 in
    // sight, 0 and 1 go and he begins with 2. With none in sight firstNeeded stays 0 and all are
    // kept.
    for (size_t index = 0; index < _movementNodes.size(); ++index)
        if (!rayCastAgainstMovementBlocksFromPointToPoint(start, _movementNodes[index]->object().position()))
            firstNeeded = index;
    for (size_t index = 0; index < firstNeeded; ++index) _movementNodes[index]->destruct();
    _movementNodes.erase(_movementNodes.begin(), _movementNodes.begin() + static_cast<std::ptrdiff_t>(firstNeeded));
    appendGoal(goal + Vec3(0.0f, 0.1f, 0.0f));
    if (_movementNodes.empty()) _targetPosition = goal;  // content without such nodes: he walks all the same
}

void GE_BaseHero::drawPath() const {
    constexpr int mostCorners = 12;  // of the way round a building
    Vec3 from = object().position();
    for (const Ref<GE_MovementLocatorNode>& node : _movementNodes) {
        const Vec3 goal = node->object().position();
        // The points are compared exactly, so the count is what ends the loop if wayAround()
        // doesn't land on the goal. One who doesn't walk gets there with the first line.
        for (int corner = 0; corner < mostCorners && from != goal; ++corner) {
            const Vec3 to = walks() ? BattleUnits::instance()->buildings().wayAround(from, goal) : goal;
            GE_SubSys_FXManager::instance()->addGradientGeometryLine(from, to,
                                                                     {.blend = GE_SubSys_FXManager::blendMode::normal,
                                                                      .feathered = false,
                                                                      .width = 2.0f,
                                                                      .to = Palette::HUD_Blue,
                                                                      .from = Palette::HUD_Blue_10A,
                                                                      .fadeBy = 1.0f});
            from = to;
        }
    }
}

void GE_BaseHero::followPath() {
    sinceLastOrder += RVTime::deltaTime;
    // The lines below use front() unchecked, so nodes that are gone have to leave the list first.
    std::erase_if(_movementNodes, [](const Ref<GE_MovementLocatorNode>& node) { return !node; });
    if (_movementNodes.empty()) {
        if (walks())
            _targetPosition = BattleUnits::instance()->buildings().beside(_targetPosition);  // built on just now
        return;
    }
    const Vec3 next = _movementNodes.front()->object().position();
    _targetPosition = next;
    if (!isClone) drawPath();
    constexpr float nearSquared = 1225.0f;  // 35 units
    const Vec3 way = next - object().position();
    if (glm::dot(way, way) >= nearSquared) return;
    // The node goes, but _targetPosition keeps its place: the next step takes the following node,
    // and after the last one he still walks the remaining units to it.
    _movementNodes.front()->destruct();
    _movementNodes.erase(_movementNodes.begin());
}

void GE_BaseHero::doMovement() {
    if (!isInUI) GE_BaseUnit::doMovement();
}
