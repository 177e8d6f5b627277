/*
 * Builds a rectangle of its own for each picture, centred on the object, in one colour.
 */
#include "engine/models/PicturePlane.h"

#include <array>

#include "engine/scene/Fields.h"

void PicturePlane::fields(Fields& f) {
    MeshRenderer::fields(f);
    Vec2 size(10.0f);
    Color color;
    f("size", size);
    f("color", color);
    const Vec2 half = size * 0.5f;
    mesh = Mesh::create();
    // Size 60 by 40 gives x from -30 to 30 and y from -20 to 20. Texture coordinates follow the
    // same corner order.
    mesh->setVertices(std::array{Vec3(-half.x, half.y, 0), Vec3(half.x, half.y, 0), Vec3(-half.x, -half.y, 0),
                                 Vec3(half.x, -half.y, 0)});
    mesh->setUVs(std::array{Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(1, 0)});
    mesh->setTriangles(quadTriangles);
    mesh->setColor(color);
}
