#include "combat/projectiles/ProjectileClasses.h"

#include "combat/projectiles/BallisticProjectiles.h"
#include "combat/projectiles/ChasingProjectiles.h"
#include "combat/projectiles/HomingProjectiles.h"
#include "engine/scene/Classes.h"

void registerProjectileClasses() {
    Classes::add<GE_AirToGroundRocket>("GE_AirToGroundRocket");
    Classes::add<GE_ClusterBombMain>("GE_ClusterBombMain");
    Classes::add<GE_ClusterBombSub>("GE_ClusterBombSub");
    Classes::add<GE_DisruptorBall>("GE_DisruptorBall");
    Classes::add<GE_EnergyPellet>("GE_EnergyPellet");
    Classes::add<GE_Grenade>("GE_Grenade");
    Classes::add<GE_LongRangeMissile>("GE_LongRangeMissile");
    Classes::add<GE_MortarShell>("GE_MortarShell");
    Classes::add<GE_ProjectileRocket>("GE_ProjectileRocket");
    Classes::add<GE_ProjectileStyxRocket>("GE_ProjectileStyxRocket");
}
