#include "combat/projectiles/BallisticProjectiles.h"

#include <algorithm>

#include "battle/core/units/GE_BaseUnit.h"
#include "combat/projectiles/Factions.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

namespace {

float distanceOnGround(Vec3 from, Vec3 to) { return glm::length(Vec3(to.x - from.x, 0.0f, to.z - from.z)); }

Vec3 scatter(float span) { return Vec3(MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit()) * span; }

}  // namespace

// what is thrown

void ThrownProjectile::init() {
    GE_BaseProjectile::init();
    rb = object().get<RigidBody>();
    object().setLayer(Layer("projectiles"));
}

void ThrownProjectile::launch(const Launch& start) {
    GE_BaseProjectile::launch(start);
    rb->usesGravity = true;
    rb->steadyForce = {};
    rb->onContact = nullptr;
}

void ThrownProjectile::explodeAfter(float seconds) {
    _hasFiniteLifespan = true;
    _lifespan = seconds;
}

// Far throws are flat, near ones high. Its weight follows from that, until it has landed.
void ThrownProjectile::throwAt(Vec3 aim, float sidewaysSpeed) {
    constexpr float usualDistance = 400.0f, usualLift = 324.0f, leastWeight = 60.0f;
    const Vec3 start = object().position(), way = aim - start;
    const float distance = std::max(glm::length(way), 1.0f);
    const Vec3 direction = way / distance;
    const float speed = sidewaysSpeed * std::clamp(distance / usualDistance, 0.5f, 1.5f);
    const float lift = usualLift * std::clamp(usualDistance / distance, 0.5f, 1.5f);
    rb->setVelocity({direction.x * speed, lift, direction.z * speed});

    const float seconds = std::max(distance / speed, 0.2f);
    const float weight = std::max(2.0f * (lift * seconds - way.y) / (seconds * seconds), leastWeight);
    rb->usesGravity = false;
    rb->steadyForce = Vec3(0.0f, -weight, 0.0f) * rb->mass;
    rb->onContact = [body = rb](SceneObject&) {
        body->usesGravity = true;
        body->steadyForce = {};
    };
    constexpr float tumble = 8e7f;
    rb->addTorque(object().right() * tumble);
}

// grenade

void GE_Grenade::fields(Fields& f) {
    ThrownProjectile::fields(f);
    f("launchVelocityVariance", launchVelocityVariance);
}

void GE_Grenade::leaveThrower(const Launch& start) {
    ThrownProjectile::launch(start);
    object().setLayer(Layer("projectileFreeClip"));
    secondsOfFreeFlight = 0.5f;
}

void GE_Grenade::launch(const Launch& start) {
    leaveThrower(start);
    if (start.target) throwAt(start.target->object().position() + start.lead + scatter(launchVelocityVariance), 243.0f);
    explodeAfter(Random::between(3.0f, 4.0f));
}

void GE_Grenade::launchDirect(const Launch& start, float vel) {
    leaveThrower(start);
    object().setRotation({});
    if (start.target)
        rb->setVelocity(normalizedOrZero(start.target->object().position() - start.position) * (vel * speedOfPush));
    explodeAfter(Random::between(3.0f, 4.0f));
}

void GE_Grenade::onStep() {
    ThrownProjectile::onStep();
    if (!isAwake()) return;
    if (secondsOfFreeFlight > 0.0f) {
        secondsOfFreeFlight -= RVTime::deltaTime;
        if (secondsOfFreeFlight <= 0.0f) object().setLayer(Layer("projectiles"));
    }
    if (!isNearVictim()) return;
    impact();
    destruct();
}

bool GE_Grenade::isNearVictim() const {
    constexpr float fuseDistance = 75.0f;
    bool found = false;
    forEachUnitOf(targetFaction, [&](const GE_BaseUnit& unit) {
        found |= glm::distance(Vec3(unit.x(), unit.hitPosition().y, unit.z()), object().position()) < fuseDistance;
    });
    return found;
}

