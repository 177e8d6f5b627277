// What one camera will draw. It is made ready before anything is drawn, so that a frame can be compared with the last.
#pragma once

#include <optional>

#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Lighting.h"

struct Shot {
    Texture* target = nullptr;  // none: the screen
    CameraClear clear = CameraClear::Color;
    Color background;
    ViewValues values;
    DrawList things;
    std::optional<Mat4> toSunsDevice;  // none: nothing throws a shadow here
    DrawList throwers;

    void prepare(const Camera& camera, int quality);  // after a refresh of the drawables

    bool operator==(const Shot&) const = default;
};
