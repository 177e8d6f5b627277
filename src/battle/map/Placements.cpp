// What abilities, enemies and projectiles put on the map.
#include "battle/core/GE_BaseHero.h"
#include "battle/core/GE_LandMine.h"
#include "battle/core/GE_SubSys_UnitManager.h"
#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "battle/map/GE_GameMap.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

GE_SubSys_UnitManager& units() { return *GE_SubSys_UnitManager::instance(); }

constexpr float pickRadius = 250.0f;  // around a tap that hit nobody

GE_BaseUnit* pickEnemy(Vec3 location, Vec3 screen) {
    GE_BaseUnit* enemy = units().findEnemyByScreenPosition(screen);
    return enemy ? enemy : units().getClosestEnemyToLocationWithMaxRadius(location, pickRadius);
}

}  // namespace

void GE_GameMap::fillFieldPools() {}

bool GE_GameMap::shieldAllyLocation(Vec3, Vec3, GE_BaseHero*, int, float) { return false; }
bool GE_GameMap::markEnemy(Vec3, Vec3, GE_BaseHero*, float) { return false; }

bool GE_GameMap::ruinEnemyAtLocation(Vec3 location, Vec3 screen, float duration, float damage) {
    GE_BaseUnit* enemy = pickEnemy(location, screen);
    if (enemy) enemy->ruin(duration, damage);
    return enemy != nullptr;
}

bool GE_GameMap::spawnLRMAtLocation(Vec3, Vec3, GE_BaseHero*, float) { return false; }
bool GE_GameMap::initiateSatCannon(Vec3, GE_BaseHero*, float) { return false; }
GE_BaseUnit* GE_GameMap::spawnDefenderMineAtLocation(Vec3, GE_BaseHero*, Vec3) { return nullptr; }
void GE_GameMap::spawnAirSupportAtLocation(Vec3, GE_BaseHero&, float) {}
void GE_GameMap::spawnBombStrikeAtLocation(Vec3, std::string_view, int) {}
void GE_GameMap::createRockethell(int) {}
GE_DynamicForce_ConstantField* GE_GameMap::spawnConstantFieldAtLocation(Vec3, GE_BaseUnit*, FieldKind) { return nullptr; }
GE_DynamicForce_BlastWave* GE_GameMap::spawnBlastWave(Vec3, WaveKind) { return nullptr; }

GE_LandMine* GE_GameMap::deployLandMine(Vec3 location) {
    auto* mine = createTypedObjectFromPrefab<GE_LandMine>(BruntkeepAssets::instance()->projectile_landMine);
    if (mine) mine->object().setPosition(location + Vec3(0.0f, 3.0f * Random::uniform(), 0.0f));
    return mine;
}

GE_LandMine* GE_GameMap::deployFireMine(Vec3 location) {
    auto* mine = createTypedObjectFromPrefab<GE_LandMine>(BruntkeepAssets::instance()->projectile_fireMine);
    if (mine) mine->object().setPosition(location);
    return mine;
}

GE_groundTargetWarningBlip* GE_GameMap::createGroundWarningBlipAtLocation(Vec3 position, bool useTimer) {
    auto* blip = createTypedObjectFromPrefab<GE_groundTargetWarningBlip>(
        BruntkeepAssets::instance()->mapHUD_groundTargetWarningBlip);
    if (!blip) return nullptr;
    blip->object().setPosition({position.x, 0.5f, position.z});
    blip->useTimer = useTimer;
    return blip;
}

void GE_GameMap::spreadFire(Vec3, float, float) {}

void GE_GameMap::burnEnemiesAt(Vec3 position, float damage, float radius) {
    units().dealEnemySplashDamageAtLocation(position, {.fire = damage, .radius = radius, .affectAirUnits = false});
}

// Pieces that burn whom they land on.
void GE_GameMap::genExplosiveGibs(Vec3 position, int count, float damage) {
    const auto& kinds = BruntkeepAssets::instance()->shrap_horror_meaty;
    if (kinds.empty()) return;
    for (; count > 0; --count) {
        auto* piece = createTypedObjectFromPrefab<GE_ExplodedShrap>(*RVTools::getRandomElementFromList(kinds));
        if (!piece) return;
        piece->object().setLayer(Layer("nonRenderShrap"));
        piece->isExplosive = true;
        piece->explosiveFireDMG = damage;
        piece->setForce(true, Vec3(MathLib::rsplit(), Random::uniform() + 0.8f, MathLib::rsplit()) * 1.33f);
        piece->object().setPosition(position + Vec3(MathLib::rsplit() * 10.0f, MathLib::rsplit() * 20.0f, MathLib::rsplit() * 10.0f));
        piece->object().setEuler({Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f)});
        GE_FX_ExplosionEntrail& trail = GE_SubSys_FXManager::instance()->spawnExplosionEntrail(piece->object());
        trail.lifespan = 0.5f + 7.0f * Random::uniform();
        trail.useSmokeyPuffs = true;
    }
}
