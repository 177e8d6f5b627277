#include <gtest/gtest.h>

#include "gamedata/player/GE_HeroDataFile.h"
#include "hud/HudBattle.h"
#include "hud/widgets/FFOverlay.h"
#include "hud/widgets/UIO_HQInventoryCard.h"
#include "hud/widgets/UIO_HeroLevelupDisplay.h"
#include "hud/widgets/UIO_NextWaveBtn.h"

namespace {

struct HudWidgets : testing::Test {
    HudWidgets() {
        battle.begin("tutorial");
        battle.runSeconds(20.0f);
    }
    RVBaseObject& child(RVBaseObject& parent, size_t index) {
        return *parent.object().children()[index]->get<RVBaseObject>();
    }

    HudBattle battle;
};

TEST_F(HudWidgets, AHerosProgressStandsInARowThatDoesNotOverlap) {
    GE_HeroDataFile& hero = *battle.units().getHero(0)->datafile;
    hero.xpAtStartOfMission = hero.xp;
    hero.giveXP(250);
    auto& row = *battle.screen().createCustomObject<UIO_HeroLevelupDisplay>("progress");
    row.object().setLocalPosition({-100, 0, -600});
    row.initObject(battle.units().getHero(0)->datafile);
    battle.run(2);

    ASSERT_EQ(row.object().children().size(), 3u);
    const RVBaseObject &portrait = child(row, 0), &bar = child(row, 1);
    const auto& earned = dynamic_cast<RVSpriteString&>(child(row, 2));
    EXPECT_EQ(earned.currentString(), "XP: 250");
    EXPECT_GT(bar.lx() - bar.h2(), portrait.lBorderRight());
    EXPECT_GT(earned.lx(), bar.lx() + bar.h2());
}

// Whoever cancels must see where; the icons belong to the card and don't outlive it.
TEST_F(HudWidgets, AnArmedCardOfTheHQShowsHowToCancel) {
    UI_Screen_Gameplay& screen = battle.screen();
    auto& card = *screen.createCustomObject<UIO_HQInventoryCard>("card");
    card.ability = battle.units().getHero(0)->getActiveAbilities().front();
    card.effectIcon = screen.createSpriteNamed(card.ability->getSkillIcon());
    card.cancelIcon = screen.createSpriteNamed("gAbilityIconCancel");
    battle.run(1);
    EXPECT_TRUE(card.effectIcon->visible());
    EXPECT_FALSE(card.cancelIcon->visible());

    card.ability->activeEffectIsPrepped = true;
    card.object().setLocalPosition({100, 50, -600});
    battle.run(1);
    EXPECT_FALSE(card.effectIcon->visible());
    EXPECT_TRUE(card.cancelIcon->visible());
    EXPECT_EQ(card.cancelIcon->x(), card.x());

    const Ref<RVBaseObject> icon = card.cancelIcon;
    card.destruct();
    battle.run(1);
    EXPECT_FALSE(icon);
}

TEST_F(HudWidgets, TheNextWavesButtonBlinksAsLongAsTimeRuns) {
    auto& button = *battle.screen().createTypedObjectFromPrefab<UIO_NextWaveBtn>(
        BruntkeepAssets::instance()->screenHUD_nextWaveBtn);
    const auto opaqueFrames = [&] {
        int frames = 0;
        for (int frame = 0; frame < 32; ++frame) {
            battle.run(1);
            frames += button.object().getBelow<MeshRenderer>()->mesh->colors().front().a == 1.0f;
        }
        return frames;
    };
    EXPECT_EQ(opaqueFrames(), 18);
    GE_Main::instance()->pauseGame();
    battle.run(2);
    EXPECT_EQ(opaqueFrames() % 32, 0);
}

TEST_F(HudWidgets, AButtonOfTheHQIsAsLargeAsItLooksAndShowsItsState) {
    auto& button = *battle.screen().createTypedObjectFromPrefab<UIO_HQButton>(BruntkeepAssets::instance()->ui_hqButton);
    EXPECT_EQ(Vec2(button.w(), button.h()), Vec2(120, 60));
    int clicks = 0;
    onClick(button, [&] { ++clicks; });
    const auto color = [&] { return button.object().getBelow<MeshRenderer>()->mesh->colors().front(); };
    button.setDeselected();
    const Color resting = color();
    button.setDownState();
    EXPECT_NE(color(), resting);
    EXPECT_FALSE(button.isSelected());
    button.setSelected();
    EXPECT_EQ(color(), Palette::gcol_btnOrange);

    button.object().setLocalPosition({-200, -100, -600});
    battle.tap(button.object());
    EXPECT_EQ(clicks, 1);
    button.setEnabled(false);
    battle.tap(button.object());
    EXPECT_EQ(clicks, 1);
}

// Else a battle would go another way for whoever is in a hurry.
TEST(FastForwardLines, LeaveTheBattlesRandomNumbersAlone) {
    Engine engine({.fixedStep = true});
    const auto numberAfter = [&](int lines) {
        Random::seed(1);
        SceneObject& holder = SceneObject::create("lines");
        for (int made = 0; made < lines; ++made) {
            SceneObject& line = SceneObject::create("line", &holder);
            line.add<MeshRenderer>().mesh = Mesh::create();
            line.add<Scanline>();
        }
        for (int frame = 0; frame < 5; ++frame) engine.runFrame();
        return Random::uniform();
    };
    EXPECT_EQ(numberAfter(3), numberAfter(0));
}

}  // namespace
