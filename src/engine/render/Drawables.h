// Everything awake that can be drawn, in the order in which it was made, with what views need to know of it.
//
// Small things (sprites, letters) have their corners moved to their places in the world here, once for all views. Most
// stay as they are from one frame to the next: only those that changed are looked at again.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Layer.h"

class Material;
class MeshRenderer;

inline bool operator==(const Mesh::Corner& a, const Mesh::Corner& b) {
    return a.position == b.position && a.color == b.color && a.uv == b.uv;
}

class Drawables {
public:
    enum class Form : uint8_t { Hidden, Quad, Small, Large, Billboards };

    struct Item {
        Vec3 center;
        uint32_t firstCorner;  // of quads and small ones
        const Material* material;
        uint16_t queue;
        Layer layer;
        Form form;
        bool castsShadows, receivesShadows;
    };

    static Drawables& instance() { return all; }

    void add(MeshRenderer& renderer);
    void remove(MeshRenderer& renderer);
    void refresh();  // what follows is good until something changes

    static bool isLarge(const Mesh& mesh, const Material& material);  // it has buffers of its own on the device
    Bounds shadowed(LayerMask layers) const;  // what throws shadows and what catches them; empty without both

    struct Entry {
        uint32_t serial;  // of equally far things the older one is drawn first
        uint32_t slot;
    };
    std::span<const Entry> inOrder() const { return entries; }
    const Item& item(uint32_t slot) const { return items[slot]; }
    const MeshRenderer& renderer(uint32_t slot) const { return *sources[slot].renderer; }
    const Bounds& bounds(uint32_t slot) const { return sources[slot].bounds; }  // in the world, of what takes light
    std::span<const Mesh::Corner> corners() const { return {placed.data(), cornerCount}; }
    uint32_t cornersVersion() const { return cornerChanges; }

private:
    static constexpr uint32_t none = ~0u;

    struct Source {  // as it was when its item was made
        MeshRenderer* renderer = nullptr;
        const Mesh* mesh = nullptr;
        uint32_t meshVersion = 0, materialLook = 0;
        uint32_t arrival = none;  // its place among the arriving
        uint16_t queue = 0;
        Bounds bounds;
    };

    static Drawables all;

    void settle();
    void numberAnew();
    bool isUnchanged(const Source& source, const Item& item) const;
    void update(uint32_t slot);

    std::vector<Entry> entries;  // by serial
    std::vector<Entry> arriving, merged;
    bool hasGaps = false;  // those that fell asleep leave an entry without a slot

    std::vector<Item> items;      // by slot
    std::vector<Source> sources;  // by slot
    std::vector<uint32_t> freeSlots;

    std::vector<Mesh::Corner> placed;  // four for each slot, then those of small things that are no quads
    size_t cornerCount = 0;
    uint32_t cornerChanges = 0;
};
