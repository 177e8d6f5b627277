// When a careful player uses a hero's abilities, and on what.
#pragma once

#include "engine/math/Math.h"

class GE_BaseActiveAbility;
class GE_BaseHero;

void useAbility(GE_BaseActiveAbility& ability, Vec3 location);
void useAbilities(const GE_BaseHero& hero);
