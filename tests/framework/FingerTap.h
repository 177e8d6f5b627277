// A tap as fingers of flesh make it: the tip rolls and trembles while it lies there, as in a touch list.
#pragma once

#include <fmt/format.h>

#include "engine/math/Math.h"
#include "engine/platform/TouchList.h"

constexpr float phoneDensity = 240.0f;  // of one with as few pixels as in most tests

template <class Game>  // whatever can run its frames
void tapLikeAFinger(Game& game, Vec2 pixel) {
    TouchList tap(fmt::format("0 tap {}px {}px", pixel.x, pixel.y), "tap");
    constexpr int frames = 6;
    for (int frame = 0; frame < frames; ++frame) {
        tap.play(frame);
        game.run(1);
    }
}
