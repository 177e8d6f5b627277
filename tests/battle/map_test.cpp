/*
 * Plays battles to check what surrounds the fighting: the view under touches, the ground texture,
 * equal results for equal seeds, stars and pay, and when towers land. Touches go in through
 * Input::reportTouch and are followed by steps of the battle; the tests then compare which ground
 * lies under a pixel, or which pixel shows a place. The two tests that read the ground texture use
 * an offscreen display.
 */
#include <array>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <tuple>

#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/levels/GroundShapes.h"
#include "hud/HudBattle.h"

namespace {

struct BattleMapInPlay : testing::Test {
    BattleMapInPlay() {
        GE_GameData::setTechLevel(5, true);  // no tower is news
        battle.begin("secondContact", 1);
        battle.runSeconds(1.0f);
    }
    // Asking for the same pixel before and after a gesture tells how far the view has slid.
    Vec3 seenAt(Vec2 pixel) {
        Vec3 ground;
        battle.map().getGroundCoordinateFromScreenInput(Vec3(pixel, 0.0f), ground);
        return ground;
    }
    // Runs a frame for each touch. For two fingers in the same frame, report the first through
    // Input::reportTouch and only the second through this.
    void touch(int finger, Vec2 pixel, TouchPhase phase) {
        Input::reportTouch(finger, pixel, phase);
        battle.run(1);
    }

