// How an enemy dies: it may split, bursts, dissolves, and pays for itself.
#include <algorithm>
#include <cmath>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/MathLib.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/AchievementManager.h"

// With the dying effect this runs twice. The first pass splits it, throws gibs and starts the
// dissolving; dissolve() then calls again, and that pass pays the reward and lets the base class
// finish. Without the effect, one pass does it all.
void GE_BaseEnemy::killUnit(GE_BaseUnit* killer) {
    if (_isDead || (_isDying && dissolved < 1.0f)) return;  // what still hits it then can't cut that short
    // Only the first pass splits, so the children appear when it falls and not when it has
    // dissolved.
    if (!_isDying) split();
    if (hqWarning) hqWarning->destruct();
    if (_healthBar) _healthBar->destruct();
    throwGibs(killer);
    GE_SubSys_FXManager::instance()->createSplatterAtLocation(hitPosition(), splatterScale);
    if (_playDyingEffect && !_isDying) {
        // Kept for the second pass, since dissolve() has no killer of its own to hand on.
        killedBy = killer;
        StartDying();
        return;  // once it has dissolved, this runs again
    }
    payReward();
    // Towers shoot on after the result, when nothing is stored any more until the player leaves.
    if (GE_Main::instance()->missionRunning()) AchievementManager::AchievementKillEnemy();
    GE_BaseUnit::killUnit(killer);
}

void GE_BaseEnemy::split() {
    // Taking the list out leaves it empty, so the same children can't come twice. With no kinds
    // the division below yields infinity, which nobody uses, as the loop doesn't run.
    const auto kinds = std::exchange(transformationUnits, {});
    const float step = MathLib::R360 / static_cast<float>(kinds.size());
    float angle = 0.0f;
    for (const Template* kind : kinds) {
        GE_BaseEnemy* child = kind ? BattleUnits::instance()->spawnEnemyFromPrefab(*kind, _pathID) : nullptr;
        // The angle moves on only for a child that was really made, so three children stand a
        // third of a turn apart, and a failed one leaves its gap at the end.
        if (child) child->joinOnItsWay(*this, placeOfChild(angle += step));
    }
}

// Around it, so that one sees how many they are.
Vec3 GE_BaseEnemy::placeOfChild(float angle) const {
    constexpr float apart = 60.0f;
    return object().position() + MathLib::radiansToXZVector3(angle, apart);
}

void GE_BaseEnemy::throwGibs(const GE_BaseUnit* killer) {
    GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
    const Vec3 place = hitPosition();
    // Without a killer the pieces fly with no bias and with the enemy's own force alone.
    const Vec3 bias = killer ? killer->getGibForceBias(*this) : Vec3();
    const float force = baseExplosiveMultiplier + (killer ? killer->getGibExplosiveBonus() : 0.0f);

    if (numLineEntrails > 0)
        effects.createShrapExplosionAt(
            place, {.count = numLineEntrails, .force = 4.0f * force, .kind = gibType, .bias = bias, .lineTrail = true});
    if (numSmokeEntrails > 0) {
        effects.createShrapExplosionAt(
            place,
            {.count = numSmokeEntrails, .force = 5.0f * force, .kind = gibType, .bias = bias, .smokeTrail = true});
        BattleField::instance()->shakeCamera(10.0f);
    }
    if (numSmokeyPuffEmitters > 0)
        effects.createShrapExplosionAt(
            place,
            {.count = numSmokeyPuffEmitters, .force = 3.0f * force, .kind = gibType, .bias = bias, .puffs = true});
    // Pieces with trails or puffs are taken out of the total, and the rest fly plain: of 10, with
    // 2 lines, 3 smoke trails and 1 puff, 4 are left. Negative counts are taken as zero, so they
    // can't add pieces.
    shrapNum -= std::max(numLineEntrails, 0) + std::max(numSmokeEntrails, 0) + std::max(numSmokeyPuffEmitters, 0);
    if (shrapNum > 0)
        effects.createShrapExplosionAt(place,
                                       {.count = shrapNum, .force = 3.0f * force, .kind = gibType, .bias = bias});
    if (GE_SubSys_FXManager::useSelfSourcedGibs) {
        if (isCloaked()) endInvisible();  // or its pieces would be
        for (const bool large : {false, true})
            effects.createSelfSourcedGibsFrom({.unitName = object().name(),
                                               .pieces = large ? selfSourcedGibs_large : selfSourcedGibs_small,
                                               .large = large,
                                               .lifespanFactor = selfSourcedGibLifespanMultiplier,
                                               .forceFactor = bigGibExplosiveMultiplier},
                                              {.force = 4.0f * force, .kind = gibType, .bias = bias});
    }
    // The number is cut to a whole one, so 2.9 makes 2 and anything below 1 asks for none.
    if (const GE_BaseWeapon* weapon = killer ? killer->weapon() : nullptr; weapon && weapon->explosiveGibs > 0.0f)
        BattleField::instance()->genExplosiveGibs(place, static_cast<int>(weapon->explosiveGibs), killer->unitDPS());
}

