/*
 * Gathers solids into shared lists of corners and triangles, and keeps a rough box of each solid
 * for shading. Adding places the faces, smooths their normals and joins corners that look alike.
 * Finishing comes after the last solid, because the shade of a corner depends on all the others;
 * it either darkens the colours or lays a picture around the whole, and then hands the lists to a
 * mesh.
 */
#include "engine/models/Sculptor.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

constexpr float wornEdge = 1.18f;  // how much brighter a bevel is than its faces

// Not of length 1: it is twice as long as the face's area, so large faces weigh more when normals
// are summed. A flat square of 10 by 10 gives 100 + 100 = 200.
Vec3 weightedNormal(const Face& face) {
    // The longer diagonal's triangles may differ a little in a bent face; both count.
    const Vec3 one = glm::cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]);
    if (face.count == 3) return one;
    return one + glm::cross(face.corners[2] - face.corners[0], face.corners[3] - face.corners[0]);
}

// Red 0.5 becomes 0.59 on a bevel. Alpha stays as it is.
Color colorOf(const Face& face, const Paint& paint) {
    const float brightness = face.isEdge ? wornEdge : 1.0f;
    return {paint.color.r * brightness, paint.color.g * brightness, paint.color.b * brightness, paint.color.a};
}

struct Meeting {  // of several faces, at a place
    Vec3 place;
    std::vector<size_t> faces;
    std::vector<uint16_t> corners;  // that were made there
};

// Places less than 0.001 apart count as one, which takes up rounding between neighbouring faces.
// The reference is good only until the next call, which may grow the list.
Meeting& meetingAt(Vec3 place, std::vector<Meeting>& meetings) {
    const auto isHere = [&](const Meeting& meeting) {
        const Vec3 away = meeting.place - place;
        return glm::dot(away, away) < 1e-6f;
    };
    const auto found = std::ranges::find_if(meetings, isHere);
    return found == meetings.end() ? meetings.emplace_back(Meeting{place, {}, {}}) : *found;
}

}  // namespace

