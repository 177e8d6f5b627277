// Pools, explosions, puffs, trails. Lines stand in EffectLines.cpp, debris in Debris.cpp.
#include "battle/effects/GE_SubSys_FXManager.h"

#include <algorithm>

#include "battle/effects/Explosions.h"
#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/field/BattleField.h"
#include "engine/math/Random.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

Vec3 tilted(float aroundView) { return {45.0f, 0.0f, aroundView}; }  // as the camera looks
float anyAngle() { return Random::between(0.0f, 360.0f); }

}  // namespace

void GE_SubSys_FXManager::init(RVCoreSystem* parentSystem) {
    RVSubSystem::init(parentSystem);
    // Set before the pools fill, so instance() already answers while their objects are being made.
    _instance = this;
    fillPools();
}

void GE_SubSys_FXManager::fillPools() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto fill = [&](RVObjectPool& pool, int count, const auto& create) {
        pool.container()->setParent(&object());
        // A creation that yields nothing is skipped, so a pool may hold fewer than count.
        for (int index = 0; index < count; ++index)
            if (RVBaseObject* made = create()) pool.addObjectToPool(*made);
    };
    fill(rocketTrails, 350, [&] {
        RVBaseObject* puff = createSpriteNamed("gRocketTrailMini");
        if (puff) {
            puff->object().setEuler(tilted(anyAngle()));
            puff->autoDestruct = true;
        }
        return puff;
    });
    fill(energyLines, 100, [&] { return createObjectFromPrefab(assets.fx_brightEnergyLine); });
    fill(domes, 50, [&] { return createObjectFromPrefab(assets.fx_explosionHemisphere); });
    fill(spheres, 50, [&] { return createObjectFromPrefab(assets.fx_explosionFullSphere); });
    fill(shields, 25, [&] { return createObjectFromPrefab(assets.fx_basicShield); });

    const auto fillDebris = [&](RVObjectPool& pool, int count, const TemplateList& pieces) {
        if (pieces.empty()) return;
        fill(pool, count, [&] {
            // Each piece draws its own template, so one pool holds a mix of shapes.
            RVBaseObject* piece = createObjectFromPrefab(*RVTools::getRandomElementFromList(pieces));
            if (piece) piece->object().setLayer(Layer("nonRenderShrap"));
            return piece;
        });
    };
    fillDebris(debrisPool(ENUM_gibType::fish), 200, assets.shrap_steamCrust_fish);
    fillDebris(debrisPool(ENUM_gibType::crab), 150, assets.shrap_steamCrust_crustacean);
    fillDebris(debrisPool(ENUM_gibType::horror), 250, assets.shrap_horror_meaty);
    fillDebris(debrisPool(ENUM_gibType::mechanical), 150, assets.shrap_mechanical);
    fillDebris(debrisPool(ENUM_gibType::pinata), 200, assets.shrap_steamCrust_pinata);
    // Wraps a single casing template in a list, the form fillDebris() takes; an unset asset gives
    // an empty list, which fills nothing. The list is a temporary, but fillDebris() has finished
    // with it before the call ends.
    const auto casing = [](const AssetTemplate& piece) {
        return piece ? TemplateList{&static_cast<const Template&>(piece)} : TemplateList();
    };
    fillDebris(casingPools[0], 200, casing(assets.shrap_impactBulletCasing));
    fillDebris(casingPools[1], 200, casing(assets.shrap_energyBulletCasing));
}

// Trails and the debris count belong to one battle. The pools keep their objects and aren't filled
// again here.
void GE_SubSys_FXManager::reset() {
    trails.clear();
    recentDebris = 0.0f;
    createLineMeshes();
}

void GE_SubSys_FXManager::onStep() {
    // A count of 10 has worn off after 100 units of deltaP, and it stops at 0.
    recentDebris = std::max(recentDebris - 0.1f * RVTime::deltaP, 0.0f);
    // Backwards, because erase() moves later trails down by one: those have been stepped already,
    // so none is skipped or stepped twice. After the erase the reference no longer names this
    // trail, hence the else.
    for (size_t index = trails.size(); index-- > 0;) {
        GE_FX_ExplosionEntrail& trail = trails[index];
        if (trail.useFiniteLifespan) trail.lifespan -= RVTime::deltaTime;
        const bool isOver = trail.useFiniteLifespan && trail.lifespan < 0.0f;
        if (isOver || !trail.attachedObj || !trail.attachedObj->isAwake())
            trails.erase(trails.begin() + static_cast<std::ptrdiff_t>(index));
        else
            stepTrail(trail);
    }
}

