// What flies off when something bursts, and how much of it.
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "driver/GE_Main.h"
#include "engine/math/Random.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/MathLib.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

using Gibs = GE_Main::gibsSetting;
using Performance = GE_Main::performanceSetting;

// Three independent angles in degrees, ready for setEuler.
Vec3 anyDirection() {
    return {Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f)};
}

// A pool that runs low gives less.
float thrift(const RVObjectPool& pool) {
    // The divisor is at least 1, so a pool without any objects counts as empty instead of dividing
    // by zero.
    const float left = static_cast<float>(pool.numAvailable()) / static_cast<float>(std::max(pool.numTotal(), 1));
    // With 30 of 200 pieces left, 0.15 falls under the second threshold and gives 0.25.
    return left < 0.1f ? 0.2f : left < 0.25f ? 0.25f : left < 0.5f ? 0.5f : 1.0f;
}

// Rounds down, so small counts can vanish: 3 pieces at a share of 0.25 give 0.
int shareOf(int count, float share) { return static_cast<int>(std::floor(static_cast<float>(count) * share)); }

}  // namespace

// The enum value is the index and is not checked, so debrisPools must hold a pool for each kind,
// in the order of the enum.
RVObjectPool& GE_SubSys_FXManager::debrisPool(ENUM_gibType kind) { return debrisPools[static_cast<size_t>(kind)]; }

// Takes one piece off the tally that createShrapExplosionAt adds to. The tally stops at zero, so
// idle time earns no credit for later bursts.
void GE_SubSys_FXManager::decrementShrapLimiter() { recentDebris = std::max(recentDebris - 1.0f, 0.0f); }

// The performance setting caps the number first, then the gib setting takes its share of the
// result. On medium with recentDebris at 60, a wish for 30 becomes 5, and low gibs leave
// floor(1.25) = 1.
int GE_SubSys_FXManager::allowedDebris(int wanted) const {
    switch (GE_Main::currentPerformanceSetting) {
        case Performance::extreme: wanted *= 2; break;
        case Performance::high:
            if (recentDebris > 160.0f)
                wanted = std::min(wanted, 5);
            else if (recentDebris > 120.0f)
                wanted = std::min(wanted, 10);
            break;
        case Performance::medium:
            wanted = recentDebris > 75.0f ? 2 : recentDebris > 50.0f ? 5 : std::min(wanted, 10);
            break;
        case Performance::low:
            wanted = recentDebris > 40.0f ? 1 : recentDebris > 25.0f ? 3 : std::min(wanted, 5);
            break;
    }
    switch (GE_Main::currentGibSetting) {
        case Gibs::off: return 0;
        case Gibs::low: return shareOf(wanted, 0.25f);
        case Gibs::medium: return shareOf(wanted, 0.5f);
        default: return wanted;
    }
}

void GE_SubSys_FXManager::createShrapExplosionAt(Vec3 location, const Debris& debris) {
    const Random::ForLooks numbers;
    int count = allowedDebris(debris.count);
    if (count <= 0) return;
    // The tally grows by the number allowed, before the pool trims it, so a nearly empty pool does
    // not loosen the limits for the next burst.
    recentDebris += static_cast<float>(count);
    RVObjectPool& pool = debrisPool(debris.kind);
    // 20 allowed pieces from a pool with 30 of 200 left become 5. The second limit keeps the loop
    // from asking for more than the pool holds.
    count = std::min(shareOf(count, thrift(pool)), pool.numAvailable());
    for (; count > 0; --count)
        if (auto* piece = pool.getAvailableObject<GE_ExplodedShrap>()) throwPiece(*piece, location, debris);
}

// Sets up a piece from the pool afresh: visibility, place, turn, push and trail.
void GE_SubSys_FXManager::throwPiece(GE_ExplodedShrap& piece, Vec3 location, const Debris& debris) {
    // Both branches set the mode, because a reused piece may have flown the other way before.
    if (debris.invisible)
        piece.setAsInvisProxy();
    else
        piece.setNormal();
    // One random factor for the whole vector: the strength of the bias varies from piece to piece,
    // its direction does not.
    const Vec3 bias = debris.bias * Random::between(0.25f, 1.0f);
    const Vec3 burst(MathLib::rsplit(), Random::uniform(), MathLib::rsplit());
    piece.object().setPosition(location +
                               Vec3(MathLib::rsplit() * 10.0f, MathLib::rsplit() * 20.0f, MathLib::rsplit() * 10.0f));
    piece.object().setEuler(anyDirection());
    // The force scales the burst alone; the bias is added as it is, so it must already come at its
    // full strength.
    piece.setForce(true, burst * debris.force + bias);
    trail(piece.object(), debris);
}

