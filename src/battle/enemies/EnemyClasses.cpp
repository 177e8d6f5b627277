/*
 * Ties class names to C++ types in the registry, so that templates can ask for a class by its
 * name. Besides the enemies it adds parts of them, such as a propeller, an arm and a weapon.
 */
#include "battle/enemies/EnemyClasses.h"

#include "battle/enemies/Cods.h"
#include "battle/enemies/Exploders.h"
#include "battle/enemies/FlyingSkull.h"
#include "battle/enemies/GE_Syringe.h"
#include "battle/enemies/Horrors.h"
#include "battle/enemies/Hoverers.h"
#include "battle/enemies/Shellfish.h"
#include "battle/enemies/Throwers.h"
#include "engine/scene/Classes.h"

// The text is written by hand beside its type, and the compiler doesn't compare the two. If a
// class is renamed, the text has to stay as the templates spell it. A type added here must be
// complete, hence the includes above; GE_Hoverer is left out, as it serves only as a base and has
// no default constructor.
void registerEnemyClasses() {
    Classes::add<GE_Blob>("GE_Blob");
    Classes::add<GE_Carrot>("GE_Carrot");
    Classes::add<GE_ChairBot>("GE_ChairBot");
    Classes::add<GE_Crabtaur>("GE_Crabtaur");
    Classes::add<GE_Cultist>("GE_Cultist");
    Classes::add<GE_DeathCod>("GE_DeathCod");
    Classes::add<GE_DrCod>("GE_DrCod");
    Classes::add<GE_EnemySC_FishTank>("GE_EnemySC_FishTank");
    Classes::add<GE_EnemySC_GunClam>("GE_EnemySC_GunClam");
    Classes::add<GE_EnemySC_Puffalin>("GE_EnemySC_Puffalin");
    Classes::add<GE_Exploder>("GE_Exploder");
    Classes::add<GE_FlyingSkull>("GE_FlyingSkull");
    Classes::add<GE_GenericHorrorUnit>("GE_GenericHorrorUnit");
    Classes::add<GE_GhostBot>("GE_GhostBot");
    Classes::add<GE_GhostTrain>("GE_GhostTrain");
    Classes::add<GE_HeadTenant>("GE_HeadTenant");
    Classes::add<GE_Helicrab>("GE_Helicrab");
    Classes::add<GE_HelicrabPropeller>("GE_HelicrabPropeller");
    Classes::add<GE_KaiserCrab>("GE_KaiserCrab");
    Classes::add<GE_MobilityButcher>("GE_MobilityButcher");
    Classes::add<GE_SentientEntrails>("GE_SentientEntrails");
    Classes::add<GE_Shanktopus>("GE_Shanktopus");
    Classes::add<GE_ShanktopusArm>("GE_ShanktopusArm");
    Classes::add<GE_Syringe>("GE_Syringe");
    Classes::add<GE_Thrower>("GE_Thrower");
    Classes::add<GE_Wartoise>("GE_Wartoise");
}
