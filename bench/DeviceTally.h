// Listens to what the engine tells the graphics device, and counts how much work that is, for each shader.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct DeviceWork {
    std::string shader;
    int draws = 0;
    int64_t triangles = 0;
    int64_t corners = 0;  // each once, however many triangles of a mesh share it
    // That were worked out, by the number of lamps that shine on them. What lay behind something else was left out.
    std::array<int64_t, 9> fragments{};
};

class DeviceTally {
public:
    DeviceTally();  // before the engine starts: shaders learn to count when they are compiled
    ~DeviceTally();
    DeviceTally(const DeviceTally&) = delete;
    DeviceTally& operator=(const DeviceTally&) = delete;

    std::vector<DeviceWork> take();  // since the last call
};
