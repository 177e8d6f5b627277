#include "engine/models/Sculptor.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float wornEdge = 1.18f;  // how much brighter a bevel is than its faces

Vec3 weightedNormal(const Face& face) {
    // The longer diagonal's triangles may differ a little in a bent face; both count.
    const Vec3 one = glm::cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]);
    if (face.count == 3) return one;
    return one + glm::cross(face.corners[2] - face.corners[0], face.corners[3] - face.corners[0]);
}

}  // namespace

void Sculptor::add(const Solid& solid, const Affine& place, const Look& look) {
    const Paint& paint = look.paint;
    const bool isMirrored = glm::determinant(place.basis) < 0.0f;
    std::vector<Face> faces = solid;
    std::vector<Vec3> normals, directions;
    Bounds bounds;
    for (Face& face : faces) {
        for (int i = 0; i < face.count; ++i) bounds.add(face.corners[static_cast<size_t>(i)]);
        for (Vec3& corner : face.corners) corner = place.point(corner);
        if (isMirrored) std::reverse(face.corners.begin(), face.corners.begin() + face.count);
        normals.push_back(weightedNormal(face));
        directions.push_back(normalizedOrZero(normals.back()));
    }

    const float flattest = std::cos(look.smoothBelow * radiansPerDegree);
    const auto normalAt = [&](size_t own, Vec3 corner) {
        Vec3 sum = normals[own];
        for (size_t other = 0; other < faces.size(); ++other) {
            if (other == own || glm::dot(directions[own], directions[other]) < flattest) continue;
            for (int i = 0; i < faces[other].count; ++i) {
                const Vec3 away = faces[other].corners[static_cast<size_t>(i)] - corner;
                if (glm::dot(away, away) < 1e-6f) {
                    sum += normals[other];
                    break;
                }
            }
        }
        return normalizedOrZero(sum);
    };

    for (size_t index = 0; index < faces.size(); ++index) {
        const Face& face = faces[index];
        const float brightness = face.isEdge ? wornEdge : 1.0f;
        const Color color{paint.color.r * brightness, paint.color.g * brightness, paint.color.b * brightness,
                          paint.color.a};
        const auto first = static_cast<uint16_t>(corners.size());
        for (int i = 0; i < face.count; ++i) {
            const Vec3 corner = face.corners[static_cast<size_t>(i)];
            const Vec3 normal = look.smoothBelow > 0.0f ? normalAt(index, corner) : directions[index];
            corners.push_back({corner, normal, color, {paint.shine, paint.glow}, blocks.size()});
        }
        for (int i = 2; i < face.count; ++i)
            for (const int corner : {0, i - 1, i}) triangles.push_back(static_cast<uint16_t>(first + corner));
    }

    const Affine toMiddle{Mat3(1.0f), -bounds.center()};
    blocks.push_back({.toLocal = toMiddle * place.inverse(),
                      .half = look.isCompact ? bounds.size() * 0.5f : Vec3(-1e6f),
                      .size = std::cbrt(std::abs(glm::determinant(place.basis)))});
}

// Looks from the corner into its direction, at three distances: what is nearer there than the open would be hides
// light.
float Sculptor::openness(const Corner& corner) const {
    constexpr float reach[] = {2.0f, 6.0f, 14.0f};  // in units of a battlefield
    float hidden = 0.0f;
    for (const float distance : reach) {
        const Vec3 place = corner.position + corner.normal * distance;
        float nearest = distance;
        for (size_t index = 0; index < blocks.size(); ++index) {
            if (index == corner.solid) continue;
            const Block& block = blocks[index];
            const Vec3 outside = glm::abs(block.toLocal.point(place)) - block.half;
            const float away = glm::length(glm::max(outside, Vec3(0.0f))) +
                               std::min(std::max({outside.x, outside.y, outside.z}), 0.0f);
            nearest = std::min(nearest, std::max(away, 0.0f) * block.size);
        }
        hidden += 1.0f - nearest / distance;
    }
    return 1.0f - hidden / static_cast<float>(std::size(reach));
}

std::shared_ptr<Mesh> Sculptor::finish() {
    for (Corner& corner : corners) {
        const float light = std::lerp(0.35f, 1.0f, std::max(openness(corner), corner.finish.y));
        corner.color = {corner.color.r * light, corner.color.g * light, corner.color.b * light, corner.color.a};
    }
    return makeMesh();
}

std::shared_ptr<Mesh> Sculptor::finishWrapped() {
    Bounds bounds;
    for (const Corner& corner : corners) bounds.add(corner.position);
    const Vec3 size = glm::max(bounds.size(), Vec3(1e-3f));
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
        float start = 0.0f;
        for (size_t i = first; i < first + 3; ++i) {
            Corner& corner = corners[triangles[i]];
            const Vec3 place = corner.position - bounds.center();
            float around = std::atan2(place.z, place.x) * degreesPerRadian / 360.0f;
            if (i == first) start = around;
            around += std::round(start - around);  // a face across the seam goes on beyond it
            corner.finish = {around, (corner.position.y - bounds.low.y) / size.y};
        }
    }
    return makeMesh();
}

std::shared_ptr<Mesh> Sculptor::makeMesh() const {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> finishes;
    std::vector<Color> colors;
    for (const Corner& corner : corners) {
        positions.push_back(corner.position);
        normals.push_back(corner.normal);
        finishes.push_back(corner.finish);
        colors.push_back(corner.color);
    }
    auto mesh = Mesh::create();
    mesh->setVertices(positions);
    mesh->setNormals(normals);
    mesh->setUVs(finishes);
    mesh->setColors(colors);
    mesh->setTriangles(triangles);
    return mesh;
}
