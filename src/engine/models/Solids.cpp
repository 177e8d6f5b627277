/*
 * Builds bodies face by face, keeping one rule throughout: the cross product of a face's first two
 * edges points out of the body. Round bodies start as a profile that lathe turns into rings, and
 * tube sets rings along a path; addRings then joins the rings and closes the ends. Box relies on
 * addOutwards to put its corners in order, while plate first brings its outline into clockwise
 * order and fills it with trianglesOf. No state is kept between calls, and input too short to give
 * a body returns an empty list.
 */
#include "engine/models/Solids.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float halfTurn = std::numbers::pi_v<float>;

// Looks at the first three corners alone, so a face with four has to be flat. The length of the
// result depends on the size of the face; use its direction or sign only.
Vec3 normalOf(const Face& face) {
    return glm::cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]);
}

// For bodies without dents, around their centre.
void addOutwards(Solid& solid, Face face) {
    // The sum of the corners is enough, since only the sign of the product below counts. This
    // works because the body stands around the origin: the way from there to a face is then the
    // way out.
    Vec3 middle;
    for (int corner = 0; corner < face.count; ++corner) middle += face.corners[static_cast<size_t>(corner)];
    // Turns round only the corners in use. With all four, the unused one of a triangle would come
    // to the front.
    if (glm::dot(normalOf(face), middle) < 0.0f) std::reverse(face.corners.begin(), face.corners.begin() + face.count);
    solid.push_back(face);
}

void addQuad(Solid& solid, Vec3 a, Vec3 b, Vec3 c, Vec3 d, bool isEdge = false) {
    // Where a ring closes to a point, two corners are one.
    constexpr float same = 1e-6f;
    // The limit is held against a squared distance, so points closer than 0.001 count as one.
    const auto isSame = [](Vec3 one, Vec3 other) { return glm::dot(one - other, one - other) < same; };
    if (isSame(a, b))
        solid.push_back({.corners = {a, c, d}, .count = 3, .isEdge = isEdge});
    else if (isSame(c, d))
        solid.push_back({.corners = {a, b, c}, .count = 3, .isEdge = isEdge});
    else
        solid.push_back({.corners = {a, b, c, d}, .isEdge = isEdge});
}

using Ring = std::vector<Vec3>;

// Sides between rings that follow each other, and lids on the first and last. Seen along the way, rings run clockwise.
void addRings(Solid& solid, const std::vector<Ring>& rings, bool hasLids) {
    const auto addLid = [&](const Ring& ring, bool isFirst) {
        Vec3 middle;
        for (const Vec3& corner : ring) middle += corner / static_cast<float>(ring.size());
        // The first corner stands for the whole ring: if it lies within 0.001 of the middle, the
        // ring is a point and needs no lid. Rings without corners must not come here.
        if (glm::dot(ring.front() - middle, ring.front() - middle) < 1e-6f) return;
        for (size_t side = 0; side < ring.size(); ++side) {
            Vec3 from = ring[side], to = ring[(side + 1) % ring.size()];
            // The two lids look in opposite directions, so the first takes its corners the other
            // way round.
            if (isFirst) std::swap(from, to);
            solid.push_back({.corners = {middle, to, from}, .count = 3});
        }
    };
    if (hasLids) addLid(rings.front(), true);
    for (size_t level = 0; level + 1 < rings.size(); ++level) {
        const Ring &lower = rings[level], &upper = rings[level + 1];
        // The corner count of the lower ring is used for both, so all rings need equally many
        // corners, and corner n of one must belong to corner n of the next.
        for (size_t side = 0; side < lower.size(); ++side) {
            const size_t next = (side + 1) % lower.size();
            addQuad(solid, lower[side], upper[side], upper[next], lower[next]);
        }
    }
    if (hasLids) addLid(rings.back(), false);
}

// Adds up cross products from edge to edge. The sign tells the direction: with x to the right and
// y up, a clockwise outline is negative. The square (0,0), (0,1), (1,1), (1,0) gives -1.
float areaOf(std::span<const Vec2> outline) {
    float doubled = 0.0f;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 &from = outline[i], &to = outline[(i + 1) % outline.size()];
        doubled += from.x * to.y - to.x * from.y;
    }
    return doubled * 0.5f;
}

