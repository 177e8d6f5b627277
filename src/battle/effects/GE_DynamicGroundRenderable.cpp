/*
 * Carries a piece of debris from the throw to its end, and hands what comes to rest to the
 * battlefield to be painted on the ground. A thrower calls setForce(), which picks either the
 * rigid body or the simple flight in moveSimply(); onStep() then drives the piece until it
 * explodes, bursts, sinks too deep or settles. A contact only raises a flag, which the next
 * onStep() acts on. Pieces are used again, so refresh() has to undo what the last flight left
 * behind.
 */
#include "battle/effects/GE_DynamicGroundRenderable.h"

#include <cmath>

#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_DynamicGroundRenderable::init() {
    RVBaseObject::init();
    groundRenderCount = BattleField::instance()->numGroundTextures();
}

void GE_DynamicGroundRenderable::onStep() {
    RVBaseObject::onStep();
    if (staggeredOutro > 0.0f && (staggeredOutro -= RVTime::deltaTime) <= 0.0f) destruct();
}

void GE_ExplodedShrap::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("rb", rb);
}

int GE_ExplodedShrap::mostReactions() const {
    return GE_Main::currentPerformanceSetting == GE_Main::performanceSetting::low ? 3 : 10;
}

void GE_ExplodedShrap::init() {
    GE_DynamicGroundRenderable::init();
    reactions = mostReactions();
    // A body wired through fields() is kept, and the lookup serves pieces without one. With no
    // body at all no contact is reported, so explodesNow stays false.
    if (!rb) rb = object().get<RigidBody>();
    if (rb) rb->onContact = [this](SceneObject& other) { touch(other); };
}

void GE_ExplodedShrap::refresh() {
    GE_DynamicGroundRenderable::refresh();
    isExplosive = isSetForBaking = usesPhysics = hasForce = explodesNow = didDestruct = false;
    explosiveFireDMG = staggeredOutro = 0.0f;
    gravity = -0.2f;
    secondsLeft = 5.0f;
    groundRenderCount = BattleField::instance()->numGroundTextures();
    object().setLayer(Layer("nonRenderShrap"));
    // settle() parks the piece's own material here while it wears mat_remains. It goes back on
    // before the next flight, and the exchange empties the slot.
    if (freshMaterial) object().get<MeshRenderer>()->material = std::exchange(freshMaterial, nullptr);
    setNormal();
}

void GE_ExplodedShrap::destruct() {
    didDestruct = true;
    GE_DynamicGroundRenderable::destruct();
    if (GE_SubSys_FXManager* effects = GE_SubSys_FXManager::instance()) effects->decrementShrapLimiter();
}

void GE_ExplodedShrap::setForce(bool realPhysics, Vec3 force) {
    if (hasForce) return;
    hasForce = true;
    usesPhysics = realPhysics;
    if (!rb) {
        logInfo("rb is null > _didDestruct: {}", didDestruct ? "True" : "False");
        return;
    }
    if (!realPhysics) {
        // Velocity counts in units per frame at 60 a second: a force of (0, 1, 0) sends the piece
        // up at 15, and moveSimply() takes it from there.
        velocity = force * 15.0f;
        spin = {MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit()};
        return;
    }
    rb->usesGravity = true;
    rb->addForce(force * 10000.0f);
    rb->addTorque(Vec3(MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit()) * (50000.0f / Physics::stepSeconds));
}

// Between 1 and 7 seconds before the factor: a draw of 0.5 with a factor of 2 gives (7 - 3) * 2 =
// 8 seconds.
void GE_ExplodedShrap::setChunkyLifespan(float factor) { secondsLeft = (7.0f - 6.0f * Random::uniform()) * factor; }

void GE_ExplodedShrap::setAsInvisProxy() {
    if (MeshRenderer* picture = object().get<MeshRenderer>()) picture->setEnabled(false);
    reactions = 0;
}

