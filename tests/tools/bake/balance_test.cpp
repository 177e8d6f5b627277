// The game's own balance, as it is baked: tests of what its numbers are meant to bring about.
#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "bake/Missions.h"
#include "bake/Towers.h"

using namespace bake;

namespace {

struct GameNumbers {
    const Path content = Path(SOURCE_DIR) / "content";
    const MissionTables tables{content};
    const std::vector<Tower> towers = readTowers(content / "towers.xml");
};
const GameNumbers& game() {
    static const GameNumbers numbers;
    return numbers;
}

// Damage a second of a baked tower, by the rules that towers and weapons go by.
double damagePerSecond(pugi::xml_node row, int level) {
    const auto value = [&](const std::string& name, int steps) {
        return row.attribute(name.c_str()).as_double() + row.attribute((name + "Inc").c_str()).as_double() * steps;
    };
    const double magazine = value("magSize", level - 1);
    return value("dmg", level) * magazine / (magazine / value("RPS", level - 1) + value("reloadTime", level - 1));
}

TEST(TowerBalance, MoneyBuysTheDamageThatTheModelPromises) {
    const Balance& balance = game().tables.balance;
    pugi::xml_document document;
    ASSERT_TRUE(document.load_string(towerTable(game().towers, balance).c_str()));
    std::map<std::string, pugi::xml_node> rows;
    for (const pugi::xml_node row : document.child("gamedata").children("tower"))
        rows[row.attribute("type").value()] = row;
    ASSERT_EQ(rows.size(), game().towers.size());

    std::set<int> techLevels;
    for (const Tower& tower : game().towers) {
        SCOPED_TRACE(tower.type);
        const pugi::xml_node row = rows.at(tower.type);
        EXPECT_EQ(std::distance(row.attributes_begin(), row.attributes_end()), 34 + 1);
        EXPECT_TRUE(techLevels.insert(tower.techLevel).second) << "two towers are announced at once, one is never seen";
        if (tower.isSupport) continue;
        for (int level = 1; level <= highestTowerLevel; ++level) {
            const double dealt = damagePerSecond(row, level) * tower.targets * tower.dutyOf(level);
            EXPECT_NEAR(dealt / tower.damagePerSecond(level, balance), 1, 0.08) << "level " << level;
        }
        if (!tower.from.empty() && tower.type != "AABattery") {
            const auto base = std::ranges::find(game().towers, tower.from, &Tower::type);
            EXPECT_GT(tower.damagePerSecond(1, balance), base->damagePerSecond(highestTowerLevel, balance))
                << "turning a tower into something better makes it worse";
        }
    }
}

TEST(CampaignBalance, NewEnemiesComeOneAtATime) {
    std::set<std::string> known;
    for (int index = 0; index < std::ssize(game().tables.campaign); ++index) {
        const std::string& map = game().tables.campaign[static_cast<size_t>(index)];
        const Mission mission = readMission(game().content / "missions" / (map + "_normal.xml"), index, game().tables);
        for (const Wave& wave : mission.waves) {
            std::set<std::string> introduced;
            for (const WaveEvent& event : wave.events)
                if (event.enemy && known.insert(event.enemy->name).second) introduced.insert(event.enemy->name);
            EXPECT_LE(introduced.size(), 1u) << testing::PrintToString(introduced);
        }
    }
    for (const Enemy& enemy : game().tables.enemies.kinds)
        EXPECT_EQ(known.contains(enemy.name), enemy.isSent) << enemy.name << " never shows up in the campaign";
}

}  // namespace
