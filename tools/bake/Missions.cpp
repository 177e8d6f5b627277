/*
 * Loads the tables that missions are checked against, checks the enemies they send, and plans and
 * runs the job that bakes them. planMissions() only collects inputs and outputs; when the job
 * runs, bakeMissions() builds the tables once and takes the campaign and endless levels through
 * their readers and writers. A level's place in data/levels.xml is the index its reader gets.
 * Mistakes in single missions are gathered and thrown together at the end, so the job fails after
 * the other missions are written.
 */
#include "Missions.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

namespace bake {

// enemies is built from balance, so balance has to stay declared before it in the struct: that
// order, not the one written here, decides which is read first.
MissionTables::MissionTables(const Path& contentDir)
    : balance(readBalance(contentDir / "balance.xml")),
      enemies(contentDir / "enemies.xml", balance),
      maps(readBattlefields(contentDir / "missions/maps.xml")),
      script(readScriptNames(contentDir / "missions/script.xml")) {
    const XmlSource levels(contentDir / "data/levels.xml", "levels");
    for (const XmlElement& level : levels.root().children("campaign")) campaign.push_back(level.text("map"));
    for (const XmlElement& level : levels.root().children("endless")) endless.push_back(level.text("map"));
}

const Battlefield& MissionTables::map(const std::string& name, const Path& askedBy) const {
    return expectMap(maps, name, askedBy);
}

const Enemy& expectEnemy(const XmlElement& at, const MissionTables& tables, const Battlefield& map,
                         const std::vector<int>& paths) {
    const std::string name = at.text("enemy");
    const Enemy* enemy = tables.enemies.find(name);
    // An enemy that exists but isn't marked as sent is refused like an unknown one.
    if (!enemy || !enemy->isSent)
        at.fail(fmt::format("there is no enemy called \"{}\"; expected {}", name, listed(tables.enemies.names())));
    // Enemies of the world "robot" may appear on every map, others only in their own world.
    if (enemy->world != map.world && enemy->world != "robot")
        at.fail(fmt::format("\"{}\" comes from the world {}, {} lies in {}", name, enemy->world, map.name, map.world));
    map.expect(enemy->neededPlaces, name, at);
    for (const int path : paths) {
        if (path < 0 || path >= std::ssize(map.paths))
            at.fail(fmt::format("the map {} has no path {}; expected 0 to {}", map.name, path, map.paths.size() - 1));
        // This works one way only: a flight path refuses walkers, but a flyer may take any path.
        if (map.paths[static_cast<size_t>(path)].isFlight && !enemy->flies)
            at.fail(fmt::format("path {} of {} is for flyers, which \"{}\" isn't", path, map.name, name));
    }
    return *enemy;
}

namespace {

// One job for each level file, whose stem is the name of its map. The lambda copies its paths
// because the loop variables are gone when it runs.
void planLevelChecks(Plan& plan) {
    const Path maps = plan.sourceDir / "missions/maps.xml";
    for (const Path& level : filesBelow(plan.sourceDir / "Levels", {".xml"}))
        plan.add({.name = "missions fit " + level.lexically_relative(plan.sourceDir).string(),
                  .inputs = {level, maps},
                  .outputs = {},
                  .run = [=] { checkLevel(level, expectMap(readBattlefields(maps), level.stem(), level)); }});
}

// All mistakes are told at once, the first of each file.
void bakeMissions(const Path& source, const Path& output, const std::vector<Path>& files) {
    // Built outside the try below, so a mistake in a shared table ends the job at once instead of
    // being repeated for each mission.
    const MissionTables tables(source);
    writeFile(output / "data/enemies.xml", enemyTable(tables.enemies));

    std::string mistakes;
    // Holds each file that a level asks for, even one that fails, so a broken mission isn't also
    // reported as unplayed. Paths are compared as written, so both sides have to start from the
    // same source folder.
    std::set<Path> played;
    const auto bakeAll = [&](const std::vector<std::string>& levels, const char* type, const auto& bakeOne) {
        for (int index = 0; index < std::ssize(levels); ++index) {
            const Path name = fmt::format("{}_{}.xml", levels[static_cast<size_t>(index)], type);
            const Path file = source / "missions" / name;
            played.insert(file);
            try {
                // Thrown into the catch below, so a missing file is gathered like any other
                // mistake and the loop goes on.
                if (!std::filesystem::exists(file))
                    throw SourceError(file, 0, "data/levels.xml plays it, but it is missing");
                writeFile(output / "missions" / name, bakeOne(file, index));
            } catch (const SourceError& mistake) {
                mistakes += mistake.what() + std::string("\n");
            }
        }
    };
    bakeAll(tables.campaign, "normal",
            [&](const Path& file, int index) { return missionXml(readMission(file, index, tables)); });
    bakeAll(tables.endless, "endless",
            [&](const Path& file, int index) { return endlessMissionXml(readEndlessMission(file, index, tables)); });
    for (const Path& file : files)
        if (!played.contains(file)) mistakes += file.string() + ": no level in data/levels.xml plays this mission\n";
    if (!mistakes.empty()) throw std::runtime_error(mistakes.substr(0, mistakes.size() - 1));
}

}  // namespace

void planMissions(Plan& plan) {
    const Path source = plan.sourceDir;
    if (!std::filesystem::exists(source / "missions")) return;
    planLevelChecks(plan);
    const Path output = plan.outputDir;
    Job job{.name = "missions",
            .inputs = {source / "balance.xml", source / "enemies.xml", source / "data/levels.xml"},
            .outputs = {output / "data/enemies.xml"},
            .run = {}};
    std::vector<Path> missions;
    for (const Path& file : filesBelow(source / "missions", {".xml"})) {
        // maps.xml and script.xml count as inputs too, but the next line keeps them from being
        // taken for missions.
        job.inputs.push_back(file);
        if (file.stem() == "maps" || file.stem() == "script") continue;
        missions.push_back(file);
        job.outputs.push_back(output / "missions" / file.filename());
    }
    // Set only after the loop, because the lambda copies the list of missions as it is at this
    // moment.
    job.run = [=] { bakeMissions(source, output, missions); };
    plan.add(std::move(job));
}

}  // namespace bake
