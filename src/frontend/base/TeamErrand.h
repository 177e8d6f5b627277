// What another menu wants of the team screen: it is written here before "manageTeam" opens.
#pragma once

#include <string>

#include "gamedata/kinds/HeroClasses.h"

struct TeamErrand {
    // of a notice: whose page shall open, and what the shop's list shall show first
    inline static ENUM_HeroClass notificationClass = ENUM_HeroClass::UNUSED;
    inline static std::string notificationWeapon, notificationArmour;  // as their templates name them

    inline static int pendingHeroSwapSlot = -1;  // the place in the squad, 1 to 3, that the briefing wants changed
};
