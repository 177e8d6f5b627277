// Kinds of units, damage and towers that the whole game shares, and the numbers that tune the heroes' skills.
#pragma once

#include <array>
#include <string_view>

// Holds no state: the enumerations and constexpr functions are used without an object. Functions
// that take a rank grow or shrink in a straight line from a base, so rank 0 gives the base and not
// zero; whether a skill is learnt has to be settled before asking. Functions without a rank give
// fixed amounts.
struct GE_GameConst {
    // Neither this nor unitAction has an enumNames below, so nameOf and valueNamed don't serve
    // them.
    enum class unitType { tower, hero, enemy, hq };
    enum class dmgType { physical, energy, fire, special };
    enum class unitAction { idle, move, attack, die };
    // The order is tied to the list in enumNames below, where a name's position is its value.
    enum class worldID { steamCrust, horrorland, roboland };
    // Values count up from NONE at 0, so gatling is 3 and rift is 15. A kind put in the middle
    // shifts all later numbers, and enumNames below needs its name at the same place.
    enum class towerArchType {
        NONE,
        _auto,
        installPoint,  // not towers yet
        gatling,
        blamwitzer,
        velocadrone,
        pulseCannon,
        omnicannon,
        disruptorchet,
        rocket,
        needler,
        AABattery,
        shock,
        healthGun,
        shieldEmitter,
        rift,
    };
    enum class towerTargettingType { enemies, revuriza, heroes };

    // What a skill gives at its rank. Durations are seconds and radii world units, both before the hero's own
    // modifiers; shares are of 1.

    // assault
    static constexpr float getSkillVal_shockWaveSlowDuration(float rank) { return 5 + 2 * rank; }
    // Rank 3 gives 4000 + 900 = 4900.
    static constexpr float getSkillVal_shockWaveDMG(float rank) { return 4000 + 300 * rank; }  // energy
    static constexpr float getSkillVal_shockWaveRadius() { return 350; }
    static constexpr float getSkillVal_healWaveRadius(float rank) { return 450 + 175 * rank; }
    // A whole factor and not an addition: rank 2 gives 1.95, so nearly double speed.
    static constexpr float getSkillVal_berserkMoveSpeed(float rank) { return 1.45f + 0.25f * rank; }  // times the usual
    static constexpr float getSkillVal_berserkWPNTimeBoost(float rank) { return 0.8f + 0.1f * rank; }
    // A factor despite its name: at rank 1 it is 3, so 100 damage taken answers with 300.
    static constexpr float getSkillVal_rebounderPercent(float rank) { return 2 + rank; }  // times the damage taken

    // bombardier
    static constexpr int getSkillVal_deathpocalypseNumBombs(int rank) { return 14 + 3 * rank; }
    static constexpr int getSkillVal_fireBombNumBombs(int rank) { return 5 + rank; }  // of the frag bomb, too
    // The same formula as for the fire bomb, but separate, so changing one leaves the other alone.
    static constexpr int getSkillVal_electroBombNumBombs(int rank) { return 5 + rank; }

    // rocketeer
    static constexpr int getAbilityVal_rocketHellNumRockets(int rank) { return 10 + 2 * rank; }
    // Rank 2 gives 10000 + 9000 = 19000.
    static constexpr float getSkillVal_LRMDMG(float rank) { return 10000 + 4500 * rank; }
    static constexpr int getSkillVal_defenderDroneDuration(int rank) { return 15 + 5 * rank; }

    // engineer
    static constexpr float getSkillVal_remoteRepairCooloff(float rank) { return 25 - rank; }
    static constexpr float getSkillVal_repairWaveRadius(float rank) { return 400 + 60 * rank; }
    static constexpr float getSkillVal_shieldDeployDuration(float rank) { return 15 + 3 * rank; }
    static constexpr float getSkillVal_shieldWaveDuration(float rank) { return 10 + 2 * rank; }
    static constexpr float getSkillVal_shieldWaveRadius(float rank) { return 300 + 80 * rank; }
    // Grows by only half a second a rank: rank 4 gives 32 seconds.
    static constexpr float getSkillVal_ultraTowerDuration(float rank) { return 30 + 0.5f * rank; }
    // A share, so rank 5 gives 1.0, as much again as the base.
    static constexpr float getSkillVal_ultraTowerDMGBoost(float rank) { return 0.75f + 0.05f * rank; }