void GE_BaseEnemy::payReward() {
    // Guards money, experience and sounds against being given twice for one enemy.
    if (hasPaid) return;
    hasPaid = true;
    if (lastSourceUnit) lastSourceUnit->triggerAfterKillingSound();
    RVSoundManager::instance()->playSoundByName(MathLib::maybe() ? "splat" : "splat2", true);
    BattleField& field = *BattleField::instance();
    field.giveKillMoney(killMoney);
    // Half the money times the modifier, rounded to the nearest whole: 30 money at 1.5 gives 22.5,
    // and by the default rounding mode a half goes to the even neighbour, 22.
    field.giveXP(static_cast<int>(std::nearbyint(baseXPModifier * static_cast<float>(killMoney) * 0.5f)));
    if (!explodeOnDeath) return;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(hitPosition(), 1.0f, assets.mat_impact,
                                                               assets.fx_particleExplosionImpact);
}

// Gives the pictures their dissolving shaders and collects them for dissolve(), which then fades
// them frame by frame. Setting _isDying first is what makes onStep() go that way and killUnit()
// refuse further kills meanwhile.
void GE_BaseEnemy::StartDying() {
    _isDying = true;
    updateMaterials(false);
    _hitFlash = {};  // what dissolves can't flash
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    constexpr int firstTransparentQueue = 2751;
    for (MeshRenderer* picture : object().getAllBelow<MeshRenderer>()) {
        if (!picture->material) continue;
        Material& material = picture->ownMaterial();
        material.setShader(material.queue() < firstTransparentQueue ? assets.deadUnitDisolveShaderDiffuse
                                                                    : assets.deadUnitDisolveShaderTransparent);
        material.setNumber("_DissolveEmissionThickness", -0.05f);
        material.setTexture("_DissolveTex", assets.deadUnitDisolveTexture);
        // A random offset lets each picture dissolve in a pattern of its own, even though they
        // share one texture.
        material.setTextureOffset("_DissolveTex", {Random::between(1.0f, 10.0f), Random::between(1.0f, 10.0f)});
        dissolvingPictures.push_back(*picture);
    }
}

void GE_BaseEnemy::dissolve() {
    // The speed is the share dissolved per second, so 0.5 takes two seconds.
    dissolved += Time::delta() * _dyingEffectSpeed;
    // The power falls evenly from 1 to about 0.217 when dissolved reaches 1. Pictures that went
    // away in the meantime are passed over.
    for (const Ref<MeshRenderer>& picture : dissolvingPictures)
        if (picture) picture->ownMaterial().setNumber("_DissolvePower", 1.0f - 0.7833269f * dissolved);
    // This limit has to match the one in killUnit(): a lower one here would have the call turned
    // away.
    if (dissolved >= 1.0f) killUnit(killedBy.get());
}
