// How a unit with legs moves: its animation sets the pace, so that no foot slides.
#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/scene/Ref.h"

class Fields;
class SceneObject;

struct LegWork {
    bool useAltMove = false;  // it has a walk of its own: the state "base." + moveAltName
    std::string moveAltName;
    float moveAnimSpeed = 1.0f;

    void fields(Fields& f);
    void findAnimator(const SceneObject& unit);

    float pace() const;            // share of its speed; less while it sets off
    void walk(float speedFactor);  // slowed and hastened legs, but not by the full factor
    void setFlags(bool moving, bool attacking);

    Ref<Animator> anim;  // none: it stands still as it moves

private:
    int altMove = -1;
};
