// Something that lives on the graphics device: a buffer, a texture, a program. It goes with its owner, unless the
// device went first.
#pragma once

#include <cstdint>
#include <utility>

class DeviceHandle {
public:
    enum class Kind { Buffer, Texture, Framebuffer, Renderbuffer, VertexArray, Program };

    DeviceHandle() = default;  // of nothing
    explicit DeviceHandle(Kind kind);
    ~DeviceHandle();
    DeviceHandle(DeviceHandle&& other) noexcept
        : kind(other.kind), name(std::exchange(other.name, 0)), device(other.device) {}
    DeviceHandle& operator=(DeviceHandle&& other) noexcept {
        std::swap(kind, other.kind);
        std::swap(name, other.name);
        std::swap(device, other.device);
        return *this;
    }

    uint32_t get() const { return name; }
    explicit operator bool() const { return name != 0 && device == current; }

    // The device that is there now, as a number; 0: none.
    static void deviceStarted();
    static void deviceStopped() { current = 0; }
    static bool hasDevice() { return current != 0; }

private:
    inline static uint32_t current = 0;

    Kind kind = Kind::Buffer;
    uint32_t name = 0;
    uint32_t device = 0;
};
