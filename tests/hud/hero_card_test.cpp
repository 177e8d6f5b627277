#include <gtest/gtest.h>

#include "battle/core/GE_BaseActiveAbility.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "hud/HudBattle.h"
#include "hud/widgets/UIO_ActiveAbilityCard.h"
#include "hud/widgets/UIO_HeroCard.h"

namespace {

struct TestAbility : GE_BaseActiveAbility {
    TestAbility(std::string_view name, bool needsTarget) {
        skillName = name;
        skillRank = 1;
        requiresTarget = needsTarget;
        preppedDescription = "Choose a place";
        setCooloffDuration(10.0f);
    }
    void executeActiveEffect(Vec3 location, Vec3 screenPosition) override {
        GE_BaseActiveAbility::executeActiveEffect(location, screenPosition);
        usedAt.push_back(location);
    }
    std::vector<Vec3> usedAt;
};

// Two engineers, of whom the first can do two things.
struct HeroCardsOnScreen : testing::Test {
    HeroCardsOnScreen() {
        GE_HeroDataFile& first = *GE_GameData::getHeroTeam().begin()->second;
        first.skillRanks.clear();
        targeted = &give(first, "shockWave", true, first.equippedAbilityID_A);
        direct = &give(first, "healWave", false, first.equippedAbilityID_B);
        battle.hire(ENUM_HeroClass::engineer);
        GE_GameData::setTechLevel(20, true);  // no tip about a new tower
        battle.begin("secondContact");
        battle.runSeconds(20.0f);
    }
    static TestAbility& give(GE_HeroDataFile& hero, std::string_view name, bool needsTarget, std::string& place) {
        auto ability = std::make_unique<TestAbility>(name, needsTarget);
        TestAbility& given = *ability;
        hero.skillRanks.push_back(std::move(ability));
        place = name;
        return given;
    }

    GE_BaseHero& hero(int index) { return *battle.units().getHero(index); }
    SceneObject& portrait(int index) { return dynamic_cast<UIO_HeroCard&>(*hero(index).heroCard).object(); }
    void tap(const SceneObject& target) {
        battle.press(target);
        battle.release(target);
    }
    SceneObject& abilityCard(const TestAbility& ability) {
        for (UIO_ActiveAbilityCard* card : Scene::findAll<UIO_ActiveAbilityCard>())
            if (card->ability == &ability) return card->object();
        throw std::runtime_error("no card");
    }
    size_t selectedCount() { return battle.units().getSelectedUnits().size(); }

