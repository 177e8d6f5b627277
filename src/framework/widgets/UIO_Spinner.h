// Turns while something takes its time, also while the game stands still.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class UIO_Spinner : public RVBaseObject {
public:
    float degreesPerSecond = 250.0f;  // clockwise

    void build(float size = 96.0f);  // its width and height

    void onStep() override;

private:
    Ref<RVBaseObject> wheel;
};
