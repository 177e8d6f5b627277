// Everything that could be drawn now, in the order in which it was made.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

class MeshRenderer;

class AwakeRenderers {
public:
    struct Entry {
        uint32_t serial;
        MeshRenderer* renderer;
    };

    static void add(MeshRenderer& renderer);
    static void remove(MeshRenderer& renderer);
    static std::span<const Entry> all();  // good until the next add or remove
};
