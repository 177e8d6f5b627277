/*
 * Keeps a fixed table of which skills belong to each hero class and looks a class up in it. The
 * table is constant data, so the pointer handed out stays valid for the whole run and needs no
 * freeing. A class without an entry gives a null pointer, which callers must check for.
 */
#include "frontend/team/SkillTrees.h"

#include <algorithm>

namespace {

// Within an entry each inner list is one column, and its order is the order of training. Recon has
// endurance third in its first column, after cloak and sneak, while engineer starts with it.
// Moving a name therefore changes what must be learned first. The same name may stand in several
// classes.
constexpr SkillTree trees[] = {
    {ENUM_HeroClass::engineer,
     {{{"endurance", "shieldDeploy", "autoShield", "shieldWave"},
       {"remoteRepair", "mechanic", "repairRange", "repairWave"},
       {"ultratower", "impactAdept", "farSight", "mgAdept"},
       {"surgeArrest", "hqDefender", "quickFoot", "ultramechanic"}}}},
    {ENUM_HeroClass::assault,
     {{{"endurance", "thickSkin", "rapidHealing", "rebounder"},
       {"healWave", "reloadAdept", "quickFoot", "fieldMedic"},
       {"berserk", "energyAdept", "pointBlank", "berserkWave"},
       {"shockWave", "frontLine", "farSight", "vengeance"}}}},
    {ENUM_HeroClass::recon,
     {{{"cloak", "sneak", "endurance", "cloakingField"},
       {"markEnemy", "advancedRunner", "airSupport", "automark"},
       {"impactAdept", "energyAdept", "deadshot", "satCannon"},
       {"farSight", "quickFoot", "rapidHealing", "reloadAdept"}}}},
    {ENUM_HeroClass::rocketeer,
     {{{"endurance", "quickFoot", "rapidHealing", "defenderDrone"},
       {"jetpack", "antiAir", "gotBack", "hqGuideAssist"},
       {"superStrike", "advRocketry1", "advRocketry2", "incendiaryGibs"},
       {"fireAdept", "reloadAdept", "hqDefender", "rocketHell"}}}},
    {ENUM_HeroClass::saboteur,
     {{{"hqDefender", "quickFoot", "rapidHealing", "endurance"},
       {"landmine", "firemine", "disruptionField", "blackhat"},
       {"pistolGenius", "impactAdept", "sharpShooter", "ouroboros"},
       {"cripplingBlast", "sabotage", "backstab", "ruin"}}}},
    {ENUM_HeroClass::bombardier,
     {{{"endurance", "rapidHealing", "fireproof", "hqDefender"},
       {"firebomb", "electrobomb", "fragbomb", "deathpocalypse"},
       {"fireAdept", "impactAdept", "energyAdept", "bombWhisperer"},
       {"reloadAdept", "farSight", "unstable", "nowhereToRun"}}}},
    {ENUM_HeroClass::scientist,
     {{{"flameVest", "shockVest", "bulletVest", "endurance"},
       {"clone", "reloadAdept", "sharpShooter", "autoClone"},
       {"energyAdept", "farSight", "currentMaster", "quantumField"},
       {"quickFoot", "fieldProfessor", "antirealityBlast", "badPotion"}}}},
};

}  // namespace

const SkillTree* skillTreeOf(ENUM_HeroClass heroClass) {
    // Compares only the heroClass member of each entry and stops at the first match, so a second
    // entry for the same class would never be found.
    const auto tree = std::ranges::find(trees, heroClass, &SkillTree::heroClass);
    // The end of the array is one past the last tree and must not be read, hence the null pointer
    // in its place.
    return tree == std::end(trees) ? nullptr : tree;
}
