// Triangles with texture coordinates and, optionally, a colour at each corner. May be rewritten every frame. Shared:
// several renderers can show one mesh, and it goes when nobody holds it any more.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Math.h"

class Mesh {
public:
    static std::shared_ptr<Mesh> create() { return std::make_shared<Mesh>(); }
    std::shared_ptr<Mesh> clone() const;

    void setVertices(std::span<const Vec3> vertices);  // bounds follow
    void setTriangles(std::span<const uint16_t> indices);  // three a triangle, clockwise as seen from the front
    void setUVs(std::span<const Vec2> uvs);                // v counts up from the lower edge of the texture
    void setColors(std::span<const Color> colors);
    void clearColors();  // "no colours" draws white
    void setAlpha(float alpha);  // of all corners that have colours
    void setNormals(std::span<const Vec3> normals);
    void computeNormals();
    void setColor(const Color& color, bool keepAlpha = false);  // of all corners

    std::span<const Vec3> vertices() const { return corners; }
    std::span<const uint16_t> triangles() const { return indices; }
    std::span<const Vec2> uvs() const { return textureCorners; }
    std::span<const Color> colors() const { return tints; }
    std::span<const Vec3> normals() const { return directions; }
    bool hasColors() const { return !tints.empty(); }
    const Bounds& bounds() const { return box; }

    uint32_t version() const { return changes; }  // moves on with every change

    struct Corner {  // as the device reads it
        Vec3 position;
        Vec2 uv;
        uint32_t color = ~0u;
    };

private:
    friend class DrawList;
    friend class MeshOnDevice;

    const std::vector<Corner>& readyCorners();
    void changed() { ++changes; }
    static uint16_t nextGroup();

    std::vector<Vec3> corners;
    std::vector<uint16_t> indices;
    std::vector<Vec2> textureCorners;
    std::vector<Color> tints;
    std::vector<Vec3> directions;
    Bounds box;
    uint32_t changes = 0;
    uint16_t group = nextGroup();  // large ones are drawn mesh by mesh

    std::vector<Corner> ready;  // made when it is drawn the first time after a change
    uint32_t readyChanges = ~0u;
    std::shared_ptr<class MeshOnDevice> onDevice;  // only of meshes too large to be sent each frame
};

uint32_t packed(const Color& color);  // a byte a channel, red first in memory