void Sculptor::add(const Solid& solid, const Affine& place, const Look& look) {
    // A mirrored placement turns the order of corners around, and with it the normals. Reversing
    // the corners turns them back outwards.
    const bool isMirrored = glm::determinant(place.basis) < 0.0f;
    std::vector<Face> faces = solid;
    std::vector<Vec3> normals, directions;
    std::vector<Meeting> meetings;
    Bounds bounds;
    for (size_t index = 0; index < faces.size(); ++index) {
        Face& face = faces[index];
        // Taken before the corners are moved, because the block below is measured in the solid's
        // own space.
        for (int i = 0; i < face.count; ++i) bounds.add(face.corners[static_cast<size_t>(i)]);
        for (Vec3& corner : face.corners) corner = place.point(corner);
        if (isMirrored) std::reverse(face.corners.begin(), face.corners.begin() + face.count);
        for (int i = 0; i < face.count; ++i) {
            std::vector<size_t>& here = meetingAt(face.corners[static_cast<size_t>(i)], meetings).faces;
            // Faces come in order, so looking at the last entry is enough to keep a face from
            // counting twice.
            if (here.empty() || here.back() != index) here.push_back(index);  // a side may have no length
        }
        normals.push_back(weightedNormal(face));
        directions.push_back(normalizedOrZero(normals.back()));
    }

    // A larger cosine means a flatter edge. For 50 degrees the limit is about 0.64: faces 36
    // degrees apart (0.81) are joined, those at a right angle (0) are not.
    const float flattest = std::cos(look.smoothBelow * radiansPerDegree);
    // Needs the normals and meetings of all faces, hence the separate loop before it. Angles are
    // compared by direction, but the sum takes the weighted normals.
    const auto normalAt = [&](size_t own, const Meeting& meeting) {
        if (look.smoothBelow <= 0.0f) return directions[own];
        Vec3 sum;
        for (const size_t face : meeting.faces)
            if (face == own || glm::dot(directions[own], directions[face]) >= flattest) sum += normals[face];
        return normalizedOrZero(sum);
    };
    // Faces share a corner where they look alike: each costs the graphics device as much as several pixels.
    const auto cornerAt = [&](size_t own, Vec3 position) {
        // Within about 0.8 degrees.
        constexpr float alike = 0.9999f;
        Meeting& meeting = meetingAt(position, meetings);
        const Color color = colorOf(faces[own], look.paint);
        const Vec3 normal = normalAt(own, meeting);
        for (const uint16_t known : meeting.corners)
            if (glm::dot(corners[known].normal, normal) > alike && corners[known].color == color) return known;
        // The number of this solid's block, which is added at the end. Each call must add exactly
        // one, or openness would skip the wrong block.
        corners.push_back({position, normal, color, {look.paint.shine, look.paint.glow}, blocks.size()});
        return meeting.corners.emplace_back(static_cast<uint16_t>(corners.size() - 1));
    };
    for (size_t index = 0; index < faces.size(); ++index) {
        const Face& face = faces[index];
        std::array<uint16_t, 4> numbers{};
        for (size_t i = 0; i < static_cast<size_t>(face.count); ++i) numbers[i] = cornerAt(index, face.corners[i]);
        // A fan from the first corner: four corners give 0 1 2 and 0 2 3.
        for (size_t i = 2; i < static_cast<size_t>(face.count); ++i)
            for (const size_t corner : {size_t{0}, i - 1, i}) triangles.push_back(numbers[corner]);
    }

    // With the middle of the box at zero, a point is inside when no coordinate is larger than half
    // the size. Negative halves put a tube's block far from everything, so it hides no light. A
    // scale of 2 on all axes has determinant 8 and gives size 2.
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
            // A corner lies within the bounds of its own solid, which would shade it everywhere.
            if (index == corner.solid) continue;
            const Block& block = blocks[index];
            // Distance to the box: the first term counts outside it, the second inside, where it
            // is then cut to 0.
            const Vec3 outside = glm::abs(block.toLocal.point(place)) - block.half;
            const float away = glm::length(glm::max(outside, Vec3(0.0f))) +
                               std::min(std::max({outside.x, outside.y, outside.z}), 0.0f);
            nearest = std::min(nearest, std::max(away, 0.0f) * block.size);
        }
        // If the nearest block is 1, 0 and 7 away at the three distances, the shares hidden are
        // 0.5, 1 and 0.5, which leaves an openness of 1/3.
        hidden += 1.0f - nearest / distance;
    }
    return 1.0f - hidden / static_cast<float>(std::size(reach));
}

// Call it once, since the colours are darkened in place. Even an enclosed corner keeps 0.35 of its
// light, and one with glow 1 keeps all of it.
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
    // Keeps a model without height from dividing by zero.
    const Vec3 size = glm::max(bounds.size(), Vec3(1e-3f));
    std::vector<bool> hasPlace(corners.size());
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
        float start = 0.0f;
        for (size_t i = first; i < first + 3; ++i) {
            Corner corner = corners[triangles[i]];
            const Vec3 place = corner.position - bounds.center();
            // In turns, from -0.5 to 0.5, with the seam on the side of -x.
            float around = std::atan2(place.z, place.x) * degreesPerRadian / 360.0f;
            if (i == first) start = around;
            // After a start of 0.45, a corner at -0.48 becomes 0.52. Without this the face would
            // run backwards through nearly the whole picture.
            around += std::round(start - around);  // a face across the seam goes on beyond it
            corner.finish = {around, (corner.position.y - bounds.low.y) / size.y};
            // The same position gives the same numbers except for whole turns, so only triangles
            // on different sides of the seam disagree. The later one gets a corner of its own.
            if (hasPlace[triangles[i]] && corners[triangles[i]].finish != corner.finish) {
                triangles[i] = static_cast<uint16_t>(corners.size());  // it lies on the seam
                corners.push_back(corner);
                hasPlace.push_back(true);
            } else {
                corners[triangles[i]] = corner;
                hasPlace[triangles[i]] = true;
            }
        }
    }
    return makeMesh();
}

// The lists run in step, since one number in the triangles picks from all of them.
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
