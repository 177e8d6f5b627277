// An arm of nine joints that sways, the more the further out, and curls when it strikes.
#pragma once

#include <array>

#include "engine/scene/Ref.h"

class Fields;
class SceneObject;

// Goes back and forth without an end.
struct SwayWave {
    float phase = 0.0f;
    float speed = 0.0f;  // radians a frame

    void start(float leastSpeed, float mostSpeed);  // anywhere
    float step(float frames);                       // -1 to 1
};

class SwayingArm {
public:
    void fields(Fields& f);  // "parentA" to "parentH", and "tip"
    void start();
    SceneObject* root() const { return joints.front().get(); }

    // looseness: 0 is straight and still; strike: 1 bends its tip down to its victim
    void pose(float frames, float looseness, float strike);

private:
    static constexpr size_t jointCount = 9;
    std::array<Ref<SceneObject>, jointCount> joints;  // from the root to the tip
    std::array<SwayWave, jointCount> nods, tilts;
};
