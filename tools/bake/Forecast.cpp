/*
 * Plays a mission on paper in half-second steps to estimate how much of the HQ survives. Each
 * wave, whether listed event by event or bought from an endless budget, first becomes a timetable
 * sorted by time. PaperBattle plays these in order, and its money, towers, surviving enemies and
 * HQ damage carry over from wave to wave. Within a step enemies arrive, money is spent, towers and
 * heroes shoot, and the survivors walk. Forecaster loads the tables before the missions that are
 * read with them, and runs a fresh battle for each forecast.
 */
#include "Forecast.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace bake {
namespace {

constexpr double step = 0.5;          // seconds
constexpr double bossDistance = 700;  // from the HQ, on average: bosses roam and leave it alone
constexpr double aroundHeadquarters = 150;
constexpr double heroReach = 1300;                     // how far from the HQ heroes go to meet the enemy
constexpr double firstSite = 350, betweenSites = 420;  // of towers, along a path from the HQ outwards
constexpr double usableRange = 0.85;                   // paths bend, and sites stand beside them

// Times count from the end of the wave's initial delay, and path is an index into the map's paths.
struct Arrival {
    double time;
    const Enemy* enemy;
    int path;
};

// One wave as a timetable. Phases follow each other, the groups of a phase come side by side.
struct Timetable {
    double delay = 0, leadOut = 0;
    std::vector<Arrival> arrivals;
};

Timetable timetable(const Wave& wave) {
    Timetable table{wave.initialDelay, wave.leadOut, {}};
    double phaseStart = 0, phaseEnd = 0;
    int phase = 0;
    for (const WaveEvent& event : wave.events) {
        if (!event.enemy) continue;
        // Only a change of the group number starts a phase, so events of one group have to stand
        // next to each other. The new phase begins when the latest arrival so far is due, whether
        // or not that enemy is dead by then.
        if (event.group != phase) {
            phase = event.group;
            phaseStart = phaseEnd;
        }
        for (int unit = 0; unit < event.count; ++unit) {
            // The division drops the remainder: with clusters of 3 and a gap of 5 s, units 0 to 2
            // wait no extra time, 3 to 5 wait 5 s and 6 to 8 wait 10 s.
            const double pauses = event.cluster > 0 ? unit / event.cluster * event.clusterGap : 0;
            table.arrivals.push_back(
                {phaseStart + event.initialDelay + unit * event.emitEvery + pauses, event.enemy, event.path});
            phaseEnd = std::max(phaseEnd, table.arrivals.back().time);
        }
    }
    // play() stops at the first arrival that isn't due yet, so groups that overlap must be merged
    // by time.
    std::ranges::sort(table.arrivals, {}, &Arrival::time);
    return table;
}

// Spends each path's budget on the toughest kind that is due and below its cap, at the battle's pace: after eleven
// enemies a path rests for twelve seconds, and what hasn't come when the time is up stays away.
Timetable timetable(const EndlessMission& mission, int wave) {
    // Waves count from 0 here. The lead-out is 30 s at first, 58 s in wave 7 and 60 s from wave 8
    // on.
    Timetable table{wave == 0 ? 0.0 : 2.0, std::min(4.0 * wave + 30, 60.0), {}};
    const double longest = mission.maxWaveDuration + mission.maxWaveDurationInc * wave;
    for (const EndlessPath& path : mission.paths) {
        int budget = path.budget(wave);
        std::vector<int> sent(path.units.size());
        double time = 0;
        for (int count = 1; time < longest; ++count) {
            const EndlessUnit* next = nullptr;
            for (const EndlessUnit& unit : path.units) {
                // minWave counts from 1, hence wave + 1. With a waveMod of 3 and an offset of 2,
                // wave 4 is due because (4 + 2) % 3 is 0, and so are 7 and 10.
                const bool isDue =
                    wave + 1 >= unit.minWave && (unit.waveMod == 0 || (wave + unit.waveModOffset) % unit.waveMod == 0);
                // In a kind's first wave the bracket is -1, so the cap is maxPerWave less one
                // increment; readEndlessMission adds that increment beforehand. 3.45 and 0.4 give
                // 3.05, which is cut to 3.
                const int cap = static_cast<int>(unit.maxPerWave + unit.maxPerWaveInc * (wave - unit.minWave));
                const bool fits = unit.cost <= budget && sent[static_cast<size_t>(&unit - path.units.data())] < cap;
                // Among kinds of equal cost the one listed first wins.
                if (isDue && fits && (!next || unit.cost > next->cost)) next = &unit;
            }
            if (!next) break;
            budget -= next->cost;
            ++sent[static_cast<size_t>(next - path.units.data())];
            table.arrivals.push_back({time, next->enemy, path.path});
            time += count % 11 == 0 ? 12 : next->spawnEvery * 0.7;
        }
    }
    std::ranges::sort(table.arrivals, {}, &Arrival::time);
    return table;
}

// One battle from its first wave on. It keeps references to the world and the map, which must
// outlive it. Call play() once per wave, in order, and not again after it has returned false.
class PaperBattle {
public:
    PaperBattle(const Forecaster& world, const Battlefield& map, int techLevel, int money, double skill)
        : world(world),
          balance(world.tables.balance),
          map(map),
          techLevel(techLevel),
          skill(skill),
          money(money),
          headquarters(balance.headquartersHealth),
          carried(map.paths.size()) {
        heroes = techLevel < 2 ? 1 : techLevel < 4 ? 2 : 3;
    }

