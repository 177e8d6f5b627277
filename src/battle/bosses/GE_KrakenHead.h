// The Kraken's head. It peeks out of one of the map's pools, comes up in full to fight, and dives when it is hurt, to
// appear somewhere else. All the while it grows tentacles in the pools that are free.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "battle/bosses/DeathThroes.h"
#include "battle/bosses/Menace.h"
#include "battle/bosses/WaterLine.h"
#include "battle/effects/SwayingArm.h"

class GE_KrakenTentacle;

class GE_KrakenHead : public Menace {
public:
    enum class ENUM_krakenState { hiding, partial, full };

    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    bool isBoss() const override { return true; }
    void doFeralBehaviour() override {}  // it swims where nobody sees it

    bool isValidAggressionTarget() const override;
    bool canAttack() override;
    void setAttackDisplay(bool rewind) override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void killUnit(GE_BaseUnit* killedBy) override;

    ENUM_krakenState currentState() const { return state; }
    void switchState(ENUM_krakenState state);  // comes up in another pool when it has been hiding

private:
    using State = ENUM_krakenState;
    struct Pool {  // a place of the map
        std::string_view name;
        bool isTaken = false;
    };
    struct Arm {
        Ref<GE_KrakenTentacle> tentacle;
        size_t pool = 0;
    };

    // steps of a frame
    void swayBelts();
    void turnCores();
    void growAngrier();
    void stepState();
    void growTentacles();
    void dropHiddenTentacles();

    void enter(State newState);
    void moveBodyTo(float height, float share);
    void surfaceElsewhere();
    std::vector<size_t> freePools() const;

    State state = State::hiding;
    float secondsInState = 0.0f;
    float damageInState = 0.0f;
    float secondsOfFight = 0.0f;
    bool isInFinalForm = false;

    std::vector<Pool> pools;
    std::optional<size_t> ownPool;
    std::vector<Arm> arms;
    float secondsToTentacle = 0.0f;  // since the last one

    Ref<SceneObject> main;  // all of it that is seen
    struct Belt {
        Ref<SceneObject> ring;
        SwayWave nod, tilt;
    };
    std::array<Belt, 3> belts;
    struct Core {
        Ref<SceneObject> engine;
        float degrees = 0.0f;
    };
    std::array<Core, 3> cores;
    WaterLine water;
    DeathThroes throes;
};
