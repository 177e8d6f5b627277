// What the player knows by now, and may read about.
#pragma once

#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/kinds/HeroClasses.h"
#include "gamedata/kinds/TowerTable.h"

bool isKnown(ENUM_HeroClass heroClass);  // hired once
bool isKnown(const TowerKind& tower);    // he can build it
bool isKnown(const EnemyKind& enemy);    // he has met one
