// A frame of the fullest battle there is, up to the calls to the graphics device: enemies of all kinds come, twelve
// large towers and three heroes shoot at them, smoke and debris fly, and the screen lies over it.
#include <benchmark/benchmark.h>
#include <string_view>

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

class FullestBattle : public HudBattle {
public:
    explicit FullestBattle(const Load& load) : load(load) {
        hire(ENUM_HeroClass::assault);
        hire(ENUM_HeroClass::scientist);
        GE_GameData::setTechLevel(20, true);  // no tips about new towers
        begin("aDarkenedSleekTree", 17);
        runSeconds(8.0f);  // until everybody has landed
        mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
        buildTowers();
        sendEnemies();
    }

    void runFrame() {
        if (++frame % 60 < load.blasts) blast();
        run(1);
        Renderer::drawFrame();
        if (frame % 60 == 0) healAll();
    }

    // Pictures, particles and lines.
    int effects() const {
        size_t count = 0;
        for (const ParticleEmitter* emitter : Scene::findAll<ParticleEmitter>()) count += emitter->particleCount();
        for (const RVDynamicMesh* lines : Scene::findAll<RVDynamicMesh>()) count += lines->triangleCount() / 2;
        for (const RVBaseObject* effect : GE_SubSys_FXManager::instance()->object().getAllBelow<RVBaseObject>())
            count += !dynamic_cast<const GE_ExplodedShrap*>(effect);
        return static_cast<int>(count);
    }
    int debris() const { return static_cast<int>(Scene::findAll<GE_ExplodedShrap>().size()); }

private:
    void buildTowers() {
        auto kind = TowerTable::towerKinds().begin();
        for (const Ref<GE_BaseUnit>& place : units().getTowers()) {
            if (place->asTower()->isHQTower || built == load.towers) continue;
            while (kind->cost == 0.0f) ++kind;
            place->asTower()->installTurretByName(kind++->id, {.level = 3});
            ++built;
        }
    }

    void sendEnemies() {
        while (std::ssize(units().getEnemies()) < load.enemies) {
            const EnemyKind& kind = enemyKinds()[static_cast<size_t>(Random::below(std::ssize(enemyKinds())))];
            const Template* prefab = BruntkeepAssets::instance()->getEnemyTransformByLookup(kind.name);
            if (!prefab || kind.name.ends_with("Boss") || kind.name.starts_with("kraken")) continue;
            const int path = Random::below(2);
            GE_BaseEnemy* enemy = units().spawnEnemyFromPrefab(*prefab, path);
            enemy->jumptoWP(static_cast<size_t>(Random::below(std::ssize(*units().getWaypointsForPathID(path)))));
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
        effects.createShrapExplosionAt(place, {.count = 9, .force = 2.0f, .kind = kind});
        effects.createShrapExplosionAt(
            place, {.count = 1, .force = 2.0f, .kind = kind, .smokeTrail = true, .lineTrail = true});
        effects.createBulletCasingAt(place, {.count = 3, .force = {0.0f, 1.0f, 0.0f}});
    }

    Load load;
    int frame = 0, built = 0;
};

void frame(benchmark::State& state, const Load& load) {
    FullestBattle battle(load);
    constexpr int longEnough = 1200;  // until as much debris goes as comes
    for (int index = 0; index < longEnough; ++index) battle.runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) battle.runFrame();
    }
    state.counters["effects"] = battle.effects();
    state.counters["debris"] = battle.debris();
}
BENCHMARK_CAPTURE(frame, battle, wholeBattle)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, units, Load{.enemies = wholeBattle.enemies, .towers = wholeBattle.towers})
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, effects, Load{.blasts = wholeBattle.blasts})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, nothing, Load{})->Unit(benchmark::kMicrosecond);

}  // namespace