void GE_SubSys_FXManager::trail(SceneObject& piece, const Debris& debris) {
    // Without a trail of some sort no follower is spawned at all.
    if (!debris.smokeTrail && !debris.lineTrail && !debris.puffs) return;
    GE_FX_ExplosionEntrail& follower = spawnExplosionEntrail(piece);
    follower.lifespan = 0.5f + 7.0f * Random::uniform();
    const float share = follower.lifespan * 0.125f;
    // Halfway between an eighth of the lifespan and 1, so longer trails get a value closer to 1: 4
    // seconds give 0.5 and then 0.75, while 0.5 seconds give about 0.53.
    follower.entrailFadeBy = share + (1.0f - share) * 0.5f;
    follower.useSmokeEntrail = debris.smokeTrail;
    follower.useLineTrail = debris.lineTrail;
    follower.useSmokeyPuffs = debris.puffs;
    follower.trailColor = debris.trailColor;
}

void GE_SubSys_FXManager::createBulletCasingAt(Vec3 location, const Casings& casings) {
    const Random::ForLooks numbers;
    if (GE_Settings::LightingQuality == 0 || GE_Main::currentGibSetting == Gibs::low) return;
    RVObjectPool& pool = casingPools[static_cast<size_t>(casings.kind)];
    // Worked out once before the loop, so the casings taken here do not lower it. A chance of 0.8
    // with a fifth of the pool left becomes 0.2.
    const float chance = casings.chance * thrift(pool);
    for (int count = 0; count < casings.count && pool.numAvailable() > 0; ++count) {
        // Each casing is rolled for by itself, so casings.count is an upper bound and not the
        // number that appears.
        if (Random::uniform() >= chance) continue;
        auto* casing = pool.getAvailableObject<GE_ExplodedShrap>();
        if (!casing) return;
        casing->setNormal();
        casing->object().setPosition(location);
        casing->object().setEuler(anyDirection());
        casing->setForce(true, casings.force * Random::between(0.25f, 1.0f));
    }
}

// Builds new objects out of the unit's own meshes instead of drawing on the debris pools, so
// neither allowedDebris nor the tally applies here.
void GE_SubSys_FXManager::createSelfSourcedGibsFrom(const OwnPieces& unit, const Debris& debris) {
    const Random::ForLooks numbers;
    for (const Ref<SceneObject>& source : unit.pieces) {
        const MeshRenderer* picture = source ? source->get<MeshRenderer>() : nullptr;
        // Pieces that are gone or have nothing to draw are passed over; the others still fly.
        if (!picture || !picture->mesh || !picture->material) continue;
        SceneObject& flying = SceneObject::create(fmt::format("selfSourcedGib_{}", unit.unitName), &object());
        flying.setLayer(Layer("nonRenderShrap"));
        flying.setPosition(source->position());
        flying.setRotation(source->rotation());
        flying.setLocalScale(source->scale());
        MeshRenderer& copy = flying.add<MeshRenderer>();
        copy.mesh = picture->mesh;
        copy.material = BruntkeepAssets::instance()->getBackfaceMaterial(*picture->material);
        flying.add<BoxCollider>().setSize(picture->mesh->bounds().size());
        flying.add<RigidBody>().drag = 0.025f;
        auto& piece = flying.add<GE_ExplodedShrap>();
        // A piece made here does not come out of a pool, so it gets its system and its init by
        // hand before it is pushed.
        piece.setParentSystem(parentSystem());
        piece.init();
        piece.isLargeChunk = unit.large;
        if (unit.large) piece.setChunkyLifespan(unit.lifespanFactor);
        const Vec3 burst(MathLib::rsplit(), Random::uniform(), MathLib::rsplit());
        // The final half applies to burst and bias alike: a force of 10 with a factor of 2 scales
        // the burst by 10, not 20.
        piece.setForce(true,
                       (burst * (unit.forceFactor * debris.force) + debris.bias * Random::between(0.25f, 1.0f)) * 0.5f);
        trail(flying, debris);
    }
}
