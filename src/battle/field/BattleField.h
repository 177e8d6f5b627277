// What everybody in a battle asks of the map: money, the camera, the script, and things that are placed on the ground.
//
// Units, weapons and skills know the map by this. The map itself (battle/map) stands above them, since it creates them.
#pragma once

#include <array>
#include <string_view>

#include "driver/BattleMap.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "gamedata/missions/MissionBattle.h"

class GE_BaseActiveAbility;
class GE_BaseHero;
class GE_BaseSupportVehicle;
class GE_BaseUnit;
class GE_DynamicForce_BlastWave;
class GE_DynamicForce_ConstantField;
class GE_DynamicGroundRenderable;
class GE_groundTargetWarningBlip;
class GE_LandMine;

enum class ENUM_FieldType { cloak, enemyCloak, disruption, quantum };
constexpr auto enumNames(ENUM_FieldType) {
    return std::to_array<std::string_view>({"cloak", "enemyCloak", "disruption", "quantum"});
}
enum class ENUM_WaveType {
    energy,
    fire,
    shock,
    cripple,
    hack,
    shield,
    repairTowers,
    healHeroes,
    heroBerserk,
    enemyBerserk,
    teleport,
    antiReality,
};
constexpr auto enumNames(ENUM_WaveType) {
    return std::to_array<std::string_view>({"energy", "fire", "shock", "cripple", "hack", "shield", "repairTowers",
                                            "healHeroes", "heroBerserk", "enemyBerserk", "teleport", "antiReality"});
}

class BattleField : public BattleMap, public MissionBattle {
public:
    static BattleField* instance() { return current.get(); }  // none outside the game and its tests

    // economy
    virtual int buildMoney() const = 0;
    virtual void giveBuildMoney(int amount) = 0;  // the heroes' bonuses are added
    virtual void giveKillMoney(int amount) = 0;
    virtual void spendBuildMoney(int amount) = 0;
    virtual void giveXP(int xp) = 0;

    // camera
    virtual Camera& mapCamera() const = 0;
    virtual Light* mapLight() const = 0;  // the sun, if it shines
    virtual float zoom() const = 0;       // 0 far, 1 near
    virtual void setZoom(float zoom) = 0;
    virtual void shakeCamera(float amplitude) = 0;
    virtual void targetCameraOnUnit(const GE_BaseUnit& unit, float focus) = 0;
    virtual bool getGroundCoordinateFromScreenInput(Vec3 screen,
                                                    Vec3& ground) const = 0;  // false: it misses the ground

    // places
    virtual Vec3 getPositionOfNamedNode(std::string_view name) const = 0;
    virtual bool tutorialMode() const = 0;

    // what lies on the ground for good is painted into it
    virtual void setDebrisForBake(GE_DynamicGroundRenderable& debris) = 0;
    virtual int numGroundTextures() const = 0;

    // heroes
    virtual void initHeroBasics(GE_BaseHero& hero, Vec3 position) = 0;
    virtual void setSoldierDown(GE_BaseHero& hero) = 0;

    // What abilities, enemies and projectiles put on the map. A target is whoever stands under the screen position, or
    // else nearest to the location; without one the answer is false or none.
    virtual bool spawnLRMAtLocation(Vec3 location, Vec3 screen, GE_BaseHero* hero, float damage) = 0;
    virtual bool initiateSatCannon(Vec3 location, GE_BaseHero* hero, float lifespan) = 0;
    virtual GE_BaseSupportVehicle* spawnDefenderMineAtLocation(Vec3 location, GE_BaseHero* hero, Vec3 screen) = 0;
    virtual void spawnAirSupportAtLocation(Vec3 location, GE_BaseHero& hero, float duration) = 0;
    virtual void spawnBombStrikeAtLocation(Vec3 location, std::string_view type, int bombs) = 0;
    virtual void createRockethell(int rockets) = 0;
    virtual GE_LandMine* deployLandMine(Vec3 location) = 0;
    virtual GE_LandMine* deployFireMine(Vec3 location) = 0;
    virtual GE_DynamicForce_ConstantField* spawnConstantFieldAtLocation(Vec3 location, GE_BaseUnit* unit,
                                                                        ENUM_FieldType kind) = 0;
    virtual GE_DynamicForce_BlastWave* spawnBlastWave(Vec3 location, ENUM_WaveType kind) = 0;
    virtual GE_groundTargetWarningBlip* createGroundWarningBlipAtLocation(Vec3 position, bool useTimer) = 0;
    virtual void genExplosiveGibs(Vec3 position, int count, float damage) = 0;
    virtual void spreadFire(Vec3 position, float damage, float radius) = 0;     // a wave of it
    virtual void burnEnemiesAt(Vec3 position, float damage, float radius) = 0;  // who walks there

protected:
    inline static Ref<BattleField> current;
};
