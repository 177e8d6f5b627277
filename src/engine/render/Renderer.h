// Draws what the cameras see. Without a graphics device everything is still read, measured and sorted; only the calls
// to the device are missing.
#pragma once

#include "engine/render/Image.h"

class Renderer {
public:
    struct FrameCounts {  // of the last frame
        int drawCalls = 0;
        int quads = 0;
    };

    static bool start(void* (*findFunction)(const char* name));  // with a current GL context; false: too old, said why
    static void stop();
    static bool hasDevice();

    static void setScreenSize(int width, int height);  // in pixels
    static int screenWidth();
    static int screenHeight();
    static void setQuality(int level);  // 0 to 3: lights and shadows
    static int quality();

    static void drawFrame();  // every awake camera, in order
    static Image capture();   // the screen as it was drawn last
    static const FrameCounts& counts();
};
