/*
 * Lays flat coloured shapes over a level, each a mesh on a scene object of its own. drawMarks
 * walks the waypoints and placements and hands their positions to line or ring, which work out
 * corners and triangles and pass them on to add. Nothing here takes the marks away again, so a
 * picture without them has to be taken before.
 */
#include "LevelMarks.h"

#include <array>
#include <cmath>

#include "engine/scene/Scene.h"

namespace {

constexpr Color green{0, 1, 0, 1}, yellow{1, 0.92156863f, 0.015686275f, 1}, red{1, 0, 0, 1}, black{0, 0, 0, 1};
constexpr Color cyan{0, 1, 1, 1}, grey{0.5f, 0.5f, 0.5f, 1}, white{1, 1, 1, 1}, magenta{1, 0, 1, 1};

// Path 1 is green and path 7 magenta; 0, negative numbers and 8 or more come out red, so no number
// in the level data reads past the array.
constexpr Color pathColor(int path) {
    constexpr std::array colors = {red, green, yellow, black, cyan, grey, white, magenta};
    return path > 0 && path < std::ssize(colors) ? colors[static_cast<size_t>(path)] : red;
}

constexpr float height = 20.0f;  // above the ground, so that marks are seen over everything flat

void add(const std::vector<Vec3>& corners, const std::vector<uint16_t>& triangles, const Color& color) {
    MeshRenderer& mark = SceneObject::create("mark").add<MeshRenderer>();
    mark.mesh = Mesh::create();
    mark.mesh->setVertices(corners);
    mark.mesh->setTriangles(triangles);
    mark.mesh->setColor(color);
    // Made at the first mark and shared by the later ones, which works because the colour is set
    // on each mesh and not on the material.
    static const auto material = [] {
        auto made = Material::named("mat_fx_colorgeo_NORM")->clone("mark");
        made->setQueue(5000);  // over everything
        return made;
    }();
    mark.material = material;
}

void line(Vec3 from, Vec3 to, const Color& color) {
    // The side is the direction turned a quarter within the ground: from x 0 to x 100 it is (0, 0,
    // -4), which makes a strip 8 wide. Two points in one place give a strip without width.
    const Vec3 along = normalizedOrZero(to - from), side = Vec3(along.z, 0, -along.x) * 4.0f, up(0, height, 0);
    add({from - side + up, from + side + up, to - side + up, to + side + up}, {0, 2, 1, 1, 2, 3}, color);
}

void ring(Vec3 middle, float radius, const Color& color) {
    constexpr int sides = 24;
    std::vector<Vec3> corners;
    std::vector<uint16_t> triangles;
    for (int side = 0; side < sides; ++side) {
        const float angle = 360.0f * radiansPerDegree * static_cast<float>(side) / sides;
        const Vec3 out(std::cos(angle), 0, std::sin(angle));
        corners.push_back(middle + out * radius + Vec3(0, height, 0));
        // Without the lower bound, a radius under 7 would put the inner corner on the opposite
        // side of the middle.
        corners.push_back(middle + out * std::max(radius - 7.0f, 0.0f) + Vec3(0, height, 0));
        // Outer corners have even numbers and inner ones odd. The remainder closes the ring: the
        // last side, 23, asks for corners 48 and 49 and gets 0 and 1.
        for (const int corner : {0, 1, 2, 1, 3, 2})
            triangles.push_back(static_cast<uint16_t>((side * 2 + corner) % (sides * 2)));
    }
    add(corners, triangles, color);
}

void ringChildren(const Ref<SceneObject>& parent, float radius, const Color& color) {
    if (!parent) return;
    for (const SceneObject* child : parent->children()) ring(child->position(), radius, color);
}

}  // namespace

void drawMarks(const GE_LevelArrangement& level) {
    for (const GE_EditorWayPoint* node : level.object().getAllBelow<GE_EditorWayPoint>()) {
        if (!node->nextNode) continue;
        const Vec3 from = node->object().position(), to = node->nextNode->object().position();
        line(from, to, pathColor(node->pathID));
        // On a stretch from x 0 to x 100 the ring sits at 82, so the path leads to the end that is
        // closer to it.
        ring(from + (to - from) * 0.82f, 10, pathColor(node->pathID));  // which way it goes
    }
    if (level.initialCameraTarget) ring(level.initialCameraTarget->position(), 25, cyan);
    ringChildren(level.namedPositionalNodesContainer, 50, yellow);
    ringChildren(level.towerPlacements, 70, {1.0f, 0.55f, 0.1f, 1.0f});
    ringChildren(level.heroPlacements, 30, white);
    if (level.hqPLacement) ring(level.hqPLacement->position(), 150, white);
}
