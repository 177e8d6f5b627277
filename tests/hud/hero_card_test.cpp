#include <array>
#include <gtest/gtest.h>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "framework/tools/RVTools.h"
#include "frontend/widgets/HeroModel.h"
#include "gamedata/player/GE_HeroDataFile.h"
#include "hud/HudBattle.h"
#include "hud/widgets/UIO_ActiveAbilityCard.h"
#include "hud/widgets/UIO_HeroCard.h"

namespace {

// An engineer who makes towers stronger, an assaulter who shocks all around him, and a bombardier.
struct HeroCardsOnScreen : testing::Test {
    HeroCardsOnScreen() {
        battle.hire(ENUM_HeroClass::assault);
        battle.hire(ENUM_HeroClass::bombardier);
        battle.beginCalmly("secondContact");
    }

    GE_BaseHero& hero(int index) { return *battle.units().getHero(index); }
    UIO_HeroCard& card(int index) { return dynamic_cast<UIO_HeroCard&>(*hero(index).heroCard); }
    SceneObject& portrait(int index) { return card(index).object(); }
    SceneObject& abilityCard(int index) { return card(index).abilityCardA->object(); }
    GE_BaseActiveAbility& ability(int index) { return *hero(index).getActiveAbilities().front(); }
    static Vec2 seen(const SceneObject& card) {
        return Vec2(UI_MenuSystem::instance()->uiCam->toScreen(card.position()));
    }
    size_t selectedCount() { return battle.units().getSelectedUnits().size(); }

    void tap(const SceneObject& target) { battle.tap(target); }

