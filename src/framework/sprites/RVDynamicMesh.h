// Draws a changing crowd of coloured, fading triangles in one mesh: tracer lines, sparks, discharges.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/MeshRenderer.h"

struct RVDynamicTriangle {
    std::array<Vec3, 3> triangle{};
    std::array<Color, 3> tColors{};
    float lifespan = 0.0f;  // in 60-per-second frames
    float fadeBy = 1.0f;    // factor of the colours per such frame
};

class RVDynamicMesh : public Component {
public:
    void init(MeshRenderer& renderer);                    // gives it a mesh of its own
    void addTriangle(const RVDynamicTriangle& triangle);  // dropped when the crowd is full
    int triangleCount() const { return static_cast<int>(fading.size()); }

    void onStep() override;

private:
    static constexpr size_t mostTriangles = 5999;

    struct Fading {
        float lifespan, fadeBy;
    };
    void dropFaded();

    std::shared_ptr<Mesh> mesh;
    std::vector<Fading> fading;  // one a triangle
    std::vector<Vec3> corners;   // three a triangle
    std::vector<Color> colors;
    std::vector<uint16_t> indices;
    bool isChanged = false;  // by triangles that came or went
};
