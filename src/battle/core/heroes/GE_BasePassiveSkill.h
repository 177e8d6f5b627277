// A skill that changes its hero while he fights, without the player's doing. The rows and effects of all of them stand
// in combat/skills.
//
// It belongs to the hero's record: the hero, his clone and his model in a menu share one object.
#pragma once

#include "gamedata/kinds/GE_HeroSkill.h"

class GE_BaseHero;

class GE_BasePassiveSkill : public GE_HeroSkill {
public:
    bool hasOnGoingEffect = false;  // its first effect asks for the second one

    virtual void applyInitialEffect(GE_BaseHero&) {}  // once he has his gear
    virtual void applyOngoingEffect(GE_BaseHero&) {}  // each frame, before he attacks
};
