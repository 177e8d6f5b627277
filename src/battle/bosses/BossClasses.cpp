/*
 * Registers the three boss classes by name, so that the battle's list needs this one function and
 * not their headers.
 */
#include "battle/bosses/BossClasses.h"

#include "battle/bosses/GE_KrakenHead.h"
#include "battle/bosses/GE_KrakenTentacle.h"
#include "battle/bosses/GE_SharkBoss.h"
#include "engine/scene/Classes.h"

void registerBossClasses() {
    Classes::add<GE_KrakenHead>("GE_KrakenHead");
    Classes::add<GE_KrakenTentacle>("GE_KrakenTentacle");
    Classes::add<GE_SharkBoss>("GE_SharkBoss");
}