void GE_Grenade::impact() {
    if (_didImpact) return;
    ThrownProjectile::impact();
    splashLikeTarget();
    if (explosionType == ENUM_explosionType::gibSplat)
        GE_SubSys_FXManager::instance()->createSplatterAtLocation(object().position(), 1.0f);
    else if (explosionType == ENUM_explosionType::fire)
        explode();
}

// cluster bombs

void GE_ClusterBombSub::launch(const Launch& start) {
    ThrownProjectile::launch(start);
    if (start.target) throwAt(start.target->object().position(), 432.0f);
    explodeAfter(4.0f);
}

void GE_ClusterBombSub::scatterFrom(const GE_BaseProjectile& parent, float shareOfDamage) {
    projectileOwner = parent.projectileOwner;
    object().setPosition(parent.object().position());
    AOERadius = parent.AOERadius * 0.5f;
    dmgPhysical = parent.dmgPhysical * shareOfDamage;
    dmgEnergy = parent.dmgEnergy * shareOfDamage;
    dmgFire = parent.dmgFire * shareOfDamage;
    rb->setVelocity(scatter(500.0f) + Vec3(0.0f, 350.0f, 0.0f));
    explodeAfter(Random::between(1.0f, 1.75f));
}

void GE_ClusterBombSub::impact() {
    if (_didImpact) return;
    ThrownProjectile::impact();
    splashLikeTarget();
    explode();
}

void GE_ClusterBombMain::fields(Fields& f) {
    GE_ClusterBombSub::fields(f);
    f("bomblet", bomblet);
}

void GE_ClusterBombMain::launch(const Launch& start) {
    GE_ClusterBombSub::launch(start);
    if (start.target) wayLeft = distanceOnGround(start.position, start.target->object().position());
}

void GE_ClusterBombMain::onStep() {
    GE_ClusterBombSub::onStep();
    if (!isAwake()) return;
    wayLeft -= distanceOnGround(_lastPosition, object().position());
    _lastPosition = object().position();
    if (wayLeft > 0.0f) return;
    impact();
    destruct();
}

void GE_ClusterBombMain::impact() {
    if (_didImpact) return;
    GE_ClusterBombSub::impact();
    constexpr int bomblets = 10;
    for (int count = 0; bomblet && count < bomblets; ++count)
        if (auto* bomb = parentSystem()->createTypedObjectFromPrefab<GE_ClusterBombSub>(*bomblet))
            bomb->scatterFrom(*this, 1.0f / static_cast<float>(bomblets));
}

// mortar shell

void GE_MortarShell::init() {
    GE_BaseProjectile::init();
    rvec = scatter(15.0f);
}

void GE_MortarShell::onStep() {
    GE_BaseProjectile::onStep();
    if (!isAwake()) return;
    constexpr float fallPerFrame = 25.0f;
    object().setLocalRotation(object().localRotation() * fromEuler(rvec * RVTime::deltaP));
    object().setPosition(object().position() - Vec3(0.0f, fallPerFrame * RVTime::deltaP, 0.0f));
    if (hitsFlyer())
        strike(true);
    else if (object().position().y < 0.0f)
        strike(false);
}

bool GE_MortarShell::hitsFlyer() const {
    const Vec3 here = object().position();
    for (const Ref<GE_BaseUnit>& enemy : GE_SubSys_UnitManager::instance()->getEnemies())
        if (enemy && enemy->airBourne && here.y < enemy->hitPosition().y &&
            distanceOnGround(here, enemy->hitPosition()) < AOERadius)
            return true;
    return false;
}

void GE_MortarShell::strike(bool inTheAir) {
    impact();
    const Vec3 here = object().position();
    object().setPosition({here.x, std::max(here.y, 0.0f), here.z});
    splash(!inTheAir, inTheAir);
    constexpr float aboveGround = 25.0f;
    object().setPosition(object().position() + Vec3(0.0f, aboveGround, 0.0f));
    explode();
    destruct();
}
