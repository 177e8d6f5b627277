/*
 * Triangles live in parallel lists: entry i of the fade list owns corners and colours 3i to 3i+2,
 * so the lists must grow, shrink and move together. New ones are appended, and each step drops the
 * expired, sends the geometry if the set changed, sends the colours, and then ages and fades them
 * for the next step. Nothing is drawn before init has provided the mesh.
 */
#include "framework/sprites/RVDynamicMesh.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/tools/RVTime.h"

void RVDynamicMesh::init(MeshRenderer& renderer) {
    mesh = renderer.mesh = Mesh::create();
    fading.reserve(mostTriangles);
    corners.reserve(3 * mostTriangles);
    colors.reserve(3 * mostTriangles);
    // No two triangles share a corner, so the indices just count up and a step sends as many as it
    // has corners. The highest, 17996, fits 16 bits.
    for (size_t index = 0; index < 3 * mostTriangles; ++index) indices.push_back(static_cast<uint16_t>(index));
}

void RVDynamicMesh::addTriangle(const RVDynamicTriangle& triangle) {
    if (fading.size() == mostTriangles) return;
    fading.push_back({triangle.lifespan, triangle.fadeBy});
    corners.insert(corners.end(), triangle.triangle.begin(), triangle.triangle.end());
    colors.insert(colors.end(), triangle.tColors.begin(), triangle.tColors.end());
    isChanged = true;
}

void RVDynamicMesh::onStep() {
    if (!mesh || (fading.empty() && !isChanged)) return;
    dropFaded();
    if (std::exchange(isChanged, false)) {
        mesh->setVertices(corners);
        mesh->setTriangles(std::span(indices).first(corners.size()));
    }
    // Sent before the fading below, so a new triangle is first seen in its full colours.
    mesh->setColors(colors);

    float fadeBy = 1.0f, fade = 1.0f;
    for (size_t index = 0; index < fading.size(); ++index) {
        Fading& triangle = fading[index];
        triangle.lifespan -= RVTime::deltaP;
        // By the power of the step, so that a pause keeps the colours and fast-forward fades as it should. Neighbours
        // belong to one line and fade alike.
        if (triangle.fadeBy != fadeBy) fade = std::pow(fadeBy = triangle.fadeBy, RVTime::deltaP);
        for (size_t corner = 3 * index; corner < 3 * index + 3; ++corner) colors[corner] = colors[corner] * fade;
    }
}

void RVDynamicMesh::dropFaded() {
    size_t kept = 0;
    for (size_t index = 0; index < fading.size(); ++index) {
        if (fading[index].lifespan <= 0.0f) continue;
        // Survivors move down in order, which keeps the triangles of one line side by side.
        if (kept != index) {
            fading[kept] = fading[index];
            std::copy_n(&corners[3 * index], 3, &corners[3 * kept]);
            std::copy_n(&colors[3 * index], 3, &colors[3 * kept]);
        }
        ++kept;
    }
    isChanged |= kept != fading.size();
    fading.resize(kept);
    corners.resize(3 * kept);
    colors.resize(3 * kept);
}
