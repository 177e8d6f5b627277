/*
 * Plays longer stretches of the game and kills it on the way, to see what the next start finds.
 * WayThrough goes by taps from an empty slot into the second mission. The battle tests skip the
 * menus: beginBattle sets up slot 0 and starts a mission directly, and the battle is then ended or
 * cut off by force. What was earned or counted is read again after a restart and compared.
 */
#include <algorithm>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "frontend/MortalGame.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/player/AchievementManager.h"
#include "hud/Lessons.h"

namespace {

struct WayThrough : testing::Test {
    // A failed ASSERT leaves just this helper; the test that called it runs on.
    void start() {
        ASSERT_TRUE(game.start());
        ASSERT_TRUE(game->tap("START GAME"));
        ASSERT_TRUE(game->waitFor("saveSlot"));
    }
    void beginMission(std::string_view row) {
        ASSERT_TRUE(game->waitFor("levelSelect"));
        ASSERT_TRUE(game->tap(row)) << row;
        ASSERT_TRUE(game->waitFor("missionView"));
        ASSERT_TRUE(game->tap("BEGIN"));
        ASSERT_TRUE(game->waitFor("gameplay"));
    }
    MortalGame game;
};

TEST_F(WayThrough, LeadsFromAnEmptySlotIntoTheSecondMission) {
    start();
    ASSERT_TRUE(game->tap("customObj_frameA"));
    ASSERT_TRUE(game->waitFor("storyIntro"));
    game->tap("customObj_BG");
    ASSERT_TRUE(game->tap("SKIP"));
    ASSERT_TRUE(game->waitFor("newTeamMember"));
    ASSERT_TRUE(game->tap("CONTINUE"));
    ASSERT_TRUE(game->waitFor("gameplay"));
    // Killed as soon as the first mission is open. The next start must find the slot in use as
    // "GAME A" and the tutorial in the list of missions.
    game.kill();

    start();
    ASSERT_TRUE(game->tap("GAME A"));
    beginMission("1 - TUTORIAL");
    Pupil player(*game);
    player.learn();
    ASSERT_TRUE(player.tap("gameSprite_gBringIt"));
    ASSERT_TRUE(player.waitToSee("MISSION COMPLETE"));
    ASSERT_TRUE(player.tap("CONTINUE"));
    ASSERT_TRUE(player.waitToSee("LEVEL UP"));
    ASSERT_TRUE(player.tap("CONTINUE"));
    ASSERT_TRUE(game->waitFor("levelSelect"));
    EXPECT_TRUE(GE_GameData::getEnemyDiscovered(*enemyKindNamed("deathCod_small")));
    game.kill();

    start();
    ASSERT_TRUE(game->tap("GAME A"));
    beginMission("2 - SECOND CONTACT");
    EXPECT_GT(GE_GameData::getNumHeroCoins(), 0);
    // The tip about a new tower has to be closed before the first wave can be called.
    ASSERT_TRUE(game->tap("CLOSE")) << "no new tower";
    ASSERT_TRUE(Pupil(*game).tap("gameSprite_gBringIt"));
    game->run(600);
    EXPECT_FALSE(GE_SubSys_UnitManager::instance()->getEnemies().empty());
}

void beginBattle(MortalGame& game, std::string_view mission) {
    game.start();
    GE_GameData::chooseSlot(0);
    GE_GameData::setTechLevel(20, true);  // no tip about a new tower stops the battle
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::engineer);
    GE_GameData::createDefaultWeaponForHero(*hero);
    GE_GameData::addHeroToTeam(hero);
    BruntkeepAssets::LoadMissionTextures();
    GE_Main& driver = *GE_Main::instance();
    // The mode is kept in the driver and not in the start data, so it is set before startNewGame,
    // for a normal mission too.
    driver.endlessMode = mission == "endless";
    driver.startNewGame({.map = "surrounded", .type = std::string(mission), .levelNumber = 5});
    game->run(200);
}

