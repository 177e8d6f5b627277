// The time steps of the current frame. The game driver writes them at the start of each frame; everything else reads.
#pragma once

struct RVTime {
    // game time
    inline static float deltaTime = 0.016f;          // seconds
    inline static float deltaTimeUnscaled = 0.016f;  // seconds without the time scale
    inline static float deltaP = 0.016f;             // frames of a 60-per-second clock
    inline static float delta50 = 0.016f;            // shares for easing towards a goal once a frame, at most 1
    inline static float delta25 = 0.016f;
    inline static float delta20 = 0.016f;
    inline static float delta10 = 0.016f;

    // for menus
    inline static float deltaTimeUI = 0.016f;
    inline static float deltaPUI = 0.016f;
    inline static float delta25UI = 0.016f;  // half of deltaPUI, whatever its name says
};
