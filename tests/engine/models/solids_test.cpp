/*
 * Checks the solid shapes by two properties that hold for any closed body: every edge is shared by
 * two faces that run along it in opposite directions, and the signed volume is about what geometry
 * predicts. The first finds holes and single turned faces, the second a body that is inside out as
 * a whole or has the wrong size.
 */
#include "engine/models/Solids.h"

#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <tuple>

namespace {

using Point = std::tuple<int, int, int>;
// Rounds to thousandths, so that corners which differ only by rounding errors become the same key:
// 0.49999 and 0.50001 both give 500.
Point pointOf(Vec3 corner) {
    const Vec3 fine = glm::round(corner * 1000.0f);
    return {int(fine.x), int(fine.y), int(fine.z)};
}

// A hole or a face turned inside out leaves an edge without its partner, which runs the other way.
int edgesWithoutPartner(const Solid& solid) {
    // An edge adds one for its own direction and takes one from the opposite direction, so a
    // matching pair leaves both at zero.
    std::map<std::pair<Point, Point>, int> edges;
    for (const Face& face : solid) {
        for (int i = 0; i < face.count; ++i) {
            const Point from = pointOf(face.corners[size_t(i)]),
                        to = pointOf(face.corners[size_t((i + 1) % face.count)]);
            // An edge shrunk to a point has no direction and needs no partner.
            if (from == to) continue;
            ++edges[{from, to}];
            --edges[{to, from}];
        }
    }
    int lonely = 0;
    // A lonely edge leaves +1 one way and -1 the other; counting only the positive one counts it
    // once.
    for (const auto& [edge, count] : edges) lonely += count > 0;
    return lonely;
}

// Positive when the faces look outwards.
float volumeOf(const Solid& solid) {
    // Each face is cut into triangles around its first corner, and each triangle forms a
    // tetrahedron with the origin. Those facing away from the origin add and the others subtract,
    // which leaves the enclosed volume.
    float volume = 0.0f;
    for (const Face& face : solid)
        for (size_t i = 2; i < size_t(face.count); ++i)
            volume += glm::dot(face.corners[0], glm::cross(face.corners[i - 1], face.corners[i])) / 6.0f;
    return volume;
}

TEST(Solids, AreClosedAndAsLargeAsTheyShouldBe) {
    using namespace Solids;
    // The hollow profile ends where it starts, so turning it gives a ring: an area of 4 carried
    // around a radius of 4 is about 100.5.
    const std::vector<Vec2> profile = {{4, -5}, {6, 0}, {0, 5}}, hollow = {{3, -1}, {5, -1}, {5, 1}, {3, 1}, {3, -1}};
    const std::vector<Vec2> claw = {{0, 0}, {10, 0}, {10, 10}, {7, 3}, {3, 3}, {0, 10}};  // with a dent
    const std::vector<Vec3> bend = {{0, 0, 0}, {0, 20, 0}, {20, 20, 0}, {20, 20, 20}};
    const std::vector<float> thin = {2.0f};
    // The tolerance covers what flat sides and bevels take away. The tapered box is 3 wide on
    // average, so 3 * 6 * 4 = 72; the plate has an area of 51 and a thickness of 2.
    const struct {
        std::string_view name;
        Solid solid;
        float volume, tolerance;
    } cases[] = {
        {"box", box({4, 5, 6}, 0, {1, 1}), 120, 0.01f},
        {"bevelled box", box({4, 5, 6}, 0.5f, {1, 1}), 115, 3},
        {"tapered box", box({4, 6, 4}, 0, {0.5f, 1}), 72, 0.01f},
        {"cylinder", cylinder(5, 5, 10, 0, 64), 785, 3},
        {"bevelled cone", cylinder(5, 0, 10, 1, 12), 250, 40},
        {"ball", ball({10, 10, 10}, 48, 0, 1), 523, 6},
        {"dome", ball({10, 10, 10}, 48, 0.5f, 1), 262, 4},
        {"capsule", capsule(2, 10, 32), 109, 3},
        {"lathe", lathe(profile, 12), 550, 120},
        {"tyre", lathe(hollow, 64), 100.5f, 1},
        {"plate with a dent", plate(claw, 2, 0), 102, 0.1f},
        {"bevelled plate", plate(claw, 2, 0.4f), 95, 6},
        {"bent tube", tube(bend, thin, 16), 735, 40},
    };
    for (const auto& [name, solid, volume, tolerance] : cases) {
        EXPECT_EQ(edgesWithoutPartner(solid), 0) << name;
        EXPECT_NEAR(volumeOf(solid), volume, tolerance) << name;
    }
}

}  // namespace
