/*
 * Applies status effects to the units that carry them. Each onAffectorAdded lets the base class go
 * first, then sets the name and, for some, an icon or visual object; after that the effects act
 * through updates, damage or events. What interceptDMG returns is the damage left of the hit. The
 * name is also a key: the automatic mark looks for "mark" on its target before giving a new one.
 */
#include "combat/status/UnitAffectors.h"

#include <algorithm>

#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/effects/Explosions.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/GE_GameConst.h"

namespace {

float rankOf(const GE_BaseUnitAffector& effect) { return static_cast<float>(effect.effectRank); }

}  // namespace

void GE_UnitAffector_DMGBoost::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "dmgBoost";
    autoExpire = true;
    setAffectorIcon("gSkillIconUltratower", false, false);
}

void GE_UnitAffector_DMGBoost::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    // Adds instead of setting, so boosts combine: two of 0.2 raise the multiplier by 0.4.
    unit->arbitraryDynamicDMGBonusMultipier += boostAmount;
}

void GE_UnitAffector_Berserk::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "berserk";
    autoExpire = true;
    setAffectorIcon("gSkillIconBerserk", false, false);
}

void GE_UnitAffector_Berserk::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    // Both figures are worked out from the rank at each update, so a changed rank counts from the
    // next one.
    if (unit->weapon()) unit->weapon()->timeBoost(GE_GameConst::getSkillVal_berserkWPNTimeBoost(rankOf(*this)));
    unit->setMoveSpeedMultiplyer(GE_GameConst::getSkillVal_berserkMoveSpeed(rankOf(*this)));
}

// shields

void GE_UnitAffector_BasicShield::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "basicShield";
    autoExpire = true;
    RVObjectPool& shields = GE_SubSys_FXManager::instance()->getShieldPool();
    if (visualEffect || shields.numAvailable() == 0) return;  // without a bubble it protects all the same
    visualEffect = shields.getAvailableObject<GE_FX_BasicShield>();
    if (!visualEffect) return;
    visualEffect->object().setPosition(carrier.hitPosition());
    visualEffect->object().setLocalScale(carrier.shieldScale);
}

void GE_UnitAffector_BasicShield::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    if (visualEffect) visualEffect->object().setPosition(unit->hitPosition());
}

// Nothing is left of the hit, whatever its kind or source, yet the bubble is told the full damage
// for its flash.
float GE_UnitAffector_BasicShield::interceptDMG(float damage, dmgType, GE_BaseUnit*) {
    if (auto* bubble = dynamic_cast<GE_FX_BasicShield*>(visualEffect.get())) bubble->flashShield(damage);
    return 0.0f;
}

void GE_UnitAffector_FluxReversalShield::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "flux reverser";
    autoExpire = true;
    visualEffect = BattleField::instance()->createTypedObjectFromPrefab<GE_FX_FluxReverser>(
        BruntkeepAssets::instance()->fx_fluxReverser);
    if (visualEffect) visualEffect->object().setPosition(carrier.object().position());
}

void GE_UnitAffector_FluxReversalShield::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    if (visualEffect) visualEffect->object().setPosition(unit->object().position());
}

float GE_UnitAffector_FluxReversalShield::interceptDMG(float damage, dmgType, GE_BaseUnit* source) {
    static bool isReflecting = false;  // what was thrown back once is not thrown back again
    if (auto* shell = dynamic_cast<GE_FX_FluxReverser*>(visualEffect.get())) shell->flashShield(damage);
    // The flag is shared by all these shields, so an attacker's own one halves what comes back
    // without answering it. Damage without a source has nobody to go back to.
    if (!source || isReflecting) return damage * 0.5f;
    isReflecting = true;
    // The first portion may already finish the attacker, so he is tested before each one, and his
    // place is kept for the ray drawn afterwards.
    const Ref<GE_BaseUnit> attacker = source;
    const Vec3 attackerPlace = source->hitPosition();
    // Reckoned from the full hit, not the half that gets through, and dealt once per kind: at a
    // share of 0.4, a hit of 50 sends back three times 20.
    const float reflected = GE_GameConst::getSkillVal_rebounderPercent(rankOf(*this) * 0.33f) * damage;
    for (const dmgType kind : {dmgType::physical, dmgType::energy, dmgType::fire})
        if (attacker) attacker->dealDamage(reflected, kind, attacker.get());
    isReflecting = false;
    GE_SubSys_FXManager::instance()->createXZLightningRay(
        unit->hitPosition(), attackerPlace, {.segments = 6, .color = BruntkeepAssets::instance()->color_fx_flux});
    return damage * 0.5f;
}

