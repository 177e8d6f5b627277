/*
 * Runs a skill through arming, use and cooling off. The timer counts up: use sets it to zero,
 * activeUpdate fills it as far as the duration, and only then can prepEffect arm the skill again.
 */
#include "battle/core/heroes/GE_BaseActiveAbility.h"

#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "framework/tools/RVTime.h"
#include "platform/StoreServices.h"

bool GE_BaseActiveAbility::prepEffect() {
    if (!isReady()) return false;
    if (activeEffectIsPrepped)
        canclePrep();
    else
        activeEffectIsPrepped = true;
    return activeEffectIsPrepped;
}

void GE_BaseActiveAbility::executeActiveEffect(Vec3, Vec3) {
    Analytics::LogEvent("Game - Use Active Skill", {{"skill", skillName}});
    activeEffectIsPrepped = false;
    cooloffTimer = 0.0f;
    if (heroUnit) heroUnit->triggerUsePowerSound(*this);
}

void GE_BaseActiveAbility::activeUpdate() {
    cooloffTimer = std::min(cooloffTimer + RVTime::deltaTime, _cooloffDuration);
}

// With a modifier of 0.8, 60 seconds become 48. The modifier is read only now, so a later change
// needs another call.
void GE_BaseActiveAbility::setCooloffDuration(float seconds) {
    _cooloffDuration = heroUnit ? seconds * heroUnit->skillCooloffModifier : seconds;
    cooloffTimer = _cooloffDuration;
}
