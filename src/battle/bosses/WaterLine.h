// Where something from below breaks the water: a splash when it comes and when it goes, and foam in between.
#pragma once

#include "engine/scene/Ref.h"

class Fields;
class SceneObject;

class WaterLine {
public:
    void fields(Fields& f);
    void step(bool isBroken);

private:
    Ref<SceneObject> foam, splash;
};