    // Returns whether the HQ still stands.
    bool play(const Timetable& wave, bool isLast) {
        result.waves.emplace_back();
        // A delay of 2 s starts the clock at -2, which leaves four steps for building and for
        // shooting at leftovers before the arrivals of time 0.
        double time = -wave.delay, leadOut = wave.leadOut;
        for (size_t next = 0; headquarters > 0; time += step) {
            // Arrivals come before build(), so that the choice of a site already counts their
            // health. Money from kills in shoot() is spent in the next step.
            for (; next < wave.arrivals.size() && wave.arrivals[next].time <= time; ++next) arrive(wave.arrivals[next]);
            build();
            shoot();
            walk();
            if (next < wave.arrivals.size()) continue;
            if (walkers.empty()) break;
            // Counts down only after the last arrival: 30 s are used up after 60 steps.
            if (!isLast && (leadOut -= step) <= 0) break;
        }
        for (const Site& site : sites) now().damagePerSecond += site.tower->damagePerSecond(site.level, balance);
        // The final blows can push the health below zero.
        now().headquarters = std::max(0.0, headquarters / balance.headquartersHealth);
        return headquarters > 0;
    }

    Forecast result;

private:
    struct Walker {
        const Enemy* enemy;
        int path;
        double distance;  // to the HQ
        double health;
    };
    struct Site {
        const Tower* tower;  // none yet
        int level, path;
        double distance;
    };

    // Valid only once play() has added the wave's entry.
    WaveForecast& now() { return result.waves.back(); }

    void arrive(const Arrival& arrival) {
        const Enemy& enemy = *arrival.enemy;
        const double distance = enemy.isBoss ? bossDistance : map.paths[static_cast<size_t>(arrival.path)].length;
        appear(enemy, arrival.path, distance);
    }

    // shoot() calls this too, for enemies that a dead one brings, so they count in the wave's
    // totals and in the burden of their path. Bosses add no burden, as they don't come down the
    // path.
    void appear(const Enemy& enemy, int path, double distance) {
        walkers.push_back({&enemy, path, distance, balance.enemies.health * enemy.toughness});
        if (!enemy.isBoss) carried[static_cast<size_t>(path)] += walkers.back().health;
        ++now().enemyCount;
        now().enemyHealth += walkers.back().health;
    }

    // Buys whatever adds the most damage for its price, as long as there is money, but not only one kind: some enemies
    // resist it, and the best one can't look up.
    void build() {
        // Each round makes the single best purchase and then weighs everything anew, because the
        // purchase changes the money, the variety and the next site.
        for (;;) {
            double bestGain = 0;
            double bestPrice = 0;
            Site best{};
            size_t bestIndex = 0;
            const auto consider = [&](size_t index, const Site& from, const Tower& tower, int level) {
                const double price = tower.priceOfLevel(level, balance);
                // A replacement or a higher level is worth only what it adds to the tower that
                // stands there already.
                const double before = from.tower ? from.tower->damagePerSecond(from.level, balance) : 0;
                const auto same = std::ranges::count_if(sites, [&](const Site& site) { return site.tower == &tower; });
                // Each tower of the same kind takes a fifth off the gain of another. At 10 damage
                // per second for a price of 100, the first is worth 0.1, the third 0.1 * 0.64 =
                // 0.064. Higher levels keep their full gain.
                const double variety = level > 1 ? 1 : std::pow(0.8, same);
                const double gain = (tower.damagePerSecond(level, balance) - before) / price * variety;
                if (price > money || gain <= bestGain) return;
                bestGain = gain, bestPrice = price, bestIndex = index;
                best = {&tower, level, from.path, from.distance};
            };
            for (size_t index = 0; index < sites.size(); ++index) {
                const Site& site = sites[index];
                if (site.level < highestTowerLevel) consider(index, site, *site.tower, site.level + 1);
                for (const Tower& tower : world.towers)
                    if (tower.from == site.tower->type && isGeneralPurpose(tower)) consider(index, site, tower, 1);
            }
            if (std::ssize(sites) < map.buildPoints)
                for (const Tower& tower : world.towers)
                    if (tower.from.empty() && isGeneralPurpose(tower)) consider(sites.size(), nextSite(), tower, 1);
            if (bestGain <= 0) return;
            // An index one past the end means a new site, which has to exist before best is stored
            // in it.
            if (bestIndex == sites.size()) sites.emplace_back();
            sites[bestIndex] = best;
            money -= bestPrice;
        }
    }

