// Spins a decoration.
#pragma once

#include "engine/scene/SceneObject.h"

class CmpUiFxSpin : public Component {
public:
    void onStep() override;
};
