// Turns a part of a template for as long as it is there, even while the game is paused.
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

class MB_Spin : public Component {
public:
    void onStep() override {
        if (spinObj) spinObj->setLocalRotation(spinObj->localRotation() * fromEuler(spinVec));
    }

    void fields(Fields& f) override {
        f("spinObj", spinObj);
        f("spinVec", spinVec);
    }

private:
    Ref<SceneObject> spinObj;
    Vec3 spinVec;  // degrees a frame
};
