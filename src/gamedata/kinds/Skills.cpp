/*
 * Holds the skill trees of the hero classes and turns skill ids into objects. The two getters by
 * name check in the trees that an id is of their kind, then makeSkill asks the maker that
 * setSkillMaker handed in and puts a placeholder where it makes none. Until a maker is set, each
 * skill comes out as a placeholder. Lists of abilities are drawn from the same trees.
 */
#include "gamedata/kinds/Skills.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <set>

#include "engine/log/Log.h"

namespace {

// Marks an active ability in the trees below. A bare string there becomes a TreeSkill with place
// 0, which makes it passive.
constexpr TreeSkill ability(const char* id, int place) { return {id, place}; }

struct ClassSkills {
    ENUM_HeroClass heroClass;
    SkillTree tree;
};

// An id may stand in several trees, as "endurance" does. findSkill stops at the first, so an id
// has to be passive in all its trees or active in all of them.
constexpr ClassSkills skillsByClass[] = {
    {ENUM_HeroClass::engineer,
     {{{"endurance", ability("shieldDeploy", 3), "autoShield", ability("shieldWave", 4)},
       {ability("remoteRepair", 1), "mechanic", "repairRange", ability("repairWave", 2)},
       {ability("ultratower", 5), "impactAdept", "farSight", "mgAdept"},
       {"surgeArrest", "hqDefender", "quickFoot", "ultramechanic"}}}},
    {ENUM_HeroClass::assault,
     {{{"endurance", "thickSkin", "rapidHealing", ability("rebounder", 3)},
       {ability("healWave", 4), "reloadAdept", "quickFoot", "fieldMedic"},
       {ability("berserk", 2), "energyAdept", "pointBlank", ability("berserkWave", 5)},
       {ability("shockWave", 1), "frontLine", "farSight", "vengeance"}}}},
    {ENUM_HeroClass::recon,
     {{{ability("cloak", 3), "sneak", "endurance", ability("cloakingField", 6)},
       {ability("markEnemy", 5), "advancedRunner", ability("airSupport", 2), ability("automark", 4)},
       {"impactAdept", "energyAdept", "deadshot", ability("satCannon", 1)},
       {"farSight", "quickFoot", "rapidHealing", "reloadAdept"}}}},
    {ENUM_HeroClass::rocketeer,
     {{{"endurance", "quickFoot", "rapidHealing", ability("defenderDrone", 4)},
       {ability("jetpack", 1), "antiAir", "gotBack", "hqGuideAssist"},
       {ability("superStrike", 2), "advRocketry1", "advRocketry2", "incendiaryGibs"},
       {"fireAdept", "reloadAdept", "hqDefender", ability("rocketHell", 3)}}}},
    {ENUM_HeroClass::saboteur,
     {{{"hqDefender", "quickFoot", "rapidHealing", "endurance"},
       {ability("landmine", 4), ability("firemine", 5), ability("disruptionField", 2), "blackhat"},
       {"pistolGenius", "impactAdept", "sharpShooter", "ouroboros"},
       {ability("cripplingBlast", 1), "sabotage", "backstab", ability("ruin", 3)}}}},
    {ENUM_HeroClass::bombardier,
     {{{"endurance", "rapidHealing", "fireproof", "hqDefender"},
       {ability("firebomb", 3), ability("electrobomb", 2), ability("fragbomb", 4), ability("deathpocalypse", 1)},
       {"fireAdept", "impactAdept", "energyAdept", "bombWhisperer"},
       {"reloadAdept", "farSight", "unstable", "nowhereToRun"}}}},
    {ENUM_HeroClass::scientist,
     {{{"flameVest", "shockVest", "bulletVest", "endurance"},
       {ability("clone", 3), "reloadAdept", "sharpShooter", "autoClone"},
       {"energyAdept", "farSight", "currentMaster", ability("quantumField", 4)},
       {"quickFoot", "fieldProfessor", ability("antirealityBlast", 1), ability("badPotion", 2)}}}},
};

// False if two abilities of the class have the same place, since getAbilitiesListByClass keys a
// map by place and would drop the second. Gaps between places are let through.
constexpr bool givesEachAbilityItsPlace(const ClassSkills& own) {
    // Index 0 stays unused. A place above 16 makes at() throw, which in the static_assert below
    // stops the build.
    std::array<int, 17> abilities = {};  // by place; a tree has 16 skills
    for (const auto& column : own.tree)
        for (const TreeSkill& skill : column)
            if (skill.placeAmongAbilities > 0 && ++abilities.at(skill.placeAmongAbilities) > 1) return false;
    return true;
}
static_assert(std::ranges::all_of(skillsByClass, givesEachAbilityItsPlace), "two abilities of a class share a place");

// Searches the trees of all classes and returns the first match, or nullptr. The pointer leads
// into constant data and stays valid.
const TreeSkill* findSkill(std::string_view id) {
    for (const ClassSkills& own : skillsByClass)
        for (const auto& column : own.tree)
            if (const auto skill = std::ranges::find(column, id, &TreeSkill::id); skill != column.end()) return skill;
    return nullptr;
}

// The default makes nothing, so makeSkill can call it before setSkillMaker has run and falls back
// to the placeholder.
SkillMaker make = [](std::string_view) -> std::unique_ptr<GE_HeroSkill> { return nullptr; };

// Stands in for a skill that nobody has built yet, so that heroes keep it, at whatever rank they have.
struct UnfinishedSkill : GE_HeroSkill {
    int getMaxRank() const override { return 99; }  // more than any real one
};

// Gives a skill for whatever id it gets, known or not, so callers check the id against the trees
// first.
std::unique_ptr<GE_HeroSkill> makeSkill(std::string_view id) {
    std::unique_ptr<GE_HeroSkill> skill = make(id);
    if (!skill) {
        // Kept between calls, so a missing skill is logged once, however many heroes have it.
        static std::set<std::string, std::less<>> reported;
        if (reported.emplace(id).second) logWarning("nobody has built the skill {} yet", id);
        // The placeholder's asActiveAbility gives nullptr even under the id of an active ability,
        // so getIsActive can be false where isActiveAbility is true.
        skill = std::make_unique<UnfinishedSkill>();
    }
    // Set here for made skills and placeholders alike, replacing whatever name the maker gave.
    skill->skillName = id;
    return skill;
}

}  // namespace

