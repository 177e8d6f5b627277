// A ring that grows from a point and acts once on each unit that it reaches.
//
// BattleField::spawnBlastWave makes one; whoever asked for it writes its strength right after.
#pragma once

#include "battle/core/units/UnitList.h"
#include "battle/field/BattleField.h"

struct WaveRule;

class GE_DynamicForce_BlastWave : public RVBaseObject {
public:
    void setWaveType(ENUM_WaveType kind);  // decides whom it can reach: those who are in the battle now
    void onStep() override;
    void fields(Fields& f) override;

    float blastRadiusMax = 1250.0f;  // of the ring; it acts within that / sqrt(2)
    float energyDMG = 0.0f, fireDMG = 0.0f;
    int effectRank = 1;           // of the status effects that it gives
    float effectDuration = 0.0f;  // seconds
    Ref<GE_BaseUnit> sourceUnit;  // lightning leaps from it

private:
    void reachUnits();
    void showRings();

    const WaveRule* rule = nullptr;
    UnitList _potentialTargets;  // not reached yet
    float _blastRadiusCurrent = 100.0f;
    Ref<SceneObject> mainBlast, subBlast;  // the outer and the inner ring
};
