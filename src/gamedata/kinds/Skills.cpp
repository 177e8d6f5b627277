#include "gamedata/kinds/Skills.h"

#include <algorithm>
#include <set>

#include "engine/log/Log.h"

namespace {

using Ids = std::vector<std::string_view>;

struct ClassSkills {
    ENUM_HeroClass heroClass;
    Ids activeAbilities;  // in the order of the ability list
    SkillTree tree;       // these, and the passive skills that the class can learn
};

const ClassSkills skillsByClass[] = {
    {ENUM_HeroClass::engineer,
     {"remoteRepair", "repairWave", "shieldDeploy", "shieldWave", "ultratower"},
     {{{"endurance", "shieldDeploy", "autoShield", "shieldWave"},
       {"remoteRepair", "mechanic", "repairRange", "repairWave"},
       {"ultratower", "impactAdept", "farSight", "mgAdept"},
       {"surgeArrest", "hqDefender", "quickFoot", "ultramechanic"}}}},
    {ENUM_HeroClass::assault,
     {"shockWave", "berserk", "rebounder", "healWave", "berserkWave"},
     {{{"endurance", "thickSkin", "rapidHealing", "rebounder"},
       {"healWave", "reloadAdept", "quickFoot", "fieldMedic"},
       {"berserk", "energyAdept", "pointBlank", "berserkWave"},
       {"shockWave", "frontLine", "farSight", "vengeance"}}}},
    {ENUM_HeroClass::recon,
     {"satCannon", "airSupport", "cloak", "automark", "markEnemy", "cloakingField"},
     {{{"cloak", "sneak", "endurance", "cloakingField"},
       {"markEnemy", "advancedRunner", "airSupport", "automark"},
       {"impactAdept", "energyAdept", "deadshot", "satCannon"},
       {"farSight", "quickFoot", "rapidHealing", "reloadAdept"}}}},
    {ENUM_HeroClass::rocketeer,
     {"jetpack", "superStrike", "rocketHell", "defenderDrone"},
     {{{"endurance", "quickFoot", "rapidHealing", "defenderDrone"},
       {"jetpack", "antiAir", "gotBack", "hqGuideAssist"},
       {"superStrike", "advRocketry1", "advRocketry2", "incendiaryGibs"},
       {"fireAdept", "reloadAdept", "hqDefender", "rocketHell"}}}},
    {ENUM_HeroClass::saboteur,
     {"cripplingBlast", "disruptionField", "ruin", "landmine", "firemine"},
     {{{"hqDefender", "quickFoot", "rapidHealing", "endurance"},
       {"landmine", "firemine", "disruptionField", "blackhat"},
       {"pistolGenius", "impactAdept", "sharpShooter", "ouroboros"},
       {"cripplingBlast", "sabotage", "backstab", "ruin"}}}},
    {ENUM_HeroClass::bombardier,
     {"deathpocalypse", "electrobomb", "firebomb", "fragbomb"},
     {{{"endurance", "rapidHealing", "fireproof", "hqDefender"},
       {"firebomb", "electrobomb", "fragbomb", "deathpocalypse"},
       {"fireAdept", "impactAdept", "energyAdept", "bombWhisperer"},
       {"reloadAdept", "farSight", "unstable", "nowhereToRun"}}}},
    {ENUM_HeroClass::scientist,
     {"antirealityBlast", "badPotion", "clone", "quantumField"},
     {{{"flameVest", "shockVest", "bulletVest", "endurance"},
       {"clone", "reloadAdept", "sharpShooter", "autoClone"},
       {"energyAdept", "farSight", "currentMaster", "quantumField"},
       {"quickFoot", "fieldProfessor", "antirealityBlast", "badPotion"}}}},
};

const ClassSkills* skillsOf(ENUM_HeroClass heroClass) {
    const auto own = std::ranges::find(skillsByClass, heroClass, &ClassSkills::heroClass);
    return own == std::end(skillsByClass) ? nullptr : own;
}

bool canBeLearned(std::string_view id) {
    return std::ranges::any_of(skillsByClass, [&](const ClassSkills& own) {
        return std::ranges::any_of(own.tree, [&](const auto& column) { return std::ranges::count(column, id); });
    });
}

SkillMaker make = [](std::string_view) -> std::unique_ptr<GE_HeroSkill> { return nullptr; };

// Stands in for a skill that nobody has built yet, so that heroes keep it, at whatever rank they have.
struct UnfinishedSkill : GE_HeroSkill {
    int getMaxRank() const override { return 99; }  // more than any real one
};

std::unique_ptr<GE_HeroSkill> makeSkill(std::string_view id) {
    std::unique_ptr<GE_HeroSkill> skill = make(id);
    if (!skill) {
        static std::set<std::string, std::less<>> reported;
        if (reported.emplace(id).second) logWarning("nobody has built the skill {} yet", id);
        skill = std::make_unique<UnfinishedSkill>();
    }
    skill->skillName = id;
    return skill;
}

}  // namespace

void Skills::setSkillMaker(SkillMaker maker) { make = maker; }

bool Skills::isActiveAbility(std::string_view id) {
    return std::ranges::any_of(skillsByClass,
                               [&](const ClassSkills& own) { return std::ranges::count(own.activeAbilities, id); });
}

std::unique_ptr<GE_HeroSkill> Skills::getPassiveSkillByName(std::string_view id, bool reportUnknown) {
    if (canBeLearned(id) && !isActiveAbility(id)) return makeSkill(id);
    if (reportUnknown) logError("no passive skill named: {}", id);
    return nullptr;
}

std::unique_ptr<GE_HeroSkill> Skills::getActiveAbilityByName(std::string_view id, bool reportUnknown) {
    if (isActiveAbility(id)) return makeSkill(id);
    if (reportUnknown) logError("no active ability named: {}", id);
    return nullptr;
}

const std::vector<std::string_view>& Skills::getAbilitiesListByClass(ENUM_HeroClass heroClass) {
    static const Ids none;
    const ClassSkills* own = skillsOf(heroClass);
    return own ? own->activeAbilities : none;
}

const SkillTree* Skills::getSkillTree(ENUM_HeroClass heroClass) {
    const ClassSkills* own = skillsOf(heroClass);
    return own ? &own->tree : nullptr;
}
