// Layers sort objects for cameras and rays. They are known by name; there are at most 32.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

class Layer {
public:
    constexpr Layer() = default;            // "default"
    explicit Layer(std::string_view name);  // a new name takes the next free place

    std::string_view name() const;
    uint32_t bit() const { return 1u << index; }

    bool operator==(const Layer&) const = default;

private:
    uint8_t index = 0;
};

class LayerMask {
public:
    constexpr LayerMask() = default;
    LayerMask(Layer layer) : bits(layer.bit()) {}
    LayerMask(std::initializer_list<std::string_view> names);

    static constexpr LayerMask all() {
        LayerMask mask;
        mask.bits = ~0u;
        return mask;
    }

    void add(Layer layer) { bits |= layer.bit(); }
    bool has(Layer layer) const { return (bits & layer.bit()) != 0; }
    bool operator==(const LayerMask&) const = default;

private:
    uint32_t bits = 0;
};