// trails

void GE_SubSys_FXManager::stepTrail(GE_FX_ExplosionEntrail& trail) {
    const Random::ForLooks numbers;
    const Vec3 place = trail.attachedObj->position();
    // Nothing is drawn until the object is farther than the threshold from where the last piece
    // ended. With 5, an object moving straight on by 2 units a step draws at every third step, and
    // a resting one draws nothing.
    if (glm::distance(place, trail.currentPosition) <= trail.segmentDrawThreshhold) return;
    // The older end starts one fade step weaker than the newer one, so the trail already thins out
    // towards its tail when it is drawn.
    if (trail.useLineTrail)
        addGradientGeometryLine(trail.currentPosition, place,
                                {.width = 5.0f,
                                 .to = trail.trailColor,
                                 .from = trail.trailColor * trail.entrailFadeBy,
                                 .linger = 20.0f,
                                 .fadeBy = trail.entrailFadeBy});
    trail.currentPosition = place;
    if (trail.useSmokeyPuffs) {
        trail.smokePuffTimer += RVTime::deltaTime;
        // The wait is random: no puff until the timer passes 0.1 seconds, an even chance at 0.6, a
        // certain one above 1.1. The timer grows only in steps that got past the distance check,
        // so a slow object puffs less often.
        if (Random::uniform() + 0.1f < trail.smokePuffTimer) {
            trail.smokePuffTimer = 0.0f;
            createToonPuffAtLocation(place);
        }
    }
    // About one piece in four gets smoke, if the pool has a sprite left; a dry pool just leaves a
    // gap.
    if (!trail.useSmokeEntrail || Random::uniform() >= 0.25f || rocketTrails.numAvailable() == 0) return;
    if (auto* puff = rocketTrails.getAvailableObject<RVBaseObject>()) {
        puff->object().setPosition(place);
        puff->setFramerate(1.0f);
    }
}

// The reference points into the trails vector: set the flags at once and don't keep it, since
// adding or removing a trail can make it invalid. Until a flag is set the trail draws nothing, and
// by default it ends after 10 seconds.
GE_FX_ExplosionEntrail& GE_SubSys_FXManager::spawnExplosionEntrail(SceneObject& followed) {
    return trails.emplace_back(
        GE_FX_ExplosionEntrail{.attachedObj = followed, .currentPosition = followed.position()});
}

GE_FX_ExplosionEntrail& GE_SubSys_FXManager::attachedSmokeEntrailToObject(SceneObject& followed) {
    GE_FX_ExplosionEntrail& trail = spawnExplosionEntrail(followed);
    // With no time limit, onStep() drops the trail once the object is gone or no longer awake.
    trail.useFiniteLifespan = false;
    trail.useSmokeEntrail = true;
    return trail;
}

GE_FX_ExplosionEntrail& GE_SubSys_FXManager::attachedPuffEntrailToObject(SceneObject& followed) {
    GE_FX_ExplosionEntrail& trail = spawnExplosionEntrail(followed);
    trail.useFiniteLifespan = false;
    trail.useSmokeyPuffs = true;
    return trail;
}

void GE_SubSys_FXManager::attachedLineTrailToObject(SceneObject& followed, const Color& color) {
    GE_FX_ExplosionEntrail& trail = spawnExplosionEntrail(followed);
    trail.useFiniteLifespan = false;
    trail.useLineTrail = true;
    trail.trailColor = color;
}

// explosions and puffs

