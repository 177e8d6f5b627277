#include "hud/HudBattle.h"
#include "hud/Lessons.h"

namespace {

struct Tutorial : testing::Test {
    Tutorial() {
        GE_GameData::setTechLevel(0, true);
        battle.begin("tutorial");
    }
    bool isInView(const RVBaseObject& object) {
        const Vec3 pixel = battle.map().mapCamera().toScreen(object.object().position());
        return pixel.x > 0.0f && pixel.x < 1365.0f && pixel.y > 0.0f && pixel.y < 768.0f;
    }
    HudBattle battle;
    Pupil<HudBattle> player{battle};
};

TEST_F(Tutorial, IsPlayedWithOneFinger) {
    player.learn();
    EXPECT_TRUE(player.waitToSee("Wave 05/05"));
}

TEST_F(Tutorial, CallsBackWhoeverLooksAway) {
    constexpr auto lesson = "That's your engineer. Tap him, he likes the attention.";
    ASSERT_TRUE(player.waitToSee(lesson));
    GE_BaseHero& hero = *battle.units().getHero(0);
    for (int drags = 0; drags < 3; ++drags) battle.drag({680, 700}, {680, 100});
    ASSERT_TRUE(battle.waitFor([&] { return !battle.find(lesson); }, 10));
    EXPECT_FALSE(isInView(hero)) << "the view returns before the player rests";

    ASSERT_TRUE(player.waitToSee(lesson));
    battle.run(90);
    EXPECT_TRUE(isInView(hero));
    battle.tapOnMap(hero);
    battle.run(30);
    EXPECT_FALSE(battle.find(lesson)) << "he has done it";
}

TEST_F(Tutorial, AsksForTheHeroWhoIsNotSelectedAnyMore) {
    ASSERT_TRUE(player.follow("TAP UNIT TO SELECT"));
    ASSERT_TRUE(player.waitToSee("MOVE UNIT TO THIS LOCATION"));
    battle.tapOnMap(*battle.units().getHQ());
    ASSERT_TRUE(player.follow("TAP UNIT TO SELECT"));
    ASSERT_TRUE(player.follow("MOVE UNIT TO THIS LOCATION"));
    EXPECT_TRUE(player.waitToSee("gameSprite_gPanDragHint"));
}

TEST_F(Tutorial, LetsThePlayerBuildWhereHeLikes) {
    ASSERT_NO_FATAL_FAILURE(player.learnToLead());
    ASSERT_TRUE(player.waitToSee("BUILD A GATLING TOWER HERE"));
    battle.run(90);
    const UnitList& towers = battle.units().getTowers();
    battle.tapOnMap(**std::ranges::max_element(towers, {}, [](const Ref<GE_BaseUnit>& tower) { return tower->x(); }));
    ASSERT_TRUE(player.tap("gameSprite_gTowerBtnGatlingLVL1"));
    battle.run(30);
    EXPECT_FALSE(battle.find("BUILD A GATLING TOWER HERE"));
}

}  // namespace
