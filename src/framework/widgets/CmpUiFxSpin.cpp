/*
 * Turns its object about the z axis, once in 1.2 seconds of game time.
 */
#include "framework/widgets/CmpUiFxSpin.h"

#include "framework/tools/RVTime.h"

void CmpUiFxSpin::onStep() {
    constexpr float degreesPerSecond = -300.0f;
    object().setRotation(fromEuler({0.0f, 0.0f, degreesPerSecond * RVTime::deltaTime}) * object().rotation());
}