    bool isGeneralPurpose(const Tower& tower) const {
        return tower.techLevel <= techLevel && !tower.isSupport && tower.type != "AABattery";
    }

    // Beside the path that has brought the most for the towers it has got, from the HQ outwards.
    Site nextSite() const {
        Site next{nullptr, 0, 0, 0};
        double worst = -1;
        for (int path = 0; path < std::ssize(map.paths); ++path) {
            const auto built = static_cast<double>(std::ranges::count(sites, path, &Site::path));
            // Shares the health among the towers there and the one to come. A path that brought
            // 900 and has two towers scores 300, one that brought 400 and has none scores 400 and
            // gets the tower, at distance 350.
            const double burden = carried[static_cast<size_t>(path)] / (built + 1);
            if (burden > worst) next = {nullptr, 0, path, firstSite + betweenSites * built}, worst = burden;
        }
        return next;
    }

    // Everyone fires in turn at what the earlier ones left alive. The order set by the sort
    // decides who is hit first, so nothing may reorder the walkers until the firing is done.
    void shoot() {
        // Those closest to the HQ first, bosses when nothing else is left.
        std::ranges::sort(walkers, {},
                          [](const Walker& walker) { return walker.enemy->isBoss ? 1e9 : walker.distance; });
        for (const Site& site : sites) {
            const double range = site.tower->range * usableRange;
            fire(site.tower->damagePerSecond(site.level, balance), site.tower->damage, [&](const Walker& walker) {
                if (walker.enemy->flies && site.tower->type == "disruptorchet") return false;
                // On the same path the distance is a plain difference. Across paths it is the long
                // side of a right triangle: a site at 350 and a walker at 300 are about 461 apart.
                if (walker.path == site.path) return std::abs(walker.distance - site.distance) < range;
                // Paths leave the HQ at right angles, more or less.
                return std::hypot(walker.distance, site.distance) < range;
            });
        }
        const auto nearHome = [](const Walker& walker) { return walker.distance < heroReach; };
        for (int hero = 0; hero < heroes; ++hero) fire(balance.heroDamagePerSecond(techLevel), "", nearHome);
        // Depends on the order of the tower list, which must not be empty. This tower fires at
        // level 1, costs nothing and doesn't show in the wave's damagePerSecond.
        const Tower& gatling = world.towers.front();  // the one on the HQ
        fire(gatling.damagePerSecond(1, balance), gatling.damage,
             [&](const Walker& walker) { return walker.distance < gatling.range * usableRange; });

        for (size_t index = 0; index < walkers.size(); ++index) {
            // A copy, because appear() adds to walkers and may move them in memory. The loop goes
            // by index for the same reason.
            const Walker dead = walkers[index];
            if (dead.health > 0) continue;
            money += dead.enemy->killMoney;
            now().income += dead.enemy->killMoney;
            if (const Enemy* brought = world.tables.enemies.find(dead.enemy->brings))
                for (int unit = 0; unit < dead.enemy->broughtCount; ++unit) appear(*brought, dead.path, dead.distance);
        }
        std::erase_if(walkers, [](const Walker& walker) { return walker.health <= 0; });
    }

    void fire(double damagePerSecond, const std::string& kind, const auto& reaches) {
        double damage = damagePerSecond * skill * step;
        for (Walker& walker : walkers) {
            if (damage <= 0) return;
            if (walker.health <= 0 || !reaches(walker)) continue;
            const double through = walker.enemy->letsThrough(kind);
            // Resistance uses up more of the shooter's damage. With 100 left, a walker that lets
            // half through and has 30 health takes 30, which costs 60 and leaves 40 for the next
            // one in reach.
            const double dealt = std::min(damage * through, walker.health);
            walker.health -= dealt;
            damage -= dealt / through;
        }
    }

