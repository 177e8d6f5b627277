/*
 * Registers classes that battles are made of, pairing each type with the string by which it is
 * asked for. Projectiles, turrets, weapons, bosses and enemies have registration functions of
 * their own, called from here; the others are added directly. One call of registerBattleClasses()
 * does it all, and it has to come before one of these names is looked up.
 */
#include "battle/BattleClasses.h"

#include "battle/bosses/BossClasses.h"
#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/heroes/GE_RepairGun.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/towers/GE_DelayedDeployment.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/units/GE_BaseSupportVehicle.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_LandMine.h"
#include "battle/effects/Explosions.h"
#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "battle/enemies/EnemyClasses.h"
#include "battle/heroes/GE_CashLoot.h"
#include "battle/heroes/GE_ScientistTentacle.h"
#include "battle/heroes/HeroClassUnits.h"
#include "battle/map/GE_GameMap.h"
#include "battle/towers/TurretClasses.h"
#include "battle/vehicles/GE_Chopper.h"
#include "battle/vehicles/GE_DefenderMine.h"
#include "combat/forces/GE_DynamicForce_BlastWave.h"
#include "combat/forces/GE_DynamicForce_ConstantField.h"
#include "combat/forces/GE_DynamicForce_SatCannon.h"
#include "combat/forces/MB_Spin.h"
#include "combat/projectiles/ProjectileClasses.h"
#include "combat/weapons/WeaponClasses.h"
#include "engine/scene/Classes.h"

// Each string repeats the name of its class to the letter, but the compiler can't compare the two.
// Whoever renames a class has to mind the string as well, since content that names the old one
// would no longer find it. A new class needs its declaration included above and a line in here.
void registerBattleClasses() {
    // A kind with a function of its own keeps its list there: a new boss, for example, goes into
    // registerBossClasses() and not into this function.
    registerProjectileClasses();
    registerTurretClasses();
    registerWeaponClasses();

    // the map and its managers
    Classes::add<GE_GameMap>("GE_GameMap");
    Classes::add<GE_SubSys_FXManager>("GE_SubSys_FXManager");
    Classes::add<GE_SubSys_MissionManager>("GE_SubSys_MissionManager");
    Classes::add<GE_SubSys_UnitManager>("GE_SubSys_UnitManager");

    // units
    registerBossClasses();
    registerEnemyClasses();
    // The base tower can be named itself, beside what registerTurretClasses() adds.
    Classes::add<GE_BaseTower>("GE_BaseTower");
    Classes::add<GE_RevuRizaHQ>("GE_RevuRizaHQ");
    // add() takes one type and one name at a time. Registering a base class doesn't bring in those
    // derived from it, so each hero has its own line.
    Classes::add<GE_Hero_Assault>("GE_Hero_Assault");
    Classes::add<GE_Hero_Bombardier>("GE_Hero_Bombardier");
    Classes::add<GE_Hero_Engineer>("GE_Hero_Engineer");
    Classes::add<GE_Hero_Recon>("GE_Hero_Recon");
    Classes::add<GE_Hero_Rocketeer>("GE_Hero_Rocketeer");
    Classes::add<GE_Hero_Saboteur>("GE_Hero_Saboteur");
    Classes::add<GE_Hero_Scientist>("GE_Hero_Scientist");
    Classes::add<GE_ScientistTentacle>("GE_ScientistTentacle");

    // vehicles; the plain one is the tank
    Classes::add<GE_BaseSupportVehicle>("GE_BaseSupportVehicle");
    Classes::add<GE_Chopper>("GE_Chopper");
    Classes::add<GE_DefenderMine>("GE_DefenderMine");
    // No header above is named after this class; its declaration comes in through one of the
    // others, as with several of the effects below.
    Classes::add<GE_Velocadrone>("GE_Velocadrone");

    // what they carry, and what flies
    Classes::add<GE_BaseArmour>("GE_BaseArmour");
    Classes::add<GE_CashLoot>("GE_CashLoot");
    Classes::add<GE_LandMine>("GE_LandMine");
    Classes::add<GE_RepairGun>("GE_RepairGun");

    // what acts on everybody around
    Classes::add<GE_DynamicForce_BlastWave>("GE_DynamicForce_BlastWave");
    Classes::add<GE_DynamicForce_ConstantField>("GE_DynamicForce_ConstantField");
    Classes::add<GE_DynamicForce_SatCannon>("GE_DynamicForce_SatCannon");
    Classes::add<MB_Spin>("MB_Spin");

    // what is only seen
    Classes::add<GE_DelayedDeployment>("GE_DelayedDeployment");
    Classes::add<GE_DynamicGroundRenderable>("GE_DynamicGroundRenderable");
    Classes::add<GE_ExplodedShrap>("GE_ExplodedShrap");
    Classes::add<GE_FX_BasicShield>("GE_FX_BasicShield");
    Classes::add<GE_FX_BlastWisp>("GE_FX_BlastWisp");
    Classes::add<GE_FX_EnergyDischargeLine>("GE_FX_EnergyDischargeLine");
    Classes::add<GE_FX_Explosion>("GE_FX_Explosion");
    Classes::add<GE_FX_ExplosionHemisphere>("GE_FX_ExplosionHemisphere");
    Classes::add<GE_FX_ExplosionParticle>("GE_FX_ExplosionParticle");
    Classes::add<GE_FX_FireBlob>("GE_FX_FireBlob");
    Classes::add<GE_FX_FluxReverser>("GE_FX_FluxReverser");
    Classes::add<GE_FX_GenericTimedAutoDestruct>("GE_FX_GenericTimedAutoDestruct");
    // A small letter follows the prefix here, and the string has to keep it.
    Classes::add<GE_groundTargetWarningBlip>("GE_groundTargetWarningBlip");
    Classes::add<GE_MovementLocatorNode>("GE_MovementLocatorNode");
    Classes::add<UIO_GroundTipMarker>("UIO_GroundTipMarker");
    Classes::add<UIO_HUDMapMarker>("UIO_HUDMapMarker");
    Classes::add<UIO_IncomingDeploymentMarker>("UIO_IncomingDeploymentMarker");
}
