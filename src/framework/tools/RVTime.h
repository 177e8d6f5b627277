// The time steps of the current frame. The game driver writes them at the start of each frame; everything else reads.
#pragma once

struct RVTime {
    static constexpr float atStart = 0.016f;

    // game time
    inline static float deltaTime = atStart;          // seconds
    inline static float deltaTimeUnscaled = atStart;  // seconds without the time scale
    inline static float deltaP = atStart;             // frames of a 60-per-second clock
    inline static float delta50 = atStart;            // shares for easing towards a goal once a frame, at most 1
    inline static float delta25 = atStart;
    inline static float delta20 = atStart;
    inline static float delta10 = atStart;

    // for menus
    inline static float deltaTimeUI = atStart;
    inline static float deltaPUI = atStart;
    inline static float delta25UI = atStart;  // half of deltaPUI, whatever its name says

    static void reset() {  // for tests
        deltaTime = deltaTimeUnscaled = deltaP = delta50 = delta25 = delta20 = delta10 = atStart;
        deltaTimeUI = deltaPUI = delta25UI = atStart;
    }
};