    void walk() {
        for (Walker& walker : walkers) {
            if (walker.enemy->isBoss) continue;
            walker.distance = std::max(aroundHeadquarters, walker.distance - walker.enemy->speed * step);
            // Whoever gets here hits the HQ in the same step, and stays to hit it in every later
            // one until killed.
            if (walker.distance > aroundHeadquarters) continue;
            headquarters -= walker.enemy->damagePerSecond * step * damageLetThrough();
        }
    }

    // The game spares a beginner's HQ once it is hurt.
    double damageLetThrough() const {
        // Picked by techLevel; from 7 on the HQ takes full damage. In mission 2 an enemy with 10
        // damage per second takes 5 per step, but 1.5 once the HQ is below 80%. walk() asks for
        // each walker, so this can change within a step.
        constexpr double byMission[] = {1, 0.3, 0.3, 0.3, 0.3, 0.5, 0.8};
        const bool isHurt = headquarters < balance.headquartersHealth * 0.8;
        return isHurt && techLevel < std::ssize(byMission) ? byMission[techLevel] : 1;
    }

    const Forecaster& world;
    // Members are initialised in the order of their declaration, and headquarters reads balance,
    // so this must stay above it.
    const Balance& balance;
    const Battlefield& map;
    const int techLevel;
    const double skill;
    double money;
    double headquarters;
    int heroes;
    std::vector<Walker> walkers;
    std::vector<Site> sites;
    std::vector<double> carried;  // health that each path has brought so far
};

}  // namespace

WaveForecast Forecast::total() const {
    WaveForecast total;
    for (const WaveForecast& wave : waves) {
        total.enemyCount += wave.enemyCount;
        total.enemyHealth += wave.enemyHealth;
        total.income += wave.income;
        // Not a sum: the state after the last wave counts. Without waves the defaults remain.
        total.damagePerSecond = wave.damagePerSecond;
        total.headquarters = wave.headquarters;
    }
    return total;
}

Forecaster::Forecaster(const Path& contentDir) : tables(contentDir), towers(readTowers(contentDir / "towers.xml")) {
    const auto file = [&](const std::string& map, const char* type) {
        return contentDir / "missions" / fmt::format("{}_{}.xml", map, type);
    };
    // Missions keep the order of tables.campaign, so one index fits both lists.
    for (int index = 0; index < std::ssize(tables.campaign); ++index)
        missions.push_back(readMission(file(tables.campaign[static_cast<size_t>(index)], "normal"), index, tables));
    for (int index = 0; index < std::ssize(tables.endless); ++index) {
        const Path source = file(tables.endless[static_cast<size_t>(index)], "endless");
        endlessMissions.push_back(readEndlessMission(source, index, tables));
        endlessLike.push_back(XmlSource(source, "endless").root().whole("like"));
    }
}

Forecast Forecaster::campaign(int index, double skill) const {
    const Mission& mission = missions[static_cast<size_t>(index)];
    // The mission's index doubles as the tech level.
    PaperBattle battle(*this, tables.map(tables.campaign[static_cast<size_t>(index)], "levels.xml"), index,
                       mission.startingCash, skill);
    for (const Wave& wave : mission.waves)
        if (!battle.play(timetable(wave), &wave == &mission.waves.back())) break;
    return std::move(battle.result);
}

Forecast Forecaster::endless(int index, double skill, int mostWaves) const {
    const EndlessMission& mission = endlessMissions[static_cast<size_t>(index)];
    PaperBattle battle(*this, tables.map(tables.endless[static_cast<size_t>(index)], "levels.xml"),
                       endlessLike[static_cast<size_t>(index)], mission.startingCash, skill);
    // No wave is played as the last one, so each ends with its lead-out at the latest, even the
    // final one.
    for (int wave = 0; wave < mostWaves; ++wave)
        if (!battle.play(timetable(mission, wave), false)) break;
    return std::move(battle.result);
}

// Halves the range from 0 to 2 until it is at most 0.02 wide, which takes seven battles. This
// relies on more skill never doing worse. A result of 2 means that no skill tried was enough.
double Forecaster::skillForThreeStars(int index) const {
    double tooLow = 0, enough = 2;
    while (enough - tooLow > 0.02) {
        const double middle = (tooLow + enough) / 2;
        (campaign(index, middle).stars() == 3 ? enough : tooLow) = middle;
    }
    return enough;
}

}  // namespace bake
