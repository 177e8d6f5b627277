/*
 * Ties ten turret classes to the text names under which the registry knows them. Each name repeats
 * the spelling of its C++ type, odd capitals included, so the two have to be kept alike by hand.
 */
#include "battle/towers/TurretClasses.h"

#include "battle/towers/HelpingTurrets.h"
#include "battle/towers/ShootingTurrets.h"
#include "engine/scene/Classes.h"

void registerTurretClasses() {
    Classes::add<GE_BaseTurret>("GE_BaseTurret");
    Classes::add<GE_TurretAABAttery>("GE_TurretAABAttery");
    Classes::add<GE_TurretDisruptorchet>("GE_TurretDisruptorchet");
    Classes::add<GE_TurretGatling>("GE_TurretGatling");
    Classes::add<GE_TurretHealthGun>("GE_TurretHealthGun");
    Classes::add<GE_TurretOmnicannon>("GE_TurretOmnicannon");
    Classes::add<GE_TurretPulseCannon>("GE_TurretPulseCannon");
    Classes::add<GE_TurretShieldEmitter>("GE_TurretShieldEmitter");
    Classes::add<GE_TurretShock>("GE_TurretShock");
    Classes::add<GE_TurretVelocadrone>("GE_TurretVelocadrone");
}
