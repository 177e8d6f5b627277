// A skill that the player fires from a hero's card: it may wait for a target, acts, and then cools off.
//
// It belongs to the hero's record and is lent to him for the battle, where it starts ready. Every ability's row and
// effect stand in combat/skills.
#pragma once

#include <string>

#include "engine/math/Math.h"
#include "gamedata/kinds/GE_HeroSkill.h"

class GE_BaseHero;

class GE_BaseActiveAbility : public GE_HeroSkill {
public:
    GE_BaseActiveAbility* asActiveAbility() override { return this; }

    Ref<GE_BaseHero> heroUnit;  // who uses it in this battle
    std::string preppedDescription = "Click to activate";  // shown while it waits for its target
    bool requiresTarget = false;
    bool activeEffectIsPrepped = false;  // armed: the next tap on the map is its target

    virtual void init() { cooloffTimer = _cooloffDuration; }  // as the battle begins
    virtual bool prepEffect();                                // arms it; armed already, it disarms. True once armed
    virtual void canclePrep() { activeEffectIsPrepped = false; }
    // The point on the ground, or the hero's place; and where the screen was touched. Every effect ends in this one.
    virtual void executeActiveEffect(Vec3 location, Vec3 screenPosition);
    virtual void activeUpdate();  // each frame while its hero lives

    float cooloffDuration() const { return _cooloffDuration; }  // seconds
    void setCooloffDuration(float seconds);                     // shortened by the hero's armour; it is ready then
    float timerP() const { return cooloffTimer / _cooloffDuration; }
    bool isReady() const { return cooloffTimer >= _cooloffDuration; }

protected:
    float _cooloffDuration = 60.0f;
    float cooloffTimer = 0.0f;  // since it was used
};