    HudBattle battle;
};

TEST_F(BattleMapInPlay, ZoomsAroundTheFingersAndStaysWhereTheyLeaveIt) {
    const Vec2 left(500.0f, 300.0f), right(900.0f, 500.0f), middle = (left + right) * 0.5f;
    const Vec3 before = seenAt(middle);
    touch(0, left, TouchPhase::Began);
    touch(1, right, TouchPhase::Began);
    for (int step = 1; step <= 20; ++step) {
        // The fingers part by equal steps, so their middle stays at (700, 400). After 20 steps
        // they are at (360, 220) and (1040, 580).
        const Vec2 way = Vec2(7.0f, 4.0f) * static_cast<float>(step);
        Input::reportTouch(0, left - way, TouchPhase::Moved);
        touch(1, right + way, TouchPhase::Moved);
    }
    battle.runSeconds(1.0f);
    EXPECT_GT(battle.map().zoom(), 0.7f);
    EXPECT_LT(glm::distance(seenAt(middle), before), 120.0f);

    const Vec3 zoomed = seenAt(middle);
    touch(0, left, TouchPhase::Ended);
    // The remaining finger was at +(140, 80) and moves by a single pixel. The view must not jump
    // when two fingers become one.
    touch(1, right + Vec2(141.0f, 80.0f), TouchPhase::Moved);
    battle.runSeconds(1.0f);
    EXPECT_LT(glm::distance(seenAt(middle), zoomed), 5.0f);
}

TEST_F(BattleMapInPlay, StandsStillUnderATap) {
    const Vec2 place(700.0f, 400.0f);
    const Vec3 before = seenAt(place);
    Input::reportTouch(0, place, TouchPhase::Began);
    // The finger wanders 26 pixels in all, but is never more than 20 from where it came down.
    for (const float x : {8.0f, 16.0f, 20.0f, 17.0f, 20.0f}) touch(0, place + Vec2(x, 0.0f), TouchPhase::Moved);
    // Compared exactly: not even a small slide is allowed.
    EXPECT_EQ(seenAt(place), before);
}

TEST_F(BattleMapInPlay, AnyOfTwoFingersZoomsAndWhicheverIsLeftDragsTheView) {
    for (const int moving : {0, 1}) {
        SCOPED_TRACE(moving);
        std::array<Vec2, 2> places = {Vec2(600.0f, 400.0f), Vec2(750.0f, 400.0f)};
        // Both rounds start from the same zoom, with a second for the view to settle.
        battle.map().setZoom(0.3f);
        battle.runSeconds(1.0f);
        for (const int finger : {0, 1}) touch(finger, places[finger], TouchPhase::Began);
        // The gap grows from 150 to 250 pixels, whichever finger moves.
        places[moving].x += moving == 0 ? -100.0f : 100.0f;  // apart, while the other one rests
        touch(moving, places[moving], TouchPhase::Moved);
        EXPECT_GT(battle.map().zoom(), 0.5f);
        battle.runSeconds(1.0f);

        // The finger that has just zoomed stays down and the resting one is lifted, so the drag
        // starts from a place changed by the zoom.
        const int left = moving;
        touch(1 - left, places[1 - left], TouchPhase::Ended);
        const Vec3 held = seenAt(places[left]);
        // The addition moves the stored place too, so after ten steps of (6, 3) it is (60, 30)
        // further on, and the next check asks for the ground under the finger's new place.
        for (int step = 0; step < 10; ++step) touch(left, places[left] += Vec2(6.0f, 3.0f), TouchPhase::Moved);
        battle.runSeconds(1.0f);
        EXPECT_LT(glm::distance(seenAt(places[left]), held), 10.0f);
        touch(left, places[left], TouchPhase::Ended);
        // A frame without fingers, so that the next round begins a new gesture.
        battle.run(1);
    }
}

TEST_F(BattleMapInPlay, OneThumbChoosesAHeroWhileTheOtherPointsToHisGoal) {
    battle.runSeconds(4.0f);
    GE_BaseHero& hero = *battle.units().getHero(0);
    const auto seen = [&](Vec3 place) { return Vec2(battle.map().mapCamera().toScreen(place)); };
    const Vec3 goal = hero.object().position() + Vec3(150.0f, 0.0f, 0.0f);
    // Both pixels are worked out before the first touch; the gesture must not move the view, or
    // the second would point elsewhere.
    const Vec2 left = seen(hero.hitPosition()), right = seen(goal);
    touch(0, left, TouchPhase::Began);
    touch(1, right, TouchPhase::Began);
    // Lifted while the other finger is still down: this has to count as a tap on the hero, not as
    // the end of a zoom.
    touch(0, left, TouchPhase::Ended);
    EXPECT_TRUE(hero.isSelected);
    touch(1, right, TouchPhase::Ended);
    EXPECT_LT(glm::distance(hero.targetPosition(), goal), 10.0f);
}

TEST_F(BattleMapInPlay, AMissionThatCannotBePlayedLeadsBackToTheLevelSelect) {
    const LogCapture log;
    // Two ways to fail: a map that does not exist, and a known map without a mission of that type.
    // The second also shows that a battle can be begun after a failed one.
    for (const auto& [map, type] : {std::pair("nowhere", "normal"), std::pair("theWoods", "unheardOf")}) {
        battle.begin(map, 3, type);
        battle.runSeconds(2.0f);
        EXPECT_FALSE(GE_Main::instance()->missionInProgress()) << map;
        EXPECT_EQ(UI_MenuSystem::instance()->getCurrentScreen()->screenKey, "levelSelect") << map;
        EXPECT_EQ(GE_GameData::getCampaignLevelRecord(map), 0) << map;
    }
    EXPECT_TRUE(log.has("there is no map for the level 'nowhere'"));
    EXPECT_TRUE(log.has("there is nothing to play in the mission 'missions/theWoods_unheardOf'"));
}

}  // namespace

// On the narrowest screen, with the hero cards and badges over it.
TEST(FirstView, ShowsTheHQAndTheWholeTeam) {
    // Units have to be seen between 130 and 899 across and between 20 and 698 in the other
    // direction.
    constexpr Vec2 screen(1024.0f, 768.0f), low(130.0f, 20.0f), high = screen - Vec2(125.0f, 70.0f);
    Battle battle(Display::Headless, 1024, 768);
    battle.hire(ENUM_HeroClass::assault);
    battle.hire(ENUM_HeroClass::recon);
    for (const GE_LevelInfo& level : GE_GameData::getCampaignLevels()) {
        if (level.prefabName == "tutorial") continue;  // there a script tells who comes
        SCOPED_TRACE(level.prefabName);
        battle.begin(level.prefabName, level.levelNum);
        battle.runSeconds(4.0f);
        // A copy, so that the HQ can be added below without getting into the battle's own list of
        // heroes.
        UnitList seen = battle.units().getHeroes();
        EXPECT_EQ(seen.size(), 3u);
        for (size_t index = 1; index < seen.size(); ++index) {
            const auto seenAt = [&](const Ref<GE_BaseUnit>& hero) {
                return battle.map().mapCamera().toScreen(hero->object().position()).x;
            };
            // The list runs from left to right on the screen, so the difference is signed: heroes
            // in the wrong order fail as well.
            EXPECT_GT(seenAt(seen[index]) - seenAt(seen[index - 1]), 50.0f) << "somebody stands on another's head";
        }
        seen.emplace_back(*battle.units().getHQ());
        for (const Ref<GE_BaseUnit>& unit : seen) {
            const Vec2 place(battle.map().mapCamera().toScreen(unit->object().position()));
            // Clamping leaves a point as it is just when it lies inside, so one comparison checks
            // all four edges and a failure shows the nearest allowed place.
            EXPECT_EQ(glm::clamp(place, low, high), place) << unit->UnitName() << " at " << place.x << ' ' << place.y;
        }
    }
}

