/*
 * Sways a chain of joints, each with its own slow nod and tilt, and bends the chain for a strike.
 * start() has to run before the first pose(), since it gives the waves their random phases and
 * speeds. pose() then moves the waves on by the frames passed and sets the local rotation of each
 * joint.
 */
#include "battle/effects/SwayingArm.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"

void SwayWave::start(float leastSpeed, float mostSpeed) {
    phase = MathLib::R360 * Random::uniform();
    speed = Random::between(leastSpeed, mostSpeed);
}

float SwayWave::step(float frames) {
    phase += speed * frames;
    return std::sin(phase);
}

void SwayingArm::fields(Fields& f) {
    constexpr std::array names = {"parentA", "parentB", "parentC", "parentD", "parentE",
                                  "parentF", "parentG", "parentH", "tip"};
    for (size_t index = 0; index < jointCount; ++index) f(names[index], joints[index]);
}

void SwayingArm::start() {
    for (auto* waves : {&nods, &tilts})
        for (SwayWave& wave : *waves) wave.start(0.0025f, 0.0125f);
}

void SwayingArm::pose(float frames, float looseness, float strike) {
    for (size_t index = 0; index < jointCount; ++index) {
        const auto place = static_cast<float>(index);
        // The swing grows along the chain, from 11 degrees at index 0 to 18 at index 2. A full
        // strike adds -4.8, 1.8 and 8.4 degrees to the first three, so the root leans back while
        // the rest curls forward.
        const float nod = nods[index].step(frames) * (11.0f + 3.5f * place) + (33.0f * place - 24.0f) * 0.2f * strike;
        const float tilt = tilts[index].step(frames) * (14.0f + 4.0f * place);
        // Checked after both waves have stepped, so a missing joint doesn't halt them.
        if (!joints[index]) continue;
        Quat rotation = fromEuler({nod * looseness, 0.0f, tilt * looseness});
        if (index + 1 == jointCount) rotation = slerp(rotation, {}, 0.5f * strike);
        joints[index]->setLocalRotation(slerp(rotation, {}, 0.2f));
    }
}
