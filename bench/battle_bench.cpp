// The fullest battle there is: enemies of all kinds come, twelve large towers and three heroes shoot at them, smoke and
// debris fly, and the screen lies over it. Frames are measured up to the calls to the graphics device.
#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <ctime>
#include <malloc.h>
#include <vector>

#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "bench/Allocations.h"
#include "bench/FullBattle.h"
#include "engine/particles/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "framework/sprites/RVDynamicMesh.h"

namespace {

// Pictures, particles and lines.
int countEffects() {
    int count = 0;
    for (const ParticleEmitter* emitter : Scene::findAll<ParticleEmitter>()) count += emitter->particleCount();
    for (const RVDynamicMesh* lines : Scene::findAll<RVDynamicMesh>()) count += lines->triangleCount() / 2;
    for (const RVBaseObject* effect : GE_SubSys_FXManager::instance()->object().getAllBelow<RVBaseObject>())
        count += !dynamic_cast<const GE_ExplodedShrap*>(effect);
    return count;
}
int countDebris() { return static_cast<int>(Scene::findAll<GE_ExplodedShrap>().size()); }

class MeasuredBattle : public FullBattle {
public:
    using FullBattle::FullBattle;

    void runFrame() {
        FullBattle::runFrame();
        Renderer::drawFrame();
    }
};

void frame(benchmark::State& state, const Load& load) {
    MeasuredBattle battle(load);
    for (int index = 0; index < untilItIsFull; ++index) battle.runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) battle.runFrame();
    }
    constexpr int looks = 20;
    int effects = 0, debris = 0;
    for (int look = 0; look < looks; ++look) {
        for (int index = 0; index < 30; ++index) battle.runFrame();
        effects += countEffects();
        debris += countDebris();
    }
    state.counters["effects"] = effects / looks;
    state.counters["debris"] = debris / looks;
}
BENCHMARK_CAPTURE(frame, battle, fullestBattle)->Unit(benchmark::kMicrosecond);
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
    MeasuredBattle battle({.towers = 12, .blasts = 12});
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
    MeasuredBattle battle(fullestBattle);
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