// Whoever drags the ground as far as it goes sees its corners, but nothing beyond.
TEST(TallLevel, IsSeenFromTheSummitToTheValleyAndNoFurther) {
    // The ground reaches from -end to end on both axes; beyond is how far past that a corner of
    // the view may look.
    constexpr Vec2 end = groundTileSize * Vec2(1.0f, 2.0f), beyond(400.0f, 240.0f);
    for (const auto& [width, height] : {std::pair(1024, 768), std::pair(1600, 720)}) {
        HudBattle battle(Display::Headless, width, height);
        GE_GameData::setTechLevel(5, true);  // no tower is news
        battle.begin("mountTranquil", 1);
        battle.runSeconds(1.0f);
        const Vec2 screen(width, height);
        // Takes shares of the screen instead of pixels, so the same gestures serve both sizes.
        const auto drag = [&](Vec2 from, Vec2 to) {
            for (const auto& [place, phase] : {std::pair(from, TouchPhase::Began), std::pair(to, TouchPhase::Moved),
                                               std::pair(to, TouchPhase::Ended)}) {
                Input::reportTouch(0, place * screen, phase);
                battle.run(20);
            }
        };
        // Goes round the corners in order, so that each differs from the one before in a single
        // direction.
        for (const Vec2& side : {Vec2(1, 1), Vec2(1, -1), Vec2(-1, -1), Vec2(-1, 1)}) {
            SCOPED_TRACE(fmt::format("{} wide, towards {} {}", width, side.x, side.y));
            // Pulling the ground away from a side brings that side into view. Twelve pulls of 0.4
            // screens make 4.8 in each direction.
            for (int time = 0; time < 12; ++time) drag(Vec2(0.5f) + side * 0.2f, Vec2(0.5f) - side * 0.2f);
            Vec3 corner;
            // Picks the corner of the screen that lies towards the side: (1, -1) gives the pixel
            // (width, 0).
            battle.map().getGroundCoordinateFromScreenInput({(Vec2(0.5f) + side * 0.5f) * screen, 0.0f}, corner);
            // Multiplying by the side folds the four corners into one: at -end.x, a side of -1
            // gives end.x again.
            EXPECT_GT(corner.x * side.x, end.x - 200.0f);
            EXPECT_LT(corner.x * side.x, end.x + beyond.x);
            EXPECT_GT(corner.z * side.y, end.y - 200.0f);
            EXPECT_LT(corner.z * side.y, end.y + beyond.y);
        }
    }
}

TEST(Zoom, TakesATenthOfAnyScreenForEachFinger) {
    for (const auto& [width, height] : {std::pair(2400, 1080), std::pair(1024, 768)}) {
        SCOPED_TRACE(width);
        HudBattle battle(Display::Headless, width, height);
        GE_GameData::setTechLevel(5, true);  // no tower is news
        battle.begin("secondContact", 1);
        battle.runSeconds(1.0f);
        battle.map().setZoom(0.0f);
        // Both fingers are reported before the frame runs, so it sees them move together.
        const auto spread = [&](float share, TouchPhase phase) {  // of the width between each finger and the middle
            for (const int finger : {0, 1}) {
                const Vec2 place(0.5f + (finger == 0 ? -share : share), 0.5f);
                Input::reportTouch(finger, place * Vec2(width, height), phase);
            }
            battle.run(1);
        };
        spread(0.1f, TouchPhase::Began);
        spread(0.15f, TouchPhase::Moved);
        // Each finger has gone 0.05 of the width, which is 120 pixels of 2400 but about 51 of
        // 1024, and both must give the same zoom. Twice the way gives 0.75, and coming back gives
        // 0.
        EXPECT_NEAR(battle.map().zoom(), 0.375f, 0.01f);
        spread(0.2f, TouchPhase::Moved);
        EXPECT_NEAR(battle.map().zoom(), 0.75f, 0.01f);
        spread(0.1f, TouchPhase::Moved);
        EXPECT_NEAR(battle.map().zoom(), 0.0f, 0.01f);
    }
}

