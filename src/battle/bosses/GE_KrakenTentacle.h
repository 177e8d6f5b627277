// An arm of the Kraken. It can't be killed, only be made to sulk: then it sinks, and the head grows another one.
#pragma once

#include "battle/bosses/Menace.h"
#include "battle/bosses/WaterLine.h"
#include "battle/effects/SwayingArm.h"

class GE_KrakenTentacle : public Menace {
public:
    enum class ENUM_krakenTentacleState { hiding, full, attack };

    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void doFeralBehaviour() override {}  // it stays where it came up

    bool isValidAggressionTarget() const override;
    bool canAttack() override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;

    ENUM_krakenTentacleState currentState() const { return state; }
    void switchState(ENUM_krakenTentacleState state);
    void hideAndKill();
    bool isHidden() const;

private:
    using State = ENUM_krakenTentacleState;
    float depth() const;
    void moveTo(float height, float share);
    void stepState();

    State state = State::full;
    float secondsInState = 0.0f;  // some pass faster
    float damageInState = 0.0f;
    bool diesBelow = false;

    SwayingArm arm;
    float straightness = 1.0f;  // 0: sways freely
    float strike = 0.0f;        // 1: curled down to its victim
    WaterLine water;
};
