/*
 * Plays endless missions from XML text against an HQ with neither heroes nor towers beside it, and
 * checks what the waves spend, how enemies are spaced and how many stand on the map at once. The
 * fixture lets the HQ land, empties the field and loads its own mission; from then on the tests
 * step the battle and read the enemy list and the wave number. The first test removes enemies as
 * soon as they come, while the other two let them gather up to 40.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <map>

#include "battle/Battle.h"
#include "engine/resources/Resources.h"
#include "service/TemporaryFolder.h"

namespace {

constexpr std::string_view mission = R"(<mission startingCash="2350" maxWaveDuration="90" maxWaveDurationInc="2">
  <path pathID="0" baseBudget="87" budgetIncrement="86" budgetExponent="0.5" maxUnitCost="0" maxUnitCostInc="0" tag="">
    <unit type="deathCod_small" cost="4" minWave="1" maxPerWave="116" maxPerWaveInc="90" waveMod="0" waveModOffset="0"
      cluster="8" clusterGap="12" clusterInc="0.25" spawnEvery="0.45"/>
    <unit type="shanktopus" cost="9" minWave="1" maxPerWave="51.6" maxPerWaveInc="40" waveMod="0" waveModOffset="0"
      cluster="0" clusterGap="0" clusterInc="0" spawnEvery="0.5"/>
    <unit type="ultraCod" cost="24" minWave="3" maxPerWave="36.3" maxPerWaveInc="19" waveMod="0" waveModOffset="0"
      cluster="3" clusterGap="12" clusterInc="0.25" spawnEvery="0.59"/>
    <unit type="crabtaur" cost="60" minWave="6" maxPerWave="31.2" maxPerWaveInc="10" waveMod="0" waveModOffset="0"
      cluster="0" clusterGap="0" clusterInc="0" spawnEvery="0.74"/>
    <unit type="headTenant" cost="100" minWave="9" maxPerWave="50.8" maxPerWaveInc="12" waveMod="0" waveModOffset="0"
      cluster="0" clusterGap="0" clusterInc="0" spawnEvery="0.85"/>
  </path>
</mission>)";

// One column of enemies, nobody who defends, and an HQ that stands for ever.
class EndlessWaves : public testing::Test {
protected:
    EndlessWaves() {
        battle.begin("tutorial", 0, "endless");
        // The HQ may not exist in the first frames, hence the test for null before hasLanded().
        EXPECT_TRUE(battle.waitFor([&] { return battle.units().getHQ() && battle.units().getHQ()->hasLanded(); }, 20));
        battle.units().getHQ()->canDie = false;
        removeAll({&battle.units().getHeroes(), &battle.units().getTowers(), &battle.units().getEnemies()});
        // Costs and first waves are read back from the mission text, so the checks follow when it
        // is edited; ultraCod, for example, gets {24, 3}.
        for (const XmlElement& path : load(mission).children)
            for (const XmlElement& unit : path.children)
                kinds[std::string(unit.attribute("type", ""))] = {parseInt(unit.attribute("cost", "")).value_or(0),
                                                                  parseInt(unit.attribute("minWave", "")).value_or(0)};
    }
    XmlElement load(std::string_view text) {
        const std::string file = temporary.folder / "columns";
        // The stream is a temporary, so the file is written and closed at the end of this line,
        // before the mission is read from it.
        std::ofstream(file + ".xml") << text;
        battle.mission().loadEndlessMission(file);
        return Resources::xml(file).value();
    }
    static void removeAll(std::initializer_list<const UnitList*> lists) {
        // Walks through a copy of each list, as destruct() may take units out of the original
        // during the loop.
        for (const UnitList* list : lists)
            for (const Ref<GE_BaseUnit>& unit : UnitList(*list)) unit->destruct();
    }
    size_t enemyCount() { return battle.units().getEnemies().size(); }

    struct Kind {
        int cost, firstWave;
    };
    // Declared before the battle and so destroyed after it: the folder outlives whoever reads from
    // it.
    const TemporaryFolder temporary;
    Battle battle;
    std::map<std::string, Kind> kinds;
};

TEST_F(EndlessWaves, SpendMoreEachTimeAndBringNewKindsInTheirTurn) {
    std::map<int, int> spent;  // by wave
    // The second limit ends the loop if the waves ever stop advancing.
    while (battle.mission().currentWave() < 16 && battle.map().MissionDuration < 3600.0f) {
        const int wave = battle.mission().currentWave();
        battle.run(1);
        for (const Ref<GE_BaseUnit>& enemy : battle.units().getEnemies()) {
            // at() throws for a kind that is not in the mission text, so a stranger fails the
            // test.
            const Kind& kind = kinds.at(enemy->object().name());
            // currentWave() counts from 0 but minWave from 1: ultraCod, with minWave 3, may come
            // from index 2 on.
            EXPECT_LE(kind.firstWave, wave + 1) << enemy->object().name();
            spent[wave] += kind.cost;
        }
        // Removed in the same step, so no enemy is paid for twice.
        removeAll({&battle.units().getEnemies()});
    }
    // A wave that was not reached reads as 0 here and fails the comparison.
    EXPECT_GT(spent[5], spent[0]);
    EXPECT_GT(spent[10], 1.5f * static_cast<float>(spent[5]));
    EXPECT_GT(spent[15], 1.3f * static_cast<float>(spent[10]));
}

TEST_F(EndlessWaves, PauseAfterElevenAndNeverSendMoreThanForty) {
    size_t before = 0, most = 0;
    int inARow = 0, longestRow = 0, wave = 0;
    float lastCame = 0.0f, now = 0.0f;
    for (; now < 1800.0f && most < 40; now += 1.0f / 60.0f) {
        battle.run(1);
        if (enemyCount() > before && before > 0) {  // whoever comes to an empty map is no part of a row
            // Just under the clusterGap of 12 seconds, to leave room for the rounding of frames.
            const bool isNewRow = now - lastCame > 11.9f || wave != battle.mission().currentWave();
            inARow = isNewRow ? 1 : inARow + 1;
            longestRow = std::max(longestRow, inARow);
            lastCame = now;
            wave = battle.mission().currentWave();
        }
        // The inner assignment also keeps the count for the comparison in the next step.
        most = std::max(most, before = enemyCount());
    }
    EXPECT_EQ(longestRow, 11);
    battle.runSeconds(120.0f);
    EXPECT_EQ(enemyCount(), 40u);
}

// Once the map is full, nobody more can come, and both columns keep what they would spend.
TEST_F(EndlessWaves, EndInTimeOnAllPaths) {
    std::string twoColumns(mission);
    const size_t column = twoColumns.find("<path"), end = twoColumns.find("</mission>");
    // Puts a copy of the whole path element before the closing tag, which gives two equal columns.
    twoColumns.insert(end, twoColumns.substr(column, end - column));
    load(twoColumns);
    battle.runSeconds(1800.0f);
    EXPECT_EQ(enemyCount(), 40u);
    EXPECT_GE(battle.mission().currentWave(), 6);
}

}  // namespace