void GE_SubSys_FXManager::createExplosionAtLocation(Vec3 position, float scale,
                                                    const std::shared_ptr<Material>& material,
                                                    const Template& particles) {
    constexpr float nearGround = 20.0f;
    BattleField& field = *BattleField::instance();
    // The shake comes before the pool checks, so it is felt even when no dome is left to show.
    field.shakeCamera(3.0f * scale);
    // At a height of 12 a dome is put at height 0; at 30 a full sphere stands at the place itself.
    // The particles keep the given height in both cases.
    const bool isOnGround = position.y < nearGround;
    RVObjectPool& pool = isOnGround ? domes : spheres;
    if (pool.numAvailable() == 0) return;
    auto* dome = pool.getAvailableObject<GE_FX_ExplosionHemisphere>();
    if (!dome) return;
    dome->object().setPosition(isOnGround ? Vec3(position.x, 0.0f, position.z) : position);
    dome->maxScale = scale;
    if (MeshRenderer* picture = dome->object().get<MeshRenderer>(); picture && material) picture->material = material;

    auto* burst = parentSystem()->reuseObjectFromPrefab<GE_FX_ExplosionParticle>(particles);
    if (!burst) return;
    burst->object().setPosition(position);
    burst->setSize(scale);
    if (!burst->flash) return;
    // The flash stands 200 units nearer to the camera than the burst; normalizedOrZero() leaves it
    // in place if the camera is at the very spot.
    const Vec3 towardsCamera = normalizedOrZero(field.mapCamera().object().position() - position);
    burst->flash->object().setPosition(position + towardsCamera * 200.0f);
}

// The common path of the puffs. Place, turn, scale and framerate are set each time, because a
// reused sprite may still carry those of its last effect. The result may be null, so callers that
// change it further must check.
RVBaseObject* GE_SubSys_FXManager::playPuff(std::string_view sprite, Vec3 position, Vec3 euler, float scale) {
    auto* puff = parentSystem()->reuseCustomSprite<GE_FX_EntrailPuff>(sprite);
    if (!puff) return nullptr;
    puff->object().setPosition(position);
    puff->object().setEuler(euler);
    puff->object().setLocalScale(scale);
    puff->setFramerate(1.0f);
    puff->autoDestruct = true;
    return puff;
}

RVBaseObject* GE_SubSys_FXManager::createAntiAirBurstAtLocation(Vec3 position) {
    BattleField::instance()->shakeCamera(2.0f);
    return playPuff("gToonPuff", position - Vec3(0.0f, 0.0f, 10.0f), tilted(0.0f), 2.0f);
}

RVBaseObject* GE_SubSys_FXManager::createToonPuffAtLocation(Vec3 position) {
    const Random::ForLooks numbers;
    switch (Random::below(3)) {
        case 0: return playPuff("gToonPuff", position, tilted(anyAngle()), 1.0f);
        case 1: return playPuff("gSplodeMiniWhite", position, tilted(anyAngle()), 1.0f);
        // This sprite comes through playPuff() and not from the rocketTrails pool, so it takes
        // nothing from the smoke trails.
        default: return playPuff("gRocketTrailMini", position, tilted(anyAngle()), 0.5f);
    }
}

RVBaseObject* GE_SubSys_FXManager::createSplatterAtLocation(Vec3 position, float scale) {
    RVBaseObject* splatter = playPuff("gSplatter", position, {75.0f, 0.0f, 0.0f}, 0.5f * scale);
    // Has to follow playPuff(), which sets the framerate to 1.
    if (splatter) splatter->setFramerate(0.5f);
    return splatter;
}

GE_DynamicGroundRenderable* GE_SubSys_FXManager::createRandomBloodSplatterAtLocation(Vec3 position) {
    const Random::ForLooks numbers;
    const TemplateList& kinds = BruntkeepAssets::instance()->splatter_blood;
    if (kinds.empty()) return nullptr;
    auto* splatter =
        createTypedObjectFromPrefab<GE_DynamicGroundRenderable>(*RVTools::getRandomElementFromList(kinds));
    if (!splatter) return nullptr;
    // Flat pictures at exactly the same height would flicker where they overlap; a random height
    // between 0.01 and 0.51 makes that unlikely.
    splatter->object().setPosition({position.x, Random::between(0.01f, 0.51f), position.z});
    splatter->object().setEuler({90.0f, anyAngle(), 0.0f});
    BattleField::instance()->setDebrisForBake(*splatter);
    return splatter;
}

void GE_SubSys_FXManager::spawnLootCollectFX(Vec3 position) {
    // It is turned to the camera once, as it appears, and doesn't follow later camera moves from
    // here.
    if (RVBaseObject* effect = spawnFromPrefab(BruntkeepAssets::instance()->fx_lootCollect, position))
        effect->object().lookAt(BattleField::instance()->mapCamera().object().position());
}

RVBaseObject* GE_SubSys_FXManager::spawnFromPrefab(const Template& prefab, Vec3 position) {
    RVBaseObject* effect = createObjectFromPrefab(prefab);
    if (effect) effect->object().setPosition(position);
    return effect;
}
