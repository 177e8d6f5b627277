// Lets a trigger's sound come from where a path, such as a river, is nearest to the listener.
#pragma once

#include <vector>

#include "audio/SoundCueTrigger.h"

class SoundEmitterPath : public Component {
public:
    static Vec3 ClosestPointOnLine(Vec3 a, Vec3 b, Vec3 point);

    void onCreate() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    std::vector<Vec3> waypoints;   // in the world; by and by they are sorted, the nearest first
    Ref<SoundCueTrigger> trigger;  // of this object, or below it
};
