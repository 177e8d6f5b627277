#include "engine/render/Mesh.h"

#include <algorithm>

std::shared_ptr<Mesh> Mesh::clone() const {
    auto copy = std::make_shared<Mesh>(*this);
    copy->group = nextGroup();
    copy->onDevice = nullptr;
    return copy;
}

uint16_t Mesh::nextGroup() {
    static uint16_t last = 0;
    return ++last;
}

void Mesh::setVertices(std::span<const Vec3> vertices) {
    corners.assign(vertices.begin(), vertices.end());
    box = {};
    for (const Vec3& corner : corners) box.add(corner);
    middle = box.center();
    changed();
}

void Mesh::setTriangles(std::span<const uint16_t> triangles) {
    indices.assign(triangles.begin(), triangles.end());
    isQuad = std::ranges::equal(indices, quadTriangles);
    uint16_t last = 0;
    for (const uint16_t index : indices) last = std::max(last, index);
    usedCorners = indices.empty() ? 0 : last + 1u;
    changed();
}

void Mesh::setUVs(std::span<const Vec2> uvs) {
    textureCorners.assign(uvs.begin(), uvs.end());
    changed();
}

void Mesh::setColors(std::span<const Color> colors) {
    tints.assign(colors.begin(), colors.end());
    changed();
}

void Mesh::setAlpha(float alpha) {
    for (Color& tint : tints) tint.a = alpha;
    changed();
}

void Mesh::setColor(const Color& color, bool keepAlpha) {
    tints.resize(corners.size(), Color{0.0f, 0.0f, 0.0f, 0.0f});
    for (Color& tint : tints) tint = {color.r, color.g, color.b, keepAlpha ? tint.a : color.a};
    changed();
}

void Mesh::setNormals(std::span<const Vec3> normals) {
    directions.assign(normals.begin(), normals.end());
    changed();
}

void Mesh::computeNormals() {
    directions.assign(corners.size(), Vec3(0.0f));
    for (size_t first = 0; first + 2 < indices.size(); first += 3) {
        const uint16_t a = indices[first], b = indices[first + 1], c = indices[first + 2];
        if (std::max({a, b, c}) >= corners.size()) continue;
        // Not brought to length 1: a large triangle counts for more where several meet.
        const Vec3 normal = glm::cross(corners[b] - corners[a], corners[c] - corners[a]);
        for (const uint16_t corner : {a, b, c}) directions[corner] += normal;
    }
    for (Vec3& direction : directions) direction = normalizedOrZero(direction);
    changed();
}

void Mesh::makeReady() {
    readyChanges = changes;
    if (!isQuad) ready.resize(usedCorners);
    const std::span<Corner> to = isQuad ? std::span<Corner>(readyQuad) : ready;
    const size_t placed = std::min(to.size(), corners.size());
    for (size_t i = 0; i < placed; ++i) to[i].position = corners[i];
    for (size_t i = placed; i < to.size(); ++i) to[i].position = {};
    for (size_t i = 0; i < to.size(); ++i) to[i].uv = i < textureCorners.size() ? textureCorners[i] : Vec2();
    for (size_t i = 0; i < to.size(); ++i) to[i].color = i < tints.size() ? packed(tints[i]) : ~0u;
}
