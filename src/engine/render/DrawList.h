// What a view shows, in order, and neighbours that look alike joined. It knows no device.
//
// Small things are stretches of one long list of triangles; large meshes stay as they are, and a batch is a row of
// places to draw one at. All memory is kept from frame to frame.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Drawables.h"
#include "engine/render/View.h"

class DrawList {
public:
    struct Batch {
        const Material* material = nullptr;  // none for shadows, which all look alike
        Mesh* mesh = nullptr;                // none: a stretch of the triangles
        uint32_t first = 0, count = 0;       // corners in the list of triangles, or places
        bool isMirrored = false;             // its triangles are turned over
        bool isOutline = false;
        int lights = 0;     // that reach its triangles, see View
        uint64_t rank = 0;  // low ones are drawn first
        uint32_t meshVersion = 0;

        bool operator==(const Batch&) const = default;
    };
    struct Place {
        std::array<Vec4, 3> rows;  // of a matrix
        int lights = 0;            // that reach it

        bool operator==(const Place&) const = default;
    };

    void prepare(const View& view);  // of the drawables as they were refreshed last

    std::span<const Batch> batches() const { return joined; }
    std::span<const uint32_t> triangles() const { return {order.data(), orderLength}; }  // of the drawables' corners
    std::span<const Mesh::Corner> ownCorners() const { return facing; }  // of billboards; numbered after the others
    std::span<const Place> places() const { return instances; }

    // Whether it draws the same, as long as no material and none of the drawables' corners has changed.
    bool operator==(const DrawList& other) const {
        return joined == other.joined && instances == other.instances && facing == other.facing &&
               std::ranges::equal(triangles(), other.triangles());
    }

private:
    using Item = Drawables::Item;
    struct Key {
        uint64_t order;
        uint32_t slot;
    };
    struct Area {  // of a batch on the screen
        Vec2 low{1e30f}, high{-1e30f};
        uint32_t leader = 0;  // the batch that it is drawn with, or itself
        uint32_t first = 0, count = 0;

        bool touches(const Area& other) const;
        void add(const Area& other);
    };

    void choose(const View& view);
    void sort();
    void addQuad(const Item& item, bool isShadow);
    void add(const Item& item, const MeshRenderer& renderer, const View& view);
    Batch& batchFor(const Item& item, Mesh* mesh, bool isMirrored, bool isShadow);
    void addTriangles(const Item& item, const MeshRenderer& renderer);
    void addBillboards(const MeshRenderer& renderer, const View& view);
    void addPlace(const Affine& place, int lights);
    void addOutlines();
    void joinAcross(const View& view);
    Area areaOf(const Batch& batch, const View& view) const;
    uint32_t leaderFor(uint32_t index, const Area& area) const;

    std::vector<Key> keys, sortedKeys;
    std::vector<uint32_t> order;
    size_t orderLength = 0, longestOrder = 0;
    std::vector<Mesh::Corner> facing;
    std::vector<Batch> joined;
    std::vector<Place> instances;

    std::vector<Area> areas;
    std::vector<uint32_t> leaders;  // batches that others are drawn with, or could be
    std::vector<uint32_t> joinedOrder;
};
