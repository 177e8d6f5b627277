// How menus show a hero's class.
#pragma once

#include <string>

#include "gamedata/kinds/HeroClasses.h"

std::string cellPortraitOf(ENUM_HeroClass heroClass);  // a sprite's name; "unknown", with a message, for no class
std::string classNameInCapitals(ENUM_HeroClass heroClass);
