/*
 * Fires hand weapons: dischargeRound deals the damage of a round or launches a grenade that
 * carries it, while doWeaponFX only draws the shot. The chain lightning runs out from unit to unit
 * by recursion and deals its damage on the way back, with its state in members that are reset for
 * each round. Since a hit may remove a unit, targets are held in references and tested again after
 * damage.
 */
#include "combat/weapons/HandWeapons.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_BaseUnit.h"
#include "combat/projectiles/BallisticProjectiles.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

using dmgType = GE_GameConst::dmgType;

GE_SubSys_FXManager& effects() { return *GE_SubSys_FXManager::instance(); }

}  // namespace

// hottenschitzer

void GE_Weapon_Hottenschitzer::dischargeRound(GE_BaseUnit* target) {
    constexpr int furtherJumps = 4;
    const Ref<GE_BaseUnit> victim = target;
    damageOfNextJump = energyDamage;
    struck.clear();
    // The victim comes last, as the chain is paid out from its far end. With energyDamage 40 and
    // three units beyond him, these get 40, 30 and 20 from the farthest inwards, and he gets 13.2,
    // because the remaining 10 is below his minimum of a third.
    arcToAdditionalEnemy(furtherJumps, victim);
    if (victim && energyDamage > 0.0f)
        victim->dealDamage(std::max(damageOfNextJump, 0.33f * energyDamage), dmgType::energy, WeaponOwner());
}

void GE_Weapon_Hottenschitzer::arcToAdditionalEnemy(int jumps, const Ref<GE_BaseUnit>& from) {
    // Zero still allows a jump, so a start at 4 gives up to five.
    if (jumps < 0 || !from) return;
    const Ref<GE_BaseUnit> next = jumpFrom(*from);
    if (!next) return;
    const Vec3 start = from->hitPosition();  // the next jumps may come back and end it
    arcToAdditionalEnemy(jumps - 1, next);
    // A unit lost during the further jumps takes no damage and doesn't lower that of the nearer
    // ones.
    if (!next) return;
    drawBolt(start, next->hitPosition(), MathLib::R45 * Random::uniform());
    next->dealDamage(damageOfNextJump, dmgType::energy, WeaponOwner());
    damageOfNextJump -= 0.25f * energyDamage;
    struck.push_back(next);
}

GE_BaseUnit* GE_Weapon_Hottenschitzer::jumpFrom(const GE_BaseUnit& from) const {
    constexpr float reach = 200.0f;
    if (!WeaponOwner()) return nullptr;
    for (const Ref<GE_BaseUnit>& unit : WeaponOwner()->getNearTargets()) {
        if (!unit || unit == &from || std::ranges::find(struck, unit) != struck.end()) continue;
        // Chance may pass over units within reach, so the first one accepted needn't be the
        // nearest, and the chain can end early.
        if (!MathLib::maybe()) continue;
        if (glm::distance(unit->object().position(), from.object().position()) < reach) return unit.get();
    }
    return nullptr;
}

void GE_Weapon_Hottenschitzer::drawBolt(Vec3 from, Vec3 to, float angle) const {
    effects().createXZLightningRay(from, to, {.color = trailColorA, .segmentVariance = 16.0f, .angleVariance = angle});
}

void GE_Weapon_Hottenschitzer::doWeaponFX(GE_BaseUnit* target) {
    if (target) drawBolt(_barrelExitPosition, target->hitPosition(), MathLib::R45 * Random::uniform());
}

// eraser

void GE_Weapon_Eraser::dischargeRound(GE_BaseUnit* target) {
    if (!target) return;
    const Ref<GE_BaseUnit> victim = target;
    // Place and height are noted before the hit, since the target may be gone when the blast needs
    // them.
    const Vec3 place = target->hitPosition();
    const bool inTheAir = target->airBourne;
    const bool isCritical = Random::uniform() < criticalChance();
    dischargeInstantly(*target, _dmgBonusMultiplier * (isCritical ? 3.0f : 1.0f));
    if (!victim || victim->isDead()) eraseAround(place, inTheAir);
}

