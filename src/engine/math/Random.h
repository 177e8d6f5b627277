// The game's one source of random numbers; the same seed plays the same game.
#pragma once

#include <cstdint>

namespace Random {

void seed(uint64_t value);

float uniform();                       // 0 to 1, both ends included
float between(float low, float high);  // both ends included
int below(int low, int high);          // low to high - 1; low when there is nothing between
inline int below(int high) { return below(0, high); }

}  // namespace Random
