// A cannon far above the battle: one ray after the other falls on the enemies that it was given.
#pragma once

#include "battle/core/units/UnitList.h"
#include "framework/sprites/RVBaseObject.h"

class GE_DynamicForce_SatCannon : public RVBaseObject {
public:
    void setTargetUnits(const UnitList& targets);
    void onStep() override;
    void fields(Fields& f) override;

    float lifeSpan = 30.0f;  // seconds left; a ray that falls still lands

private:
    void chooseTarget();
    void fallOn();
    void strike();
    void showBeam();

    UnitList _targetUnits;
    Ref<GE_BaseUnit> _currentTarget;
    size_t _targetIndex = 0;  // of the next one
    float shotTimer = 0.5f;   // seconds to the next ray
    bool _striking = false;
    Vec3 _strikeLocation;

    Ref<SceneObject> strikeObj;  // the ray
    Ref<SceneObject> groundObj;  // the mark that slides from target to target
    Ref<SceneObject> trailLine;  // what is left of the ray
    std::vector<Color> _trailColorsOriginal, _trailColorsCurrent;
    float _lineFade = 0.0f;
};
