// Each row is a passive skill: what the skill screens say of it, and what it gives. Rows stand by what they change.
//
// A bonus shows and gives the same amount, so that no text can promise anything else.
#include "combat/skills/PassiveSkills.h"

#include <algorithm>
#include <cmath>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "combat/status/UnitAffectors.h"
#include "gamedata/kinds/GE_GameConst.h"

namespace {

using C = GE_GameConst;
using Use = PassiveUse;
using When = PassiveBonus::When;
using enum ENUM_weaponClass;

// how much

template <auto each>
float perRank(float rank) {
    return each() * rank;
}
float gibs(float rank) { return static_cast<float>(C::getSkillVal_numIncendiaryGibs(static_cast<int>(rank))); }
float rankItself(float rank) { return rank; }

// how it is shown; in percent, if nothing else is said

constexpr auto percent = PassiveBonus::inPercent;
float plain(float amount) { return amount; }
float asFactor(float amount) { return 1.0f + amount; }
float fullPercent(float amount) { return std::floor(amount * 100.0f); }
float nearestPercent(float amount) { return std::nearbyint(amount * 100.0f); }
float percentPerSecond(float perFrame) { return std::trunc(perFrame * 60.0f * 100.0f); }

// his weapon; some skills know only one kind of it

template <ENUM_weaponClass kind = random>
GE_BaseWeapon* weaponOf(const Use& use) {
    GE_BaseWeapon* weapon = use.hero.weapon();
    return weapon && (kind == random || weapon->weaponClass == kind) ? weapon : nullptr;
}

void hitHarder(const Use& use) { use.hero.augmentWpnDamage(1.0f + use.amount); }
void reachFurther(const Use& use) { use.hero.augmentWpnRange(1.0f + use.amount); }
void splashWider(const Use& use) { use.hero.augmentWpnAOE(use.amount); }
void hitHarderWhenClose(const Use& use) { use.hero.setPointBlankBonusOnWeapon(use.amount); }
void hitFlyersHarder(const Use& use) { use.hero.setAirDamageBonus(use.amount); }

template <ENUM_weaponClass kind>
void hitHarderWith(const Use& use) {
    if (weaponOf<kind>(use)) hitHarder(use);
}

template <float GE_BaseWeapon::*damage>
void raise(const Use& use) {
    if (GE_BaseWeapon* weapon = weaponOf(use)) weapon->*damage *= 1.0f + use.amount;
}

bool shootsEnergy(const Use& use) { return weaponOf(use) && weaponOf(use)->energyDamage > 0.0f; }
void hitHarderWithEnergy(const Use& use) {
    if (shootsEnergy(use)) hitHarder(use);
}
void aimBetterWithEnergy(const Use& use) {
    if (shootsEnergy(use)) weaponOf(use)->criticlChance += use.amount;
}

template <ENUM_weaponClass kind = random>
void aimBetter(const Use& use) {
    if (GE_BaseWeapon* weapon = weaponOf<kind>(use))
        weapon->criticlChance = std::min(weapon->criticlChance * (1.0f + use.amount), 1.0f);
}

constexpr float fastestReload = 0.1f;  // seconds

template <ENUM_weaponClass kind = random>
void reloadFaster(const Use& use) {
    if (GE_BaseWeapon* weapon = weaponOf<kind>(use))
        weapon->reloadTime = std::max(weapon->reloadTime * (1.0f - use.amount), fastestReload);
}

void firePistolsFaster(const Use& use) {
    GE_BaseWeapon* weapon = weaponOf<pistol>(use);
    if (!weapon) return;
    weapon->roundsPerSec += use.amount;
    weapon->reloadTime = std::max(weapon->reloadTime, fastestReload);
    weapon->updateInternalVales();
}

void burstVictims(const Use& use) {
    if (GE_BaseWeapon* weapon = weaponOf(use)) weapon->explosiveGibs = use.amount;
}

// more damage, as long as it is deserved

void strengthenNow(const Use& use, float bonus) { use.hero.arbitraryDynamicDMGBonusMultipier += bonus; }

void avengeWounds(const Use& use) { strengthenNow(use, use.amount * (1.0f - use.hero.getHealthP())); }

void punishTheSlow(const Use& use) {
    const GE_BaseUnit* target = use.hero.getAggressionTarget();
    if (target && target->hasSlowEffect()) strengthenNow(use, use.amount);
}

void punishAttackersOfHQ(const Use& use) {
    GE_BaseUnit* target = use.hero.getAggressionTarget();
    const GE_BaseEnemy* enemy = target ? target->asEnemy() : nullptr;
    if (enemy && enemy->isThreateningHQ()) strengthenNow(use, use.amount);
}

void stabBacks(const Use& use) { use.hero.backstabDMGBonusMultipier = use.amount; }
void weakenTargets(const Use& use) { use.hero.sabotageRank = use.rank; }
void helpFriendsFromAfar(const Use& use) { use.hero.hasGotBack = true; }
void helpHQFromAfar(const Use& use) { use.hero.hasHQGuideAssist = true; }

// what he can take

template <float GE_BaseUnit::*damageTaken>
void resist(const Use& use) {
    use.hero.*damageTaken = std::max(use.hero.*damageTaken - use.amount, 0.01f);
}
constexpr auto resistImpact = resist<&GE_BaseUnit::phys_dmg_multiplyer>;
constexpr auto resistEnergy = resist<&GE_BaseUnit::energy_dmg_multiplyer>;
constexpr auto resistFire = resist<&GE_BaseUnit::fire_dmg_multiplyer>;

void resistWhileRunning(const Use& use) {
    use.hero.global_dmg_multiplyer = std::max(1.0f - use.hero.pace() * use.amount, 0.01f);
}

template <class Effect>
Effect& carry(const Use& use, float seconds = 0.0f) {  // 0 for those that never leave him
    return giveEffect<Effect>(use.hero, seconds, use.rank);
}

void resistHisTarget(const Use& use) {
    carry<GE_UnitAffector_FrontLine>(use).dmgReduction = std::min(use.amount, 1.0f);
}

void growWithEachHit(const Use& use) { carry<GE_UnitAffector_Ouroboros>(use).dmgAbsorbP = use.amount; }

void shieldWhenBadlyHurt(const Use& use) {
    constexpr float rest = 120.0f;  // seconds
    if (use.secondsSinceUse <= rest || use.hero.getHealthP() >= 0.25f || use.hero.isDead()) return;
    use.secondsSinceUse = 0.0f;
    carry<GE_UnitAffector_BasicShield>(use, use.amount);
}

void goOutWithABang(const Use& use) { carry<GE_UnitAffector_Unstable>(use); }
void leaveAClone(const Use& use) { use.hero.cloneOnDeath = true; }
void growHealthier(const Use& use) {
    use.hero.setUnitHealth(std::nearbyint(use.hero.healthBase * (1.0f + use.amount)));
}
void runFaster(const Use& use) { use.hero.moveSpeedBase *= 1.0f + use.amount; }
void hide(const Use& use) { use.hero.targettableSqrRangeExtendModifier -= C::getSkillVal_sneak() * use.amount; }
void healFaster(const Use& use) {
    use.hero.healSpeed *= 1.0f + use.amount;
    use.hero.applyBonusArmourStat(ENUM_armourBonusStat::healSpeed, use.amount);
}

// his repair gun

void healFriends(const Use& use) { use.hero.repairs.repairGunMedicLevel = static_cast<float>(use.rank); }
void chargeMines(const Use& use) { use.hero.repairs.repairGunBlackhatLevel = use.amount; }
void repairMoreAtOnce(const Use& use) { use.hero.repairs.repairGunChainLevel = use.amount; }
void repairFaster(const Use& use) { use.hero.repairs.repairSpeed *= 1.0f + use.amount; }
void repairFromFurther(const Use& use) { use.hero.repairs._repairRadius *= 1.0f + use.amount; }

const std::vector<PassiveKind> kinds = {
    // ---- his weapon
    {.id = "bombWhisperer",
     .description = "Increased damage & splash range helps you meet your kill quotas faster.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_bombWhispererDMG>, hitHarder},
                 {"splash +{}%", perRank<C::getSkillVal_bombWhispererAOE>, splashWider}}},
    {.id = "mgAdept",
     .description = "Someone paid attention in boot camp! Extra damage and faster reloads with machine guns.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_mgAdept_DMG>, hitHarderWith<machineGun>},
                 {"reload speed +{}%", perRank<C::getSkillVal_mgAdept_reload>, reloadFaster<machineGun>}}},
    {.id = "advRocketry1",
     .description = "Increased rocket damage will turn your BOOM into a KA-BOOM!!!",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_advRocketryDMG>, hitHarder}}},
    {.id = "advRocketry2",
     .description = "After tinkering with the fuel mixture, your rocket launcher now has increased range.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"range +{}%", perRank<C::getSkillVal_advRocketryRange>, reachFurther}}},
    {.id = "pistolGenius",
     .description = "Your handgun skills will have your enemies asking \"Do we feel lucky?\"",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_pistolGenius_DMG>, hitHarderWith<pistol>},
                 {"Crit chance * {}", perRank<C::getSkillVal_pistolGenius_crit>, aimBetter<pistol>, asFactor},
                 {"Rounds / Sec +{}", perRank<C::getSkillVal_pistolGenius_RPS>, firePistolsFaster, plain}}},
    {.id = "deadshot",
     .description = "Increased critical-hit chance while sniping, or as the kids are saying 'MOAR BOOM HEADSHOT'",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"Crit chance * {}", perRank<C::getSkillVal_marksman>, aimBetter<sniper>, asFactor}}},
    {.id = "sharpShooter",
     .description = "You've got even more chances to make 'em pay with a critical hit. Don't waste them.",
     .maxRank = 10,
     .cost = 2,
     .bonuses = {{"Crit chance * {}", perRank<C::getSkillVal_sharpShooter>, aimBetter<>, asFactor}}},
    {.id = "currentMaster",
     .description = "Set phasers to 'KILL'! You deal extra damage with equipped energy weapons",
     .maxRank = 15,
     .cost = 6,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_currentMasterDMG>, hitHarderWithEnergy},
                 {"critical chance +{}%", perRank<C::getSkillVal_currentMasterCrit>, aimBetterWithEnergy,
                  fullPercent}}},
    {.id = "energyAdept",
     .description = "Equipped energy weapons deal extra damage. Are you shocked?",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_energyAdept>, raise<&GE_BaseWeapon::energyDamage>}}},
    {.id = "fireAdept",
     .description = "Increased fire damage - now with a free pack of marshmallows!",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_fireAdept>, raise<&GE_BaseWeapon::fireDamage>}}},
    {.id = "impactAdept",
     .description = "All that time at the shooting range has paid off! Equipped impact weapons do extra damage.",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_impactAdept>, raise<&GE_BaseWeapon::physicalDamage>}}},
    {.id = "farSight",
     .description = "Are those new glasses? Increased attack range.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"range +{}%", perRank<C::getSkillVal_farSight>, reachFurther}}},
    {.id = "reloadAdept",
     .description = "Increases reload speed and typing skills. Important for post-war reports.",
     .maxRank = 10,
     .bonuses = {{"reload speed +{}%", perRank<C::getSkillVal_reloadAdept>, reloadFaster<>}}},
    {.id = "pointBlank",
     .description = "Laugh in the face of your enemies as they take higher damage in close proximity.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_pointBlank>, hitHarderWhenClose}}},
    {.id = "antiAir",
     .description = "Make flying enemies wish they were never airborne with increased attack damage.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_antiAirBonus>, hitFlyersHarder}}},
    {.id = "incendiaryGibs",
     .description = "Your enemies explode into a shower of gibs. The gibs also deal explosive damage. It's like a "
                    "deadly fireworks show!",
     .cost = 3,
     .bonuses = {{"num gibs: {}", gibs, burstVictims, plain}}},

    // ---- whom he attacks
    {.id = "vengeance",
     .description = "You're like Kodrovan - the more you're injured, the more damage you deal.",
     .maxRank = 10,
     .cost = 5,
     .bonuses = {{"damage +{}%", perRank<C::getSkillVal_vengeance>, avengeWounds, percent, When::eachFrame}}},
    {.id = "nowhereToRun",
     .description = "Teach your enemies not to dawdle. You deal extra damage when they are slowed.",
     .cost = 3,
     .bonuses = {{"damage +{}%", C::getSkillVal_nowhereToRun, punishTheSlow, percent, When::eachFrame}}},
    {.id = "hqDefender",
     .description = "Bad guys at your door? Not for long! Deal extra damage to anyone attacking your base.",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"damage +{}%", C::getSkillVal_hqDefenderBoost, punishAttackersOfHQ, percent, When::eachFrame}}},
    {.id = "backstab",
     .description = "Increased attack damage against enemies with their backs turned.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"damage +{}%", C::getSkillVal_backstab, stabBacks}}},
    {.id = "sabotage",
     .description = "Some cheeky devil switched your target enemy's ammo for foam darts and now their weapon is "
                    "temporarily weakened!",
     .cost = 3,
     .bonuses = {{"weaken {}% for 5 seconds", C::getSkillVal_sabotageVal, weakenTargets}}},
    {.id = "gotBack",
     .description = "I got your back, bro! If your buddies are getting attacked, you can target that enemy from "
                    "anywhere.",
     .maxRank = 1,
     .cost = 12,
     .bonuses = {{"", rankItself, helpFriendsFromAfar}}},
    {.id = "hqGuideAssist",
     .description = "You can see your house from here! Target enemies attacking your HQ from anywhere.",
     .maxRank = 1,
     .cost = 16,
     .bonuses = {{"", rankItself, helpHQFromAfar}}},

    // ---- what he can take
    {.id = "thickSkin",
     .description = "Sticks and stones may break your bones but impact damage now hurts you less!",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_battleHardened>, resistImpact}}},
    {.id = "fireproof",
     .description = "Not technically \"fire proof\" but reduces the amount of fire damage taken enough for our lawyers "
                    "to approve it.",
     .cost = 2,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_fireProof>, resistFire}}},
    {.id = "surgeArrest",
     .description = "Reduces the amount of energy damage taken while also helping blood circulation.",
     .cost = 3,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_surgeProtected>, resistEnergy}}},
    {.id = "bulletVest",
     .description = "Reduces the amount of impact damage taken without making your labcoat look lumpy.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_experimentalist>, resistImpact}}},
    {.id = "flameVest",
     .description = "You've got reduced damage from burning, thanks to REVURIZA™'s SPF 8000+ Sunscreen.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_experimentalist>, resistFire}}},
    {.id = "shockVest",
     .description = "The new REVURIZA™ Shock Vest can protect you from energy damage AND charge your phone!",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_experimentalist>, resistEnergy}}},
    {.id = "frontLine",
     .description = "Allows soldier to take less damage from currently targeted enemy.",
     .maxRank = 15,
     .cost = 2,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_frontLine>, resistHisTarget}}},
    {.id = "ouroboros",
     .description = "A portion of your damage taken is added to your next attack. Best served cold.",
     .maxRank = 10,
     .cost = 5,
     .bonuses = {{"convert {}% damage", perRank<C::getSkillVal_ouroborosAbsorbP>, growWithEachHit, nearestPercent},
                 {"max boost: {}", C::getSkillVal_ouroborosMaxBoost, nullptr, plain}}},
    {.id = "advancedRunner",
     .description = "You're faster than a percentage of speeding bullets! Take less damage while moving.",
     .cost = 3,
     .bonuses = {{"{}% reduction", perRank<C::getSkillVal_advancedRunner>, resistWhileRunning, percent,
                  When::eachFrame}},
     .displayName = "ADV. RUNNER"},
    {.id = "autoShield",
     .description = "You get a free shield when you are on less than 25% health. Thanks, REVURIZA™ Employee Insurance!",
     .cost = 5,
     .bonuses = {{"duration {} sec", C::getSkillVal_autoShieldDeployDuration, shieldWhenBadlyHurt, plain,
                  When::eachFrame}}},
    {.id = "unstable",
     .description = "With massive explosive damage when the Bombardier dies, it's not only their funeral - it's "
                    "everyone's!",
     .cost = 5,
     .bonuses = {{"damage: {}", C::getSkillVal_unstable, goOutWithABang, plain}}},
    {.id = "endurance",
     .description = "Is that an increased health bar or are you just happy to see me?",
     .maxRank = 25,
     .bonuses = {{"health +{}%", perRank<C::getSkillVal_endurance>, growHealthier}}},
    {.id = "quickFoot",
     .description = "Your soldier runs faster now. We will not be administering a urine test.",
     .maxRank = 20,
     .bonuses = {{"movement +{}%", perRank<C::getSkillVal_quickFoot>, runFaster}}},
    {.id = "rapidHealing",
     .description = "Increases the soldier's rate of healing. Note: Cannot mend a broken heart.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"healing +{}%", perRank<C::getSkillVal_rapidHealing>, healFaster}}},
    {.id = "sneak",
     .description = "All of your enemies' contact lenses fell out and now they have to get closer before they start "
                    "attacking.",
     .maxRank = 10,
     .cost = 3,
     .bonuses = {{"distance -{}", perRank<C::getSkillVal_sneak>, hide, plain}}},
    {.id = "autoClone",
     .description = "If the scientest is killed, he is replaced by an autonomous clone for the duration of the "
                    "mission.",
     .maxRank = 1,
     .cost = 15,
     .bonuses = {{"", rankItself, leaveAClone}}},

    // ---- whom he looks after
    {.id = "fieldMedic",
     .description = "Spread the Love by healing nearby soldiers.",
     .maxRank = 15,
     .cost = 3,
     .bonuses = {{"heal {}%/sec", C::getAbilityVal_fieldMedicHealP, healFriends, percentPerSecond}}},
    {.id = "mechanic",
     .description = "Repairs towers & wife's car at a faster rate.",
     .maxRank = 30,
     .bonuses = {{"+{}% repair", perRank<C::getSkillVal_repairGunBoost>, repairFaster}}},
    {.id = "repairRange",
     .description = "Save the walk - you can now repair towers from further away",
     .maxRank = 30,
     .bonuses = {{"range +{}%", perRank<C::getSkillVal_repairGunRangeExtend>, repairFromFurther}}},
    {.id = "ultramechanic",
     .description = "Fix multiple towers simultaneously with the handy dandy REVURIZA™ Chain Repair Beam!",
     .cost = 6,
     .bonuses = {{"chains to +{}", perRank<C::getSkillVal_ultramechanicAdditional>, repairMoreAtOnce, plain}}},
    {.id = "blackhat",
     .description = "Supercharge any mines you deploy, while also painting it a trendy matte black color.",
     .maxRank = 1,
     .cost = 9,
     .bonuses = {{"", rankItself, chargeMines}}},
    {.id = "fieldProfessor",
     .description = "When the scientist is in your squad, everyone gets more XP. Hooray!",
     .maxRank = 10,
     .cost = 5,
     .bonuses = {{"+{}% XP given", C::getSkillVal_fieldProfessorMultiplier}}},
};

}  // namespace

std::span<const PassiveKind> passiveKinds() { return kinds; }

std::unique_ptr<GE_HeroSkill> makePassiveSkill(std::string_view id) {
    const auto kind = std::ranges::find(kinds, id, &PassiveKind::id);
    return kind == kinds.end() ? nullptr : std::make_unique<PassiveSkill>(*kind);
}