TEST(Ground, ComesBackWhenTheDeviceHasLostIt) {
    Battle battle(Display::Offscreen, 640, 360);
    battle.begin("secondContact", 1);
    battle.runSeconds(1.0f);
    Texture& tile = *Scene::findAll<GE_LevelArrangement>().front()->groundList.front()->material->texture();
    // Taken before the first loss, as the measure for what has to come back.
    const Image before = tile.read();
    Image lost = before;
    std::ranges::fill(lost.pixels, uint8_t{0});

    for (int absences = 0; absences < 2; ++absences) {  // the second begins before the ground is back
        // Plays a device that loses its textures in the background: focus goes, zeros are written
        // over the tile, focus returns. The wiping has to come before the return, which is what
        // brings the ground back.
        Window::changeFocus(false);
        battle.run(3);
        tile.write(lost);
        Window::changeFocus(true);
        battle.run(3);
    }
    battle.run(20);
    EXPECT_EQ(tile.read().pixels, before.pixels);
}

TEST(Ground, StaysCleanHoweverLongABattleIs) {
    Battle battle(Display::Offscreen, 640, 360);
    battle.begin("secondContact", 1);
    battle.runSeconds(5.0f);
    battle.mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
    const MeshRenderer& tile = *Scene::findAll<GE_LevelArrangement>().front()->groundList.front();
    Image before = tile.material->texture()->read();
    const auto newPrints = [&] {  // in pixels that are seen to change, after as much debris as a wave leaves
        // 60 bursts, 15 frames apart, take 15 seconds; the 12 seconds after them let the debris
        // come to rest before the texture is read.
        for (int burst = 0; burst < 60; ++burst) {
            GE_SubSys_FXManager::instance()->createShrapExplosionAt(tile.object().position() + Vec3(0.0f, 30.0f, 0.0f),
                                                                    {.count = 10, .force = 0.2f});
            battle.run(15);
        }
        battle.runSeconds(12.0f);
        const Image after = tile.material->texture()->read();
        int changed = 0;
        for (size_t index = 0; index < after.pixels.size(); ++index)
            changed += after.pixels[index] != before.pixels[index];
        // Each call is compared with the one before, not with the untouched ground, so it counts
        // just its own prints.
        before = after;
        return changed;
    };
    const int first = newPrints();
    EXPECT_GT(first, 0);
    // Called for its debris alone. The third round must then change less than a quarter of what
    // the first did: with 4000 at first, fewer than 1000.
    newPrints();
    EXPECT_LT(newPrints(), first / 4);
}

TEST(SameSeed, GivesTheSameBattleWhetherItIsDrawnOrNot) {
    const auto play = [](Display display) {
        // Each run gets a battle of its own, which is gone before the next one starts.
        Battle battle(display, 640, 360);
        battle.begin("secondContact", 1);
        battle.runSeconds(5.0f);
        for (const size_t place : {0, 1, 2})
            battle.map().setTowerInstallationInMotion(battle.tower(place),
                                                      {.buildName = place == 1 ? "rocket" : "gatling"});
        battle.runSeconds(90.0f);
        std::vector<Vec3> places;
        for (const Ref<GE_BaseUnit>& enemy : battle.units().getEnemies()) places.push_back(enemy->object().position());
        // The next random number is part of the result: if one run had drawn more of them than the
        // other, it would show here even with equal places.
        return std::tuple(battle.map().buildMoney(), places, Random::uniform());
    };
    const auto drawn = play(Display::Offscreen);
    EXPECT_EQ(play(Display::Headless), drawn);
    // Two empty lists would be equal too, and prove little.
    EXPECT_FALSE(std::get<1>(drawn).empty());
}

