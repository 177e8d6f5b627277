/*
 * Keeps the centre and size of a box in its object's space and turns them into a cube in the
 * world. Enabling the collider enters it in RayBoxes and BodyWorld; later changes only mark it
 * there, and RayBoxes asks for the cube again when a ray needs it.
 */
#include "engine/physics/BoxCollider.h"

#include <cmath>

#include "engine/physics/BodyWorld.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/RayBoxes.h"
#include "engine/scene/Fields.h"

BoxCollider::BoxCollider() = default;
BoxCollider::~BoxCollider() = default;

void BoxCollider::setCenter(Vec3 center) {
    ownCenter = center;
    // Zero tells that the shape made for the body no longer fits.
    scaleInBody = {};
    noteChange();
}

void BoxCollider::setSize(Vec3 size) {
    ownSize = size;
    scaleInBody = {};
    noteChange();
}

std::optional<Affine> BoxCollider::cubeToWorld() const {
    constexpr float thinnest = 1e-3f;
    const Affine& world = object().world();
    Affine cube{world.basis, world.point(ownCenter)};
    int flatAxis = -1;
    for (int axis = 0; axis < 3; ++axis) {
        // Half the size, as the cube spans two units: size 2 under scale 3 gives an axis of length
        // 3.
        cube.basis[axis] *= ownSize[axis] * 0.5f;
        const float squared = glm::dot(cube.basis[axis], cube.basis[axis]);
        if (!std::isfinite(squared + cube.origin[axis])) return std::nullopt;
        if (squared > thinnest * thinnest) continue;
        // A second thin axis leaves only a line or a point.
        if (flatAxis >= 0) return std::nullopt;
        flatAxis = axis;
    }
    if (flatAxis >= 0) {
        const Vec3 across = glm::cross(cube.basis[(flatAxis + 1) % 3], cube.basis[(flatAxis + 2) % 3]);
        cube.basis[flatAxis] = normalizedOrZero(across) * thinnest;
    }
    return cube;
}

void BoxCollider::onEnable() {
    RayBoxes::instance().add(*this);
    BodyWorld::instance().add(*this);
}

void BoxCollider::onDisable() {
    RayBoxes::instance().remove(*this);
    BodyWorld::instance().remove(*this);
}

void BoxCollider::onMoved() { noteChange(); }

void BoxCollider::noteChange() {
    // Asleep it is on neither list, so its indices there mean nothing.
    if (!isAwake()) return;
    RayBoxes::instance().note(*this);
    BodyWorld::instance().note(*this);
}

void BoxCollider::fields(Fields& f) {
    Component::fields(f);
    f("name", name);
    f("center", ownCenter);
    f("size", ownSize);
}
