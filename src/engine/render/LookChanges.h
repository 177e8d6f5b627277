// Counts every change of what materials and textures look like. Lists of what is to be drawn only name them.
#pragma once

#include <cstdint>

struct LookChanges {
    inline static uint64_t count = 0;
};
