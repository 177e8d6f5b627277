// Endless missions: budgets and kinds, from which the battle makes its waves.
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "Missions.h"
#include "XmlOutput.h"

namespace bake {
namespace {

constexpr double damagePerCost = 500;  // what one point of budget buys, in damage it takes
constexpr int wavesForSlope = 10;      // over which a cap's growth is measured

}  // namespace

// Waves count from 0, and the result is cut to a whole number. With a base of 8, an increment of 2
// and an exponent of 0.5, wave 0 gets 1 * 10 = 10 and wave 2 gets 2 * 14 = 28.
int EndlessPath::budget(int wave) const {
    return static_cast<int>((budgetExponent * wave + 1) * (baseBudget + budgetIncrement * (wave + 1)));
}

EndlessMission readEndlessMission(const Path& file, int index, const MissionTables& tables) {
    const XmlSource source(file, "endless");
    const Battlefield& map = tables.map(tables.endless[static_cast<size_t>(index)], file);
    const Balance& balance = tables.balance;
    const int likeMission = source.root().whole("like");
    // Has to come before the balance is asked about that mission. Forecaster also uses the number
    // as the tech level of the battle.
    if (likeMission < 0 || likeMission >= std::ssize(tables.campaign))
        source.root().fail(fmt::format("expected a mission from 0 to {} in like", tables.campaign.size() - 1));
    // The cash is rounded to tens: 1234 becomes 1230. The durations are for all paths together
    // until they are divided at the end.
    EndlessMission mission{
        .startingCash =
            static_cast<int>(std::lround(balance.startingMoney(likeMission) * balance.endless.startingMoney / 10) * 10),
        .maxWaveDuration = balance.endless.longestWave,
        .maxWaveDurationInc = balance.endless.longestWaveGrowth,
        .paths = {}};

    const std::vector<XmlElement> rows = source.root().children("path");
    // Shares are relative, so they needn't add up to 1: shares of 1 and 3 mean a quarter and three
    // quarters.
    double totalShares = 0;
    for (const XmlElement& row : rows) totalShares += row.number("share", 1);
    for (const XmlElement& row : rows) {
        const int columns = row.whole("columns", 1);  // that march at once, and share what the path may spend
        if (columns < 1) row.fail("expected at least one column");
        // The budget of one column. With 60000 health in the first wave, three quarters of it for
        // this row and two columns, each gets 60000 * 0.75 / 2 / 500 = 45.
        const double firstWave =
            balance.endlessWaveHealth(likeMission, 0) * row.number("share", 1) / totalShares / columns / damagePerCost;
        // budget(0) is the base plus one increment, so the increment is taken off the base below.
        // 45 with a growth of 0.2 gives an increment of 9 and a base of 36, and the first wave has
        // 45 again.
        const int increment = static_cast<int>(std::lround(firstWave * balance.endless.growth));
        EndlessPath path{.path = row.whole("id"),
                         .baseBudget = static_cast<int>(std::lround(firstWave)) - increment,
                         .budgetIncrement = increment,
                         .budgetExponent = balance.endless.acceleration,
                         .units = {}};
        for (const XmlElement& step : row.children("send")) {
            const Enemy& enemy = expectEnemy(step, tables, map, {path.path});
            // An effort of 1800 costs 3.6, rounded to 4. The cost is at least 1, so that each
            // enemy sent uses up some budget. Tougher kinds come further apart: a toughness of 4
            // gives 0.35 + 2 * 0.1 = 0.55 s.
            EndlessUnit unit{.enemy = &enemy,
                             .cost = std::max(1, static_cast<int>(std::lround(enemy.effort / damagePerCost))),
                             .minWave = step.whole("from", 1),
                             .waveMod = step.whole("every", 0),
                             .waveModOffset = 0,
                             .cluster = step.whole("together", 0),
                             .clusterGap = step.has("together") ? 12.0 : 0.0,
                             .clusterInc = step.has("together") ? 0.25 : 0.0,
                             .spawnEvery = rounded(0.35 + std::sqrt(enemy.toughness) * 0.1, 2)};
            // Shifts the cycle so that it hits minWave. From wave 5 and every 3, the offset is 3 -
            // 4 % 3 = 2, which makes the kind due in waves 5, 8 and 11, counted from 1.
            if (unit.waveMod > 0) unit.waveModOffset = unit.waveMod - (unit.minWave - 1) % unit.waveMod;
            // At most that share of the budget, so that a wave stays mixed. The battle counts from the wave after the
            // first.
            const double most = step.number("most", 0.6);
            const auto cap = [&](int wave) { return std::max(1.0, most * path.budget(wave) / unit.cost); };
            const int first = unit.minWave - 1;
            // Without this check, a kind could be due in its first wave and yet be too expensive
            // to appear.
            if (path.budget(first) < unit.cost)
                step.fail(fmt::format(
                    "a {} costs {}, but wave {} has only {} to spend here; expected a later wave in from=\"{}\"",
                    enemy.name, unit.cost, unit.minWave, path.budget(first), unit.minWave));
            // A cap that grows from 3 to 7 over the ten waves gives 0.4 per wave.
            unit.maxPerWaveInc = rounded((cap(first + wavesForSlope) - cap(first)) / wavesForSlope, 2);
            // The battle subtracts one increment in the first wave, so it is added here. The 0.05
            // keeps rounding from costing a unit when the cap is cut to a whole number: 3 + 0.4 +
            // 0.05 = 3.45, less 0.4, still gives 3.
            unit.maxPerWave = rounded(cap(first) + unit.maxPerWaveInc + 0.05, 3);
            path.units.push_back(unit);
        }
        // Looks only at the enemy listed first, so that one has to come from wave 1.
        if (path.units.empty() || path.units.front().minWave != 1)
            row.fail("expected an enemy that comes from the first wave on");
        // Each column is a full copy with the same id and a budget of its own.
        mission.paths.insert(mission.paths.end(), static_cast<size_t>(columns), path);
    }
    if (mission.paths.empty()) source.root().fail("expected a <path>");
    // Columns count one by one: a single row with two of them halves the durations.
    const auto pathCount = static_cast<double>(mission.paths.size());  // they end one after the other
    mission.maxWaveDuration = rounded(mission.maxWaveDuration / pathCount);
    mission.maxWaveDurationInc = rounded(mission.maxWaveDurationInc / pathCount);
    source.expectNothingElse();
    return mission;
}

std::string endlessMissionXml(const EndlessMission& mission) {
    XmlOutput file("mission");
    file.root()
        .set("startingCash", mission.startingCash)
        .set("maxWaveDuration", mission.maxWaveDuration)
        .set("maxWaveDurationInc", mission.maxWaveDurationInc);
    // A row with several columns is written as that many path elements, all with the same pathID.
    for (const EndlessPath& path : mission.paths) {
        XmlOutput::Row row = file.root().add("path");
        row.set("pathID", path.path)
            .set("baseBudget", path.baseBudget)
            .set("budgetIncrement", path.budgetIncrement)
            .set("budgetExponent", path.budgetExponent)
            .set("maxUnitCost", 0)  // minWave holds the tough ones back
            .set("maxUnitCostInc", 0)
            .set("tag", fmt::format("path {}", path.path));
        for (const EndlessUnit& unit : path.units)
            row.add("unit")
                .set("type", unit.enemy->name)
                .set("cost", unit.cost)
                .set("minWave", unit.minWave)
                .set("maxPerWave", unit.maxPerWave)
                .set("maxPerWaveInc", unit.maxPerWaveInc)
                .set("waveMod", unit.waveMod)
                .set("waveModOffset", unit.waveModOffset)
                .set("cluster", unit.cluster)
                .set("clusterGap", unit.clusterGap)
                .set("clusterInc", unit.clusterInc)
                .set("spawnEvery", unit.spawnEvery);
    }
    return file.text();
}

}  // namespace bake
