// A button's body that blinks between its own colours and paler ones, as long as time runs.
#pragma once

#include <vector>

#include "framework/sprites/RVBaseObject.h"

class UIO_NextWaveBtn : public RVBaseObject {
public:
    void init() override;
    void setEnabledState();   // its own colours
    void setDisabledState();  // the paler ones
    void onStep() override;
    void fields(Fields& f) override;

private:
    void showAlpha(float share);

    std::vector<Ref<MeshRenderer>> dynamicColorMeshes;
    std::vector<std::vector<Color>> originalColors;  // of each of them
    bool isMuted = false;
    float frames = 0.0f;
};
