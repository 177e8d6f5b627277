// What a view shows, ready to be drawn: in order, and neighbours that look alike joined. It knows no device.
//
// Small things (sprites, letters, particles) are moved to their places in the world here and become one long list of
// triangles, of which a batch is a stretch. Large meshes stay as they are, and a batch is a row of places to draw one at.
// All memory is kept from frame to frame.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Mesh.h"
#include "engine/render/View.h"

class Material;
class MeshRenderer;
struct Billboard;

class DrawList {
public:
    struct Batch {
        const Material* material = nullptr;  // none for shadows, which all look alike
        Mesh* mesh = nullptr;                // none: a stretch of the triangles
        uint32_t first = 0, count = 0;       // indices of triangles' corners, or places
        bool isMirrored = false;             // its triangles are turned over
        bool receivesShadows = false;
    };
    struct Place {
        std::array<Vec4, 3> rows;  // of a matrix
    };

    void gather();  // what is awake now; good for any number of views until something changes
    void prepare(const View& view);
    Bounds shadowedBounds(LayerMask layers) const;  // of what throws shadows and what catches them; empty without both

    std::span<const Batch> batches() const { return joined; }
    std::span<const Mesh::Corner> corners() const { return {streamed.data(), cornerCount}; }
    std::span<const uint32_t> indices() const { return {triangles.data(), indexCount}; }
    std::span<const Place> places() const { return instances; }

private:
    struct Item {
        const Affine* place;
        const MeshRenderer* renderer;
        Mesh* mesh;
        const Material* material;
        Vec3 center;
        uint16_t queue;
        Layer layer;
        bool isSmall;
    };
    struct Key {
        uint64_t order;
        uint32_t item;
    };

    struct Area {  // of a batch on the screen
        Vec2 low{1e30f}, high{-1e30f};
        uint32_t leader = 0;  // the batch that it is drawn with, or itself
        uint32_t firstIndex = 0, indexCount = 0;

        bool touches(const Area& other) const;
        void add(const Area& other);
    };

    void choose(const View& view);
    void sort();
    void reserve();
    Batch& batchFor(const Item& item, bool isShadow);
    void addTriangles(const Item& item);
    void addBillboards(const Item& item, const View& view);
    void addPlace(const Item& item);
    void joinAcross(const View& view);
    Area areaOf(const Batch& batch, const View& view) const;
    uint32_t leaderFor(uint32_t index, const Area& area) const;

    std::vector<Item> items;
    std::vector<Key> keys, sortedKeys;
    std::vector<Batch> joined;
    std::vector<Mesh::Corner> streamed;
    std::vector<uint32_t> triangles;
    size_t cornerCount = 0, indexCount = 0;
    std::vector<Place> instances;
    std::vector<Area> areas;
    std::vector<uint32_t> movedTriangles;
};
