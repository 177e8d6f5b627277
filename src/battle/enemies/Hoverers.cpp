/*
 * Makes flyers bob, and spreads them beside their path. A hoverer picks a lane in init from the
 * number of enemies present; its step eases the path offset towards that lane plus a sway, then
 * bobs the body. The helicrab and the puffalin only tell which object that body is, while the
 * carrot bobs without a lane.
 */
#include "battle/enemies/Hoverers.h"

#include <cmath>
#include <numbers>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// Those who come one after the other fly like the seeds of a sunflower: close together, and none before another.
Vec3 laneOf(size_t number) {
    constexpr size_t flock = 12;
    constexpr float goldenAngle = 2.4f, spacing = 50.0f;
    // The root keeps the seeds evenly dense: number 1 lies 50 from the path, number 4 lies 100.
    // Number 12 is back at distance 0, but the angle goes on, so the next round takes other
    // directions.
    const float distance = spacing * std::sqrt(static_cast<float>(number % flock));
    const float angle = goldenAngle * static_cast<float>(number);
    return Vec3(std::cos(angle), 0.0f, std::sin(angle)) * distance;
}

}  // namespace

void Bobbing::step(SceneObject* body) {
    phase += RVTime::deltaP * 0.04f;
    // A height of 220 and a swing of 20 keep the body between 200 and 240.
    if (body) body->setLocalPosition({0.0f, std::sin(phase) * swing + height, 0.0f});
}

// ---- GE_Hoverer

void GE_Hoverer::init() {
    GE_BaseEnemy::init();
    // Two random phases of their own, so that x and z don't sway together, nor one hoverer with
    // the next.
    swayX = Random::uniform() * std::numbers::pi_v<float> * 2.0f;
    swayZ = Random::uniform() * std::numbers::pi_v<float> * 2.0f;
    lane = laneOf(GE_SubSys_UnitManager::instance()->getEnemies().size());
    _healthBarOffset = {0.0f, 140.0f, -90.0f};
}

void GE_Hoverer::onStep() {
    GE_BaseEnemy::onStep();
    if (!isAlive()) return;
    constexpr float width = 50.0f;
    swayX += RVTime::deltaTime * 2.0f;
    swayZ += RVTime::deltaTime * 2.0f;
    // Eased and not set, so a new hoverer drifts out to its lane instead of jumping there.
    _wpOffset.x += RVTime::deltaTime * (lane.x + std::sin(swayX) * width - _wpOffset.x) * 3.0f;
    _wpOffset.z += RVTime::deltaTime * (lane.z + std::sin(swayZ) * width - _wpOffset.z) * 3.0f;
    bobbing.step(hoveringBody.get());
}

// ---- GE_Helicrab

void GE_Helicrab::fields(Fields& f) {
    GE_Hoverer::fields(f);
    f("innerTransform", hoveringBody);
}

void GE_HelicrabPropeller::fields(Fields& f) {
    f("speed", speed);
    f("useLocalSpace", useLocalSpace);
}

void GE_HelicrabPropeller::onStep() {
    // The side of the product decides the axis: on the right it turns about the object's own, on
    // the left about the world's.
    const Quat turn = fromEuler({0.0f, speed * RVTime::deltaTime, 0.0f});
    if (useLocalSpace)
        object().setLocalRotation(object().localRotation() * turn);
    else
        object().setRotation(turn * object().rotation());
}

// ---- GE_EnemySC_Puffalin

void GE_EnemySC_Puffalin::fields(Fields& f) {
    GE_Hoverer::fields(f);
    f("puffalinBody", hoveringBody);
}

// They fall out of the balloon.
Vec3 GE_EnemySC_Puffalin::placeOfChild(float) const {
    constexpr float spread = 120.0f;
    return hitPosition() + Vec3(MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit()) * spread;
}

// ---- GE_Carrot

void GE_Carrot::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("carrotPivot", carrotPivot);
}

void GE_Carrot::onStep() {
    GE_BaseEnemy::onStep();
    if (isAlive()) bobbing.step(carrotPivot.get());
}
