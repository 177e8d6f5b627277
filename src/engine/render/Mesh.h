// Triangles with texture coordinates and, optionally, a colour at each corner. May be rewritten every frame. Shared:
// several renderers can show one mesh, and it goes when nobody holds it any more.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Math.h"

class Mesh {
public:
    static std::shared_ptr<Mesh> create() { return std::make_shared<Mesh>(); }
    std::shared_ptr<Mesh> clone() const;

    void setVertices(std::span<const Vec3> vertices);      // bounds follow
    void setTriangles(std::span<const uint16_t> indices);  // three a triangle, clockwise as seen from the front
    void setUVs(std::span<const Vec2> uvs);                // v counts up from the lower edge of the texture
    void setColors(std::span<const Color> colors);         // none at all: it is drawn white
    void setAlpha(float alpha);                            // of all corners that have colours
    void setNormals(std::span<const Vec3> normals);
    void setColor(const Color& color, bool keepAlpha = false);  // of all corners

    std::span<const Vec3> vertices() const { return corners; }
    std::span<const uint16_t> triangles() const { return indices; }
    std::span<const Vec2> uvs() const { return textureCorners; }
    std::span<const Color> colors() const { return tints; }
    std::span<const Vec3> normals() const { return directions; }
    bool hasColors() const { return !tints.empty(); }
    const Bounds& bounds() const { return box; }

    uint32_t version() const { return changes; }  // another with every change, and for every mesh

    struct Corner {  // as the device reads it
        Vec3 position;
        uint32_t color = ~0u;
        Vec2 uv;
    };

private:
    friend class Drawables;
    friend class DrawList;
    friend class MeshOnDevice;

    std::span<const Corner> readyCorners();
    void makeReady();
    void changed() { changes = ++allChanges; }
    static uint16_t nextGroup();

    inline static uint32_t allChanges = 0;

    // What is read for each sprite in each frame stands together.
    uint32_t changes = 0;
    uint32_t triangleChanges = 0, normalChanges = 0;  // as of the last one that concerned them
    uint32_t readyChanges = ~0u;   // corners are made ready when they are drawn the first time after a change
    uint32_t usedCorners = 0;      // by its triangles: one that is rewritten every frame may hold more
    bool hasNewPlaces = true, hasNewUVs = true, hasNewTints = true;  // since then; seldom all three
    uint16_t group = nextGroup();  // large meshes are drawn one kind after the other
    bool isQuad = false;           // four corners, with the triangles 0 1 2 and 1 3 2
    Vec3 middle;                   // of the bounds
    std::array<Corner, 4> readyQuad;
    std::vector<Corner> ready;  // if it is no quad

    Bounds box;
    std::vector<Vec3> corners;
    std::vector<uint16_t> indices;
    std::vector<Vec2> textureCorners;
    std::vector<Color> tints;
    std::vector<Vec3> directions;
    std::shared_ptr<class MeshOnDevice> onDevice;  // of large ones
};

inline std::span<const Mesh::Corner> Mesh::readyCorners() {
    if (readyChanges != changes) makeReady();
    return isQuad ? std::span<const Corner>(readyQuad) : ready;
}

constexpr std::array<uint16_t, 6> quadTriangles = {0, 1, 2, 1, 3, 2};

// A byte a channel, red first in memory.
inline uint32_t packed(const Color& color) {
    using Channels [[gnu::vector_size(16)]] = float;
    using Bytes [[gnu::vector_size(16)]] = int32_t;
    Channels channels{color.r, color.g, color.b, color.a};
    channels = channels > 0.0f ? channels : Channels{};
    channels = channels < 1.0f ? channels : Channels{} + 1.0f;
    const Bytes bytes = __builtin_convertvector(channels * 255.0f + 0.5f, Bytes);
    return static_cast<uint32_t>(bytes[0] | bytes[1] << 8 | bytes[2] << 16) | static_cast<uint32_t>(bytes[3]) << 24;
}
