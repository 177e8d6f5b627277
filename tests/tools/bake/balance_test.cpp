// The game's own balance, as it is baked: tests of what its numbers are meant to bring about.
#include <algorithm>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "Workshop.h"
#include "bake/Missions.h"
#include "bake/Towers.h"

using namespace bake;

namespace {

// The order of the members matters: the tables and the towers are read from `content`, which must
// be set before them.
struct GameNumbers {
    const Path content = Path(SOURCE_DIR) / "content";
    const MissionTables tables{content};
    const std::vector<Tower> towers = readTowers(content / "towers.xml");
};
// Read once, at the first call, and shared by all tests after that. A mistake in the content
// therefore shows up inside a test and not before the program has begun.
const GameNumbers& game() {
    static const GameNumbers numbers;
    return numbers;
}

// Damage a second of a baked tower, by the rules that towers and weapons go by.
double damagePerSecond(pugi::xml_node row, int level) {
    // A row holds a starting value and an increment for each step. A missing attribute reads as 0,
    // so a value without an "Inc" stays the same at every level.
    const auto value = [&](const std::string& name, int steps) {
        return row.attribute(name.c_str()).as_double() + row.attribute((name + "Inc").c_str()).as_double() * steps;
    };
    // Level 1 has no increments yet, except for the damage, which is given one step more than the
    // rest.
    const double magazine = value("magSize", level - 1);
    // One round is emptying the magazine and reloading it. With 10 damage, 20 shots, 5 shots a
    // second and 1 second to reload, 200 damage is dealt in 4 + 1 seconds, which makes 40 a
    // second.
    return value("dmg", level) * magazine / (magazine / value("RPS", level - 1) + value("reloadTime", level - 1));
}

TEST(Towers, WithAMistakeNameTheirLine) {
    const Workshop workshop;
    // Just enough files for the gatling to be right in every way. The rocket lacks its third
    // template on purpose, so each row below has one mistake of its own.
    workshop.write("sprites/ui_inGame_A/gButton.svg", "");
    for (const char* turret : {"gatling1", "gatling2", "gatling3", "rocket1", "rocket2"})
        workshop.write(fmt::format("templates/weapons/towers/{}.xml", turret), "<object/>");
    const auto row = [](std::string_view type, std::string_view icon, int techLevel) {
        return fmt::format(R"(<tower type="{}" icon="{}" techLevel="{}" title="" description="" damage="fire"
            resists="fire" price="1" rate="1" magazine="1" reload="1" range="1" turning="1"/>)",
                           type, icon, techLevel);
    };
    const std::pair<std::string, std::string_view> mistakes[] = {
        {row("rocket", "gButton", 0), "mission 0 brings the gatling already"},
        {row("rocket", "gBotton", 1), "there is no sprites/ui_inGame_A/gBotton.svg"},
        {row("rocket", "gButton", 1), "there is no templates/weapons/towers/rocket3.xml"},
        {row("rokcet", "gButton", 1), "there is no tower type \"rokcet\""},
    };
    for (const auto& [second, mistake] : mistakes) {
        workshop.write("towers.xml", "<towers>" + row("gatling", "gButton", 0) + "\n" + second + "</towers>");
        try {
            readTowers(workshop.sources() / "towers.xml");
            // Reached only if the tower was accepted, and then it names the mistake that went
            // unnoticed.
            ADD_FAILURE() << mistake;
        } catch (const SourceError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(fmt::format("towers.xml:3: {}", mistake)));
        }
    }
}

TEST(TowerBalance, MoneyBuysTheDamageThatTheModelPromises) {
    const Balance& balance = game().tables.balance;
    // The rows below are only handles into this document, so it has to live as long as they are
    // used.
    pugi::xml_document document;
    ASSERT_TRUE(document.load_string(towerTable(game().towers, balance).c_str()));
    std::map<std::string, pugi::xml_node> rows;
    for (const pugi::xml_node row : document.child("gamedata").children("tower"))
        rows[row.attribute("type").value()] = row;
    // Two towers of one type would share an entry in the map and make it smaller than the list.
    ASSERT_EQ(rows.size(), game().towers.size());

    for (const Tower& tower : game().towers) {
        SCOPED_TRACE(tower.type);
        const pugi::xml_node row = rows.at(tower.type);
        // Attributes are looked up by name and read as 0 if absent, so a lost or an added one
        // would otherwise pass without a word.
        EXPECT_EQ(std::distance(row.attributes_begin(), row.attributes_end()), 34 + 1);
        // Support towers are left out of both checks that follow, the damage and the comparison
        // with the tower they came from.
        if (tower.isSupport) continue;
        for (int level = 1; level <= highestTowerLevel; ++level) {
            const double dealt = damagePerSecond(row, level) * tower.targets * tower.dutyOf(level);
            // Dividing first makes the tolerance a share of the promise: where 100 is promised, 92
            // to 108 will do, and a strong tower is held to it as strictly as a weak one.
            EXPECT_NEAR(dealt / tower.damagePerSecond(level, balance), 1, 0.08) << "level " << level;
        }
        if (!tower.from.empty() && tower.type != "AABattery") {
            const auto base = std::ranges::find(game().towers, tower.from, &Tower::type);
            // The new tower at level 1 is compared with the old one at its highest level, so the
            // change has to pay off at once.
            EXPECT_GT(tower.damagePerSecond(1, balance), base->damagePerSecond(highestTowerLevel, balance))
                << "turning a tower into something better makes it worse";
        }
    }
}

TEST(CampaignBalance, NewEnemiesComeOneAtATime) {
    // Kept through all missions in the order of the campaign: an enemy is new only in the first
    // wave that sends it anywhere.
    std::set<std::string> known;
    for (int index = 0; index < std::ssize(game().tables.campaign); ++index) {
        const std::string& map = game().tables.campaign[static_cast<size_t>(index)];
        const Mission mission = readMission(game().content / "missions" / (map + "_normal.xml"), index, game().tables);
        for (const Wave& wave : mission.waves) {
            std::set<std::string> introduced;
            // Events without an enemy are passed over. insert() tells whether the name was unknown
            // until now, so a second event with the same enemy in this wave adds nothing.
            for (const WaveEvent& event : wave.events)
                if (event.enemy && known.insert(event.enemy->name).second) introduced.insert(event.enemy->name);
            EXPECT_LE(introduced.size(), 1u) << testing::PrintToString(introduced);
        }
    }
    // The endless missions may bring in several new enemies together. They are read only to
    // complete the list of those that are sent.
    for (int index = 0; index < std::ssize(game().tables.endless); ++index) {
        const std::string& map = game().tables.endless[static_cast<size_t>(index)];
        const Path file = game().content / "missions" / (map + "_endless.xml");
        for (const EndlessPath& path : readEndlessMission(file, index, game().tables).paths)
            for (const EndlessUnit& unit : path.units) known.insert(unit.enemy->name);
    }
    for (const Enemy& enemy : game().tables.enemies.kinds)
        EXPECT_EQ(known.contains(enemy.name), enemy.isSent) << enemy.name << " is never sent";
}

}  // namespace
