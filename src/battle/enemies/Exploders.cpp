/*
 * Drives the enemies that run at the HQ and burst. The exploder goes feral once it threatens the
 * HQ, makes for it, and in reach deals its damage, shows the explosion and kills itself. The chair
 * bot and the entrails build on this: one speeds up at the first hit, the other drains heroes on
 * its way and heals itself by it.
 */
#include "battle/enemies/Exploders.h"

#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// ---- GE_Exploder

void GE_Exploder::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    legs.fields(f);
    f("explosionDMG", explosionDMG);
}

void GE_Exploder::init() {
    GE_BaseEnemy::init();
    legs.findAnimator(object());
}

void GE_Exploder::onStep() {
    GE_BaseEnemy::onStep();
    if (isThreateningHQ()) goFeral();
}

void GE_Exploder::setMovementDisplay() {
    // pace comes from the animation, so the unit is slower while the legs are still changing into
    // their walk.
    moveSpeed = moveSpeedBase * _moveSpeedMultiplyer * legs.pace();
    legs.walk(_moveSpeedMultiplyer);
}

void GE_Exploder::conformAimToTurn() {
    // With a target the aim is left alone; otherwise the turn of the body would overrule it.
    if (!_aggressionTarget) GE_BaseEnemy::conformAimToTurn();
}

void GE_Exploder::doFeralBehaviour() {
    GE_RevuRizaHQ* hq = GE_SubSys_UnitManager::instance()->getHQ();
    if (!hq) return;
    constexpr float reach = 120.0f;
    const Vec3 goal = hq->object().position();
    setTargetPosition(goal);
    const Vec3 way = goal - object().position();
    // A disrupted unit keeps the HQ as its goal but can't burst until the disruption ends.
    if (glm::dot(way, way) >= reach * reach || isDisrupted()) return;

    hq->dealDamage(explosionDMG, dmgType::fire, this);
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(object().position(), 2.0f, assets.mat_horrorExplosion,
                                                               assets.fx_particleExplosionHorror);
    killUnit(nullptr);  // by fire some would survive, and burst again
}

// ---- GE_ChairBot

void GE_ChairBot::init() {
    GE_Exploder::init();
    legs.setFlags(true, false);  // it rolls, whatever its speed
}

void GE_ChairBot::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    GE_Exploder::dealDamage(damage, type, source);
    // The exchange lets the rest run once only, or every hit would triple the speed again. The
    // amount doesn't matter: a hit of 0 wakes it too.
    if (!std::exchange(isCalm, false)) return;
    constexpr float rage = 3.0f;
    moveSpeedBase *= rage;
    // Both speeds are raised, because the empty setMovementDisplay of this class doesn't work out
    // moveSpeed from moveSpeedBase as the exploder's does.
    moveSpeed *= rage;
    if (!legs.anim) return;
    legs.anim->setFlag("moving", false);
    legs.anim->setFlag("running", true);
}

// ---- GE_SentientEntrails

void GE_SentientEntrails::fields(Fields& f) {
    GE_Exploder::fields(f);
    f("sapRange", sapRange);
    f("body", body);
}

void GE_SentientEntrails::init() {
    GE_Exploder::init();
    spin = MathLib::rsplit() * 5.0f;
}

void GE_SentientEntrails::onStep() {
    GE_Exploder::onStep();
    if (!isAlive()) return;
    // Goes through a snapshot, since sap deals damage and the list could change under the loop.
    if (!isDead() && !isInUI && !isDisrupted())
        for (const Ref<GE_BaseUnit>& unit : UnitSnapshot(_nearbyTargetUnitsArray))
            if (unit && unit->asHero() && glm::distance(unit->object().position(), object().position()) <= sapRange)
                sap(*unit);
    if (body) body->setLocalRotation(body->localRotation() * fromEuler({0.0f, spin * RVTime::deltaP, 0.0f}));
}

// The weak taste stale: it takes less of them, but never nothing.
void GE_SentientEntrails::sap(GE_BaseUnit& hero) {
    constexpr float weak = 0.2f, least = 0.05f, healing = 0.0005f;
    // A hero at 10 percent of its health gives 0.1 / 0.2 = 0.5, squared 0.25 of the full damage.
    // At 4 percent the square is 0.04, so the least of 0.05 counts. From 20 percent up it is the
    // full amount.
    const float vigour = std::min(1.0f, hero.getHealthP() / weak);
    GE_SubSys_FXManager::instance()->createXZLightningRay(hitPosition(), hero.hitPosition(),
                                                          {.rays = 2,
                                                           .segments = 10,
                                                           .color = {1.0f, 0.0f, 0.0f, 1.0f},
                                                           .segmentVariance = 12.0f,
                                                           .angleVariance = MathLib::R22});
    hero.dealDamage(std::max(vigour * vigour, least) * RVTime::deltaP, dmgType::energy, this);
    heal(RVTime::deltaP * healing);
}
