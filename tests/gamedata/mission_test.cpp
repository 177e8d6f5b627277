/*
 * Plays waves of enemies and scripted steps against a RecordedBattle and compares the notes it
 * takes. A test builds a wave from the XML that spawn() and scripted() write, GE_MissionLoader
 * reads it, and play() calls updateWave 64 times a second while the battle notes requests with
 * their second. The battle's clock runs on from one wave to the next, and its enemies stay until a
 * test sets their number to 0. GamesMissions runs the loader on the game's own missions.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Template.h"
#include "framework/Stage.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/missions/GE_MissionLoader.h"

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

// A power of two, so adding up frames meets whole seconds exactly, with no rounding error that
// could shift an event.
constexpr float frame = 1.0f / 64.0f;

// Writes down what a mission asks for, and the second in which it did.
class RecordedBattle : public MissionBattle {
public:
    bool hasEnemies() const override { return enemies > 0; }
    bool hasPath(int path) const override { return path < paths; }
    bool hasWaypoints(int path) const override { return path < waypoints; }
    bool spawnEnemy(const Template& kind, int path, const EnemyMood& mood) override {
        note("{} on {}", kind.name(), path);
        lastMood = mood;
        ++enemies;
        return true;
    }
    void payForSkipped(const Template& kind, int) override { note("paid for {}", kind.name()); }
    void handleEngineEvent(std::string_view name, float) override {
        note("{}", name);
        if (onEvent) onEvent();
    }
    void handleCustomDeploy(std::string_view tag) override { note("deploy {}", tag); }
    bool getWaitConditionMet(std::string_view name) override { return meetsAll || met.contains(name); }
    bool showsMessages() const override { return GE_GameData::showsMessages(GE_GameData::currentLevelNum); }
    void setCustomHUDMSG(std::string_view text, float) override { note("\"{}\"", text); }
    // Returns whether the lesson was said. While othersSpeak is set it is refused and leaves no
    // note, and the wave has to ask again.
    bool remind(std::string_view lesson, float) override {
        if (!othersSpeak) note("{}!", lesson);
        return !othersSpeak;
    }
    void clearMessages() override { note("silence"); }

    // Goes on for the whole time even if the wave is over. The clock moves after the update, so
    // what happens in the very first one is noted at 0.
    void play(GE_MissionWave& wave, float seconds) {
        for (const float end = now + seconds; now < end; now += frame) wave.updateWave(frame, *this);
    }

    int enemies = 0;
    int paths = 2, waypoints = 1;            // how many there are; the last one leads nowhere
    std::set<std::string, std::less<>> met;  // conditions
    bool meetsAll = false;
    bool othersSpeak = false;
    std::function<void()> onEvent;
    std::vector<std::string> notes;
    EnemyMood lastMood;
    float now = 0.0f;

private:
    template <class... Values>
    void note(fmt::format_string<Values...> text, Values&&... values) {
        notes.push_back(fmt::format("{:.0f}: ", now) + fmt::format(text, std::forward<Values>(values)...));
    }
};

// A catalogue with two kinds of enemies.
class Mission : public testing::Test {
protected:
    Mission() : engine({.contentFolder = content.folder(), .fixedStep = true}) {
        // Storage, slot and level number are static and may hold what an earlier test left behind.
        RVLocalStorage::reset();
        RVLocalStorage::setSaveSlot(0);
        GE_GameData::currentLevelNum = 0;
        assets.initialInit();
        for (const auto kind : {"cod", "crab"}) {
            content.write(fmt::format("templates/{}.xml", kind), "<object/>");
            assets.enemyPrefabs[kind] = &Template::named(fmt::format("templates/{}", kind));
        }
    }

    std::vector<GE_MissionWave> load(std::string_view waves) {
        content.write("missions/test.xml", fmt::format("<mission startingCash=\"300\">{}</mission>", waves));
        return loader.loadMission("missions/test");
    }
    // Gives the first wave of a mission that has just this one, with no delay at its start and a
    // leadOut of 20 seconds. It is moved out of the vector before that temporary is destroyed.
    GE_MissionWave wave(std::string_view events) {
        return std::move(load(fmt::format("<wave initialDelay=\"0\" leadOut=\"20\" tag=\"\">{}</wave>", events)).at(0));
    }
    // Fills in 0 for each listed attribute that the caller didn't give, since the loader can
    // report missing ones as errors. The = is part of the search, or clusterGap would pass for
    // cluster.
    static std::string spawn(std::string_view kind, std::string_view attributes) {
        std::string all(attributes);
        for (const auto name : {"path", "unitCount", "initialDelay", "emitEvery", "cluster", "clusterGap", "spawnGroup",
                                "tAgg", "hAgg", "temper"})
            if (all.find(fmt::format("{}=", name)) == std::string::npos) all += fmt::format(" {}=\"0\"", name);
        return fmt::format("<event type=\"spawn:{}\" {}/>", kind, all);
    }
    // With waits at TRUE the next step is held back until the duration is over; with FALSE it
    // follows at once.
    static std::string scripted(std::string_view type, float duration = 0, std::string_view waits = "TRUE") {
        return fmt::format("<event type=\"{}\" initialDelay=\"0\" duration=\"{}\" waitBeforeProceed=\"{}\"/>", type,
                           duration, waits);
    }

    // The order of these members matters: the engine needs the folder, and the assets are created
    // in the scene once the engine exists.
    TestContent content;
    Engine engine;
    BruntkeepAssets& assets = SceneObject::create("assets").add<BruntkeepAssets>();
    GE_MissionLoader loader;
    RecordedBattle battle;
};

TEST_F(Mission, EnemiesComeInClusters) {
    GE_MissionWave clusters =
        wave(spawn("cod", R"(unitCount="5" emitEvery="1" cluster="2" clusterGap="3" tAgg="1" hAgg="2" temper="40")"));
    // The gap is added to the usual interval: after the cods at 0 and 1 the next comes at 1 + 1 +
    // 3 = 5, and after the one at 6 the last comes at 10.
    battle.play(clusters, 20);
    EXPECT_THAT(battle.notes, ElementsAre("0: cod on 0", "1: cod on 0", "5: cod on 0", "6: cod on 0", "10: cod on 0"));
    EXPECT_EQ(battle.lastMood.towerAggression, 1);
    EXPECT_EQ(battle.lastMood.heroAggression, 2);
    EXPECT_EQ(battle.lastMood.temper, 40);
}

TEST_F(Mission, AGroupWaitsForTheOneBefore) {
    // The first two events share group 0 and run side by side. Group 1 starts once both are
    // through, which is at 4, when the last cod has come.
    GE_MissionWave groups =
        wave(spawn("cod", R"(unitCount="3" emitEvery="2")") + spawn("crab", R"(unitCount="2" emitEvery="2")") +
             spawn("crab", R"(unitCount="1" spawnGroup="1")"));
    battle.play(groups, 10);
    EXPECT_THAT(battle.notes, ElementsAre("0: cod on 0", "0: crab on 0", "2: cod on 0", "2: crab on 0", "4: cod on 0",
                                          "4: crab on 0"));
    // True although the battle still counts six enemies: it tells that the wave has nothing left
    // to send, not that the map is empty.
    EXPECT_TRUE(groups.allEnemiesKilled());
}

TEST_F(Mission, ScriptedStepsHoldBackWhatFollows) {
    // The first message lasts 30 seconds but doesn't wait, so the condition is reached at once and
    // holds back the rest. Once it is met at 5, the tower follows, and the last message keeps the
    // cod back for its 2 seconds, until 7.
    GE_MissionWave lesson =
        wave(scripted("engineEvent:zoomout0") + scripted("msg:Tap: here", 30, "FALSE") +
             "<event type=\"waitCondition:tapped\"/><event type=\"clearMessages:\"/>" + scripted("customDeploy:tower") +
             scripted("msg:Well done", 2) + spawn("cod", "unitCount=\"1\""));
    battle.play(lesson, 5);
    EXPECT_THAT(battle.notes, ElementsAre("0: zoomout0", "0: \"Tap: here\""));

    battle.met.insert("tapped");
    battle.play(lesson, 5);
    EXPECT_THAT(battle.notes, testing::Contains("5: deploy tower"));
    EXPECT_THAT(battle.notes, testing::Contains("5: \"Well done\""));
    EXPECT_EQ(battle.notes.back(), "7: cod on 0");
    EXPECT_TRUE(lesson.allEnemiesKilled()) << "the first message would still last for 20 seconds";
}

TEST_F(Mission, ALessonIsRepeatedUntilItIsDone) {
    const std::string tap =
        R"(<event type="waitCondition:tapped" lesson="Tap" duration="6"/><event type="clearMessages:"/>)";
    GE_MissionWave lesson = wave(tap);
    // A refused reminder is tried again, so it comes at 3, as soon as the others are silent. With
    // a duration of 6 it is then repeated 10 seconds after it last began.
    battle.othersSpeak = true;
    battle.play(lesson, 3);
    battle.othersSpeak = false;
    battle.play(lesson, 22);
    EXPECT_THAT(battle.notes, ElementsAre("3: Tap!", "13: Tap!", "23: Tap!"));

    battle.notes.clear();
    battle.met.insert("tapped");
    battle.play(lesson, 20);
    EXPECT_THAT(battle.notes, ElementsAre("25: silence"));

    // The condition is met from the start this time, so the lesson is not given at all.
    GE_MissionWave known = wave(tap);
    battle.play(known, 20);
    EXPECT_THAT(battle.notes, Not(testing::Contains(testing::HasSubstr("Tap"))));
}

TEST_F(Mission, MessagesOfALevelThatWasWonAreNotRepeated) {
    // Levels 1 and 2 are both marked, yet level 1 still speaks and 2 is silent. The message left
    // out doesn't keep its wave from finishing.
    GE_GameData::setMessagesShown(1);
    GE_GameData::setMessagesShown(2);
    for (const int level : {1, 2, 3}) {
        GE_GameData::currentLevelNum = level;
        GE_MissionWave message = wave(scripted(fmt::format("msg:level {}", level), 1));
        battle.play(message, 2);
        EXPECT_TRUE(message.allEnemiesKilled());
    }
    EXPECT_THAT(battle.notes, ElementsAre("0: \"level 1\"", "4: \"level 3\""));
}

TEST_F(Mission, NobodyWaitsLongOnAnEmptyMap) {
    // On an empty map the delay of 60 seconds is cut short and the cod comes at 2. The second wave
    // finds that cod alive, so its delay runs on and nobody comes within 50 seconds.
    const std::string late = spawn("cod", R"(unitCount="1" initialDelay="60")");
    GE_MissionWave hurried = wave(late);
    battle.play(hurried, 5);
    EXPECT_THAT(battle.notes, ElementsAre("2: cod on 0"));

    GE_MissionWave patient = wave(late);  // that one cod is still there
    battle.play(patient, 50);
    EXPECT_THAT(battle.notes, SizeIs(1));
}

TEST_F(Mission, AWaveLingersOnlyWhileEnemiesRemain) {
    GE_MissionWave lingering = wave(spawn("cod", "unitCount=\"1\""));
    // An empty map is not enough, as the wave still has a cod to send.
    EXPECT_FALSE(lingering.waveComplete(battle));
    battle.play(lingering, 10);
    EXPECT_FALSE(lingering.waveComplete(battle));
    battle.play(lingering, 11);
    EXPECT_TRUE(lingering.waveComplete(battle)) << "20 seconds after its last event";

    GE_MissionWave cleared = wave(spawn("cod", "unitCount=\"1\""));
    battle.play(cleared, 1);
    // With everything sent and nobody left, the leadOut of 20 seconds need not pass.
    battle.enemies = 0;
    EXPECT_TRUE(cleared.waveComplete(battle));
}

TEST_F(Mission, SkippingAWavePaysForWhoeverDidNotCome) {
    // One of the four cods has come when the wave is skipped, so three are paid for. The kind
    // without a template is not paid for.
    GE_MissionWave skipped = wave(spawn("cod", R"(unitCount="4" emitEvery="10")") + spawn("nobody", "unitCount=\"5\""));
    battle.play(skipped, 1);
    skipped.skipWaveContent(battle);
    battle.play(skipped, 1);
    EXPECT_THAT(battle.notes, ElementsAre("0: cod on 0", "1: paid for cod", "1: paid for cod", "1: paid for cod"));
    battle.enemies = 0;
    EXPECT_TRUE(skipped.waveComplete(battle));
}

TEST_F(Mission, AnEventMayEndItsOwnWave) {
    for (const bool clears : {true, false}) {
        GE_MissionWave ended = wave(scripted("engineEvent:bossDown", 0, "FALSE") + spawn("cod", "unitCount=\"3\""));
        // This runs inside updateWave and ends the wave while its events are being worked through,
        // so updateWave must not go on with what it held before. The step doesn't wait, so the cod
        // would otherwise follow. The handler refers to the wave of this turn and is replaced
        // before the next one is played.
        battle.onEvent = [&] { clears ? ended.clearWaveContent() : ended.skipWaveContent(battle); };
        battle.play(ended, 1);
        EXPECT_TRUE(ended.waveComplete(battle));
    }
    EXPECT_THAT(battle.notes, Not(testing::Contains(testing::HasSubstr("cod on"))));
}

TEST_F(Mission, WhatCannotComeIsReportedAndDoesNotHoldUpTheBattle) {
    // A kind without a template, a path that doesn't exist and a path that leads nowhere. Each
    // event is given up, so the wave has nothing left to send.
    const struct {
        std::string event;
        std::string_view message;
    } cases[] = {
        {spawn("shark", "unitCount=\"1\""), "bad enemy lookup: shark"},
        {spawn("cod", R"(unitCount="1" path="2")"), "invalid pathID (2) for mission wave"},
        {spawn("cod", R"(unitCount="1" path="1")"), "pathID (1) has no waypoints"},
    };
    for (const auto& [event, message] : cases) {
        const LogCapture log;
        GE_MissionWave bad = wave(event);
        battle.play(bad, 1);
        EXPECT_TRUE(log.has(message));
        EXPECT_TRUE(bad.allEnemiesKilled()) << message;
    }
}

TEST_F(Mission, AMissionWithoutContentIsNoMission) {
    const struct {
        std::string_view file;
        std::string_view message;
    } cases[] = {
        {"", "failed to find level: missions/broken"},
        {"<waves><wave initialDelay=\"0\" leadOut=\"0\" tag=\"\"/></waves>", "expected <mission>"},
        {"<mission startingCash=\"1\"/>", "nothing happens"},
        {"<mission startingCash=\"1\"><wave initialDelay=\"0\" leadOut=\"0\" tag=\"\"/></mission>", "nothing happens"},
    };
    for (const auto& [file, message] : cases) {
        const LogCapture log;
        // The case with empty text needs the file to be absent, so it has to come first: the later
        // cases leave missions/broken.xml behind.
        if (!file.empty()) content.write("missions/broken.xml", file);
        EXPECT_THAT(loader.loadMission("missions/broken"), IsEmpty());
        EXPECT_TRUE(log.has(message)) << file;
    }
}

TEST_F(Mission, MistakesInAWaveAreReportedAndTheRestIsPlayed) {
    const LogCapture log;
    // The missing delay, the unreadable leadOut and the unknown spwan are reported, and the wave
    // is kept. The type remark has no colon and is passed over without an error, so the message is
    // the one event left.
    const auto waves = load("<wave leadOut=\"much\" tag=\"first\"><event type=\"spwan:cod\"/><event type=\"remark\"/>" +
                            scripted("msg:Hello") + "</wave>");
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre("getFloatAttribute > could not find attribute: initialDelay on wave",
                            "line 1: leadOut of wave is \"much\", which is no number",
                            "> problem parsing mission data - unknown event type spwan"));
    ASSERT_THAT(waves, SizeIs(1));
    EXPECT_THAT(waves[0].getWaveEvents(), SizeIs(1));
    EXPECT_EQ(waves[0].waveNum, 1);
    EXPECT_EQ(loader.startingCash, 300);
}

TEST_F(Mission, EndlessPathsFindTheirEnemies) {
    content.write("data/enemies.xml", R"(<enemies><enemy name="cod" title="Cod" health="1000" killMoney="9"
        damagePerSecond="8" moveSpeed="1.25" physical="1" energy="1" fire="1" flies="0" description=""/></enemies>)");
    content.write("missions/test.xml",
                  R"(<mission startingCash="900" maxWaveDuration="75" maxWaveDurationInc="2">
                     <path pathID="1" baseBudget="51" budgetIncrement="11" budgetExponent="0.15" maxUnitCost="0"
                       maxUnitCostInc="0" tag="road">
                     <unit type="cod" cost="2" minWave="3" maxPerWave="29.5" maxPerWaveInc="11" waveMod="0"
                       waveModOffset="0" cluster="8" clusterGap="12" clusterInc="0.25" spawnEvery="0.85"/>
                     <unit type="eel" cost="2" minWave="1" maxPerWave="0" maxPerWaveInc="0" waveMod="0"
                       waveModOffset="0" cluster="0" clusterGap="0" clusterInc="0" spawnEvery="1"/></path></mission>)");
    // Has to follow the writing of enemies.xml and come before the paths are loaded and
    // initialised, as their units are looked up by name.
    readEnemyKinds();
    const LogCapture log;
    std::vector<GE_EndlessPath> paths = loader.loadEndlessMission("missions/test");
    EXPECT_EQ(loader.startingCash, 900);
    EXPECT_EQ(loader.maxEndlessWaveDuration, 75);
    ASSERT_THAT(paths, SizeIs(1));
    // After init() a unit knows its template and its kind of enemy. One of unknown type stays in
    // the list with a null prefab, so code that goes through endlessUnits has to expect that.
    paths[0].init();
    EXPECT_TRUE(paths[0].didInit);
    EXPECT_EQ(paths[0].budgetExponent, 0.15f);

    const GE_EndlessUnit& cod = paths[0].endlessUnits.at(0);
    EXPECT_EQ(cod.unitPrefab, assets.enemyPrefabs["cod"]);
    ASSERT_NE(cod.unitObj, nullptr);
    EXPECT_EQ(cod.unitObj->damagePerSecond, 8);
    EXPECT_EQ(cod.minWave, 3);
    EXPECT_EQ(cod.clusterInc, 0.25f);
    EXPECT_EQ(paths[0].endlessUnits.at(1).unitPrefab, nullptr);
    EXPECT_TRUE(log.has("GE_EndlessPath > bad transform lookup: eel"));
}

// The game's own missions, with a battle in which every order is followed and every enemy dies after a while.
class GamesMissions : public Mission {
protected:
    GamesMissions() {
        // Links the game's folders into the test's own, while templates still come from the test.
        // load() and wave() write missions/test.xml, which would now land in the game's folder, so
        // the tests below call the loader themselves.
        for (const auto folder : {"missions", "data"})
            std::filesystem::create_directory_symlink(std::filesystem::path(CONTENT_DIR) / folder,
                                                      content.folder() / folder);
        readEnemyKinds();
        for (const EnemyKind& kind : enemyKinds()) assets.enemyPrefabs[kind.name] = &Template::named("templates/cod");
    }

    // One for each level in the list.
    static std::vector<std::string> missions(std::string_view type, std::string_view ending) {
        const XmlElement levels = *Resources::xml("data/levels");
        std::vector<std::string> paths;
        for (const XmlElement* level : levels.all(type))
            paths.push_back(fmt::format("missions/{}_{}", level->attribute("map", ""), ending));
        // An empty list would let the tests pass without looking at a single mission.
        EXPECT_THAT(paths, Not(IsEmpty()));
        return paths;
    }
};

TEST_F(GamesMissions, EachCampaignMissionCanBePlayedToItsEnd) {
    for (const std::string& mission : missions("campaign", "normal")) {
        const LogCapture log;
        std::vector<GE_MissionWave> waves = loader.loadMission(mission);
        int expected = 0, sent = 0;
        RecordedBattle obedient;
        obedient.paths = obedient.waypoints = 8;
        obedient.meetsAll = true;
        for (GE_MissionWave& wave : waves) {
            // Summed over each event of the wave, so a scripted step must have a unitCount of 0
            // for the total to match what is sent.
            for (const auto& event : wave.getWaveEvents()) expected += event->unitCount;
            const float begin = obedient.now;
            // Battle time is limited to 300 seconds a wave, or a step that never ends would hang
            // the test instead of failing it.
            while (!wave.waveComplete(obedient) && obedient.now < begin + 300) {
                obedient.play(wave, 5);
                // Whoever came in these 5 seconds is counted as sent and dies at once, so
                // waveComplete finds an empty map.
                sent += std::exchange(obedient.enemies, 0);
            }
            EXPECT_LT(obedient.now, begin + 300) << mission << " hangs in wave " << wave.waveNum;
        }
        EXPECT_EQ(sent, expected) << mission;
        EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty()) << mission;
    }
}

TEST_F(GamesMissions, EachEndlessMissionKnowsItsEnemies) {
    for (const std::string& mission : missions("endless", "endless")) {
        const LogCapture log;
        std::vector<GE_EndlessPath> paths = loader.loadEndlessMission(mission);
        EXPECT_THAT(paths, Not(IsEmpty()));
        // Loading and init() together must leave no error, so an enemy name that can't be found in
        // one of the paths shows up here.
        for (GE_EndlessPath& path : paths) path.init();
        EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty()) << mission;
    }
}

}  // namespace