    // recon
    static constexpr float getSkillVal_satCannonDuration(float rank) { return 5 + rank; }
    static constexpr float getSkillVal_airSupportDuration(float rank) { return 20 + 7 * rank; }
    static constexpr float getSkillVal_cloakDuration(float rank) { return 15 + 2 * rank; }
    // Equal to the duration of the hero's own cloak above; to keep them alike, change both.
    static constexpr float getSkillVal_cloakingFieldDuration(float rank) { return 15 + 2 * rank; }
    // Far longer than a mark set by getSkillVal_markDuration: at rank 1 it is 37 seconds against
    // 8.
    static constexpr float getSkillVal_autoMarkDuration(float rank) { return 25 + 12 * rank; }
    static constexpr float getSkillVal_markDuration(float rank) { return 6 + 2 * rank; }

    // saboteur
    static constexpr float getSkillVal_cripplingBlastDuration(float rank) { return 8 + rank; }
    static constexpr float getSkillVal_disruptionFieldLifespan(float rank) { return 15 + 7 * rank; }
    static constexpr float getSkillVal_ruinDuration(float rank) { return 9 + 2 * rank; }
    // Rank 3 gives 0.3, so a hit of 100 becomes 130.
    static constexpr float getSkillVal_ruinDamage(float rank) { return 0.15f + 0.05f * rank; }  // taken on top
    static constexpr float getSkillVal_hackDuration(float rank) { return 10 + rank; }
    static constexpr float getSkillVal_landMineDMG(float rank) { return 10000 + 4000 * rank; }  // physical
    // Same numbers as the land mine, 18000 at rank 2; only the kind of damage differs.
    static constexpr float getSkillVal_fireMineDMG(float rank) { return 10000 + 4000 * rank; }  // fire

    // scientist
    static constexpr float getSkillVal_antiRealityRadius(float rank) { return 500 + 200 * rank; }
    static constexpr float getSkillVal_badPotionLifespan(float rank) { return 20 + 8 * rank; }
    // Small because it is dealt so often: rank 1 gives 112 a step, which is 6720 a second.
    // Changing the base by 1 changes the damage by 60 a second.
    static constexpr float getSkillVal_quantumFieldDMG(float rank) { return 83 + 29 * rank; }  // energy, per 1/60 s
    static constexpr float getSkillVal_quantumFieldLifespan(float rank) { return 9 + 4 * rank; }

    // passive skills that begin with something
    static constexpr float getAbilityVal_fieldMedicHealP(float rank) { return 0.001f + 0.0005f * rank; }  // per 1/60 s
    static constexpr int getSkillVal_numIncendiaryGibs(int rank) { return 3 + rank; }
    static constexpr float getSkillVal_unstable(float rank) { return 48000 + 23000 * rank; }
    // Base and step are equal, so rank 1 already gives 0.1, twice the value at rank 0.
    static constexpr float getSkillVal_nowhereToRun(float rank) { return 0.05f + 0.05f * rank; }
    static constexpr float getSkillVal_blackHatMaxBoost(float rank) { return 0.35f + 0.15f * rank; }
    static constexpr float getSkillVal_backstab(float rank) { return 0.25f + 0.05f * rank; }
    // A plain amount among shares: rank 2 gives 1400.
    static constexpr float getSkillVal_ouroborosMaxBoost(float rank) { return 1000 + 200 * rank; }
    static constexpr float getSkillVal_sabotageVal(float rank) { return 0.1f + 0.05f * rank; }
    // Much shorter than a shield deployed by hand: at rank 2 it is 9 seconds against 21.
    static constexpr float getSkillVal_autoShieldDeployDuration(float rank) { return 5 + 2 * rank; }
    static constexpr float getSkillVal_fieldProfessorMultiplier(float rank) { return 0.05f + 0.02f * rank; }
    static constexpr float getSkillVal_hqDefenderBoost(float rank) { return 0.05f + 0.05f * rank; }

    // What each rank of a passive skill adds.

