// A battle that stays as full as it is: towers are built, enemies of all kinds walk about and nobody falls, while smoke
// and debris fly.
#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "battle/effects/GE_SubSys_FXManager.h"
#include "driver/DeviceClass.h"
#include "engine/math/Random.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/kinds/TowerTable.h"
#include "hud/HudBattle.h"

// The defaults make an empty battle, so a benchmark names only what it wants in it.
struct Load {
    int enemies = 0, towers = 0;
    int blasts = 0;                            // so many a second
    std::vector<std::string_view> kinds = {};  // of enemies; none: all but bosses
    std::string_view map = "aDarkenedSleekTree", type = "normal";
    int levelNumber = 17;
};

// Leaves out names with "Boss" anywhere in them, such as sharkBoss_zombie, and those that begin
// with "kraken".
inline std::vector<const Template*> ordinaryEnemies() {
    std::vector<const Template*> found;
    for (const EnemyKind& kind : enemyKinds())
        if (kind.name.find("Boss") == std::string::npos && !kind.name.starts_with("kraken"))
            found.push_back(BruntkeepAssets::instance()->getEnemyTransformByLookup(kind.name));
    return found;
}

class FullBattle : public HudBattle {
public:
    explicit FullBattle(const Load& load, Display display = Display::Headless, int width = 1365, int height = 768,
                        GE_Main::performanceSetting setting = GE_Main::performanceSetting::extreme)
        : HudBattle(display, width, height), load(load) {
        DeviceClass::set(setting);
        hire(ENUM_HeroClass::assault);
        hire(ENUM_HeroClass::scientist);
        GE_GameData::setTechLevel(20, true);  // no tips about new towers
        for (const std::string_view kind : load.kinds)
            kinds.push_back(BruntkeepAssets::instance()->getEnemyTransformByLookup(std::string(kind)));
        // Has to be settled before start(), which picks the enemies from this list.
        if (kinds.empty()) kinds = ordinaryEnemies();
        start();
    }

    // Can be called again after leave(), for another battle with the same load. The kinds are
    // kept, and the count of frames goes on.
    void start() {
        begin(load.map, load.levelNumber, load.type);
        runSeconds(8.0f);  // until everybody has landed
        mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
        buildTowers();
        // Enemies that are already there count as well. Kinds are drawn by lot, so two battles may
        // differ in their mixture.
        while (std::ssize(units().getEnemies()) < load.enemies)
            send(*kinds[static_cast<size_t>(Random::below(std::ssize(kinds)))]);
    }
    void leave() {
        GE_Main::instance()->endLevel();
        run(60);
    }

    void runFrame() {
        // The blasts come in a row and not evenly: with 12 of them, frames whose number leaves 0
        // to 11 when divided by 60 have one each, and the other 48 have none. More than 60 a
        // second are not possible.
        if (++frame % 60 < load.blasts) blast();
        run(1);
        if (frame % 60 == 0) healAll();
    }
    void send(const Template& kind) {
        const int path = Random::below(2);
        GE_BaseEnemy* enemy = units().spawnEnemyFromPrefab(kind, path);
        // Puts the enemy at some waypoint of its path, so that the enemies are spread over the map
        // instead of crowding at the start. Paths 0 and 1 must both exist and have waypoints.
        enemy->jumptoWP(static_cast<size_t>(Random::below(std::ssize(*units().getWaypointsForPathID(path)))));
    }

private:
    void buildTowers() {
        auto kind = TowerTable::towerKinds().begin();
        int built = 0;
        for (const Ref<GE_BaseUnit>& place : units().getTowers()) {
            // The headquarters stands among the towers but takes no turret. Once enough are built,
            // the remaining places are passed over.
            if (place->asTower()->isHQTower || built == load.towers) continue;
            while (kind->cost == 0.0f) ++kind;
            // Each tower gets the next kind that costs something. The table is gone through only
            // once, so it must have at least as many of these as the load has towers.
            place->asTower()->installTurretByName(kind++->id, {.level = 3});
            ++built;
        }
    }

    // Nobody falls, so that every frame is as full as the one before.
    void healAll() {
        // Comes every 60 frames, so the health has to last for that long under fire.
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
        // Gives 0 to 4, each of which must be a kind of debris.
        const auto kind = static_cast<ENUM_gibType>(Random::below(5));
        effects.createShrapExplosionAt(place, {.count = 10, .force = 1.0f, .kind = kind});
        // Two larger throws of the same kind, with trails. Together with the ten above and the
        // five casings, a blast makes 17 pieces, so 12 blasts a second make 204.
        effects.createShrapExplosionAt(
            place, {.count = 2, .force = 1.3f, .kind = kind, .smokeTrail = true, .lineTrail = true});
        effects.createBulletCasingAt(place, {.count = 5, .force = {0.0f, 1.0f, 0.0f}});
    }

    LogCapture quiet;
    Load load;
    std::vector<const Template*> kinds;
    // Since construction, over all battles; sets the time for both blasts and healing.
    int frame = 0;
};

inline const Load fullestBattle{.enemies = 40, .towers = 12, .blasts = 12};
// At 60 frames a second these are 20 seconds.
inline constexpr int untilItIsFull = 1200;  // frames, until as much debris goes as comes
