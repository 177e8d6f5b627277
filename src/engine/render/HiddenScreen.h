// A screen that nobody sees: for captures, and for all frames where there is no window.
#pragma once

#include "engine/render/DeviceHandle.h"
#include "engine/render/Image.h"

class HiddenScreen {
public:
    void bind(int newWidth, int newHeight);  // to draw into it; its size in pixels
    Image read();                            // leaves it unbound

private:
    int width = 0, height = 0;
    DeviceHandle frame, color, depth;       // with several samples a pixel
    DeviceHandle smoothFrame, smoothColor;  // with one
};

// A context of OpenGL ES without any window, made current.
bool makeHiddenContext();
void dropHiddenContext();
