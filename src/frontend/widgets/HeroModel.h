// A hero as menus show him: dressed, armed and trained as his record says, but taking part in nothing.
#pragma once

#include "battle/core/heroes/GE_BaseHero.h"

// He stands at his parent's place, as large as in a battle. None, with a message, for a record without a class.
// Who is no member of the team has no gear yet.
GE_BaseHero* createHeroModel(RVBaseObject& parent, const HeroRecord& record);

// Stands him there, half turned to the player, and so large with all that he has on his head. The place is within his
// parent.
void poseHeroModel(GE_BaseHero& hero, Vec3 feet, float height);
