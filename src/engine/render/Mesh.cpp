/*
 * Holds a mesh's geometry as separate lists and weaves them into interleaved corners only when
 * readyCorners asks for them. Setters that concern position, texture coordinates or colour raise a
 * flag for their part, and each setter takes a new number from a counter that all meshes share.
 * Several changes between two draws thus cost one conversion of the flagged parts. Order matters
 * for setColor and setAlpha, which work on the corners or colours held at that moment.
 */
#include "engine/render/Mesh.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <functional>
#include <utility>

namespace {

// Some meshes with thousands of corners are rewritten in every frame. Four corners at a time, their twelve numbers fill
// three registers; each place in these belongs to the same axis all along.
Bounds boundsOf(std::span<const Vec3> corners) {
    using Numbers [[gnu::vector_size(16)]] = float;
    constexpr size_t together = 4;
    Bounds bounds;
    std::array<Numbers, 3> low, high, next;
    low.fill(Numbers{} + bounds.low.x);
    high.fill(Numbers{} + bounds.high.x);
    // The lanes run x y z x, y z x y, z x y z. Up to three corners are left over for the plain
    // loop at the end.
    for (; corners.size() >= together; corners = corners.subspan(together)) {
        std::memcpy(next.data(), corners.data(), sizeof next);
        for (size_t part = 0; part < next.size(); ++part) {
            low[part] = next[part] < low[part] ? next[part] : low[part];
            high[part] = next[part] > high[part] ? next[part] : high[part];
        }
    }
    const auto lows = std::bit_cast<std::array<float, 12>>(low), highs = std::bit_cast<std::array<float, 12>>(high);
    for (size_t number = 0; number < lows.size(); number += 3)
        bounds.add(Bounds{{lows[number], lows[number + 1], lows[number + 2]},
                          {highs[number], highs[number + 1], highs[number + 2]}});
    for (const Vec3& corner : corners) bounds.add(corner);
    return bounds;
}

}  // namespace

// The copied pointer to the device buffers is dropped, or both meshes would write into the same
// ones.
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
    box = boundsOf(corners);
    middle = box.center();
    hasNewPlaces = true;
    changed();
}

void Mesh::setTriangles(std::span<const uint16_t> triangles) {
    indices.assign(triangles.begin(), triangles.end());
    // The same square in another order, such as 0 1 2 2 3 0, is no quad here and takes the way
    // through the vector.
    isQuad = std::ranges::equal(indices, quadTriangles);
    uint16_t last = 0;
    for (const uint16_t index : indices) last = std::max(last, index);
    // Triangles up to index 3 use four corners. Without the check, no triangles at all would count
    // as one.
    usedCorners = indices.empty() ? 0 : last + 1u;
    hasNewPlaces = hasNewUVs = hasNewTints = true;  // there may be more corners
    changed();
    // Has to follow changed(), which hands out the number that is noted here.
    triangleChanges = changes;
}

void Mesh::setUVs(std::span<const Vec2> uvs) {
    textureCorners.assign(uvs.begin(), uvs.end());
    hasNewUVs = true;
    changed();
}

void Mesh::setColors(std::span<const Color> colors) {
    tints.assign(colors.begin(), colors.end());
    hasNewTints = true;
    changed();
}

void Mesh::setAlpha(float alpha) {
    for (Color& tint : tints) tint.a = alpha;
    hasNewTints = true;
    changed();
}

void Mesh::setColor(const Color& color, bool keepAlpha) {
    // Corners that had no colour start with alpha 0, and keepAlpha leaves them at that.
    tints.resize(corners.size(), Color{0.0f, 0.0f, 0.0f, 0.0f});
    for (Color& tint : tints) tint = {color.r, color.g, color.b, keepAlpha ? tint.a : color.a};
    hasNewTints = true;
    changed();
}

void Mesh::setNormals(std::span<const Vec3> normals) {
    directions.assign(normals.begin(), normals.end());
    changed();
    normalChanges = changes;
}

void Mesh::makeReady() {
    readyChanges = changes;
    if (!isQuad) ready.resize(usedCorners);
    const std::span<Corner> to = isQuad ? std::span<Corner>(readyQuad) : ready;
    // A list that is too short is filled up, so no corner keeps old data: missing colours become
    // ~0u, opaque white.
    const auto fill = [&](const auto& from, auto Corner::*part, auto missing, const auto& convert) {
        const size_t known = std::min(to.size(), from.size());
        for (size_t i = 0; i < known; ++i) to[i].*part = convert(from[i]);
        for (size_t i = known; i < to.size(); ++i) to[i].*part = missing;
    };
    if (std::exchange(hasNewPlaces, false)) fill(corners, &Corner::position, Vec3(), std::identity());
    if (std::exchange(hasNewUVs, false)) fill(textureCorners, &Corner::uv, Vec2(), std::identity());
    if (std::exchange(hasNewTints, false)) fill(tints, &Corner::color, ~0u, packed);
}
