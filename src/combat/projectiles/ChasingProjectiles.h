// They fly straight at their target, wherever it goes.
#pragma once

#include "battle/core/units/UnitList.h"
#include "battle/core/weapons/GE_BaseProjectile.h"

class ChasingProjectile : public GE_BaseProjectile {
public:
    void launch(const Launch& start) override;
    void onStep() override;

protected:
    virtual float unitsPerFrame() const = 0;  // of a 60-per-second clock

    Vec3 _targetLoc;  // last known
};

// Bleeds lightning into whoever stands around its target, and brings the rest of it there.
class GE_DisruptorBall : public ChasingProjectile {
public:
    void init() override;
    void launch(const Launch& start) override;
    void onStep() override;

protected:
    float unitsPerFrame() const override { return 40.0f; }
    void impact() override;

private:
    void touchNext();

    UnitList bystanders;
    size_t nextBystander = 0;
    float peripheralDMG = 0.0f;  // left for them; below 0 until its first step, when its launcher has set its damage
};

// Hurts its target alone.
class GE_EnergyPellet : public ChasingProjectile {
public:
    void onStep() override;

protected:
    float unitsPerFrame() const override { return 35.0f; }
    void impact() override;
};