// skills of those who are in the thick of it

void GE_UnitAffector_FrontLine::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "frontLine";
}

float GE_UnitAffector_FrontLine::interceptDMG(float damage, dmgType, GE_BaseUnit* source) {
    // Damage from others, or without a source, counts in full. With dmgReduction at 0.25, a hit of
    // 40 from his target becomes 30.
    return source && unit->isTargeting(*source) ? damage * (1.0f - dmgReduction) : damage;
}

void GE_UnitAffector_Ouroboros::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "ouroboros";
    absorbed = 0.0f;
}

float GE_UnitAffector_Ouroboros::interceptDMG(float damage, dmgType, GE_BaseUnit*) {
    // The limit is tested before the hit is added, so the last one may overshoot it.
    if (unit->hasShield() || absorbed >= GE_GameConst::getSkillVal_ouroborosMaxBoost(rankOf(*this))) return damage;
    absorbed += dmgAbsorbP * damage;
    GE_BaseWeapon* weapon = unit->weapon();
    if (!weapon || weapon->roundsPerSec <= 0.0f) return damage;
    // Dividing by the rate of fire gives slow weapons more per round, so strength per second grows
    // alike. At 2 rounds per second, dmgAbsorbP 0.1 and a hit of 20, the gain is 2.5 * 0.1 * 20 =
    // 5. Kinds of damage the weapon lacks stay at zero.
    const float gain = 5.0f / weapon->roundsPerSec * dmgAbsorbP * damage;
    for (float* strength : {&weapon->physicalDamage, &weapon->energyDamage, &weapon->fireDamage})
        if (*strength > 0.0f) *strength += gain;
    return damage;
}

void GE_UnitAffector_Unstable::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "unstable";
}

void GE_UnitAffector_Unstable::interceptEvent(ENUM_AffectorEventType event) {
    if (event != ENUM_AffectorEventType::death) return;
    const float damage = GE_GameConst::getSkillVal_unstable(rankOf(*this));
    const Vec3 place = unit->object().position();
    GE_SubSys_UnitManager::instance()->dealEnemySplashDamageAtLocation(
        place, {.fire = damage, .radius = 750.0f, .source = unit.get()});
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(place, 10.0f, assets.mat_fire,
                                                               assets.fx_particleExplosionFire);
    BattleField::instance()->shakeCamera(50.0f);
    BattleField::instance()->spreadFire(place, damage * 0.25f, 2000.0f);
}

// marks

void GE_UnitAffector_Mark::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "mark";
    autoExpire = true;
    setAffectorIcon(BruntkeepAssets::instance()->screenHUD_enemyMark, true);
    scaleIcon(iconScale);
}

void GE_UnitAffector_Mark::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    // Covers a share of the remaining way each time, so growth slows near full size: at a delta10
    // of 0.1, 0.01 becomes 0.109, then about 0.198.
    iconScale += (1.0f - iconScale) * RVTime::delta10;
    scaleIcon(iconScale);
}

void GE_UnitAffector_AutoMark::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "autoMark";
    autoExpire = true;
    setAffectorIcon("gSkillIconAutomark", false, false);
}

void GE_UnitAffector_AutoMark::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    constexpr float lifespan = 0.5f;  // seconds after he turns to somebody else
    GE_BaseUnit* target = unit->getAggressionTarget();
    if (!target) return;
    if (GE_BaseUnitAffector* known = target->getAffectorNamed("mark")) {
        // Renews the mark while he keeps his target, but never shortens it: a lifespan of 3 stays,
        // one of 0.2 is raised to 0.5.
        known->effectLifespan = std::max(known->effectLifespan, lifespan);
        return;
    }
    giveEffect<GE_UnitAffector_Mark>(*target, lifespan);
}

void GE_UnitAffector_Sabotage::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "sabotage";
    autoExpire = true;
}

void GE_UnitAffector_Sabotage::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    constexpr float lowest = -0.5f;
    float& bonus = unit->arbitraryDynamicDMGBonusMultipier;
    // The floor holds for the sum with boosts added before: 0.2 less 0.3 gives -0.1, but 0.2 less
    // 0.9 stops at -0.5. Later boosts add to that.
    bonus = std::max(bonus - GE_GameConst::getSkillVal_sabotageVal(rankOf(*this)), lowest);
}
