// The battle's short-lived effects: lines and bolts, explosions, puffs, trails and debris.
//
// Lines are triangles in two shared meshes; nearly everything else waits in pools. A pool that has run dry makes the
// effect smaller or leaves it out: effects never decide a battle.
#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "battle/effects/GE_FX_ExplosionEntrail.h"
#include "framework/screens/RVSubSystem.h"
#include "framework/sprites/RVObjectPool.h"

class GE_DynamicGroundRenderable;
class GE_ExplodedShrap;
class GE_FX_EnergyDischargeLine;

enum class ENUM_gibType { fish, crab, horror, mechanical, pinata };
constexpr auto enumNames(ENUM_gibType) {
    return std::to_array<std::string_view>({"fish", "crab", "horror", "mechanical", "pinata"});
}
enum class ENUM_bulletCasingType { impactCasing, energyCasing };
constexpr auto enumNames(ENUM_bulletCasingType) {
    return std::to_array<std::string_view>({"impactCasing", "energyCasing"});
}

class GE_SubSys_FXManager : public RVSubSystem {
public:
    using TemplateList = std::vector<const Template*>;
    static GE_SubSys_FXManager* instance() { return _instance.get(); }

    // lines on the ground plane
    enum class blendMode { normal, addMode };
    struct GeometryLine {
        blendMode blend = blendMode::addMode;
        bool feathered = true;  // its edges fade out
        float width = 1.0f;
        Color to, from;        // at its ends
        float linger = 1.0f;   // frames of a 60-per-second clock
        float fadeBy = 0.9f;   // factor of the colours per such frame
    };
    void addGradientGeometryLine(Vec3 from, Vec3 to, const GeometryLine& look);
    struct LightningRay {
        int rays = 1;
        int segments = 10;
        Color color;
        float segmentVariance = 10.0f;
        float angleVariance = 0.782f;  // radians
        float linger = 20.0f, fadeBy = 0.9f;
    };
    void createHitSparks(Vec3 place, const Color& color, float length);
    void createXZLightningRay(Vec3 from, Vec3 to, const LightningRay& look);
    GE_FX_EnergyDischargeLine* setEnergyDischargeLine(Vec3 source, Vec3 target, float widthFactor);

    // explosions and puffs
    void createExplosionAtLocation(Vec3 position, float scale, const std::shared_ptr<Material>& material,
                                   const Template& particles);
    RVBaseObject* createAntiAirBurstAtLocation(Vec3 position);
    RVBaseObject* createToonPuffAtLocation(Vec3 position);
    RVBaseObject* createSplatterAtLocation(Vec3 position, float scale);
    GE_DynamicGroundRenderable* createRandomBloodSplatterAtLocation(Vec3 position);
    void spawnLootCollectFX(Vec3 position);
    RVBaseObject* spawnFromPrefab(const Template& prefab, Vec3 position);

    // trails: they follow the object until it is gone, or their time is up
    GE_FX_ExplosionEntrail& spawnExplosionEntrail(SceneObject& object);
    GE_FX_ExplosionEntrail& attachedSmokeEntrailToObject(SceneObject& object);
    GE_FX_ExplosionEntrail& attachedPuffEntrailToObject(SceneObject& object);
    void attachedLineTrailToObject(SceneObject& object, const Color& color);

    // debris, as much as the player's settings and the pools allow
    struct Debris {
        int count = 10;
        float force = 1.0f;
        ENUM_gibType kind = ENUM_gibType::pinata;
        Vec3 bias;  // where most of it flies
        bool smokeTrail = false, lineTrail = false, puffs = false;
        Color trailColor{0.9f, 0.35f, 0.1f, 0.6f};  // of lines
        bool invisible = false;  // only the trails are seen
    };
    void createShrapExplosionAt(Vec3 location, const Debris& debris);
    struct Casings {
        int count = 1;
        float chance = 1.0f;
        ENUM_bulletCasingType kind = ENUM_bulletCasingType::impactCasing;
        Vec3 force;
    };
    void createBulletCasingAt(Vec3 location, const Casings& casings);
    void decrementShrapLimiter();  // a piece is gone
    RVObjectPool& getShieldPool() { return shields; }

    // Whether pieces of a unit's own model fly off, too.
    inline static bool useSelfSourcedGibs = false;
    struct OwnPieces {
        std::string_view unitName;
        const std::vector<Ref<SceneObject>>& pieces;
        bool large = false;
        float lifespanFactor = 1.0f, forceFactor = 1.0f;
    };
    void createSelfSourcedGibsFrom(const OwnPieces& unit, const Debris& debris);

    void init(RVCoreSystem* parentSystem) override;  // fills the pools
    void reset() override;                           // before each battle
    void onStep() override;

private:
    void fillPools();
    RVBaseObject* playPuff(std::string_view sprite, Vec3 position, Vec3 euler, float scale);  // once
    RVObjectPool& debrisPool(ENUM_gibType kind);
    int allowedDebris(int wanted) const;
    void throwPiece(GE_ExplodedShrap& piece, Vec3 location, const Debris& debris);
    void trail(SceneObject& piece, const Debris& debris);
    void createLineMeshes();
    void stepTrail(GE_FX_ExplosionEntrail& trail);

    inline static Ref<GE_SubSys_FXManager> _instance;

    std::vector<GE_FX_ExplosionEntrail> trails;
    RVObjectPool rocketTrails, energyLines, domes, spheres, shields;
    std::array<RVObjectPool, 5> debrisPools;   // by kind
    std::array<RVObjectPool, 2> casingPools;   // by kind
    float recentDebris = 0.0f;                 // wears off; much of it keeps more from coming
    std::array<Ref<RVBaseObject>, 2> lineMeshes;  // by blending
};
