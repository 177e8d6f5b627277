// Enemies that never circle the HQ: they run at it and burst.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/enemies/LegWork.h"

class GE_Exploder : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void setMovementDisplay() override;
    void conformAimToTurn() override;
    void doFeralBehaviour() override;

    float explosionDMG = 100.0f;  // to the HQ, as fire

protected:
    LegWork legs;
};

// Rolls along until somebody hurts it. Then it runs.
class GE_ChairBot : public GE_Exploder {
public:
    void init() override;
    void dealDamage(float damage, dmgType type, GE_BaseUnit* source) override;
    void setMovementDisplay() override {}

private:
    bool isCalm = true;
};

// Feeds on heroes nearby.
class GE_SentientEntrails : public GE_Exploder {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    float sapRange = 370.0f;
    Ref<SceneObject> body;

private:
    void sap(GE_BaseUnit& hero);

    float spin = 0.0f;  // degrees a frame
};