TEST(EndOfTheBattle, IsRatedByWhatIsLeftOfTheHQ) {
    struct Case {
        float health;  // share of the HQ's
        int stars;
    };
    Battle battle;
    // The best result comes first, so the three that follow have a chance to spoil the record
    // checked at the end.
    for (const Case& given : {Case{1.0f, 3}, {0.9f, 2}, {0.5f, 1}, {0.0f, 0}}) {
        battle.begin("secondContact", 1);
        battle.runSeconds(5.0f);
        GE_RevuRizaHQ& hq = *battle.units().getHQ();
        hq.setCurrentHealth(hq.healthBase * given.health);
        if (given.health == 0.0f) hq.killUnit(nullptr);
        // Without anything left to send, the battle ends and is rated within the two frames that
        // follow.
        battle.mission().clearMissionData();  // nobody comes any more
        battle.run(2);
        EXPECT_EQ(battle.map().wonLevel, given.stars > 0) << given.health;
        EXPECT_EQ(battle.map().Rating, given.stars) << given.health;
    }
    EXPECT_EQ(GE_GameData::getCampaignLevelRecord("secondContact"), 3) << "a worse result must not replace it";
}

TEST(EndOfTheBattle, PaysByLevelWaveAndStars) {
    struct Case {
        std::string_view type;
        int level, wave;
        bool won;
        int newStars, stars;
        int xp, coins, gems;
    };
    Battle battle;
    // The first two rows differ just in newStars: three new ones add 1125 xp and 11811 coins, but
    // no gems. The endless rows are not won and are still paid by their wave: 25 brings 6300 xp, 0
    // brings nothing.
    for (const Case& given : {
             Case{"normal", 5, 9, true, 3, 3, 2425, 18961, 2},
             Case{"normal", 5, 9, true, 0, 3, 1300, 7150, 2},
             Case{"normal", 5, 1, false, 0, 0, 0, 0, 0},
             Case{"endless", 2, 25, false, 0, 3, 6300, 81750, 6},
             Case{"endless", 2, 0, false, 0, 0, 0, 0, 0},
         }) {
        battle.begin("surrounded", given.level, given.type);
        // No wave is fought; the number is set by hand and the pay worked out from it.
        battle.mission().setCurrentWave(given.wave);
        battle.map().CalculateWinnings(given.won, given.newStars, given.stars);
        const auto paid = std::tuple(battle.map().XpToGive, battle.map().CoinsToGive, battle.map().GemsToGive);
        EXPECT_EQ(paid, std::tuple(given.xp, given.coins, given.gems))
            << given.type << " level " << given.level << " wave " << given.wave;
    }
}

// Some towers wait for the script, or fall only when the HQ is in trouble.
TEST(Towers, ThatHaveNotLandedYetAreNotThere) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(6.0f);
    GE_BaseHero& hero = *battle.units().getHero(0);
    const UnitList& towers = battle.units().getTowers();
    const auto hidden = std::ranges::find_if(
        towers, [](const auto& tower) { return !tower->hasLanded() && tower->asTower()->hasInstallation(); });
    // Asserted, as the iterator is followed on the next line.
    ASSERT_NE(hidden, towers.end());
    GE_BaseTower& tower = *(*hidden)->asTower();
    // At half health both a repair and a hit would show. The hero is put 60 units away, near
    // enough to be tempted.
    tower.setCurrentHealth(tower.healthBase * 0.5f);
    hero.setPosition(tower.object().position() + Vec3(60.0f, 0.0f, 0.0f));
    // A tower that is still to come must not block the ground it will stand on.
    EXPECT_TRUE(battle.units().validateTargetMovePosition(tower.object().position(), &hero));
    battle.runSeconds(8.0f);
    EXPECT_EQ(tower.getHealthP(), 0.5f);
}

TEST(SecondContact, HoldsTwoTowersBackUntilTheHQIsInTrouble) {
    Battle battle;
    battle.begin("secondContact", 1);
    battle.runSeconds(20.0f);
    const auto waiting = [&] {
        return std::ranges::count_if(battle.units().getTowers(), [](const auto& tower) { return !tower->hasLanded(); });
    };
    EXPECT_EQ(waiting(), 2);
    GE_RevuRizaHQ& hq = *battle.units().getHQ();
    // The HQ has to survive its trouble for the ten seconds in which the towers may fall.
    hq.canDie = false;
    hq.setCurrentHealth(hq.healthBase * 0.45f);
    EXPECT_TRUE(battle.waitFor([&] { return waiting() == 0; }, 10.0f));
}
