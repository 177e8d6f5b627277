// Enemies that bob above the ground, and weave as they follow their path.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"

// The body goes up and down below its unit.
struct Bobbing {
    float height = 0.0f, swing = 0.0f;
    float phase = 0.0f;

    void step(SceneObject* body);
};

class GE_Hoverer : public GE_BaseEnemy {
public:
    explicit GE_Hoverer(float height) : bobbing{.height = height, .swing = 20.0f} {}
    void init() override;
    void onStep() override;

protected:
    void drawNewOffset() override {}  // it keeps to its lane

    Ref<SceneObject> hoveringBody;

private:
    Bobbing bobbing;
    float swayX = 0.0f, swayZ = 0.0f;  // phases
    Vec3 lane;                         // beside the path, or a flock would be one lump
};

class GE_Helicrab : public GE_Hoverer {
public:
    GE_Helicrab() : GE_Hoverer(220.0f) {}
    void fields(Fields& f) override;
};

class GE_HelicrabPropeller : public Component {
public:
    void onStep() override;
    void fields(Fields& f) override;

    float speed = 500.0f;  // degrees a second
    bool useLocalSpace = true;
};

// Full of cods.
class GE_EnemySC_Puffalin : public GE_Hoverer {
public:
    GE_EnemySC_Puffalin() : GE_Hoverer(260.0f) {}
    void fields(Fields& f) override;

protected:
    Vec3 placeOfChild(float angle) const override;
};

class GE_Carrot : public GE_BaseEnemy {
public:
    void onStep() override;
    void fields(Fields& f) override;

private:
    Ref<SceneObject> carrotPivot;
    Bobbing bobbing{.height = 60.0f, .swing = 10.0f};
};
