// The game's one source of random numbers; the same seed plays the same game.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace Random {

void seed(uint64_t value);

float uniform();                       // 0 to 1, both ends included
float between(float low, float high);  // both ends included
int below(int low, int high);          // low to high - 1; low when there is nothing between
inline int below(int high) { return below(0, high); }

template <class Value>
void shuffle(std::vector<Value>& list) {
    for (size_t left = list.size(); left > 1; --left)
        std::swap(list[left - 1], list[static_cast<size_t>(below(static_cast<int>(left)))]);
}

// While one lives, numbers come from a second source. What is only seen or heard must not change how a battle goes: how
// much of it there is depends on the player's settings, and on what earlier battles left in the pools.
class ForLooks {
public:
    ForLooks();
    ~ForLooks();
    ForLooks(const ForLooks&) = delete;
    ForLooks& operator=(const ForLooks&) = delete;
};

}  // namespace Random
