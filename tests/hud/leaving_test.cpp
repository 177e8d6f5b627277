#include <array>
#include <gmock/gmock.h>
#include <map>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "hud/HudBattle.h"

namespace {

using testing::IsEmpty;

// Everything in the scene by its path, with its components.
using Inventory = std::map<std::string, int>;
void count(const SceneObject& object, const std::string& above, Inventory& found) {
    // The bulletin says something new each time, in as many lines as it takes.
    if (object.name().starts_with("fontCharacter_") || object.name().starts_with("customObj_Line")) return;
    const std::string path = above + "/" + object.name();
    found[path] += 1 + static_cast<int>(object.getAll<Component>().size());
    for (const SceneObject* child : object.children()) count(*child, path, found);
}
Inventory inventory() {
    Inventory found;
    count(Scene::root(), "", found);
    return found;
}
std::vector<std::string> added(const Inventory& before, const Inventory& after) {
    std::vector<std::string> paths;
    for (const auto& [path, number] : after)
        if (const auto known = before.find(path); known == before.end() || known->second < number)
            paths.push_back(path);
    return paths;
}

class LeavingABattle : public testing::Test {
protected:
    LeavingABattle() {
        GE_GameData::setTechLevel(20, true);  // no tips about new towers
        for (int kind = 1; kind < static_cast<int>(ENUM_HeroClass::MAX); ++kind)
            battle.hire(static_cast<ENUM_HeroClass>(kind));
        for (const auto& [number, hero] : GE_GameData::getHeroTeam())
            for (const std::string_view skill : GE_GameData::getAbilitiesListByClass(hero->heroClass))
                hero->addSkillBySkillName(skill, 1);
    }

    // Clones, tentacles, fields, mines and bombs are about, towers fall from the sky, and an ability waits for its
    // target.
    void fillBattle() {
        for (const char* kind : {"deathCod_small", "gunClam", "puffalin", "cultist", "flyingSkull", "ghostBot"})
            battle.units().spawnEnemyFromPrefab(*BruntkeepAssets::instance()->getEnemyTransformByLookup(kind), 0);
        battle.runSeconds(4.0f);
        for (const Ref<GE_BaseUnit>& hero : UnitList(battle.units().getHeroes()))
            for (const Ref<GE_BaseActiveAbility>& ability : hero->asHero()->getActiveAbilities()) use(*ability);
        for (const Ref<GE_BaseUnit>& place : UnitList(battle.units().getTowers()))
            if (!place->asTower()->hasInstallation())
                battle.map().setTowerInstallationInMotion(*place->asTower(), {.buildName = "rocket"});
        battle.units().prepAbility(*battle.units().getHero(0)->getActiveAbilities().front(), false);
    }
    void use(GE_BaseActiveAbility& ability) {
        const Vec3 place = battle.units().getEnemies().front()->object().position();
        if (ability.requiresTarget) battle.units().prepAbility(ability, false);
        ability.executeActiveEffect(place, battle.map().mapCamera().toScreen(place));
        battle.runSeconds(0.2f);
    }
    void play(std::array<int, 3> team, float seconds) {
        GE_GameData::activeHeroSlots = team;
        battle.begin("aDarkenedSleekTree", 1);
        battle.runSeconds(10.0f);
        fillBattle();
        battle.runSeconds(seconds);
        GE_Main::instance()->endLevel();
        battle.run(60);
    }

    HudBattle battle;
};

TEST_F(LeavingABattle, LeavesNothingBehind) {
    constexpr std::array<std::array<int, 3>, 3> teams = {{{0, 1, 2}, {3, 4, 5}, {6, 0, 1}}};
    play(teams[0], 0.0f);
    const Inventory first = inventory();
    for (const float seconds : {0.1f, 1.5f, 4.0f})
        for (const std::array<int, 3>& team : teams) {
            play(team, seconds);
            EXPECT_THAT(added(first, inventory()), IsEmpty())
                << "after " << seconds << " seconds with hero " << team[0];
        }
}

}  // namespace
