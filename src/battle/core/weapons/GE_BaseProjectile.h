// What flies from a weapon to its target and strikes there.
//
// Whoever fires it takes one from its template, calls launch(), and then writes the shot's damage. Kinds bring the
// flight and the impact (combat/projectiles). One that has struck may be fired again: launch() sets all that a flight
// changes.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Template.h"
#include "framework/sprites/RVBaseObject.h"

class GE_BaseUnit;
struct RVSoundObj;

class GE_BaseProjectile : public RVBaseObject {
public:
    enum class ENUM_targetFaction { enemies, revuriza };  // whom it hurts: enemies, or the player's side
    enum class ENUM_explosionType { fire, impact, energy, gibSplat };

    struct Launch {
        Vec3 position;
        Quat rotation;  // of it, only the heading counts: it starts level
        GE_BaseUnit* target = nullptr;
        float speedFactor = 1.0f, turnFactor = 1.0f;
        GE_BaseUnit* owner = nullptr;
        Vec3 lead;  // where a moving target will be
    };
    virtual void launch(const Launch& start);

    void init() override;
    void refresh() override;
    void onStep() override;
    void fields(Fields& f) override;

    static float radiusOf(const Template& projectile);  // 0 if it makes none

    ENUM_targetFaction targetFaction{};
    ENUM_explosionType explosionType{};
    std::shared_ptr<Material> customExplosionMaterial;  // both follow from the damage if not given
    const Template* customParticleExplosionPrefab = nullptr;
    float moveSpeed = 0.0f;  // units a second
    float turnSpeed = 0.0f;  // degrees per 60-per-second frame
    float AOERadius = 250.0f;
    float dmgPhysical = 0.0f, dmgEnergy = 0.0f, dmgFire = 0.0f;
    std::string impactSoundName;
    bool useSmokeTrail = false, usePuffTrail = false, useLineTrail = false;
    Color trailColor;
    Ref<GE_BaseUnit> projectileOwner;  // gets the credit; may be gone

protected:
    virtual void impact();

    // for the impacts of its kinds
    void splash(bool hitsGround, bool hitsAir);  // everybody of the faction around
    void splashLikeTarget();                     // flyers if it was shot at one, else whoever walks
    void explode();
    void turnTowardsPoint(Vec3 goal);  // as far as it can in this frame

    Ref<GE_BaseUnit> _targetUnit;
    bool targetFlies = false;  // still known when the target is gone
    Vec3 _lastPosition;
    float turnSpeedCurrent = 0.0f, turnSpeedTarget = 0.0f;
    float _moveSpeedCurrent = 0.0f, _moveSpeedTarget = 0.0f;
    bool _hasFiniteLifespan = false;
    float _lifespan = 0.0f;  // seconds left
    bool _didImpact = false;

private:
    void GetExplosionAssets();

    RVSoundObj* impactSound = nullptr;
    struct {
        ENUM_targetFaction faction;
        float radius, physical, energy, fire;
    } usual{};  // as its template says; a shot has its own
};

constexpr auto enumNames(GE_BaseProjectile::ENUM_targetFaction) {
    return std::to_array<std::string_view>({"enemies", "revuriza"});
}
constexpr auto enumNames(GE_BaseProjectile::ENUM_explosionType) {
    return std::to_array<std::string_view>({"fire", "impact", "energy", "gibSplat"});
}
