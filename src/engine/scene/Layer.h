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
    LayerMask(Layer layer) : ownBits(layer.bit()) {}
    LayerMask(std::initializer_list<std::string_view> names);

    static constexpr LayerMask all() {
        LayerMask mask;
        mask.ownBits = ~0u;
        return mask;
    }

    void add(Layer layer) { ownBits |= layer.bit(); }
    void remove(LayerMask others) { ownBits &= ~others.ownBits; }
    bool has(Layer layer) const { return (ownBits & layer.bit()) != 0; }
    uint32_t bits() const { return ownBits; }
    bool overlaps(LayerMask other) const { return (ownBits & other.ownBits) != 0; }
    bool operator==(const LayerMask&) const = default;

private:
    uint32_t ownBits = 0;
};
