#include "engine/math/Random.h"

namespace {

uint64_t forRules = 0x9e3779b97f4a7c15ull, forLooks = forRules;
int looksInProgress = 0;  // they call each other

// splitmix64: one addition and three mixes, good enough for everything but secrets
uint64_t next() {
    uint64_t mixed = (looksInProgress ? forLooks : forRules) += 0x9e3779b97f4a7c15ull;
    mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9ull;
    mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111ebull;
    return mixed ^ (mixed >> 31);
}

}  // namespace

namespace Random {

void seed(uint64_t value) { forRules = forLooks = value; }

ForLooks::ForLooks() { ++looksInProgress; }
ForLooks::~ForLooks() { --looksInProgress; }

float uniform() {
    constexpr uint32_t steps = (1u << 24) - 1;  // as fine as a float is just below 1
    return static_cast<float>(next() >> 40) / static_cast<float>(steps);
}

float between(float low, float high) { return low + (high - low) * uniform(); }

int below(int low, int high) {
    if (high <= low) return low;
    const uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
    return static_cast<int>(low + static_cast<int64_t>(((next() >> 32) * count) >> 32));
}

}  // namespace Random
