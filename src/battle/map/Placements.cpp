// What abilities, enemies and projectiles put on the map.
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/core/weapons/GE_LandMine.h"
#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "battle/map/GE_GameMap.h"
#include "combat/forces/GE_DynamicForce_BlastWave.h"
#include "combat/forces/GE_DynamicForce_ConstantField.h"
#include "combat/forces/GE_DynamicForce_SatCannon.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

GE_SubSys_UnitManager& units() { return *GE_SubSys_UnitManager::instance(); }

struct Missile {
    GE_BaseUnit& target;
    GE_BaseUnit* owner = nullptr;
    float fireDamage = 0.0f;
    float height = 5000.0f;
    float size = 1.0f;  // of the missile and its blast
};

// It comes straight down from above the middle of the map, and then turns to its target.
void launchMissile(GE_GameMap& map, const Missile& order) {
    constexpr float haste = 2.5f;
    auto* missile = map.createTypedObjectFromPrefab<GE_BaseProjectile>(BruntkeepAssets::instance()->projectile_LRM);
    if (!missile) return;
    const Quat down = lookRotation({0.0f, -1.0f, 0.0f});
    missile->launch({.position = {0.0f, order.height, 0.0f},
                     .rotation = down,
                     .target = &order.target,
                     .speedFactor = haste,
                     .turnFactor = haste,
                     .owner = order.owner});
    missile->object().setRotation(down);
    missile->object().setLocalScale(missile->object().localScale() * order.size);
    missile->AOERadius *= order.size;
    missile->dmgPhysical = missile->dmgEnergy = 0.0f;
    missile->dmgFire = order.fireDamage;
}

}  // namespace

// Ready from the start, so that hardly any battle makes one: cloaks serve heroes and enemies.
void GE_GameMap::fillFieldPools() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto fill = [&](FieldPool& pool, int count, const Template& kind) {
        pool = {.kind = &kind, .fields = std::make_unique<RVObjectPool>()};
        pool.fields->container()->setParent(&object());
        for (; count > 0; --count) addField(pool);
    };
    fill(disruptionFields, 3, assets.dynForce_disruptionField);
    fill(quantumFields, 3, assets.dynForce_quantumField);
    fill(cloakingFields, 12, assets.dynForce_cloakingField);
}

void GE_GameMap::addField(FieldPool& pool) {
    if (auto* field = createTypedObjectFromPrefab<GE_DynamicForce_ConstantField>(*pool.kind))
        pool.fields->addObjectToPool(*field);
}

// from above

bool GE_GameMap::spawnLRMAtLocation(Vec3 location, Vec3 screen, GE_BaseHero* hero, float damage) {
    GE_BaseUnit* enemy = units().pickEnemy(location, screen);
    if (!enemy) return false;
    launchMissile(*this,
                  {.target = *enemy, .owner = hero, .fireDamage = damage, .height = Random::between(5000.0f, 6000.0f)});
    return true;
}

void GE_GameMap::createRockethell(int rockets) {
    const UnitSnapshot enemies(units().getEnemies());
    if (enemies.empty()) return;
    for (; rockets > 0; --rockets)
        spawnHellRocketAtTarget(*enemies[static_cast<size_t>(RVTools::randomIndex(enemies.size()))]);
}

void GE_GameMap::spawnHellRocketAtTarget(GE_BaseUnit& target) {
    launchMissile(*this,
                  {.target = target, .fireDamage = 3500.0f, .height = Random::between(5000.0f, 7500.0f), .size = 0.5f});
}

void GE_GameMap::spawnBombStrikeAtLocation(Vec3 location, std::string_view type, int bombs) {
    constexpr float spread = 250.0f, firstHeight = 2500.0f, heightStep = 250.0f;  // so they land one after the other
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto kind = [&]() -> const AssetTemplate* {
        const bool isMixed = type == "deathpocalypse";
        if (type == "fire" || (isMixed && Random::uniform() < 0.33f)) return &assets.projectile_fireBomb;
        if (type == "electro" || (isMixed && Random::uniform() < 0.33f)) return &assets.projectile_electroBomb;
        if (type == "frag" || isMixed) return &assets.projectile_impactBomb;
        return nullptr;
    };
    for (int index = 0; index < bombs; ++index) {
        const AssetTemplate* chosen = kind();
        if (!chosen) {
            logError("spawnBombStrikeAtLocation > bad bomb type: {}", type);
            return;
        }
        auto* bomb = createTypedObjectFromPrefab<GE_BaseProjectile>(*chosen);
        if (!bomb) return;
        const float height = firstHeight + heightStep * (static_cast<float>(index) + 0.5f * Random::uniform());
        const Vec3 place = location + Vec3(MathLib::rsplit() * spread, height, MathLib::rsplit() * spread);
        bomb->object().setPosition(place);
        createGroundWarningBlipAtLocation(place, true);
        if (type != "deathpocalypse") continue;
        for (float* damage : {&bomb->dmgPhysical, &bomb->dmgEnergy, &bomb->dmgFire}) *damage *= 1.33f;
    }
}

