/*
 * Builds the meshes of flat ground shapes when they are created: tiles with a mirrored margin,
 * painted rectangles and ponds with a curved shore. Each onCreate works out corners, places in the
 * picture and triangles from the shape's fields, then puts them into a new mesh. The fields must
 * therefore be set before, as a later change doesn't reach the mesh.
 */
#include "gamedata/levels/GroundShapes.h"

#include <array>

#include "engine/models/Solids.h"
#include "engine/scene/Fields.h"

namespace {

// A soft closed curve through all places.
std::vector<Vec2> rounded(const std::vector<Vec2>& places) {
    // A Catmull-Rom spline: each leg runs between two neighbouring places, and the ones before and
    // after bend it. The indices wrap around, which closes the curve; adding count before taking 1
    // keeps the unsigned index of leg 0 from running below zero.
    constexpr int steps = 6;  // from one place to the next
    std::vector<Vec2> curve;
    const size_t count = places.size();
    for (size_t leg = 0; leg < count; ++leg) {
        const Vec2 before = places[(leg + count - 1) % count], from = places[leg], to = places[(leg + 1) % count],
                   after = places[(leg + 2) % count];
        // At t = 0 the formula gives exactly the place the leg starts from. t = 1 is left out, as
        // the next leg begins there, so four places give 24 points and none twice.
        for (int step = 0; step < steps; ++step) {
            const float t = static_cast<float>(step) / steps;
            curve.push_back(0.5f * (2.0f * from + (to - before) * t +
                                    (2.0f * before - 5.0f * from + 4.0f * to - after) * t * t +
                                    (3.0f * from - before - 3.0f * to + after) * t * t * t));
        }
    }
    return curve;
}

}  // namespace

void GroundTile::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("margin", margin);
}

void GroundTile::onCreate() {
    // Lines from west to east (axis 0) and from south to north (1), each with its place in the picture.
    struct Line {
        float place, inPicture;
    };
    std::array<std::vector<Line>, 2> lines;
    for (const int axis : {0, 1}) {
        // With a margin of 100 to the east, the lines lie at -512, 512 and 612 and show 0, 1 and
        // about 0.902 of the picture: past the edge it runs backwards. With -100 a line at -612
        // shows 0.098 instead. Lines must be added in rising order, or the triangles below would
        // overlap and turn over.
        const float half = groundTileSize[axis] * 0.5f, beyond = margin[axis], mirrored = beyond / groundTileSize[axis];
        auto& across = lines[static_cast<size_t>(axis)];
        if (beyond < 0.0f) across.push_back({-half + beyond, -mirrored});
        across.push_back({-half, 0.0f});
        across.push_back({half, 1.0f});
        if (beyond > 0.0f) across.push_back({half + beyond, 1.0f - mirrored});
    }
    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    for (const Line& z : lines[1]) {
        for (const Line& x : lines[0]) {
            corners.emplace_back(x.place, 0, z.place);
            uvs.emplace_back(x.inPicture, z.inPicture);
        }
    }
    std::vector<uint16_t> triangles;
    const size_t columns = lines[0].size();
    for (size_t row = 1; row < lines[1].size(); ++row) {
        for (size_t column = 1; column < columns; ++column) {
            // Corners are numbered row by row from the south-west. In a tile without a margin the
            // only cell has northEast = 3 and southEast = 1, which gives the triangles 2, 3, 0 and
            // 3, 1, 0.
            const size_t northEast = row * columns + column, southEast = northEast - columns;
            for (const size_t corner : {northEast - 1, northEast, southEast - 1, northEast, southEast, southEast - 1})
                triangles.push_back(static_cast<uint16_t>(corner));
        }
    }
    mesh = Mesh::create();
    mesh->setVertices(corners);
    mesh->setUVs(uvs);
    mesh->setTriangles(triangles);
}

void GroundPicture::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("size", size);
    f("repeats", repeats);
}

void GroundPicture::onCreate() {
    const float x = size.x * 0.5f, z = size.y * 0.5f;
    mesh = Mesh::create();
    mesh->setVertices(std::array{Vec3(-x, 0, z), Vec3(x, 0, z), Vec3(-x, 0, -z), Vec3(x, 0, -z)});
    // A picture that doesn't repeat keeps away from its edges, or each would show the opposite one.
    constexpr float halfPixel = 0.5f / 2048.0f;  // of the smallest paintings
    const Vec2 edge(repeats == Vec2(1.0f) ? halfPixel : 0.0f), last = repeats - edge;
    // In the order of the corners above: north-west, north-east, south-west, south-east. The
    // largest v goes to the north, which puts the picture's upper edge there.
    mesh->setUVs(std::array{Vec2(edge.x, last.y), last, edge, Vec2(last.x, edge.y)});
    mesh->setTriangles(quadTriangles);
}

void GroundPond::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("shore", shore);
    f("pictureSize", pictureSize);
}

void GroundPond::onCreate() {
    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    std::vector<uint16_t> triangles;
    const std::vector<Vec2> curve = rounded(shore);
    for (const Vec2& place : curve) {
        corners.emplace_back(place.x, 0, place.y);
        // The picture is laid out from the place in the world, not from the pond's own middle, so
        // ponds with the same pictureSize agree where they meet. At x = 512 a corner at 256 gets
        // (256 + 512) / 512 = 1.5.
        uvs.push_back((place + Vec2(object().position().x, object().position().z)) / pictureSize);
    }
    // Indices have 16 bits and each place of the shore makes six corners, so a shore can have at
    // most 10922 places.
    for (const auto& triangle : Solids::trianglesOf(curve))
        for (const size_t corner : triangle) triangles.push_back(static_cast<uint16_t>(corner));
    mesh = Mesh::create();
    mesh->setVertices(corners);
    mesh->setUVs(uvs);
    mesh->setTriangles(triangles);
}
