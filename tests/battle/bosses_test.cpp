/*
 * Fights the two bosses, kraken and shark, in real levels and checks their states, their
 * followers, their music and how the battle ends. BossFight begins the level and offers the shared
 * tools: removing defenders, sending a boss and asking whether the mission is over. The Kraken
 * fixture sends its boss at once into an undefended level, while the Shark tests decide for
 * themselves about towers and boss. A banner listens throughout and records which boss is
 * announced as defeated.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <set>

#include "battle/Battle.h"
#include "battle/bosses/GE_KrakenHead.h"
#include "battle/bosses/GE_KrakenTentacle.h"
#include "battle/bosses/GE_SharkBoss.h"
#include "battle/field/BattleHud.h"
#include "framework/sounds/RVSoundManager.h"

namespace {

using HeadState = GE_KrakenHead::ENUM_krakenState;
constexpr auto physical = GE_BaseUnit::dmgType::physical;

// Hears which boss the screen calls defeated.
class Banner : public BattleHud {
public:
    Banner() { open(*this); }
    ~Banner() override { close(*this); }
    // Appends instead of replacing, so a second announcement would read "KRAKENKRAKEN" and fail
    // the comparison.
    void setBossDefeated(std::string_view name) override { text += name; }

    std::string text;
};

class BossFight : public testing::Test {
protected:
    // Both members exist before this body runs, so the banner already listens when the level
    // begins.
    explicit BossFight(std::string_view map, int levelNumber) { battle.begin(map, levelNumber); }

    void removeDefenders() {
        // Walks over copies of the lists, because destructing a unit may change the originals.
        for (const UnitList& units : {battle.units().getHeroes(), battle.units().getTowers()})
            for (const Ref<GE_BaseUnit>& unit : units) unit->destruct();
    }
    template <class Kind>
    Ref<Kind> send(std::string_view kind) {
        const Template* boss = BruntkeepAssets::instance()->getEnemyTransformByLookup(kind);
        // Gives null for an unknown kind and also when the spawned unit is of another class than
        // the one asked for.
        return boss ? dynamic_cast<Kind*>(battle.units().spawnEnemyFromPrefab(*boss, 0)) : nullptr;
    }
    bool isOver() const { return !GE_Main::instance()->missionRunning(); }

    Battle battle;
    Banner banner;
};

class Kraken : public BossFight {
protected:
    Kraken() : BossFight("aDarkenedSleekTree", 17) {
        // Without defenders, what the head loses comes from the tests' own hits.
        removeDefenders();
        head = send<GE_KrakenHead>("krakenHead");
    }
    // Tells how much health a hit really costs, since the head takes only a part of the damage in
    // some states. Hits come without an attacker.
    float lossBy(float damage) {
        const float before = head->getHealth();
        head->dealDamage(damage, physical, nullptr);
        return before - head->getHealth();
    }
    std::vector<GE_KrakenTentacle*> tentacles() {
        std::vector<GE_KrakenTentacle*> found;
        for (const Ref<GE_BaseUnit>& enemy : battle.units().getEnemies())
            if (auto* tentacle = dynamic_cast<GE_KrakenTentacle*>(enemy.get())) found.push_back(tentacle);
        return found;
    }

    Ref<GE_KrakenHead> head;
};

TEST_F(Kraken, RisesAndDivesAsItIsHurt) {
    EXPECT_FALSE(head->isValidAggressionTarget());
    // Out of reach it takes a tenth: 100 becomes 10.
    EXPECT_NEAR(lossBy(100.0f), 10.0f, 0.1f);

    battle.runSeconds(1.0f);
    EXPECT_EQ(head->currentState(), HeadState::partial);
    EXPECT_TRUE(head->isValidAggressionTarget());
    // Half risen it takes half: 12000 becomes 6000.
    EXPECT_NEAR(lossBy(12000.0f), 6000.0f, 1.0f);
    EXPECT_EQ(head->currentState(), HeadState::partial);
    // This hit brings the head fully up and is already counted by the new state, so all 1000 are
    // lost.
    EXPECT_NEAR(lossBy(1000.0f), 1000.0f, 1.0f);
    EXPECT_EQ(head->currentState(), HeadState::full);

    lossBy(40000.0f);
    EXPECT_EQ(head->currentState(), HeadState::full);
    // The same rule on the way down: the hit that makes it dive costs only a tenth, 100 of 1000.
    EXPECT_NEAR(lossBy(1000.0f), 100.0f, 1.0f);
    EXPECT_EQ(head->currentState(), HeadState::hiding);

    battle.runSeconds(11.0f);
    EXPECT_EQ(head->currentState(), HeadState::partial);
}

TEST_F(Kraken, GrowsTentaclesThatOnlySulk) {
    // Checked after every frame, so the test goes on as soon as the third tentacle is there.
    EXPECT_TRUE(battle.waitFor([&] { return tentacles().size() == 3u; }, 60.0f));
    std::set<std::pair<float, float>> places = {{head->x(), head->z()}};
    for (const GE_KrakenTentacle* tentacle : tentacles()) places.insert({tentacle->x(), tentacle->z()});
    // Three tentacles and the head must stand in four different places. Stopping here on failure
    // also keeps front() below from being called on an empty list.
    ASSERT_EQ(places.size(), 4u);

    const Ref<GE_KrakenTentacle> hurt = tentacles().front();
    hurt->dealDamage(14000.0f, physical, nullptr);
    EXPECT_TRUE(hurt->isValidAggressionTarget());
    // Together 16000 damage beat the tentacle, yet it does not die of it: its health is full again
    // and it can no longer be aimed at. It leaves within seven seconds, and a new one takes its
    // place.
    hurt->dealDamage(2000.0f, physical, nullptr);
    EXPECT_FLOAT_EQ(hurt->getHealthP(), 1.0f);
    EXPECT_FALSE(hurt->isValidAggressionTarget());
    battle.runSeconds(7.0f);
    EXPECT_FALSE(hurt);
    EXPECT_TRUE(battle.waitFor([&] { return tentacles().size() == 3u; }, 30.0f));
}

TEST_F(Kraken, TakesEverythingWithItWhenItDies) {
    battle.runSeconds(30.0f);
    head->killUnit(nullptr);
    // A second kill must change nothing; the banner below would show the name twice.
    head->killUnit(nullptr);
    battle.runSeconds(12.0f);
    EXPECT_EQ(banner.text, "KRAKEN");
    EXPECT_TRUE(tentacles().empty());
    for (int second = 0; second < 60 && !isOver(); ++second) battle.runSeconds(1.0f);
    EXPECT_TRUE(battle.map().wonLevel);
}

// Nobody reads of his victory and then of his defeat.
TEST_F(Kraken, DecidesTheBattleOnce) {
    battle.runSeconds(30.0f);
    head->killUnit(nullptr);
    ASSERT_TRUE(battle.waitFor([&] { return !banner.text.empty(); }, 20.0f));
    GE_RevuRizaHQ& hq = *battle.units().getHQ();
    // Twice its full health would bring the headquarters down, but the victory is already decided
    // and has to stand.
    hq.dealDamage(2.0f * hq.healthBase, physical, nullptr);
    ASSERT_TRUE(battle.waitFor([&] { return isOver(); }, 60.0f));
    EXPECT_TRUE(battle.map().wonLevel);
    battle.map().handleEngineEvent("krakenDown", 0.0f);  // another one falls to the towers
    EXPECT_EQ(banner.text, "KRAKEN");
}

// The frame in which the player pauses is still played to its end.
TEST_F(Kraken, CanFallAsThePlayerPauses) {
    GE_Main::instance()->pauseGame();
    head->killUnit(nullptr);
    // No frame runs between the kill and this check, so the announcement must come from the kill
    // itself.
    EXPECT_EQ(banner.text, "KRAKEN");
}

TEST_F(Kraken, LooksElsewhereWhenItReachesNobody) {
    const auto waitFor = [&](HeadState state) {
        // Looks once a second, so a state that lasts less than that could be missed.
        // Battle::waitFor looks at every frame.
        for (int second = 0; second < 60 && head->currentState() != state; ++second) battle.runSeconds(1.0f);
        return head->currentState() == state;
    };
    ASSERT_TRUE(waitFor(HeadState::full));
    // Far from every unit, the head has nobody to attack. It must dive and come up again rather
    // than stay there.
    head->setPosition({0.0f, 0.0f, 20000.0f});
    EXPECT_TRUE(waitFor(HeadState::hiding));
    EXPECT_TRUE(waitFor(HeadState::full));
}

TEST_F(Kraken, RisesForItsPortrait) {
    const Template& kind = *BruntkeepAssets::instance()->getEnemyTransformByLookup("krakenHead");
    auto* portrait = battle.map().createTypedObjectFromPrefab<GE_KrakenHead>(kind);
    // Set before the first frame, so that the head is already up when that frame ends.
    portrait->isInUI = true;
    battle.run(1);
    EXPECT_EQ(portrait->object().find("main")->localPosition().y, 0.0f);
}

class Shark : public BossFight {
protected:
    Shark() : BossFight("midBossAirfield", 7) {}

    // Waits for the towers to settle in, then fills the free places with gatlings at even indexes
    // and rockets at odd ones. Places that already have an installation keep it.
    void build(int level) {
        battle.runSeconds(2.0f);
        const size_t places = battle.units().getTowers().size();
        for (size_t index = 0; index < places; ++index) {
            GE_BaseTower& tower = battle.tower(index);
            if (!tower.hasInstallation()) tower.upgrade(index % 2 ? "rocket" : "gatling", level);
        }
    }
    void fight() {
        // Fifteen minutes at most; the callers check isOver() to tell an end from a timeout.
        for (int second = 0; second < 900 && !isOver(); ++second) battle.runSeconds(1.0f);
    }
};

TEST_F(Shark, CirclesTheBattlefieldForEver) {
    removeDefenders();
    const Ref<GE_SharkBoss> shark = send<GE_SharkBoss>("sharkBoss");
    // Leaves the approach out of the count.
    battle.runSeconds(20.0f);
    float rounds = 0.0f;
    float before = std::atan2(shark->z(), shark->x());
    for (int second = 0; second < 150; ++second) {
        battle.runSeconds(1.0f);
        const float now = std::atan2(shark->z(), shark->x());
        // The remainder brings the step into half a turn either way, so crossing from -3.1 to 3.1
        // counts as 0.08 forwards and not as 6.2 backwards. Circling the other way would give a
        // negative sum.
        rounds += std::remainder(before - now, 6.2831853f) / 6.2831853f;
        before = now;
    }
    EXPECT_GT(rounds, 1.5f);
}

TEST_F(Shark, HasMusicOfHisOwnAfterAMomentOfSilence) {
    const auto plays = [](std::string_view tune) {
        return RVSoundManager::instance()->getSoundObjByName(tune)->aSource->isPlaying();
    };
    battle.runSeconds(1.0f);
    EXPECT_TRUE(plays("music_steamCrust"));
    GE_SubSys_MissionManager& mission = battle.mission();
    // Skips ahead until the boss wave is next, with two frames after each skip for the mission to
    // follow.
    while (mission.getWaves().front().tag != "boss") {
        mission.waveSkip();
        battle.run(2);
    }
    while (mission.currentWaveDelay() > 3.0f) battle.run(1);
    // In the last three seconds before the boss the old tune has ended and his own has not begun.
    EXPECT_FALSE(plays("music_steamCrust"));
    EXPECT_FALSE(plays("music_boss"));

    send<GE_SharkBoss>("sharkBoss");
    battle.run(2);
    EXPECT_TRUE(plays("music_boss"));
}

TEST_F(Shark, IsNotAloneUntilTheLastOneIsDown) {
    removeDefenders();
    const Ref<GE_SharkBoss> first = send<GE_SharkBoss>("sharkBoss"), second = send<GE_SharkBoss>("sharkBoss");
    first->killUnit(nullptr);
    battle.runSeconds(5.0f);
    EXPECT_FALSE(first);
    // One shark is still alive, so the first death is not announced.
    EXPECT_EQ(banner.text, "");
    second->killUnit(nullptr);
    battle.runSeconds(5.0f);
    EXPECT_EQ(banner.text, "SHARK BOSS");
}

TEST_F(Shark, DissolvesInPeace) {
    const Ref<GE_SharkBoss> shark = send<GE_SharkBoss>("sharkBoss");
    shark->killUnit(nullptr);
    battle.run(2);
    // A huge hit on a dying shark must neither hurry his end nor count as another death.
    shark->dealDamage(1e6f, physical, nullptr);
    battle.runSeconds(1.5f);  // his followers fall by now, one a second, but he is none
    ASSERT_TRUE(shark);
    EXPECT_FALSE(shark->isValidAggressionTarget());
    battle.runSeconds(1.0f);
    EXPECT_FALSE(shark);
}

TEST_F(Shark, TurnsOnAnHQThatNobodyDefends) {
    removeDefenders();
    // With no waves left, the shark alone has to bring the headquarters down.
    GE_SubSys_MissionManager::instance()->clearRemainingWaves();
    send<GE_SharkBoss>("sharkBoss");
    fight();
    EXPECT_TRUE(isOver());
    EXPECT_FALSE(battle.map().wonLevel);
}

TEST_F(Shark, BeatsAFewSmallTowers) {
    build(1);
    send<GE_SharkBoss>("sharkBoss");
    fight();
    EXPECT_TRUE(isOver());
    EXPECT_FALSE(battle.map().wonLevel);
}

TEST_F(Shark, IsBeatenByLargeOnes) {
    // The same places and kinds of tower as in the fight before; only the level differs, 3 instead
    // of 1, and that turns the result.
    build(3);
    send<GE_SharkBoss>("sharkBoss");
    fight();
    EXPECT_TRUE(isOver());
    EXPECT_TRUE(battle.map().wonLevel);
}

}  // namespace
