// Enemies that throw: their weapon goes off in the middle of a swing, not when its magazine says so.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/enemies/LegWork.h"

class GE_Thrower : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void setAttackDisplay(bool rewind) override;
    void setIdleDisplay() override;
    void setMovementDisplay() override;
    void conformAimToTurn() override;
    bool canAttack() override;

    float launchDelay = 0.5f;                        // seconds from the swing to the throw
    float postThrowAnimationRecoverDuration = 3.0f;  // seconds before the next swing

protected:
    float secondsARound() const override;

private:
    LegWork legs;
    bool isArmed = true;
    float windUp = 0.0f;
    float recovery = 0.0f;  // seconds left
};

// Now and then he vanishes, and whoever walks with him.
class GE_Cultist : public GE_Thrower {
public:
    void onStep() override;

private:
    float sinceCloak = 0.0f;  // seconds
};
