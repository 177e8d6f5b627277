// Campaign missions: from waves told by character to spawn events with numbers.
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "Missions.h"
#include "XmlOutput.h"

namespace bake {
namespace {

constexpr int mostEnemiesInWave = 45;   // a battle holds about 40 at a time
constexpr double secondsInBurst = 0.6;  // between the enemies of one burst
constexpr double secondsToLookAt = 3;   // before one starts to read
constexpr double lettersReadInSecond = 14;

// Good for one wave and one call of read(): that call moves the events out, and the share total,
// phase and enemy count are not set back. Row, tables and map are kept by reference and have to
// outlive the reader.
class WaveReader {
public:
    // What is shared out is the health passed in times the character's strength: 1000 at strength
    // 1.5 leaves 1500 for the enemies sent by share.
    WaveReader(const XmlElement& row, double missionHealth, const MissionTables& tables, const Battlefield& map)
        : row(row), tables(tables), map(map), character(findCharacter()), health(missionHealth * character.strength) {}

    Wave read(double delay) {
        Wave wave{.tag = character.name,
                  .initialDelay = row.number("delay", delay),
                  .leadOut = tables.balance.campaign.leadOut,
                  .events = {}};
        const std::vector<XmlElement> steps = row.children();
        // Shares are relative, so their total has to be known before the first send is read: with
        // health 800, shares of 1 and 3 get 200 and 600. Sends with a count stay out of the total
        // and take nothing from the health.
        for (const XmlElement& step : steps)
            if (step.name() == "send" && !step.has("count")) totalShares += step.number("share", 1);
        for (const XmlElement& step : steps) readStep(step);
        if (enemyCount > mostEnemiesInWave)
            row.fail(fmt::format("{} enemies are too many for a wave, at most {} fit; send tougher ones", enemyCount,
                                 mostEnemiesInWave));
        wave.events = std::move(events);
        return wave;
    }

private:
    const Character& findCharacter() const {
        const std::string name = row.text("as");
        std::vector<std::string> names;
        for (const Character& candidate : tables.balance.characters) {
            if (candidate.name == name) return candidate;
            names.push_back(candidate.name);
        }
        row.fail(fmt::format("no wave comes as \"{}\"; expected {}", name, listed(names)));
    }

    // Steps are read in the order of the source, so each "then" raises the phase only for the
    // sends behind it; spawn() stores it as their group.
    void readStep(const XmlElement& step) {
        const std::string kind = step.name();
        if (kind == "then") {
            ++phase;
            return;
        }
        if (kind == "send") return send(step);
        // The battle counts scripted steps as part of the first phase, and would run them late or never.
        if (phase > 0) step.fail(fmt::format("expected <{}> before the first <then/>", kind));
        if (kind == "say")
            say(step);
        else if (kind == "event")
            event(step, step.text("name"), step.number("after", 0));
        else if (kind == "wait")
            wait(step, step.text("for"));
        else if (kind == "deploy")
            deploy(step);
        else if (kind == "lesson")
            lesson(step);
        else
            step.fail(
                fmt::format("expected <send>, <then>, <say>, <event>, <wait>, <deploy> or <lesson>, not <{}>", kind));
    }

    // Seconds given on the element win over the estimate. A text of 42 bytes gets 3 + 42 / 14 = 6
    // seconds; size() counts bytes, so a letter that takes two counts twice.
    static double secondsToRead(const XmlElement& step, const std::string& text) {
        return step.number("seconds",
                           std::round(secondsToLookAt + static_cast<double>(text.size()) / lettersReadInSecond));
    }

    void say(const XmlElement& step) {
        const std::string text = step.text("text");
        events.push_back(
            {.type = "msg:" + text, .initialDelay = step.number("after", 0), .duration = secondsToRead(step, text)});
    }

    // Everything behind it waits until it has happened.
    void event(const XmlElement& step, const std::string& name, double after) {
        const auto known = tables.script.events.find(name);
        if (known == tables.script.events.end()) step.fail(fmt::format("script.xml lists no event \"{}\"", name));
        map.expect(known->second, name, step);
        events.push_back({.type = "engineEvent:" + name, .initialDelay = after, .waitBeforeProceed = true});
    }

