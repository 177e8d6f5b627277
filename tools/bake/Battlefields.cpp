/*
 * Reads the maps with their paths, places and towers, and the names that scripts may use, then
 * holds other files against them. readBattlefields builds the list, expectMap picks one map from
 * it by name, and that map's expect() or checkLevel() throws at the first thing lacking. A path's
 * number is its index in the map's list throughout.
 */
#include "Battlefields.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>
#include <set>

namespace bake {

// The pointer leads into towers, so it holds until that list changes or the map goes; null means
// that no tower has this name.
const Battlefield::Tower* Battlefield::tower(const std::string& tag) const {
    const auto found = std::ranges::find(towers, tag, &Tower::name);
    return found == towers.end() ? nullptr : &*found;
}

void Battlefield::expect(const std::vector<std::string>& needed, const std::string& what, const XmlElement& at) const {
    // A place and a tower serve equally well here. The error points at the element that asks, not
    // at the map's own row.
    for (const std::string& need : needed)
        if (!tower(need) && std::ranges::find(places, need) == places.end())
            at.fail(fmt::format("\"{}\" needs a place or tower called \"{}\", which the map {} hasn't got", what, need,
                                name));
}

std::vector<Battlefield> readBattlefields(const Path& file) {
    const XmlSource source(file, "maps");
    std::vector<Battlefield> maps;
    for (const XmlElement& row : source.root().children("map")) {
        Battlefield map{.name = row.text("name"),
                        .world = row.text("world"),
                        .paths = {},
                        .towers = {},
                        .places = row.words("places"),
                        .buildPoints = row.whole("buildPoints")};
        row.text("ground");  // for those who build the level
        for (const XmlElement& path : row.children("path")) {
            path.text("from");
            // An id has to equal the number of paths read so far: 0 for the first, 1 for the
            // second. A gap, a repeat or a swapped pair fails here, so a path's id can index
            // map.paths directly.
            if (path.whole("id") != std::ssize(map.paths))
                path.fail(fmt::format("expected id=\"{}\"", map.paths.size()));
            map.paths.push_back({path.number("length"), path.yes("flight")});
        }
        if (map.paths.empty()) row.fail("expected a <path>");
        for (const XmlElement& tower : row.children("tower"))
            map.towers.push_back({tower.text("name"), tower.yes("waits")});
        maps.push_back(std::move(map));
    }
    // Has to follow all the reading, as it objects to what nobody asked for. That is why "ground"
    // and "from" are read above though nothing keeps them.
    source.expectNothingElse();
    return maps;
}

// The result is a reference into maps, so the caller has to keep that list alive and unchanged.
const Battlefield& expectMap(const std::vector<Battlefield>& maps, const std::string& name, const Path& askedBy) {
    const auto found = std::ranges::find(maps, name, &Battlefield::name);
    if (found == maps.end())
        throw SourceError(askedBy, 0, fmt::format("expected a map called \"{}\" in missions/maps.xml", name));
    return *found;
}

void checkLevel(const Path& file, const Battlefield& map) {
    const XmlSource source(file, "object");
    std::set<std::string> names;  // of all objects and towers
    std::set<int> paths;
    const std::function<void(const XmlElement&)> visit = [&](const XmlElement& element) {
        names.insert(element.text("name", ""));
        if (element.name() == "GE_EditorWayPoint") {
            // A waypoint without a pathID counts for path 0. The message can subtract 1 from the
            // size because readBattlefields refuses a map without paths.
            const int path = element.whole("pathID", 0);
            if (path < 0 || path >= std::ssize(map.paths))
                element.fail(
                    fmt::format("missions know the paths 0 to {} of this map, not {}", map.paths.size() - 1, path));
            paths.insert(path);
        }
        if (element.name() == "GE_TowerPlacement") {
            const std::string name = element.text("identifierName", "");
            const bool waits = element.text("deployedByDefault", "true") == "false";
            const Battlefield::Tower* tower = map.tower(name);
            // A tower that the map doesn't list counts as one that doesn't wait, so
            // deployedByDefault="false" on it fails just as a mismatch with a listed tower does.
            if (waits != (tower && tower->waits))
                element.fail(fmt::format("the tower \"{}\" {} wait until a mission deploys it", name,
                                         waits ? "must not" : "must"));
            names.insert(name);
        }
        for (const XmlElement& child : element.children()) visit(child);
    };
    visit(source.root());

    // Only after the whole tree has been visited is it certain what is missing, since waypoints
    // and names may stand at any depth. With two paths and waypoints for path 0 alone, this fails
    // for path 1.
    for (int path = 0; path < std::ssize(map.paths); ++path)
        if (!paths.contains(path)) source.root().fail(fmt::format("expected waypoints for path {}", path));
    std::vector<std::string> needed = map.places;
    for (const Battlefield::Tower& tower : map.towers) needed.push_back(tower.name);
    for (const std::string& name : needed)
        if (!names.contains(name)) source.root().fail(fmt::format("expected a place or tower called \"{}\"", name));
}

ScriptNames readScriptNames(const Path& file) {
    const XmlSource source(file, "script");
    ScriptNames names;
    for (const XmlElement& row : source.root().children("event")) names.events[row.text("name")] = row.words("needs");
    for (const XmlElement& row : source.root().children("condition"))
        names.conditions[row.text("name")] = row.words("needs");
    source.expectNothingElse();
    return names;
}

}  // namespace bake