bool GE_GameMap::initiateSatCannon(Vec3 location, GE_BaseHero*, float lifespan) {
    constexpr float reachSquared = 40000.0f;  // 200 units
    UnitList targets;
    for (const Ref<GE_BaseUnit>& enemy : units().getEnemies()) {
        if (!enemy) continue;
        const Vec3 way(enemy->groundPosition.x - location.x, 0.0f, enemy->groundPosition.z - location.z);
        if (glm::dot(way, way) < reachSquared) targets.push_back(enemy);
    }
    if (targets.empty()) return false;
    auto* cannon =
        createTypedObjectFromPrefab<GE_DynamicForce_SatCannon>(BruntkeepAssets::instance()->dynForce_satCannon);
    if (!cannon) return false;
    cannon->object().setPosition({location.x, 0.1f, location.z});
    cannon->lifeSpan = lifespan;
    cannon->setTargetUnits(targets);
    return true;
}

// vehicles

GE_BaseSupportVehicle* GE_GameMap::spawnDefenderMineAtLocation(Vec3 location, GE_BaseHero*, Vec3 screen) {
    GE_BaseUnit* ally = units().pickAlly(location, screen);
    if (!ally) return nullptr;
    const Vec3 above = ally->object().position() + Vec3(0.0f, 100.0f, 0.0f);
    GE_BaseSupportVehicle* mine =
        units().spawnSupportVehicle(BruntkeepAssets::instance()->revuriza_defenderMine, above);
    if (!mine) return nullptr;
    mine->spawnerUnit = ally;
    if (GE_BaseHero* hero = ally->asHero()) hero->setDefenderMine(*mine);
    if (GE_BaseTower* tower = ally->asTower()) tower->setDefenderMine(*mine);
    return mine;
}

void GE_GameMap::spawnAirSupportAtLocation(Vec3 location, GE_BaseHero& hero, float duration) {
    const float edge = limits.xIn + 250.0f;  // just out of sight, on his side
    GE_BaseSupportVehicle* chopper = units().spawnSupportVehicle(BruntkeepAssets::instance()->revuriza_chopper,
                                                                 {hero.x() < 0.0f ? -edge : edge, 0.0f, 0.0f});
    if (!chopper) return;
    chopper->setTargetPosition(location);
    chopper->spawnerUnit = hero;
    chopper->supportTimer = duration;
}

// forces

GE_DynamicForce_ConstantField* GE_GameMap::spawnConstantFieldAtLocation(Vec3 location, GE_BaseUnit*,
                                                                        ENUM_FieldType kind) {
    FieldPool& pool = kind == ENUM_FieldType::disruption ? disruptionFields
                      : kind == ENUM_FieldType::quantum  ? quantumFields
                                                         : cloakingFields;
    if (pool.fields->numAvailable() == 0) addField(pool);  // a crowd of cultists needs more cloaks than usual
    auto* field = pool.fields->getAvailableObject<GE_DynamicForce_ConstantField>();
    if (!field) {
        logError("couldn't make GE_DynamicForce_ConstantField type: {}", nameOf(kind));
        return nullptr;
    }
    field->object().setPosition(location);
    field->fieldType = kind;
    field->updateNearbyUnits();
    return field;
}

GE_DynamicForce_BlastWave* GE_GameMap::spawnBlastWave(Vec3 location, ENUM_WaveType kind) {
    if (kind == ENUM_WaveType::teleport) {
        logError("spawnBlastWave > bad wave type: {}", nameOf(kind));
        return nullptr;
    }
    auto* wave =
        createTypedObjectFromPrefab<GE_DynamicForce_BlastWave>(BruntkeepAssets::instance()->dynForce_fluxShockwave);
    if (!wave) return nullptr;
    wave->setWaveType(kind);
    wave->object().setPosition(location);
    return wave;
}

void GE_GameMap::spreadFire(Vec3 position, float damage, float radius) {
    GE_DynamicForce_BlastWave* wave = spawnBlastWave(position, ENUM_WaveType::fire);
    if (!wave) return;
    wave->fireDMG = damage;
    wave->blastRadiusMax = radius;
}

void GE_GameMap::burnEnemiesAt(Vec3 position, float damage, float radius) {
    units().dealEnemySplashDamageAtLocation(position, {.fire = damage, .radius = radius, .affectAirUnits = false});
}

// things on the ground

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

// Pieces that burn whom they land on: the neighbours of the fallen.
void GE_GameMap::genExplosiveGibs(Vec3 position, int count, float damage) {
    constexpr float push = 0.35f;
    const auto& kinds = BruntkeepAssets::instance()->shrap_horror_meaty;
    if (kinds.empty()) return;
    for (; count > 0; --count) {
        auto* piece = createTypedObjectFromPrefab<GE_ExplodedShrap>(*RVTools::getRandomElementFromList(kinds));
        if (!piece) return;
        piece->object().setLayer(Layer("nonRenderShrap"));
        piece->isExplosive = true;
        piece->explosiveFireDMG = damage;
        piece->setForce(true, Vec3(MathLib::rsplit(), Random::uniform() + 0.8f, MathLib::rsplit()) * push);
        piece->object().setPosition(
            position + Vec3(MathLib::rsplit() * 10.0f, MathLib::rsplit() * 20.0f, MathLib::rsplit() * 10.0f));
        piece->object().setEuler(
            {Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f), Random::between(0.0f, 360.0f)});
        GE_FX_ExplosionEntrail& trail = GE_SubSys_FXManager::instance()->spawnExplosionEntrail(piece->object());
        trail.lifespan = 0.5f + 7.0f * Random::uniform();
        trail.useSmokeyPuffs = true;
    }
}