    void wait(const XmlElement& step, const std::string& condition) {
        const auto known = tables.script.conditions.find(condition);
        if (known == tables.script.conditions.end())
            step.fail(fmt::format("script.xml lists no condition \"{}\"", condition));
        map.expect(known->second, condition, step);
        events.push_back({.type = "waitCondition:" + condition});
    }

    void deploy(const XmlElement& step) {
        const std::string tag = step.text("tower");
        const Battlefield::Tower* tower = map.tower(tag);
        if (!tower) step.fail(fmt::format("the map {} has no tower called \"{}\"", map.name, tag));
        if (!tower->waits) step.fail(fmt::format("\"{}\" doesn't wait to be deployed", tag));
        events.push_back({.type = "customDeploy:" + tag, .initialDelay = step.number("after", 0)});
    }

    // Something is shown, and explained until the player has done it; then its markers and texts go.
    void lesson(const XmlElement& step) {
        event(step, step.text("event"), step.number("after", 0));
        wait(step, step.text("until"));
        // back() is the event that wait() has just added, so nothing may be pushed in between. The
        // text also makes missionXml() write a lesson here instead of a bare condition.
        events.back().lesson = step.text("say");
        events.back().duration = secondsToRead(step, events.back().lesson);
        events.push_back({.type = "clearMessages:"});
        // This name goes through the same lookup as names from the source, so script.xml has to
        // list clearMarkers or no lesson can be read.
        event(step, "clearMarkers", 0);
    }

    void send(const XmlElement& step) {
        std::vector<int> paths = step.wholes("path");
        if (paths.empty()) paths.push_back(0);
        const Enemy& enemy = expectEnemy(step, tables, map, paths);

        int count = 0;
        if (step.has("count")) {
            count = step.whole("count");
            if (count < 1) step.fail("expected a count from 1 up");
        } else {
            // The number of bosses is never derived from health; it has to be written down.
            if (enemy.isBoss)
                step.fail(fmt::format("expected how many, as in count=\"1\": \"{}\" is a boss", enemy.name));
            const double share = health * step.number("share", 1) / totalShares;
            // Half of an enemy's effort is the least that still rounds to one. At effort 120 a
            // share of 59 fails, 60 becomes one enemy and 500 becomes lround(4.17) = 4.
            if (share < enemy.effort / 2)
                step.fail(
                    fmt::format("a {} takes {:.0f} damage, but its share of this wave is {:.0f}; expected a stronger "
                                "wave, a larger share or a weaker enemy",
                                enemy.name, enemy.effort, share));
            count = static_cast<int>(std::lround(share / enemy.effort));
        }
        enemyCount += count;
        const double after = step.number("after", 0);
        const int pathCount = static_cast<int>(paths.size());
        // Integer division gives the remainder to the earlier paths: 7 enemies on 3 paths become
        // 3, 2 and 2. With 2 enemies on 3 paths the last gets none and no event, which also keeps
        // spawn() from dividing by zero.
        for (int index = 0; index < pathCount; ++index)
            if (const int onPath = (count + pathCount - 1 - index) / pathCount; onPath > 0)
                events.push_back(spawn(enemy, paths[static_cast<size_t>(index)], onPath, after));
    }

    // The count is that of one path, so each path fills the character's seconds by itself: 8
    // enemies in 20 seconds come every 2.5 seconds.
    WaveEvent spawn(const Enemy& enemy, int path, int count, double after) const {
        WaveEvent event{.type = "spawn:" + enemy.name,
                        .initialDelay = after,
                        .enemy = &enemy,
                        .path = path,
                        .count = count,
                        .emitEvery = rounded(character.seconds / count, 2),
                        .group = phase,
                        .towerHalt = character.towerHalt,
                        .heroHalt = character.heroHalt,
                        .temper = character.temper};
        // With no more enemies than bursts the even spacing stays. Asking for more than one burst
        // also guards the division by bursts - 1 below.
        if (character.bursts > 1 && count > character.bursts) {
            event.emitEvery = secondsInBurst;
            // Rounded up, so that the bursts suffice: 10 enemies in 3 bursts give clusters of 4.
            event.cluster = (count + character.bursts - 1) / character.bursts;
            // The time that the enemies don't use is divided among the gaps: 30 seconds, 10
            // enemies and 3 bursts give (30 - 6) / 2 = 12. Where the enemies alone overfill the
            // time, as 20 do in 10 seconds, the result would be negative, and 2 seconds are kept.
            event.clusterGap =
                std::max(2.0, std::round((character.seconds - count * secondsInBurst) / (character.bursts - 1)));
        }
        return event;
    }

