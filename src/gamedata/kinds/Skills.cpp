#include "gamedata/kinds/Skills.h"

#include <algorithm>
#include <set>

#include "engine/log/Log.h"

namespace {

using Ids = std::vector<std::string_view>;

struct ClassSkills {
    ENUM_HeroClass heroClass;
    Ids activeAbilities;  // only this class has them
    Ids passiveSkills;    // suit it most; the skill trees on the team screen say who may learn which
};

const ClassSkills skillsByClass[] = {
    {ENUM_HeroClass::assault,
     {"shockWave", "berserk", "rebounder", "healWave", "berserkWave"},
     {"thickSkin", "fieldMedic", "frontLine", "pointBlank", "vengeance"}},
    {ENUM_HeroClass::bombardier,
     {"deathpocalypse", "electrobomb", "firebomb", "fragbomb"},
     {"bombWhisperer", "fireproof", "unstable", "nowhereToRun"}},
    {ENUM_HeroClass::rocketeer,
     {"jetpack", "superStrike", "rocketHell", "defenderDrone"},
     {"advRocketry1", "advRocketry2", "incendiaryGibs", "antiAir", "hqGuideAssist", "gotBack"}},
    {ENUM_HeroClass::engineer,
     {"remoteRepair", "repairWave", "shieldDeploy", "shieldWave", "ultratower"},
     {"mechanic", "autoShield", "repairRange", "surgeArrest", "mgAdept", "ultramechanic"}},
    {ENUM_HeroClass::recon,
     {"satCannon", "airSupport", "cloak", "automark", "markEnemy", "cloakingField"},
     {"deadshot", "pistolGenius", "sneak", "advancedRunner"}},
    {ENUM_HeroClass::saboteur,
     {"cripplingBlast", "disruptionField", "ruin", "landmine", "firemine"},
     {"backstab", "blackhat", "ouroboros", "sabotage"}},
    {ENUM_HeroClass::scientist,
     {"antirealityBlast", "badPotion", "clone", "quantumField"},
     {"currentMaster", "bulletVest", "shockVest", "flameVest", "fieldProfessor", "autoClone"}},
    {ENUM_HeroClass::UNUSED,  // suit everybody
     {},
     {"endurance", "energyAdept", "farSight", "fireAdept", "impactAdept", "quickFoot", "rapidHealing", "reloadAdept",
      "sharpShooter", "hqDefender"}},
};

bool isListed(std::string_view id, Ids ClassSkills::*kind) {
    return std::ranges::any_of(skillsByClass,
                               [&](const ClassSkills& own) { return std::ranges::count(own.*kind, id); });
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

bool Skills::isActiveAbility(std::string_view id) { return isListed(id, &ClassSkills::activeAbilities); }

std::unique_ptr<GE_HeroSkill> Skills::getPassiveSkillByName(std::string_view id, bool reportUnknown) {
    if (isListed(id, &ClassSkills::passiveSkills)) return makeSkill(id);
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
    const auto own = std::ranges::find(skillsByClass, heroClass, &ClassSkills::heroClass);
    return own == std::end(skillsByClass) ? none : own->activeAbilities;
}
