/*
 * Ties a unit's speed to its walking animation. findAnimator has to run first; until then, or
 * without an animator, pace gives 1 and the other calls do nothing.
 */
#include "battle/enemies/LegWork.h"

#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

void LegWork::fields(Fields& f) {
    f("useAltMove", useAltMove);
    f("moveAltName", moveAltName);
    f("moveAnimSpeed", moveAnimSpeed);
}

void LegWork::findAnimator(const SceneObject& unit) {
    anim = unit.get<Animator>();
    altMove = Animator::idOf("base." + moveAltName);
    if (anim && useAltMove) anim->setFlag("altmove", true);
}

float LegWork::pace() const {
    if (!anim || anim->isIn("base.move") || anim->isIn(altMove)) return 1.0f;
    // Halfway through the change into the walk this gives 0.33 + 0.385 = 0.715 of the speed.
    return 0.33f + 0.77f * anim->transitionProgress();
}

void LegWork::walk(float speedFactor) {
    if (!anim) return;
    setFlags(true, false);
    // A factor of 0.5 plays the legs at 0.75, a factor of 2 at 1.5.
    anim->speed = moveAnimSpeed * (1.0f + (speedFactor - 1.0f) * 0.5f);
}

void LegWork::setFlags(bool moving, bool attacking) {
    if (!anim) return;
    anim->setFlag("moving", moving);
    anim->setFlag("attacking", attacking);
}
