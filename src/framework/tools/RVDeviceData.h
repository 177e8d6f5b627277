// What the game knows of the screen it lies on.
#pragma once

class RVDeviceData {
public:
    static void init();  // at start-up, after loading, and when the resolution changes

    static float dpi() { return _dpi; }
    static bool isHD() { return _isHD; }                   // more than 252 dots per inch, now or at any time before
    static float physicalSize() { return _physicalSize; }  // diagonal in inches
    static float inputMultiplier() { return 1.0f; }
    static float deltaScale() { return 1.0f; }
    static float uiScale() { return 1.0f; }
    static float spriteScale() { return 1.0f; }

    // The interface is 768 units high; this is how many it is wide: 1024 on a 4:3 screen.
    static float ratioAdjustedBaseWidth() { return _ratioMultier * 1024.0f; }
    static float ratioAdjustedHalfWidth() { return ratioAdjustedBaseWidth() * 0.5f; }
    static float ratioMultier() { return _ratioMultier; }  // aspect ratio relative to 4:3
    static float ratioSurplusP() { return _ratioMultier - 1.0f; }

    static void reset();  // for tests

private:
    inline static float _physicalSize = 0.0f;
    inline static bool _isHD = false;
    inline static float _dpi = 72.0f;
    inline static float _ratioMultier = 0.0f;
};