void Skills::setSkillMaker(SkillMaker maker) { make = maker; }

// Answers from the trees without making the skill. False means passive or unknown alike.
bool Skills::isActiveAbility(std::string_view id) {
    const TreeSkill* skill = findSkill(id);
    return skill && skill->placeAmongAbilities > 0;
}

std::unique_ptr<GE_HeroSkill> Skills::getPassiveSkillByName(std::string_view id, bool reportUnknown) {
    // findSkill is needed as well, because isActiveAbility is also false for an id that is in no
    // tree.
    if (findSkill(id) && !isActiveAbility(id)) return makeSkill(id);
    if (reportUnknown) logError("no passive skill named: {}", id);
    return nullptr;
}

std::unique_ptr<GE_HeroSkill> Skills::getActiveAbilityByName(std::string_view id, bool reportUnknown) {
    if (isActiveAbility(id)) return makeSkill(id);
    // reportUnknown decides only about the log; the caller gets nullptr either way.
    if (reportUnknown) logError("no active ability named: {}", id);
    return nullptr;
}

// The map sorts by place, whatever the order in the tree: the engineer's come out as remoteRepair,
// repairWave, shieldDeploy, shieldWave, ultratower. Empty for what is no class.
std::vector<std::string_view> Skills::getAbilitiesListByClass(ENUM_HeroClass heroClass) {
    std::map<int, std::string_view> byPlace;
    if (const SkillTree* tree = getSkillTree(heroClass))
        for (const auto& column : *tree)
            for (const TreeSkill& skill : column)
                if (skill.placeAmongAbilities > 0) byPlace.emplace(skill.placeAmongAbilities, skill.id);
    const auto ids = std::views::values(byPlace);
    return {ids.begin(), ids.end()};
}

// Compares the class of each row, so the order of skillsByClass doesn't matter here.
const SkillTree* Skills::getSkillTree(ENUM_HeroClass heroClass) {
    const auto own = std::ranges::find(skillsByClass, heroClass, &ClassSkills::heroClass);
    return own == std::end(skillsByClass) ? nullptr : &own->tree;
}
