#include <fstream>
#include <gtest/gtest.h>
#include <map>

#include "battle/Battle.h"
#include "engine/resources/Resources.h"

namespace {

// One column of enemies, nobody who defends, and an HQ that stands for ever.
class EndlessWaves : public testing::Test {
protected:
    EndlessWaves() {
        battle.begin("tutorial", 0, "endless");
        EXPECT_TRUE(battle.waitFor([&] { return battle.units().getHQ() && battle.units().getHQ()->hasLanded(); }, 20));
        battle.units().getHQ()->canDie = false;
        removeAll({&battle.units().getHeroes(), &battle.units().getTowers()});
        std::string text = Resources::text("missions/tutorial_endless").value();
        text = text.substr(0, text.find("</path>")) + "</path></mission>";
        const std::string oneColumn = testing::TempDir() + "one_column";
        std::ofstream(oneColumn + ".xml") << text;
        battle.mission().loadEndlessMission(oneColumn);
        const auto mission = Resources::xml(oneColumn);
        for (const XmlElement& path : mission->children)
            for (const XmlElement& unit : path.children)
                kinds[std::string(unit.attribute("type", ""))] = {parseInt(unit.attribute("cost", "")).value_or(0),
                                                                  parseInt(unit.attribute("minWave", "")).value_or(0)};
    }
    static void removeAll(std::initializer_list<const UnitList*> lists) {
        for (const UnitList* list : lists)
            for (const Ref<GE_BaseUnit>& unit : UnitList(*list)) unit->destruct();
    }
    size_t enemyCount() { return battle.units().getEnemies().size(); }

    struct Kind {
        int cost, firstWave;
    };
    Battle battle;
    std::map<std::string, Kind> kinds;
};

TEST_F(EndlessWaves, SpendMoreEachTimeAndBringNewKindsInTheirTurn) {
    std::map<int, int> spent;  // by wave
    while (battle.mission().currentWave() < 16 && battle.map().MissionDuration < 3600.0f) {
        const int wave = battle.mission().currentWave();
        battle.run(1);
        for (const Ref<GE_BaseUnit>& enemy : battle.units().getEnemies()) {
            const Kind& kind = kinds.at(enemy->object().name());
            EXPECT_LE(kind.firstWave, wave + 1) << enemy->object().name();
            spent[wave] += kind.cost;
        }
        removeAll({&battle.units().getEnemies()});
    }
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
        if (enemyCount() > before) {
            const bool isNewRow = now - lastCame > 11.9f || wave != battle.mission().currentWave();
            inARow = isNewRow ? 1 : inARow + 1;
            longestRow = std::max(longestRow, inARow);
            lastCame = now;
            wave = battle.mission().currentWave();
        }
        most = std::max(most, before = enemyCount());
    }
    EXPECT_EQ(longestRow, 11);
    battle.runSeconds(120.0f);
    EXPECT_EQ(enemyCount(), 40u);

    // Nobody dies here, so nobody more can come. The waves end all the same.
    const int full = battle.mission().currentWave();
    battle.runSeconds(900.0f);
    EXPECT_GE(battle.mission().currentWave(), full + 3);
}

}  // namespace