    HudBattle battle;
    TestAbility *targeted = nullptr, *direct = nullptr;
};

TEST_F(HeroCardsOnScreen, ATapChoosesAHeroAndAnotherLetsHimGo) {
    tap(portrait(0));
    EXPECT_TRUE(hero(0).isSelected);
    tap(portrait(1));
    EXPECT_TRUE(hero(1).isSelected);
    EXPECT_FALSE(hero(0).isSelected);
    battle.runSeconds(1.0f);
    tap(portrait(1));
    EXPECT_FALSE(hero(1).isSelected);

    battle.runSeconds(1.0f);
    tap(portrait(1));
    tap(portrait(1));  // quickly: he is shown, and stays
    EXPECT_TRUE(hero(1).isSelected);
}

TEST_F(HeroCardsOnScreen, AFingerThatSlidesOverCardsChoosesThemAll) {
    const auto seen = [](const SceneObject& card) {
        return Vec2(UI_MenuSystem::instance()->uiCam->toScreen(card.position()));
    };
    battle.press(portrait(0));
    Input::reportTouch(0, seen(portrait(1)), TouchPhase::Moved);
    battle.run(2);
    EXPECT_EQ(selectedCount(), 2u);
    battle.release(portrait(1));
    EXPECT_EQ(selectedCount(), 2u);

    tap(portrait(0));  // of several, a tap leaves one
    EXPECT_EQ(selectedCount(), 1u);
    EXPECT_TRUE(hero(0).isSelected);
}

TEST_F(HeroCardsOnScreen, AChosenHeroGoesWhereThePlayerTaps) {
    tap(portrait(0));
    const Vec3 goal = hero(0).object().position() + Vec3(-120.0f, 0.0f, 60.0f);
    const Vec2 finger(battle.map().mapCamera().toScreen(goal));
    Input::reportTouch(0, finger, TouchPhase::Began);
    battle.run(2);
    Input::reportTouch(0, finger, TouchPhase::Ended);
    battle.runSeconds(5.0f);
    EXPECT_LT(glm::distance(hero(0).object().position(), goal), 40.0f);
}

TEST_F(HeroCardsOnScreen, AnAbilityWaitsForItsTarget) {
    tap(abilityCard(*targeted));
    EXPECT_TRUE(targeted->activeEffectIsPrepped);
    battle.runSeconds(0.5f);
    EXPECT_TRUE(battle.find("Choose a place"));

    tap(abilityCard(*targeted));
    EXPECT_FALSE(targeted->activeEffectIsPrepped);

    tap(abilityCard(*targeted));
    const Vec3 goal = hero(0).object().position() + Vec3(-120.0f, 0.0f, 60.0f);
    const Vec2 finger(battle.map().mapCamera().toScreen(goal));
    Input::reportTouch(0, finger, TouchPhase::Began);
    battle.run(2);
    Input::reportTouch(0, finger, TouchPhase::Ended);
    battle.run(2);
    ASSERT_EQ(targeted->usedAt.size(), 1u);
    EXPECT_LT(glm::distance(targeted->usedAt.front(), goal), 10.0f);
    tap(abilityCard(*targeted));  // it has to recharge
    EXPECT_FALSE(targeted->activeEffectIsPrepped);
}

TEST_F(HeroCardsOnScreen, AnAbilityWithoutTargetActsAtOnceAndAgainOnceItIsReady) {
    tap(abilityCard(*direct));
    tap(abilityCard(*direct));
    EXPECT_EQ(direct->usedAt.size(), 1u);
    battle.runSeconds(11.0f);
    battle.screen().HeroAbilityHotkey(0, false);
    EXPECT_EQ(direct->usedAt.size(), 2u);
    battle.screen().HeroAbilityHotkey(0, false);
    battle.screen().HeroAbilityHotkey(1, true);  // he has none
    battle.screen().HeroAbilityHotkey(7, true);
    EXPECT_EQ(direct->usedAt.size(), 2u);
}

TEST_F(HeroCardsOnScreen, TheAbilitiesOfTheDeadGo) {
    ASSERT_EQ(Scene::findAll<UIO_ActiveAbilityCard>().size(), 2u);
    hero(0).killUnit(nullptr);
    battle.run(3);
    EXPECT_TRUE(Scene::findAll<UIO_ActiveAbilityCard>().empty());
    tap(*battle.find("customObj_hero card"));
    EXPECT_EQ(selectedCount(), 0u);
}

TEST_F(HeroCardsOnScreen, TimeStandsStillForAFallenHeroAndRunsAgainHoweverHisPanelGoes) {
    const auto speed = [] { return GE_Main::instance()->engineTimeScaleMultiplier; };
    hero(0).killUnit(nullptr);
    for (int seconds = 0; seconds < 20 && speed() != 0.0f; ++seconds) battle.runSeconds(1.0f);
    EXPECT_EQ(speed(), 0.0f);
    battle.tap("CONTINUE");
    EXPECT_EQ(speed(), 1.0f);

    battle.screen().OpenHeroDiedPanel(GE_GameData::getHeroTeam().begin()->second);
    battle.screen().setEndMatch(false, 0);
    battle.screen().destructObjects();  // as the end of the match does
    battle.run(2);
    EXPECT_EQ(speed(), 1.0f);
}

}  // namespace