// What a player finds at his next start, who ends a battle and then closes the game.
std::string earningsFrom(std::string_view mission, bool readsAll) {
    MortalGame game;
    beginBattle(game, mission);
    const GE_Main& driver = *GE_Main::instance();
    GE_SubSys_MissionManager::instance()->setCurrentWave(25);
    // An endless battle ends when the HQ falls, a normal one when no more enemies are to come.
    if (driver.endlessMode)
        GE_SubSys_UnitManager::instance()->getHQ()->killUnit(nullptr);
    else
        GE_SubSys_MissionManager::instance()->clearMissionData();  // nobody comes any more
    while (driver.missionRunning()) game->run(1);
    // This player waits, reads the result as far as the experience and has everything saved. The
    // other one loses the game as soon as the battle stops running. If both find the same
    // afterwards, all of it was stored by that moment.
    if (readsAll) {
        game->run(300);
        EXPECT_TRUE(game->tap("CONTINUE"));
        game->run(300);
        EXPECT_TRUE(game->sees("EXPERIENCE GAINED"));
        RVLocalStorage::saveAll();
    }
    game.kill();

    game.start();
    GE_GameData::chooseSlot(0);
    std::string all = fmt::format("{} XP, {} coins, {} gems, {} and {} stars, wave {}, score {}, messages {}, medals",
                                  GE_GameData::getHeroTeam().at(0)->xp, GE_GameData::getNumHeroCoins(),
                                  GE_GameData::getNumGems(), GE_GameData::getCampaignStars(),
                                  GE_GameData::getEndlessStars(), GE_GameData::getEndlessLevelBestWave("surrounded"),
                                  GE_GameData::getEndlessLevelHighscore("surrounded"), GE_GameData::showsMessages(5));
    // The counters of the medals belong to the text too, so progress that was lost there also
    // makes the two results differ.
    for (const Achievement& medal : AchievementManager::all()) all += fmt::format(" {}", medal.val);
    return all;
}

TEST(EndOfTheBattle, IsPaidBeforeThePlayerCanCloseTheGame) {
    for (const std::string_view mission : {"normal", "endless"})
        EXPECT_EQ(earningsFrom(mission, false), earningsFrom(mission, true)) << mission;
}

// The device may end the game in the middle of a battle.
TEST(KilledBattle, LosesNothingThatWasCountedInItsLastWaves) {
    for (const std::string_view mission : {"normal", "endless"}) {
        MortalGame game;
        beginBattle(game, mission);
        const auto kills = [] {
            return AchievementManager::all()[static_cast<size_t>(Achievements::KillSomeEnemies)].val;
        };
        GE_SubSys_MissionManager& waves = *GE_SubSys_MissionManager::instance();
        const auto playWave = [&] {
            // Kills whoever is there, frame by frame, until the number of the wave changes.
            for (int wave = waves.displayedCurrentWave(); waves.displayedCurrentWave() == wave; game->run(1))
                GE_SubSys_UnitManager::instance()->killEnemies();
        };
        playWave();
        playWave();
        if (mission == "endless") {  // five seconds after the result
            // Waits until enemies are there before the HQ falls, so that some are left to be
            // killed after the battle has been decided.
            GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
            while (units.getEnemies().empty()) game->run(1);
            units.getHQ()->killUnit(nullptr);
            game->run(2);
            units.killEnemies();
            game->run(300);
        }
        const int counted = kills();
        // Without any kills the comparison after the restart would be 0 with 0 and prove nothing.
        EXPECT_GT(counted, 0) << mission;
        game.kill();
        game.start();
        // No slot is chosen after this start, so the counter has to be there from the start
        // itself.
        EXPECT_EQ(kills(), counted) << mission;
        EXPECT_TRUE(std::ranges::any_of(enemyKinds(), GE_GameData::getEnemyDiscovered)) << mission;
    }
}

}  // namespace