    // The order of these members matters: they are initialised as declared, findCharacter() reads
    // row and tables, and health is computed from character.
    const XmlElement& row;
    const MissionTables& tables;
    const Battlefield& map;
    const Character& character;
    const double health;  // of all enemies that aren't sent by number

    double totalShares = 0;
    int phase = 0;
    int enemyCount = 0;
    std::vector<WaveEvent> events;
};

}  // namespace

// The index goes into the starting money and the health of the waves, so moving a level within the
// campaign can change both while its mission file stays untouched.
Mission readMission(const Path& file, int index, const MissionTables& tables) {
    const XmlSource source(file, "mission");
    const Battlefield& map = tables.map(tables.campaign[static_cast<size_t>(index)], file);
    const Balance& balance = tables.balance;
    const double strength = source.root().number("strength", 1);
    // Rounded to whole tens: 430 at money 1.5 is 645, and lround(64.5) * 10 makes it 650.
    Mission mission{.startingCash = static_cast<int>(
                        std::lround(balance.startingMoney(index) * source.root().number("money", 1) / 10) * 10),
                    .waves = {}};

    const std::vector<XmlElement> rows = source.root().children("wave");
    if (rows.empty()) source.root().fail("expected a <wave>");
    const int waveCount = static_cast<int>(rows.size());
    for (int wave = 0; wave < waveCount; ++wave) {
        const XmlElement& row = rows[static_cast<size_t>(wave)];
        // Strengths multiply: 1.2 for the mission and 1.5 for the wave make 1.8 times the
        // balance's health, before the reader applies the character's strength.
        const double health = balance.waveHealth(index, wave, waveCount) * strength * row.number("strength", 1);
        const double delay = wave == 0 ? balance.campaign.firstDelay : balance.campaign.delay;
        mission.waves.push_back(WaveReader(row, health, tables, map).read(delay));
    }
    source.expectNothingElse();
    return mission;
}

std::string missionXml(const Mission& mission) {
    XmlOutput file("mission");
    file.root().set("startingCash", mission.startingCash);
    for (const Wave& wave : mission.waves) {
        XmlOutput::Row row = file.root().add("wave");
        row.set("initialDelay", wave.initialDelay).set("leadOut", wave.leadOut).set("tag", wave.tag);
        for (const WaveEvent& event : wave.events) {
            XmlOutput::Row step = row.add("event");
            step.set("type", event.type);
            // The order of the tests decides: an enemy marks a spawn, a lesson text marks a
            // condition that explains itself, and bare conditions and clearMessages keep their
            // type alone. Messages, engine events and deployments remain and get their timing.
            if (event.enemy)
                step.set("path", event.path)
                    .set("unitCount", event.count)
                    .set("initialDelay", event.initialDelay)
                    .set("emitEvery", event.emitEvery)
                    .set("cluster", event.cluster)
                    .set("clusterGap", event.clusterGap)
                    .set("spawnGroup", event.group)
                    .set("tAgg", event.towerHalt)
                    .set("hAgg", event.heroHalt)
                    .set("temper", event.temper);
            else if (!event.lesson.empty())
                step.set("lesson", event.lesson).set("duration", event.duration);
            else if (!event.type.starts_with("waitCondition:") && !event.type.starts_with("clearMessages:"))
                step.set("initialDelay", event.initialDelay)
                    .set("duration", event.duration)
                    .set("waitBeforeProceed", event.waitBeforeProceed ? "TRUE" : "FALSE");
        }
    }
    return file.text();
}

}  // namespace bake