void GE_Weapon_Eraser::eraseAround(Vec3 place, bool inTheAir) {
    // Uses the plain damage figures, without the critical factor or bonus, and strikes only flyers
    // or only ground units, as the victim was.
    GE_SubSys_UnitManager::instance()->dealEnemySplashDamageAtLocation(place, {.physical = physicalDamage,
                                                                               .energy = energyDamage,
                                                                               .fire = fireDamage,
                                                                               .radius = 250.0f,
                                                                               .source = WeaponOwner(),
                                                                               .affectGroundUnits = !inTheAir,
                                                                               .affectAirUnits = inTheAir});
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    effects().createExplosionAtLocation(place, 5.0f, assets.mat_electro, assets.fx_particleExplosionElectro);
}

// flux

void GE_Weapon_Flux::dischargeRound(GE_BaseUnit* target) {
    const Ref<GE_BaseUnit> victim = target;
    if (victim && energyDamage > 0.0f) victim->dealDamage(energyDamage, dmgType::energy, WeaponOwner());
    // Two separate draws, about 4 and 2 in a hundred, so one round can both slow and cripple.
    if (victim && Random::uniform() > 0.96f) victim->applySlow(0.33f, 1.0f);
    if (victim && Random::uniform() > 0.98f) victim->cripple(1.0f, 1.5f);
}

// grenades that are thrown straight

void GE_DirectForceGrenadeLauncher::fields(Fields& f) {
    GE_BaseWeapon::fields(f);
    f("projectileVel", projectileVel);
    f("projectileVelRand", projectileVelRand);
    f("yVel", yVel);
    f("yVelRand", yVelRand);
    f("projectileList", projectileList);
}

const Template* GE_DirectForceGrenadeLauncher::usualProjectile() const {
    return projectileList.empty() ? projectilePrefab : projectileList.front();
}

void GE_DirectForceGrenadeLauncher::dischargeRound(GE_BaseUnit* target) {
    const bool isCritical = Random::uniform() < criticalChance();
    // The additional bonus is taken and set to zero here, so it serves a single round.
    const float factor = _dmgBonusMultiplier * (isCritical ? 3.0f : 1.0f),
                bonus = std::exchange(_dmgBonusAdditional, 0.0f);
    const Template* prefab =
        projectileList.empty() ? projectilePrefab : RVTools::getRandomElementFromList(projectileList);
    if (!target || !prefab) return;
    auto* grenade = parentSystem()->reuseObjectFromPrefab<GE_Grenade>(*prefab);
    if (!grenade) return;
    grenade->launchDirect(
        {.position = _barrelExitPosition, .target = target, .owner = WeaponOwner(), .lead = weaponLead},
        projectileVel + projectileVelRand * Random::uniform());
    // The lift is added to the velocity the grenade has after launchDirect, so the launch must
    // come first.
    const float lift = (yVel + yVelRand * Random::uniform()) * GE_Grenade::speedOfPush;
    grenade->rb->setVelocity(grenade->rb->velocity() + Vec3(0.0f, lift, 0.0f));
    // The bonus goes to each kind before the factor: 10 physical with a bonus of 5 and a factor of
    // 3 gives 45, and a kind at 0 gives 15.
    grenade->dmgPhysical = factor * (physicalDamage + bonus);
    grenade->dmgEnergy = factor * (energyDamage + bonus);
    grenade->dmgFire = factor * (fireDamage + bonus);
    grenade->AOERadius *= AOEBonus;
}

// electric ray

void GE_WeaponGeneric_ElectroRay::doWeaponFX(GE_BaseUnit* target) {
    if (!target) return;
    const auto bolt = [&] {
        effects().createXZLightningRay(_barrelExitPosition, target->hitPosition(),
                                       {.segments = 7, .color = trailColorA, .angleVariance = MathLib::R45});
    };
    // One bolt is certain; the draws below add up to four more, with chances of about 0.5, 0.2,
    // 0.1 and 0.1, so 1.9 bolts on average.
    bolt();
    for (const float rarity : {0.5f, 0.8f, 0.9f, 0.9f})
        if (Random::uniform() > rarity) bolt();
}