    HudBattle battle;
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

TEST_F(HeroCardsOnScreen, TenTapsInARowGiveAHeroABigHead) {
    const auto headSize = [&](int index) {
        for (const SceneObject* part : hero(index).object().children())
            if (const SceneObject* head = part->find("head")) return head->localScale().x;
        return 0.0f;
    };
    const float usual = headSize(0);
    for (int taps = 0; taps < 9; ++taps) tap(portrait(0));
    tap(portrait(1));  // which does not count for the other
    for (int taps = 0; taps < 9; ++taps) tap(portrait(0));
    EXPECT_EQ(headSize(0), usual);
    tap(portrait(0));
    EXPECT_GT(headSize(0), 2.0f * usual);
}

TEST_F(HeroCardsOnScreen, AFingerThatSlidesOverCardsChoosesThemAll) {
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

TEST_F(HeroCardsOnScreen, AnotherFingerChoosesNobodyWhileOneHoldsACard) {
    battle.press(portrait(0));
    Input::reportTouch(1, {700.0f, 400.0f}, TouchPhase::Began);
    battle.run(2);
    Input::reportTouch(1, seen(portrait(1)), TouchPhase::Moved);
    battle.run(2);
    EXPECT_EQ(selectedCount(), 0u);
}

TEST_F(HeroCardsOnScreen, ACardThatIsLetGoInAPauseIsNoLongerHeld) {
    battle.press(portrait(0));
    battle.screen().pauseGame();
    battle.run(30);
    battle.release(portrait(0));
    battle.screen().resumeGame();
    battle.run(30);
    EXPECT_FALSE(card(0).isCurrentlyDown);
    battle.drag({700.0f, 400.0f}, seen(portrait(1)));
    EXPECT_EQ(selectedCount(), 0u) << "this finger moved the map";
}

TEST_F(HeroCardsOnScreen, AChosenHeroGoesWhereThePlayerTaps) {
    tap(portrait(0));
    const Vec3 goal = hero(0).object().position() + Vec3(-120.0f, 0.0f, 60.0f);
    battle.tapMap(goal);
    battle.runSeconds(5.0f);
    EXPECT_LT(glm::distance(hero(0).object().position(), goal), 40.0f);
}

TEST_F(HeroCardsOnScreen, TheRightButtonSendsTheTeamAndATapLetsItGo) {
    GE_GameData::setInputMode(ENUM_INPUTMODE::RTS);
    battle.units().selectAllHeroes();
    const Vec3 goal = hero(0).object().position() + Vec3(-200.0f, 0.0f, 150.0f);
    Input::reportPointer(Vec2(battle.map().mapCamera().toScreen(goal)));
    Input::reportRightButton(true);
    battle.run(2);
    Input::reportRightButton(false);
    battle.runSeconds(10.0f);
    for (int index = 0; index < 3; ++index) {
        const Vec3 place = hero(index).object().position();
        EXPECT_LT(glm::distance(place, goal), 75.0f) << "hero " << index;
        EXPECT_GT(glm::distance(place, hero((index + 1) % 3).object().position()), 30.0f) << "hero " << index;
    }
    battle.tapMap(goal + Vec3(0.0f, 0.0f, 200.0f));
    EXPECT_EQ(selectedCount(), 0u);
}

TEST_F(HeroCardsOnScreen, TheHeadquartersStaysWhereItLandedHoweverOftenItIsTapped) {
    const GE_BaseUnit& hq = *battle.units().getHQ();
    const Vec3 place = hq.object().position();
    for (int taps = 0; taps < 3; ++taps) {
        battle.tapMap(place + Vec3(0.0f, 0.0f, 100.0f));  // its roof, with free ground behind it
        EXPECT_TRUE(hq.isSelected);
        battle.runSeconds(1.5f);
    }
    EXPECT_EQ(hq.object().position(), place);
}

TEST_F(HeroCardsOnScreen, AnAbilityForTheGroundWaitsForItsPlace) {
    tap(abilityCard(2));
    EXPECT_TRUE(ability(2).activeEffectIsPrepped);
    battle.runSeconds(0.5f);
    EXPECT_TRUE(battle.find(ability(2).preppedDescription));
    tap(abilityCard(2));
    EXPECT_FALSE(ability(2).activeEffectIsPrepped) << "a second tap should let it be";
    EXPECT_TRUE(ability(2).isReady());

    battle.runSeconds(0.5f);
    tap(abilityCard(2));
    battle.tapMap(hero(2).object().position() + Vec3(-120.0f, 0.0f, 60.0f));
    EXPECT_FALSE(ability(2).isReady());
    tap(abilityCard(2));
    EXPECT_FALSE(ability(2).activeEffectIsPrepped) << "it has to recharge";
}

TEST_F(HeroCardsOnScreen, WhoeverIsChosenWhileAnAbilityWaitsGoesWhereThePlayerTaps) {
    tap(abilityCard(2));
    tap(portrait(0));
    const Vec3 goal = hero(0).object().position() + Vec3(-120.0f, 0.0f, 60.0f);
    battle.tapMap(goal);
    EXPECT_LT(glm::distance(hero(0).targetPosition(), goal), 10.0f);
    EXPECT_TRUE(ability(2).isReady());
    EXPECT_FALSE(ability(2).activeEffectIsPrepped);
}

TEST_F(HeroCardsOnScreen, AnAbilitysDescriptionGoesWithTheFinger) {
    const Vec2 place = seen(abilityCard(2)), beside = place + Vec2(200.0f, 0.0f);
    for (const TouchPhase end : {TouchPhase::Ended, TouchPhase::Cancelled}) {
        for (const auto& [finger, phase] : {std::pair(place, TouchPhase::Began), std::pair(beside, TouchPhase::Moved),
                                            std::pair(place, TouchPhase::Moved)}) {
            Input::reportTouch(0, finger, phase);
            battle.run(2);
            EXPECT_EQ(bool(battle.units().getPreppedAbility()), finger == place);
        }
        Input::reportTouch(0, place, end);
        battle.run(2);
        EXPECT_FALSE(battle.units().getPreppedAbility());
    }
}

TEST_F(HeroCardsOnScreen, ATapOnAPanelSendsNobodyBehindIt) {
    tap(portrait(0));
    const Vec3 goal = hero(0).targetPosition();
    tap(battle.screen().cashWaveFrame()->object());
    const float nextPlace = 77.0f * UI_MenuSystem::UIScale();  // above his only ability
    tapLikeAFinger(battle, seen(abilityCard(0)) + Vec2(0.0f, nextPlace));
    EXPECT_EQ(hero(0).targetPosition(), goal);
    EXPECT_TRUE(hero(0).isSelected);
}

TEST_F(HeroCardsOnScreen, AnAbilityForATowerIsGivenToTheOneThatIsTapped) {
    GE_BaseTower& tower = battle.tower(2);  // the first places are not open yet
    tower.installTurretByName("gatling", {});
    battle.runSeconds(5.0f);
    tap(abilityCard(0));
    battle.tapMap(tower.object().position());
    EXPECT_TRUE(tower.hasAffectors());
    EXPECT_FALSE(ability(0).isReady());
    EXPECT_EQ(selectedCount(), 0u) << "the tap was for the ability";
}

TEST_F(HeroCardsOnScreen, AnAbilityWithoutTargetActsAtOnceAndAgainOnceItIsReady) {
    ability(1).setCooloffDuration(10.0f);
    tap(abilityCard(1));
    EXPECT_FALSE(ability(1).isReady());
    battle.runSeconds(5.0f);
    tap(abilityCard(1));
    battle.runSeconds(6.0f);
    EXPECT_TRUE(ability(1).isReady());

    battle.screen().HeroAbilityHotkey(1, false);  // he has only one
    battle.screen().HeroAbilityHotkey(7, true);
    EXPECT_TRUE(ability(1).isReady());
    battle.screen().HeroAbilityHotkey(1, true);
    EXPECT_FALSE(ability(1).isReady());
}

TEST_F(HeroCardsOnScreen, KeysChooseHeroesAndUseAbilitiesButNotWhileTimeStandsStill) {
    const auto press = [&](Key key) {
        Input::reportKey(key, true);
        battle.run(2);
        Input::reportKey(key, false);
        battle.run(2);
    };
    const auto pressInVain = [&] {
        press(Key::F2);
        press(Key::Digit4);
        EXPECT_FALSE(hero(1).isSelected);
        EXPECT_TRUE(ability(1).isReady());
    };
    GE_Main::instance()->pauseGame();
    pressInVain();
    GE_Main::instance()->resumeGame();
    battle.screen().OpenHeroDiedPanel(hero(0).datafile);
    battle.run(1);
    pressInVain();
    battle.screen().goBackHandler();
    battle.run(1);

    press(Key::F2);
    press(Key::Digit4);
    EXPECT_TRUE(hero(1).isSelected);
    EXPECT_FALSE(ability(1).isReady());
}

TEST_F(HeroCardsOnScreen, AHeroKeepsHisAbilitiesWhileAMenuShowsHim) {
    GE_BaseHero* model = createHeroModel(*battle.screen().cashWaveFrame(), hero(1).datafile);
    battle.run(2);
    EXPECT_EQ(ability(1).heroUnit, &hero(1));
    model->destruct();
    battle.run(2);
    EXPECT_TRUE(card(1).abilityCardA);
    EXPECT_EQ(ability(1).heroUnit, &hero(1));
}

TEST_F(HeroCardsOnScreen, TheAbilitiesOfTheDeadGo) {
    const size_t before = Scene::findAll<UIO_ActiveAbilityCard>().size();
    const Ref<SceneObject> fallen = portrait(2);
    tap(abilityCard(2));
    hero(2).killUnit(nullptr);
    battle.run(3);
    EXPECT_FALSE(battle.units().getPreppedAbility());
    EXPECT_EQ(Scene::findAll<UIO_ActiveAbilityCard>().size(), before - 1);
    tap(*fallen);
    EXPECT_EQ(selectedCount(), 0u);
}

TEST_F(HeroCardsOnScreen, TimeStandsStillForAFallenHeroAndRunsAgainHoweverHisPanelGoes) {
    const auto speed = [] { return GE_Main::instance()->engineTimeScaleMultiplier; };
    hero(0).killUnit(nullptr);
    battle.runSeconds(4.0f);
    EXPECT_EQ(speed(), 0.0f);
    battle.tap("CONTINUE");
    EXPECT_EQ(speed(), 1.0f);

    battle.screen().OpenHeroDiedPanel(GE_GameData::getHeroTeam().begin()->second);
    battle.screen().setEndMatch(false, 0);
    battle.screen().destructObjects();  // as the end of the match does
    battle.run(2);
    EXPECT_EQ(speed(), 1.0f);
}

TEST_F(HeroCardsOnScreen, EachOfSeveralFallenHeroesIsMourned) {
    const auto panelOf = [&](int index) { return RVTools::ToUpper(hero(index).datafile->heroName()) + " WAS KILLED"; };
    const std::array panels = {panelOf(0), panelOf(1), panelOf(2)};
    hero(0).killUnit(nullptr);
    hero(1).killUnit(nullptr);
    battle.runSeconds(1.0f);
    hero(2).killUnit(nullptr);
    for (const std::string& panel : panels) {
        EXPECT_TRUE(battle.waitFor([&] { return battle.find(panel); }, 6.0f)) << panel;
        battle.tap("CONTINUE");
    }
    battle.runSeconds(6.0f);
    EXPECT_FALSE(battle.find("CONTINUE"));
    EXPECT_EQ(GE_Main::instance()->engineTimeScaleMultiplier, 1.0f);
}

TEST_F(HeroCardsOnScreen, TheFallenHeadquartersIsSeenWhoeverDiesBesideIt) {
    const GE_BaseUnit& hq = *battle.units().getHQ();
    hero(0).setPosition(hq.object().position() + Vec3(-900.0f, 0.0f, 900.0f));
    battle.run(2);
    hero(0).killUnit(nullptr);
    battle.runSeconds(0.5f);
    battle.units().getHQ()->killUnit(nullptr);
    battle.runSeconds(2.5f);
    const Vec3 wreck = battle.map().mapCamera().toScreen(hq.object().position());
    EXPECT_NEAR(wreck.x, 682.5f, 350.0f);
    EXPECT_NEAR(wreck.y, 384.0f, 200.0f);
}

TEST_F(HeroCardsOnScreen, AFallenHeroIsRevivedForAGem) {
    const HeroRecord fallen = GE_GameData::getHeroTeam().begin()->second;
    fallen->KillHero(true);
    battle.screen().OpenHeroDiedPanel(fallen);
    const int gems = GE_GameData::getNumGems();
    GE_GameData::spendGems(gems);
    battle.screen().reviveHero(fallen->heroName());
    EXPECT_TRUE(fallen->IsDead());

    GE_GameData::giveGems(1);
    battle.screen().reviveHero(fallen->heroName());
    EXPECT_FALSE(fallen->IsDead());
    EXPECT_EQ(GE_GameData::getNumGems(), 0);
    EXPECT_EQ(GE_Main::instance()->engineTimeScaleMultiplier, 1.0f);
}

}  // namespace
