/*
 * Leads the shark round the named nodes of the map. _proxyTargetPosition is the node it is heading
 * for, and _targetPosition slides there in a curve, a little each frame. doFeralBehaviour() picks
 * the next node when both the shark and the sliding target have come near. onStep() also bobs the
 * body and banks it into the turns.
 */
#include "battle/bosses/GE_SharkBoss.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "battle/field/BattleField.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

namespace {

// On the ground, around the middle of the map: direction and distance change evenly.
Vec3 sweep(Vec3 from, Vec3 to, float share) {
    // A straight line would cut in towards the middle. Halfway from (100, 0, 0) to (0, 0, 300)
    // this gives a distance of 200, where the line gives 158. The height of both points is
    // ignored.
    const float start = MathLib::vectorRadians(from.x, from.z);
    const float turn = MathLib::getShortestAngleDiff(MathLib::vectorRadians(to.x, to.z), start);
    const float distance = glm::mix(glm::length(Vec2(from.x, from.z)), glm::length(Vec2(to.x, to.z)), share);
    return MathLib::radiansToXZVector3(start + turn * share, distance);
}

}  // namespace

void GE_SharkBoss::fields(Fields& f) {
    Menace::fields(f);
    f("sharkBody", sharkBody);
}

void GE_SharkBoss::init() {
    Menace::init();
    _healthBarOffset = {0.0f, 140.0f, -90.0f};
    _movementEaseThreshhold = 0.0f;
}

// its round

void GE_SharkBoss::setTargetPositionByIndex() {
    constexpr int places = 13;
    // After node_12 comes node_00.
    _positionIndex %= places;
    _proxyTargetPosition = BattleField::instance()->getPositionOfNamedNode(fmt::format("node_{:02}", _positionIndex));
}

void GE_SharkBoss::doFeralBehaviour() {
    // The first call sets a node without moving on. Until then onStep() leaves the target alone,
    // as there is nowhere to slide to.
    if (!std::exchange(knowsItsWay, true)) setTargetPositionByIndex();
    constexpr float near = 500.0f;
    if (glm::distance(object().position(), _targetPosition) >= near) return;
    if (glm::distance(_proxyTargetPosition, _targetPosition) >= near) return;
    ++_positionIndex;
    setTargetPositionByIndex();
}

void GE_SharkBoss::onStep() {
    Menace::onStep();
    if (!isAlive()) return;
    if (isDead()) throes.step(hitPosition(), {250.0f, 100.0f, 250.0f});
    _bobSin += RVTime::deltaP * 0.009f;
    // The body rises and falls between 55 and 85.
    if (sharkBody) sharkBody->setLocalPosition({0.0f, std::sin(_bobSin) * 15.0f + 70.0f, 0.0f});
    if (isInUI) return;
    if (knowsItsWay)
        _targetPosition = sweep(_targetPosition, _proxyTargetPosition, std::min(RVTime::deltaP * 0.005f, 1.0f));
    bank();
}

void GE_SharkBoss::bank() {
    if (!sharkBody) return;
    constexpr float steepest = 35.0f, degreesPerFrame = 0.5f;
    const float heading = MathLib::degreesToRadians(90.0f - toEuler(_currentTurnRotation).y);
    const float wanted = MathLib::getXZVec3DiffRadians(object().position(), _targetPosition);
    const float turn = MathLib::radiansToDegrees(MathLib::getShortestAngleDiff(heading, wanted));
    // It leans by half the angle it still has to turn: 20 degrees for 40, and no more than 35 from
    // 70 upwards.
    const float goal = std::clamp(turn * 0.5f, -steepest, steepest);
    const float step = degreesPerFrame * RVTime::deltaP;
    // The lean changes by at most half a degree a frame, so a new node doesn't tip it over
    // suddenly.
    _bank += std::clamp(goal - _bank, -step, step);
    // Roll alone is taken over from the last frame; the slerp then smooths it a second time.
    const Quat before = fromEuler({0.0f, 0.0f, sharkBody->localEuler().z});
    sharkBody->setLocalRotation(slerp(before, fromEuler({0.0f, 0.0f, -_bank}), RVTime::delta10));
}

void GE_SharkBoss::updateShadowPosition() {
    // Stays near the ground whatever the body's height.
    _shadow->setPosition({x(), 0.1f, z()});
    _shadow->setRotation(_currentTurnRotation);
}

// battle

// Everybody within reach gets his share.
void GE_SharkBoss::setAttackDisplay(bool rewind) {
    if (rewind) turnToNextTarget();
}

void GE_SharkBoss::killUnit(GE_BaseUnit* killer) {
    // Remembered before the base class acts, so that the camera and the event follow just the call
    // that makes it dead, not those before or after.
    const bool wasDown = isDead();
    Menace::killUnit(killer);
    if (wasDown || !isDead()) return;
    BattleField::instance()->targetCameraOnUnit(*this, 1.0f);
    BattleField::instance()->handleEngineEvent("sharkBossDown", 0.0f);  // once it counts as dead: another may live
}
