#include "framework/sprites/RVDynamicMesh.h"

#include <cmath>

#include "framework/tools/RVTime.h"

void RVDynamicMesh::init(MeshRenderer& renderer) {
    mesh = renderer.mesh = Mesh::create();
    triangles.reserve(mostTriangles);
    corners.reserve(3 * mostTriangles);
    colors.reserve(3 * mostTriangles);
    for (size_t index = 0; index < 3 * mostTriangles; ++index) indices.push_back(static_cast<uint16_t>(index));
}

void RVDynamicMesh::addTriangle(const RVDynamicTriangle& triangle) {
    if (triangles.size() < mostTriangles) triangles.push_back(triangle);
}

void RVDynamicMesh::onStep() {
    if (!mesh || (triangles.empty() && corners.empty())) return;
    std::erase_if(triangles, [](const RVDynamicTriangle& triangle) { return triangle.lifespan <= 0.0f; });
    corners.clear();
    colors.clear();
    float fadeBy = 1.0f, fade = 1.0f;
    for (RVDynamicTriangle& triangle : triangles) {
        corners.insert(corners.end(), triangle.triangle.begin(), triangle.triangle.end());
        colors.insert(colors.end(), triangle.tColors.begin(), triangle.tColors.end());
        // By the power of the step, so that a pause keeps the colours and fast-forward fades as it should. Neighbours
        // belong to one line and fade alike.
        if (triangle.fadeBy != fadeBy) fade = std::pow(fadeBy = triangle.fadeBy, RVTime::deltaP);
        for (Color& color : triangle.tColors) color = color * fade;
        triangle.lifespan -= RVTime::deltaP;
    }
    mesh->setVertices(corners);
    mesh->setColors(colors);
    mesh->setTriangles(std::span(indices).first(corners.size()));
}
