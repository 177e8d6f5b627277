/*
 * Plays the same level more than once from the same seed and compares the runs as text, second by
 * second, to show that neither earlier battles nor drawing change the outcome.
 * RepeatedBattle::play() sets the seed and the team, begins the level, builds and uses abilities
 * at fixed seconds, and notes state() after each second. A run can be repeated because nothing it
 * does depends on more than the seed, the story and the number of seconds.
 */
#include <array>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "battle/Battle.h"
#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "engine/render/Renderer.h"
#include "gamedata/player/GE_HeroDataFile.h"

namespace {

struct Story {
    std::string_view map;
    int levelNumber = 0;
    std::array<int, 3> team;
};
constexpr Story siege = {"surrounded", 9, {1, 4, 6}}, beach = {"secondContact", 1, {0, 2, 3}},
                airfield = {"midBossAirfield", 7, {5, 6, 0}};

class RepeatedBattle : public Battle {
public:
    explicit RepeatedBattle(Display display = Display::Headless)
        : Battle(display, 320, 180), draws(display != Display::Headless) {
        // Hired before the loop over the team, so that the new heroes get their skills as well and
        // useAbilities() has something to set off.
        for (int kind = 1; kind < static_cast<int>(ENUM_HeroClass::MAX); ++kind)
            hire(static_cast<ENUM_HeroClass>(kind));
        for (const auto& [number, hero] : GE_GameData::getHeroTeam())
            for (const std::string_view skill : GE_GameData::getAbilitiesListByClass(hero->heroClass))
                hero->addSkillBySkillName(skill, 1);
    }

    // What there is after each second.
    std::vector<std::string> play(const Story& story, int seconds = 150) {
        // Seed and team must be in place before begin(), or the level would start with what the
        // last battle left.
        Random::seed(11);
        GE_GameData::activeHeroSlots = story.team;
        begin(story.map, story.levelNumber);
        std::vector<std::string> states;
        for (int second = 0; second < seconds; ++second) {
            // Both happen before the second is run. Abilities come at 19, 39, 59 and so on: seven
            // times in 150 seconds, twice in 50.
            if (second == 10) buildTowers();
            if (second % 20 == 19) useAbilities();
            runSeconds(1.0f);
            if (draws) Renderer::drawFrame();
            states.push_back(state());
        }
        // Ends the level, so that the same object can play another story.
        GE_Main::instance()->endLevel();
        return states;
    }

private:
    void buildTowers() {
        for (const Ref<GE_BaseUnit>& place : UnitList(units().getTowers()))
            if (!place->asTower()->hasInstallation())
                map().setTowerInstallationInMotion(*place->asTower(),
                                                   {.buildName = Random::below(2) ? "rocket" : "shock"});
    }
    void useAbilities() {
        // Copied, as an ability may change the lists while the loop runs.
        for (const Ref<GE_BaseUnit>& hero : UnitList(units().getHeroes()))
            for (const Ref<GE_BaseActiveAbility>& ability : hero->asHero()->getActiveAbilities()) {
                const UnitList& enemies = units().getEnemies();
                // Aims at the first enemy in the list, or at the origin if there is none.
                const Vec3 place = enemies.empty() ? Vec3() : enemies.front()->object().position();
                if (ability->requiresTarget) units().prepAbility(*ability, false);
                ability->executeActiveEffect(place, map().mapCamera().toScreen(place));
            }
    }
    // To the last digit.
    std::string state() {
        std::string text = fmt::format("money {}", map().buildMoney());
        for (const UnitList* list : {&units().getEnemies(), &units().getHeroes(), &units().getTowers()})
            for (const Ref<GE_BaseUnit>& unit : *list)
                text += fmt::format("\n{} at {:a} {:a} {:a}, health {:a}", unit->object().name(), unit->x(), unit->y(),
                                    unit->z(), unit->getHealth());
        return text;
    }

    bool draws;
};

void expectTheSame(const std::vector<std::string>& one, const std::vector<std::string>& other) {
    // Stops at the first second that differs, because what comes after it is mostly a consequence.
    for (size_t second = 0; second < one.size(); ++second)
        ASSERT_EQ(one[second], other[second]) << "after second " << second;
}

TEST(ABattle, IsTheSameAsFirstAndAsThirdOfARun) {
    // This battle is destroyed at the end of the line, before the next one is made.
    const std::vector<std::string> first = RepeatedBattle().play(siege);
    RepeatedBattle battle;
    battle.play(beach);
    battle.play(airfield);
    expectTheSame(first, battle.play(siege));
}

TEST(ABattle, IsTheSameWhenItIsDrawn) {
    // 50 seconds are enough to include the building and two rounds of abilities.
    const std::vector<std::string> unseen = RepeatedBattle().play(siege, 50);
    expectTheSame(unseen, RepeatedBattle(Display::Offscreen).play(siege, 50));
}

}  // namespace