void GE_ExplodedShrap::setNormal() {
    if (MeshRenderer* picture = object().get<MeshRenderer>()) picture->setEnabled(true);
    reactions = mostReactions();
}

// the frame

void GE_ExplodedShrap::onStep() {
    const Ref<GE_ExplodedShrap> self = this;  // a pool may take it back on the way
    GE_DynamicGroundRenderable::onStep();
    // The base step may just have destroyed the piece through staggeredOutro, and then nothing
    // below may touch it.
    if (!self || !object().isActive()) return;
    if (explodesNow) {
        explode(true);
        return;
    }
    if (!usesPhysics) moveSimply();

    // Large chunks leave here, so they neither settle nor reach the second outro countdown below.
    if (isLargeChunk) {
        if ((secondsLeft -= RVTime::deltaTime) < 0.0f) chunkyExplode();
        return;
    }
    constexpr float lost = -50.0f;  // under the ground
    if (y() - h2() < lost) {
        isSetForBaking = true;
        destruct();
        return;
    }
    // The flag stops the timer, so a piece is handed over for baking once.
    if (!isSetForBaking && (secondsLeft -= RVTime::deltaTime) < 0.0f) settle();
    // It goes twice as quickly as a splatter.
    if (staggeredOutro > 0.0f && (staggeredOutro -= RVTime::deltaTime) <= 0.0f) destruct();
}

void GE_ExplodedShrap::settle() {
    // An explosive piece that runs out of time without a ground contact blows up with the impact
    // look and isn't painted.
    if (isExplosive) {
        explode(false);
        return;
    }
    BattleField::instance()->setDebrisForBake(*this);
    isSetForBaking = true;
    if (MeshRenderer* picture = object().get<MeshRenderer>())
        freshMaterial = std::exchange(picture->material, Material::named("mat_remains"));
}

// It bounces, and loses about half of its speed each time.
void GE_ExplodedShrap::moveSimply() {
    const Random::ForLooks numbers;
    const Vec3 before = velocity;
    object().setRotation(fromEuler(spin * RVTime::deltaTime) * object().rotation());
    velocity.y += gravity;
    Vec3 place = object().position() + before * (RVTime::deltaTime * 60.0f);
    if (place.y - h2() < 0.0f) {
        velocity.x *= 0.5f + 0.5f * MathLib::rsplit();
        velocity.z *= 0.5f + 0.5f * MathLib::rsplit();
        // A fall at 2 units per frame comes back up at 1.2. One at 0.9 gives 0.54, below the limit
        // of 0.6, so the piece stops; gravity goes to 0 as well, or it would sink and bounce
        // again.
        velocity.y = std::abs(velocity.y) * 0.6f;
        if (velocity.y < 0.6f) {
            velocity = {};
            gravity = 0.0f;
        }
        spin = {MathLib::rsplit() * velocity.x, MathLib::rsplit() + velocity.y * 0.5f, MathLib::rsplit() * velocity.z};
        place.y = h2();
    }
    object().setPosition(place);
}

void GE_ExplodedShrap::touch(const SceneObject& other) {
    if (reactions > 0 && isExplosive && other.name() == "groundCollider") explodesNow = true;
}

// onGround only chooses between the fire and the impact look; the burn is the same for both.
void GE_ExplodedShrap::explode(bool onGround) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const Vec3 place = object().position();
    BattleField::instance()->burnEnemiesAt(place, explosiveFireDMG, 150.0f);
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(
        place, 1.3f, onGround ? assets.mat_fire : assets.mat_impact,
        onGround ? assets.fx_particleExplosionFire : assets.fx_particleExplosionImpact);
    destruct();
}

void GE_ExplodedShrap::chunkyExplode() {
    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    effects.createShrapExplosionAt(object().position(), {.count = 10, .force = 1.0f, .kind = ENUM_gibType::pinata});
    effects.createSplatterAtLocation(object().position(), 1.5f);
    destruct();
}
