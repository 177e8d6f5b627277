// A ring that empties with a unit's health. As long as it follows none, it is full.
#pragma once

#include "battle/core/units/GE_BaseUnit.h"
#include "framework/sprites/UIO_FilledSprite.h"

class UIO_HQHealthBar : public RVBaseObject {
public:
    void build();
    void follow(GE_BaseUnit& unit) { followed = &unit; }
    void onStep() override;

private:
    std::optional<Ref<GE_BaseUnit>> followed;
    Ref<UIO_FilledSprite> _healthBar;
    float _healthDisplay = 1.0f;  // the share that is drawn
};
