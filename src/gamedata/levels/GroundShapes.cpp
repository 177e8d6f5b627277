#include "gamedata/levels/GroundShapes.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/scene/Fields.h"

namespace {

std::vector<Vec3> placesOf(const GE_EditorWayPoint* node) {
    std::vector<Vec3> places;
    for (; node; node = node->nextNode.get()) places.push_back(node->object().position());
    return places;
}

// A soft curve through all places.
std::vector<Vec3> rounded(const std::vector<Vec3>& places) {
    constexpr int steps = 12;  // from one place to the next
    const auto place = [&, last = std::ssize(places) - 1](std::ptrdiff_t index) {
        return places[static_cast<size_t>(std::clamp<std::ptrdiff_t>(index, 0, last))];
    };
    std::vector<Vec3> curve;
    for (std::ptrdiff_t leg = 0; leg < std::ssize(places) - 1; ++leg) {
        const Vec3 before = place(leg - 1), from = place(leg), to = place(leg + 1), after = place(leg + 2);
        for (int step = 0; step < steps; ++step) {
            const float t = static_cast<float>(step) / steps;
            curve.push_back(0.5f * (2.0f * from + (to - before) * t +
                                    (2.0f * before - 5.0f * from + 4.0f * to - after) * t * t +
                                    (3.0f * from - before - 3.0f * to + after) * t * t * t));
        }
    }
    curve.push_back(places.back());
    return curve;
}

}  // namespace

void GroundPicture::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("size", size);
    f("repeats", repeats);
}

void GroundPicture::onCreate() {
    const float x = size.x * 0.5f, z = size.y * 0.5f;
    mesh = Mesh::create();
    mesh->setVertices(std::array{Vec3(-x, 0, z), Vec3(x, 0, z), Vec3(-x, 0, -z), Vec3(x, 0, -z)});
    mesh->setUVs(std::array{Vec2(0, repeats.y), repeats, Vec2(0, 0), Vec2(repeats.x, 0)});
    mesh->setTriangles(quadTriangles);
}

void GroundRoad::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("firstNode", firstNode);
    f("width", width);
}

void GroundRoad::onCreate() {
    const std::vector<Vec3> places = placesOf(firstNode.get());
    if (places.size() < 2) return;
    const std::vector<Vec3> middle = rounded(places);
    const Affine toLocal = object().world().inverse();
    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    std::vector<uint16_t> triangles;
    float length = 0.0f;
    for (size_t index = 0; index < middle.size(); ++index) {
        const Vec3 before = middle[index > 0 ? index - 1 : 0], after = middle[std::min(index + 1, middle.size() - 1)];
        const Vec3 along = normalizedOrZero(after - before);
        const Vec3 right = Vec3(along.z, 0, -along.x) * (width * 0.5f);
        length += glm::length(middle[index] - before);
        for (const float side : {-1.0f, 1.0f}) {
            corners.push_back(toLocal.point(middle[index] + right * side));
            uvs.emplace_back(side * 0.5f + 0.5f, length / width);
        }
        if (index == 0) continue;
        const auto first = static_cast<uint16_t>(corners.size() - 4);  // left, right, and the same further on
        for (const int corner : {2, 3, 0, 3, 1, 0}) triangles.push_back(static_cast<uint16_t>(first + corner));
    }
    mesh = Mesh::create();
    mesh->setVertices(corners);
    mesh->setUVs(uvs);
    mesh->setTriangles(triangles);
}