    // damage and critical chance
    static constexpr float getSkillVal_antiAirBonus() { return 0.1f; }
    // With no rank to pass, the caller has to multiply: three ranks make 0.15.
    static constexpr float getSkillVal_advRocketryDMG() { return 0.05f; }
    static constexpr float getSkillVal_pointBlank() { return 0.05f; }
    static constexpr float getSkillVal_vengeance() { return 0.1f; }  // all of it when nearly dead
    static constexpr float getSkillVal_bombWhispererDMG() { return 0.025f; }
    static constexpr float getSkillVal_mgAdept_DMG() { return 0.06f; }
    static constexpr float getSkillVal_currentMasterDMG() { return 0.06f; }
    // This skill has three numbers, for damage, critical chance and rate of fire, spread over the
    // groups below.
    static constexpr float getSkillVal_pistolGenius_DMG() { return 0.03f; }
    static constexpr float getSkillVal_impactAdept() { return 0.03f; }
    static constexpr float getSkillVal_energyAdept() { return 0.03f; }
    static constexpr float getSkillVal_fireAdept() { return 0.03f; }
    static constexpr float getSkillVal_marksman() { return 0.075f; }
    static constexpr float getSkillVal_pistolGenius_crit() { return 0.025f; }
    static constexpr float getSkillVal_currentMasterCrit() { return 0.01f; }
    static constexpr float getSkillVal_sharpShooter() { return 0.03f; }

    // reach and speed of weapons and tools
    static constexpr float getSkillVal_advRocketryRange() { return 0.03f; }
    static constexpr float getSkillVal_farSight() { return 0.03f; }
    static constexpr float getSkillVal_bombWhispererAOE() { return 0.15f; }
    // An absolute number, not a share: three ranks mean three more shots a second.
    static constexpr float getSkillVal_pistolGenius_RPS() { return 1; }  // shots a second
    static constexpr float getSkillVal_mgAdept_reload() { return 0.04f; }
    static constexpr float getSkillVal_reloadAdept() { return 0.02f; }
    static constexpr float getSkillVal_repairGunRangeExtend() { return 0.07f; }
    static constexpr float getSkillVal_repairGunBoost() { return 0.05f; }
    // A count kept as a float, to be multiplied by the rank like its neighbours.
    static constexpr float getSkillVal_ultramechanicAdditional() { return 1; }  // more towers repaired at once

    // damage not taken
    static constexpr float getSkillVal_battleHardened() { return 0.03f; }  // physical
    // Five ranks make 0.4, which leaves 60 of 100 fire damage. Shares that are summed this way
    // reach all of the damage at the thirteenth rank.
    static constexpr float getSkillVal_fireProof() { return 0.08f; }
    static constexpr float getSkillVal_surgeProtected() { return 0.07f; }   // energy
    static constexpr float getSkillVal_experimentalist() { return 0.05f; }  // of the vest's kind
    static constexpr float getSkillVal_frontLine() { return 0.05f; }
    static constexpr float getSkillVal_advancedRunner() { return 0.15f; }  // at full speed
    static constexpr float getSkillVal_ouroborosAbsorbP() { return 0.003f; }

    // the hero himself
    static constexpr float getSkillVal_endurance() { return 0.08f; }  // health
    static constexpr float getSkillVal_quickFoot() { return 0.03f; }
    static constexpr float getSkillVal_rapidHealing() { return 0.1f; }
    // Because it comes off a squared range, the same amount shortens a small range by more units
    // than a large one.
    static constexpr float getSkillVal_sneak() { return 12; }  // squared, off the squared range at which he is seen
};

// For templates and tables, which write kinds by name.
constexpr auto enumNames(GE_GameConst::dmgType) {
    // The argument is unnamed because only its type counts: it picks the overload for nameOf and
    // valueNamed. The position of a name is its value, so this list must keep the order of
    // dmgType.
    return std::to_array<std::string_view>({"physical", "energy", "fire", "special"});
}
constexpr auto enumNames(GE_GameConst::worldID) {
    // For example, valueNamed finds "horrorland" at index 1 and returns that world.
    return std::to_array<std::string_view>({"steamCrust", "horrorland", "roboland"});
}
constexpr auto enumNames(GE_GameConst::towerArchType) {
    // Sixteen names for sixteen values. Through valueWritten both "3" and "gatling" give gatling,
    // while "16" has no name and gives nothing.
    return std::to_array<std::string_view>({"NONE", "_auto", "installPoint", "gatling", "blamwitzer", "velocadrone",
                                            "pulseCannon", "omnicannon", "disruptorchet", "rocket", "needler",
                                            "AABattery", "shock", "healthGun", "shieldEmitter", "rift"});
}
constexpr auto enumNames(GE_GameConst::towerTargettingType) {
    // These spellings are what data has to contain, since names are compared exactly, capitals
    // included.
    return std::to_array<std::string_view>({"enemies", "revuriza", "heroes"});
}