// Every point moves inwards by the same distance from both its edges. The outline runs clockwise.
std::vector<Vec2> inset(std::span<const Vec2> outline, float distance) {
    std::vector<Vec2> result;
    const auto inwards = [](Vec2 from, Vec2 to) {
        const Vec2 along = to - from;
        const float length = glm::length(along);
        // Two equal points in a row make an edge without direction. It adds nothing to the move,
        // where a division by its length would spoil the point.
        return length > 0.0f ? Vec2(along.y, -along.x) / length : Vec2(0.0f);
    };
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 before = outline[(i + outline.size() - 1) % outline.size()], here = outline[i];
        // Both directions have length 1. At a right angle their product is 0, so the point moves
        // the full distance along each. On a straight line it is 1, and the doubled direction is
        // halved again.
        const Vec2 one = inwards(before, here), other = inwards(here, outline[(i + 1) % outline.size()]);
        // A very sharp corner would shoot across the shape.
        result.push_back(here + (one + other) * (distance / std::max(1.0f + glm::dot(one, other), 0.3f)));
    }
    return result;
}

}  // namespace

namespace Solids {

Solid box(Vec3 size, float bevel, Vec2 taper) {
    const Vec3 half = glm::abs(size) * 0.5f;
    // A bevel beyond the smallest half would push the points of opposite sides past each other.
    bevel = std::clamp(bevel, 0.0f, std::min({half.x, half.y, half.z}));
    // Each corner of the box is three points: one on each face that meets there.
    const auto point = [&](int face, Vec3 signs) {
        // The point lies on the outer plane of its face and a bevel's width inside the other two.
        // For a size of 2 and a bevel of 0.1, the corner (1, 1, 1) gives (1, 0.9, 0.9) for the x
        // face and (0.9, 1, 0.9) for the y face.
        Vec3 place = signs * (half - bevel);
        place[face] = signs[face] * half[face];
        // Runs from 0 at the bottom to 1 at the top, measured at the point itself, so bevel points
        // stay on the slanted sides. A box without height gets no taper, which also avoids
        // dividing by zero.
        const float height = half.y > 0.0f ? place.y / half.y * 0.5f + 0.5f : 0.0f;
        place.x *= std::lerp(1.0f, taper.x, height);
        place.z *= std::lerp(1.0f, taper.y, height);
        return place;
    };
    Solid solid;
    for (int axis = 0; axis < 3; ++axis) {
        // Going round the axes this way, each pair of neighbouring axes comes up once. Two sides
        // with two edges each make 4 edges per axis, 12 in all, with none built twice.
        const int next = (axis + 1) % 3, last = (axis + 2) % 3;
        for (const float side : {-1.0f, 1.0f}) {
            const auto at = [&](int face, float first, float second, float third) {
                Vec3 signs;
                signs[axis] = first, signs[next] = second, signs[last] = third;
                return point(face, signs);
            };
            // The corners need only go round the face; addOutwards settles the direction.
            addOutwards(solid, {.corners = {at(axis, side, -1, -1), at(axis, side, 1, -1), at(axis, side, 1, 1),
                                            at(axis, side, -1, 1)}});
            if (bevel <= 0.0f) continue;
            for (const float other : {-1.0f, 1.0f})  // the edges along the last axis
                addOutwards(solid, {.corners = {at(axis, side, other, -1), at(next, side, other, -1),
                                                at(next, side, other, 1), at(axis, side, other, 1)},
                                    .isEdge = true});
        }
    }
    // Each triangle joins the three points of one corner. With 6 faces and 12 edges, these 8 make
    // 26 in a bevelled box, against 6 in a plain one.
    if (bevel > 0.0f)
        for (const float x : {-1.0f, 1.0f})
            for (const float y : {-1.0f, 1.0f})
                for (const float z : {-1.0f, 1.0f})
                    addOutwards(solid, {.corners = {point(0, {x, y, z}), point(1, {x, y, z}), point(2, {x, y, z})},
                                        .count = 3,
                                        .isEdge = true});
    return solid;
}

Solid lathe(std::span<const Vec2> profile, int sides) {
    Solid solid;
    if (profile.size() < 2) return solid;
    std::vector<Ring> rings;
    for (const Vec2& point : profile) {
        Ring& ring = rings.emplace_back();
        // The last side, from corner sides - 1 back to corner 0, has its middle at a quarter turn,
        // which is +z. With 4 sides the corners stand at 135, 225, 315 and 45 degrees. The count
        // must be at least 3 to enclose anything.
        for (int side = 0; side < sides; ++side) {
            // A flat side, not an edge, faces the front.
            const float angle =
                (static_cast<float>(side) + 0.5f) * 2.0f * halfTurn / static_cast<float>(sides) + halfTurn * 0.5f;
            ring.push_back({std::cos(angle) * point.x, point.y, std::sin(angle) * point.x});
        }
    }
    // A profile that ends where it began, such as that of a ring, is closed already; lids would
    // lie inside it. The comparison is exact.
    addRings(solid, rings, profile.front() != profile.back());
    return solid;
}

Solid cylinder(float radius, float topRadius, float height, float bevel, int sides) {
    const float half = std::abs(height) * 0.5f;
    bevel = std::clamp(bevel, 0.0f, half);
    std::vector<Vec2> profile;
    // For radius 1, height 2 and bevel 0.2 the profile is (0.8, -1), (1, -0.8), (1, 0.8), (0.8,
    // 1). A bevel wider than the radius ends in a point on the axis.
    if (bevel > 0.0f) profile.push_back({std::max(radius - bevel, 0.0f), -half});
    profile.push_back({radius, -half + bevel});
    profile.push_back({topRadius, half - bevel});
    if (bevel > 0.0f) profile.push_back({std::max(topRadius - bevel, 0.0f), half});
    return lathe(profile, sides);
}

Solid ball(Vec3 size, int sides, float from, float to) {
    const int levels = std::max(sides / 2, 2);
    // Turns a share of the height into an angle: 0 gives -90 degrees, 0.5 the equator, 1 gives
    // +90. Clamping keeps asin within its range. The start must be below the end, or the profile
    // runs downwards and the faces look inwards.
    const float lowest = std::asin(std::clamp(from * 2.0f - 1.0f, -1.0f, 1.0f));
    const float highest = std::asin(std::clamp(to * 2.0f - 1.0f, -1.0f, 1.0f));
    std::vector<Vec2> profile;
    for (int level = 0; level <= levels; ++level) {
        const float angle = std::lerp(lowest, highest, static_cast<float>(level) / static_cast<float>(levels));
        profile.push_back({std::cos(angle) * 0.5f, std::sin(angle) * 0.5f});
    }
    Solid solid = lathe(profile, sides);
    // The profile was that of a ball one unit across, so the size stretches it to full measure. A
    // part keeps its place in the whole ball: the upper half starts at y = 0. Sizes must be
    // positive to keep the corner order.
    for (Face& face : solid)
        for (Vec3& corner : face.corners) corner *= size;
    return solid;
}

Solid capsule(float radius, float length, int sides) {
    // Half the length between the caps. A length below two radii leaves none, and the result is a
    // ball of the given radius, longer than asked.
    const float straight = std::max(length * 0.5f - radius, 0.0f);
    const int levels = std::max(sides / 4, 1);
    std::vector<Vec2> profile;
    for (const float end : {-1.0f, 1.0f}) {
        for (int level = 0; level <= levels; ++level) {
            // The lower cap runs from its tip to the equator and the upper one back to a tip, so
            // heights rise throughout. With radius 1, length 6 and 8 sides they are -3, -2.71, -2,
            // 2, 2.71 and 3.
            const float share = static_cast<float>(end < 0.0f ? levels - level : level) / static_cast<float>(levels);
            const float angle = share * halfTurn * 0.5f;
            profile.push_back({std::cos(angle) * radius, end * (straight + std::sin(angle) * radius)});
        }
    }
    return lathe(profile, sides);
}

Solid plate(std::span<const Vec2> given, float depth, float bevel) {
    Solid solid;
    if (given.size() < 3) return solid;
    std::vector<Vec2> outline(given.begin(), given.end());
    // Both inset and the order of the faces below rely on a clockwise outline, so the caller may
    // give either direction.
    if (areaOf(outline) > 0.0f) std::ranges::reverse(outline);
    const float half = std::abs(depth) * 0.5f;
    bevel = std::clamp(bevel, 0.0f, half);
    // The inset outline has one point for each given one, in the same order. That is why lid[i]
    // and outline[i] can be joined below.
    const std::vector<Vec2> lid = bevel > 0.0f ? inset(outline, bevel) : outline;
    for (const auto& [a, b, c] : trianglesOf(lid)) {
        // Triangles keep the clockwise order of the outline, which looks towards -z. The lid on
        // the other side takes the same corners backwards.
        solid.push_back({.corners = {Vec3(lid[a], -half), Vec3(lid[b], -half), Vec3(lid[c], -half)}, .count = 3});
        solid.push_back({.corners = {Vec3(lid[c], half), Vec3(lid[b], half), Vec3(lid[a], half)}, .count = 3});
    }
    for (size_t i = 0; i < outline.size(); ++i) {
        const size_t next = (i + 1) % outline.size();
        const float edge = half - bevel;
        addQuad(solid, Vec3(outline[i], -edge), Vec3(outline[i], edge), Vec3(outline[next], edge),
                Vec3(outline[next], -edge));
        if (bevel <= 0.0f) continue;
        addQuad(solid, Vec3(lid[i], -half), Vec3(outline[i], -edge), Vec3(outline[next], -edge), Vec3(lid[next], -half),
                true);
        addQuad(solid, Vec3(outline[i], edge), Vec3(lid[i], half), Vec3(lid[next], half), Vec3(outline[next], edge),
                true);
    }
    return solid;
}

// Cuts off one ear after the other: a corner whose triangle holds no other point.
std::vector<std::array<size_t, 3>> trianglesOf(std::span<const Vec2> outline) {
    // Flips the sign for counter-clockwise outlines, so that a corner bending outwards gives a
    // negative product either way. The triangles keep the direction of the outline they came from.
    const float direction = areaOf(outline) > 0.0f ? -1.0f : 1.0f;
    const auto cross = [&](Vec2 a, Vec2 b) { return (a.x * b.y - a.y * b.x) * direction; };
    std::vector<size_t> left(outline.size());
    for (size_t i = 0; i < left.size(); ++i) left[i] = i;
    std::vector<std::array<size_t, 3>> triangles;
    // Counts the corners refused in a row. After a full round without an ear, which an outline
    // crossing itself can cause, the loop ends instead of going round for ever.
    for (size_t tries = 0, place = 0; left.size() > 3 && tries < left.size();) {
        const size_t a = left[(place + left.size() - 1) % left.size()], b = left[place % left.size()];
        const size_t c = left[(place + 1) % left.size()];
        const Vec2 &first = outline[a], &ear = outline[b], &last = outline[c];
        // An ear has to bend outwards and hold none of the remaining points; one on its border
        // counts as inside. In a clockwise square the first try takes corners 3, 0, 1, and 1, 2, 3
        // remain as the last triangle.
        const bool isEar = cross(ear - first, last - ear) < 0.0f && std::ranges::none_of(left, [&](size_t other) {
                               if (other == a || other == b || other == c) return false;
                               const Vec2& point = outline[other];
                               return cross(ear - first, point - first) <= 0.0f &&
                                      cross(last - ear, point - ear) <= 0.0f &&
                                      cross(first - last, point - last) <= 0.0f;
                           });
        if (isEar) {
            triangles.push_back({a, b, c});
            // Removing the tip closes the gap between its neighbours. Their angles have changed,
            // so corners refused before get another try.
            left.erase(left.begin() + static_cast<std::ptrdiff_t>(place % left.size()));
            tries = 0;
        } else {
            ++tries;
            ++place;
        }
    }
    if (left.size() >= 3) triangles.push_back({left[0], left[1], left[2]});
    return triangles;
}

Solid tube(std::span<const Vec3> path, std::span<const float> radii, int sides) {
    Solid solid;
    if (path.size() < 2 || radii.empty()) return solid;
    std::vector<Ring> rings;
    Quat facing;  // its y axis follows the path, with no more twist than the path has
    for (size_t i = 0; i < path.size(); ++i) {
        // At the first point there is no way before, and at the last none after; both give zero,
        // and the ring there faces along its only segment.
        const Vec3 before = normalizedOrZero(path[i] - path[i > 0 ? i - 1 : i]);
        const Vec3 after = normalizedOrZero(path[std::min(i + 1, path.size() - 1)] - path[i]);
        const Vec3 along = normalizedOrZero(before + after), current = facing * Vec3(0, 1, 0);
        if (along != Vec3(0.0f)) {
            const Vec3 axis = glm::cross(current, along);
            // The product and the cross product, normalized, make the shortest turn from the old
            // direction to the new. Applied on top of the last one, it keeps the rings from
            // twisting. Opposite directions leave nothing to normalize, so the next line puts a
            // fixed half turn in its place.
            facing = glm::normalize(Quat(1.0f + glm::dot(current, along), axis.x, axis.y, axis.z) * facing);
            if (glm::dot(current, along) < -0.9999f) facing = fromEuler({180, 0, 0});
        }
        // In a bend the ring is an ellipse, or the tube would be thinner there.
        const float widening = 1.0f / std::max(glm::dot(after == Vec3(0.0f) ? along : after, along), 0.5f);
        // The ring stays round and grows as a whole. In a bend of 90 degrees the product is 0.71,
        // the widening 1.41, and the radius grows by its root, 1.19. The floor of 0.5 limits
        // growth to 1.41. Where radii run out, the last one goes on.
        const float radius = radii[std::min(i, radii.size() - 1)] * std::sqrt(widening);
        Ring& ring = rings.emplace_back();
        for (int side = 0; side < sides; ++side) {
            const float angle = (static_cast<float>(side) + 0.5f) * 2.0f * halfTurn / static_cast<float>(sides);
            ring.push_back(path[i] + facing * Vec3(std::cos(angle) * radius, 0, std::sin(angle) * radius));
        }
    }
    addRings(solid, rings, true);
    return solid;
}

}  // namespace Solids
