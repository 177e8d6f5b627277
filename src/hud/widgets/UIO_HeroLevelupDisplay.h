// In one row: a hero's portrait, how far he is to his next level, and what he has learned in this mission.
#pragma once

#include "framework/sprites/RVBaseObject.h"
#include "gamedata/player/HeroTeam.h"

class UIO_HeroLevelupDisplay : public RVBaseObject {
public:
    void initObject(const HeroRecord& hero);

private:
    HeroRecord _heroData;
};
