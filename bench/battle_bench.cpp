// The fullest battle there is: enemies of all kinds come, twelve large towers and three heroes shoot at them, smoke and
// debris fly, and the screen lies over it. Frames are measured up to the calls to the graphics device.
#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <ctime>
#include <malloc.h>
#include <string_view>
#include <vector>

#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "bench/Allocations.h"
#include "engine/math/Random.h"
#include "engine/particles/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/kinds/TowerTable.h"
#include "hud/HudBattle.h"

namespace {

struct Load {
    int enemies = 0, towers = 0;
    int blasts = 0;  // so many a second
};
constexpr Load wholeBattle{.enemies = 40, .towers = 12, .blasts = 12};

std::vector<const Template*> ordinaryEnemies() {
    std::vector<const Template*> found;
    for (const EnemyKind& kind : enemyKinds())
        if (kind.name.find("Boss") == std::string::npos && !kind.name.starts_with("kraken"))
            found.push_back(BruntkeepAssets::instance()->getEnemyTransformByLookup(kind.name));
    return found;
}

class FullestBattle : public HudBattle {
public:
    explicit FullestBattle(const Load& load) : load(load) {
        hire(ENUM_HeroClass::assault);
        hire(ENUM_HeroClass::scientist);
        GE_GameData::setTechLevel(20, true);  // no tips about new towers
        start();
    }

    void start() {
        begin("aDarkenedSleekTree", 17);
        runSeconds(8.0f);  // until everybody has landed
        mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
        buildTowers();
        while (std::ssize(units().getEnemies()) < load.enemies)
            send(*kinds[static_cast<size_t>(Random::below(std::ssize(kinds)))]);
    }
    void leave() {
        GE_Main::instance()->endLevel();
        run(60);
    }

    void runFrame() {
        if (++frame % 60 < load.blasts) blast();
        run(1);
        Renderer::drawFrame();
        if (frame % 60 == 0) healAll();
    }
    void send(const Template& kind) {
        const int path = Random::below(2);
        GE_BaseEnemy* enemy = units().spawnEnemyFromPrefab(kind, path);
        enemy->jumptoWP(static_cast<size_t>(Random::below(std::ssize(*units().getWaypointsForPathID(path)))));
    }

    // Pictures, particles and lines.
    int effects() const {
        int count = 0;
        for (const ParticleEmitter* emitter : Scene::findAll<ParticleEmitter>()) count += emitter->particleCount();
        for (const RVDynamicMesh* lines : Scene::findAll<RVDynamicMesh>()) count += lines->triangleCount() / 2;
        for (const RVBaseObject* effect : GE_SubSys_FXManager::instance()->object().getAllBelow<RVBaseObject>())
            count += !dynamic_cast<const GE_ExplodedShrap*>(effect);
        return count;
    }
    int debris() const { return static_cast<int>(Scene::findAll<GE_ExplodedShrap>().size()); }

private:
    void buildTowers() {
        auto kind = TowerTable::towerKinds().begin();
        int built = 0;
        for (const Ref<GE_BaseUnit>& place : units().getTowers()) {
            if (place->asTower()->isHQTower || built == load.towers) continue;
            while (kind->cost == 0.0f) ++kind;
            place->asTower()->installTurretByName(kind++->id, {.level = 3});
            ++built;
        }
    }

    // Nobody falls, so that every frame is as full as the one before.
    void healAll() {
        for (const UnitList* list : {&units().getEnemies(), &units().getHeroes(), &units().getTowers()})
            for (const Ref<GE_BaseUnit>& unit : *list) unit->setUnitHealth(1e9f);
        units().getHQ()->setUnitHealth(1e9f);
    }

    // What an enemy that bursts leaves behind.
    void blast() {
        const BruntkeepAssets& assets = *BruntkeepAssets::instance();
        GE_SubSys_FXManager& effects = *GE_SubSys_FXManager::instance();
        const Vec3 place(Random::between(-700.0f, 700.0f), 30.0f, Random::between(-700.0f, 700.0f));
        effects.createExplosionAtLocation(place, 1.0f, assets.mat_fire, assets.fx_particleExplosionFire);
        const auto kind = static_cast<ENUM_gibType>(Random::below(5));
        effects.createShrapExplosionAt(place, {.count = 10, .force = 1.0f, .kind = kind});
        effects.createShrapExplosionAt(
            place, {.count = 2, .force = 1.3f, .kind = kind, .smokeTrail = true, .lineTrail = true});
        effects.createBulletCasingAt(place, {.count = 5, .force = {0.0f, 1.0f, 0.0f}});
    }

    LogCapture quiet;
    Load load;
    std::vector<const Template*> kinds = ordinaryEnemies();
    int frame = 0;
};

constexpr int untilItIsFull = 1200;  // frames, until as much debris goes as comes

void frame(benchmark::State& state, const Load& load) {
    FullestBattle battle(load);
    for (int index = 0; index < untilItIsFull; ++index) battle.runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) battle.runFrame();
    }
    constexpr int looks = 20;
    int effects = 0, debris = 0;
    for (int look = 0; look < looks; ++look) {
        for (int index = 0; index < 30; ++index) battle.runFrame();
        effects += battle.effects();
        debris += battle.debris();
    }
    state.counters["effects"] = effects / looks;
    state.counters["debris"] = debris / looks;
}
BENCHMARK_CAPTURE(frame, battle, wholeBattle)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, units, Load{.enemies = 40, .towers = 12})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, effects, Load{.blasts = 12})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, nothing, Load{})->Unit(benchmark::kMicrosecond);

double microseconds(const auto& work) {  // of processor time
    const std::clock_t before = std::clock();
    work();
    return 1e6 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
}

// The frames in which a kind of enemy comes that nobody has seen in this battle, beside those that follow: how many
// times as long they take.
void newKind(benchmark::State& state) {
    FullestBattle battle({.towers = 12, .blasts = 12});
    for (int index = 0; index < untilItIsFull; ++index) battle.runFrame();
    std::vector<double> ratios;
    for (auto _ : state) {
        for (const Template* kind : ordinaryEnemies()) {
            const double first = microseconds([&] {
                battle.send(*kind);
                battle.runFrame();
            });
            std::array<double, 9> next{};
            for (double& each : next) each = microseconds([&] { battle.runFrame(); });
            std::ranges::sort(next);
            ratios.push_back(first / next[next.size() / 2]);
        }
    }
    std::ranges::sort(ratios);
    state.counters["usual"] = ratios[ratios.size() / 2];
    state.counters["worst"] = ratios.back();
}
BENCHMARK(newKind)->Iterations(1);

// A hundred battles in one run: how long the second and the last take to begin, and a frame of them, and what the heap
// holds after them.
void hundredBattles(benchmark::State& state) {
    FullestBattle battle(wholeBattle);
    battle.leave();
    const auto play = [&](const std::string& name) {
        const double start = microseconds([&] { battle.start(); });
        const double frames = microseconds([&] {
            for (int index = 0; index < 300; ++index) battle.runFrame();
        });
        battle.leave();
        state.counters[name + " start"] = start;
        state.counters[name + " frame"] = frames / 300;
        state.counters[name + " heap"] = static_cast<double>(mallinfo2().uordblks);
    };
    for (auto _ : state) {
        play("2nd");
        for (int number = 3; number < 100; ++number) {
            battle.start();
            for (int index = 0; index < 60; ++index) battle.runFrame();
            battle.leave();
        }
        play("100th");
    }
}
BENCHMARK(hundredBattles)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
